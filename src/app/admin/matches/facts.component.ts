import { ChangeDetectionStrategy, Component, input } from '@angular/core';

export interface Fact {
  readonly label: string;
  readonly value: string;
}

/** What is known of a match: label left, value right. */
@Component({
  selector: 'app-facts',
  template: `
    <dl>
      @for (fact of facts(); track $index) {
        <dt>{{ fact.label }}</dt>
        <dd>{{ fact.value }}</dd>
      }
    </dl>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr);
      gap: var(--space-2) var(--space-4);
    }

    dt {
      color: var(--ink-soft);
    }

    dd {
      overflow-wrap: anywhere;
      font-weight: var(--weight-strong);
      text-align: right;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FactsComponent {
  readonly facts = input.required<readonly Fact[]>();
}
