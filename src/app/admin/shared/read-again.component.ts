import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';

/** Above what is there already: why it may be old, and another try, which a device that is back on line makes by itself. */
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
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ReadAgainComponent {
  /** What the section calls another try, where it has words of its own. */
  readonly label = input<string>();
  readonly retried = output();

  private readonly languages = inject(AppLanguageService);
  protected readonly again = computed(() =>
    this.languages.translate('Tentar novamente', 'Try again', 'Intentar de nuevo'),
  );
}
