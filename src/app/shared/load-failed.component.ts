import { Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { cloudOfflineOutline } from 'ionicons/icons';

import { AppLanguageService } from '../core/language/app-language.service';

/**
 * Replaces content that could not be read, so that it doesn't look empty. Shows the reason and a retry button, and
 * retries when the device is online again.
 */
@Component({
  selector: 'app-load-failed',
  imports: [IonIcon],
  host: { class: 'state', role: 'alert', '(window:online)': 'retried.emit()' },
  template: `
    <ion-icon [icon]="icon" aria-hidden="true" />
    <p>{{ reason() }}</p>
    <button type="button" class="button quiet" (click)="retried.emit()">{{ again() }}</button>
  `,
  styles: `
    ion-icon {
      font-size: 32px;
    }

    p {
      max-width: 36em;
      color: var(--ink);
      font-weight: var(--weight-strong);
    }
  `,
})
export class LoadFailedComponent {
  private readonly languages = inject(AppLanguageService);

  readonly reason = input.required<string>();
  readonly retried = output();

  protected readonly icon = cloudOfflineOutline;
  protected readonly again = computed(() =>
    this.languages.translate('Tentar novamente', 'Try again', 'Intentar de nuevo'),
  );
}
