import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';

import { AppLanguageService } from '../core/language/app-language.service';
import { discardTexts, unsavedTexts } from './unsaved.texts';

/** Tells that a form opens with input from an earlier time, and offers to start over. */
@Component({
  selector: 'app-earlier-input',
  template: `
    @if (isShown()) {
      <p class="notice">
        <span>{{ texts().unsaved }}</span>
        <button type="button" class="act" (click)="discarded.emit()">{{ texts().discard }}</button>
      </p>
    }
  `,
  styles: `
    :host(:empty) {
      display: none;
    }

    .notice {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: 0 var(--space-3);
    }
  `,
})
export class EarlierInputComponent {
  readonly hasInput = input.required<boolean>();
  readonly discarded = output();

  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => ({
    unsaved: unsavedTexts[this.language()],
    discard: discardTexts[this.language()],
  }));
  /** Only for input that was there when the form opened. */
  protected readonly isShown = linkedSignal<boolean, boolean>({
    source: this.hasInput,
    computation: (hasInput, before) => hasInput && before?.value !== false,
  });
}
