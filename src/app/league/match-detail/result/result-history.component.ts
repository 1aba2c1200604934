import { Component, input } from '@angular/core';

/** Who changed the status of the result, and when. */
@Component({
  selector: 'app-result-history',
  host: { class: 'card' },
  template: `
    <details>
      <summary>
        <span>
          <span class="eyebrow">{{ eyebrow() }}</span>
          <span class="card-title">{{ heading() }}</span>
        </span>
        <span class="chevron" aria-hidden="true">⌄</span>
      </summary>
      <dl>
        @for (entry of entries(); track entry.label) {
          <div>
            <dt class="soft small">{{ entry.label }}</dt>
            <dd>{{ entry.text }}</dd>
          </div>
        }
      </dl>
    </details>
  `,
  styles: `
    summary {
      display: flex;
      align-items: center;
      justify-content: space-between;
      min-height: 44px;
      cursor: pointer;
      list-style: none;
    }

    summary::-webkit-details-marker {
      display: none;
    }

    summary > span:first-child {
      display: grid;
    }

    .chevron {
      color: var(--ink-soft);
      font-size: 24px;
      line-height: 1;
      transition: transform var(--time-control);
    }

    [open] .chevron {
      transform: rotate(180deg);
    }

    dl {
      display: grid;
      gap: var(--space-3);
      margin-top: var(--space-3);
      overflow-wrap: anywhere;
    }
  `,
})
export class ResultHistoryComponent {
  readonly eyebrow = input.required<string>();
  readonly heading = input.required<string>();
  readonly entries = input.required<readonly { readonly label: string; readonly text?: string }[]>();
}
