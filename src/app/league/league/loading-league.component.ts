import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';

import type { LeaguePageTexts } from './league.texts';

/** Keeps the place of a list that is still coming. */
@Component({
  selector: 'app-loading-league',
  imports: [IonSpinner],
  host: { class: 'state', role: 'status' },
  template: `
    <ion-spinner aria-hidden="true" />
    <strong>{{ texts().loadingDataTitle }}</strong>
    <span class="small">{{ texts().loadingDataBody }}</span>
  `,
  styles: `
    :host {
      align-content: center;
      box-sizing: border-box;
      min-height: 280px;
    }

    strong {
      color: var(--ink);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LoadingLeagueComponent {
  readonly texts = input.required<LeaguePageTexts>();
}
