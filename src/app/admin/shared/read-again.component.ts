import { Component, computed, inject, input, output } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';

/** Says that the data below may be stale, and offers a retry. Retries by itself when the device is online again. */
@Component({
  selector: 'app-read-again',
  host: { class: 'notice bad', role: 'alert', '(window:online)': 'retried.emit()' },
  template: `
    <span><ng-content /></span>
    <button type="button" class="act" (click)="retried.emit()">{{ label() ?? again() }}</button>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-2);
    }

    .act {
      background: var(--surface);
    }
  `,
})
export class ReadAgainComponent {
  /** The section's own label for the retry button. */
  readonly label = input<string>();
  readonly retried = output();

  private readonly languages = inject(AppLanguageService);
  protected readonly again = computed(() =>
    this.languages.translate('Tentar novamente', 'Try again', 'Intentar de nuevo'),
  );
}
