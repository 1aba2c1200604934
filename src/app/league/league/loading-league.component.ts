/*
 * Shows a spinner with a title and a line of text while a league loads, announced to screen
 * readers through the status role.
 */
import { Component, input } from '@angular/core';

import { slowLineText } from '../../shared/slow-line.component';
import type { LeaguePageTexts } from './league.texts';

@Component({
  selector: 'app-loading-league',
  host: { class: 'state', role: 'status' },
  template: `
    <span class="spinner" aria-hidden="true"></span>
    <strong>{{ texts().loadingDataTitle }}</strong>
    <span class="small">{{ slow() ?? texts().loadingDataBody }}</span>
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
})
export class LoadingLeagueComponent {
  readonly texts = input.required<LeaguePageTexts>();

  /**
   * As long as this has no text, the template shows the usual loading text from the inputs
   * instead.
   */
  protected readonly slow = slowLineText();
}
