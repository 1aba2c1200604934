import { Component, input, output } from '@angular/core';

import type { HomeSummaryMetric } from './league-matches.topic';

/** The user's rank, matches and unread messages. */
@Component({
  selector: 'app-summary-strip',
  host: { class: 'card' },
  template: `
    @for (metric of metrics(); track metric.id) {
      @if (metric.id === 'messages') {
        <button type="button" (click)="messagesOpened.emit()">
          <span class="label">{{ metric.label }}</span>
          @if (messagesComing()) {
            <strong><span class="visually-hidden">…</span><span class="skeleton" aria-hidden="true"></span></strong>
          } @else {
            <strong class="numbers">{{ metric.value }}</strong>
          }
        </button>
      } @else {
        <p>
          <span class="label">{{ metric.label }}</span>
          @if (coming()) {
            <strong><span class="visually-hidden">…</span><span class="skeleton" aria-hidden="true"></span></strong>
          } @else {
            <strong class="numbers">{{ metric.value }}</strong>
          }
        </p>
      }
    }
  `,
  styles: `
    :host {
      grid-template-columns: repeat(3, minmax(0, 1fr));
      gap: 0;
      padding: var(--space-2) 0;
    }

    p,
    button {
      display: grid;
      justify-items: center;
      min-width: 0;
      padding: 0 var(--space-1);
      border: 0;
      background: none;
    }

    :host > * + * {
      border-left: 1px solid var(--line);
    }

    /* Large font size: one below the other. */
    @container (width < 15em) {
      :host {
        grid-template-columns: minmax(0, 1fr);
        gap: var(--space-2);
        padding: var(--space-3) var(--space-4);
      }

      :host > * {
        display: flex;
        justify-content: space-between;
        min-height: 44px;
        border: 0 !important;
      }
    }

    .skeleton {
      width: 44px;
      /* The height of the number that replaces it. */
      min-height: calc(1.2em - 6px);
      margin: 3px 0;
    }

    .label {
      color: var(--ink-soft);
      font-size: var(--text-small);
      font-weight: var(--weight-strong);
      line-height: 1.3;
    }

    strong {
      font-size: calc(22rem / 15);
      font-weight: var(--weight-title);
      line-height: 1.2;
    }
  `,
})
export class SummaryStripComponent {
  readonly metrics = input.required<readonly HomeSummaryMetric[]>();
  /** Whether the matches and the rank are still loading. */
  readonly coming = input(false);
  readonly messagesComing = input(false);
  readonly messagesOpened = output();
}
