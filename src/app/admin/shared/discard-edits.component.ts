import { Component, computed, inject, input, output } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { discardTexts } from '../../shared/unsaved.texts';

/** Discards the unsaved edits of a form, which otherwise remain while the dashboard shows other sections. */
@Component({
  selector: 'app-discard-edits',
  template: `
    @if (hasEdits()) {
      <button type="button" class="button quiet" [disabled]="disabled()" (click)="discarded.emit()">
        {{ text() }}
      </button>
    }
  `,
  styles: `
    :host(:empty) {
      display: none;
    }
  `,
})
export class DiscardEditsComponent {
  readonly hasEdits = input.required<boolean>();
  readonly disabled = input(false);
  readonly discarded = output();
  private readonly language = inject(AppLanguageService).language;
  protected readonly text = computed(() => discardTexts[this.language()]);
}
