import { Component, input } from '@angular/core';

export interface Fact {
  readonly label: string;
  readonly value: string;
}

/** Facts of a match: labels on the left, values on the right. */
@Component({
  selector: 'app-facts',
  template: `
    <dl class="facts">
      @for (fact of facts(); track $index) {
        <dt>{{ fact.label }}</dt>
        <dd>{{ fact.value }}</dd>
      }
    </dl>
  `,
})
export class FactsComponent {
  readonly facts = input.required<readonly Fact[]>();
}
