import { Component, input, output } from '@angular/core';

import { CorrectedValueDirective } from '../shared/corrected-value.directive';

/** An input for a number, date or time. */
@Component({
  selector: 'app-rule-field',
  imports: [CorrectedValueDirective],
  template: `
    <label class="field">
      <span class="label">{{ label() }}</span>
      <input
        class="input numbers"
        autocomplete="off"
        [type]="type()"
        [attr.min]="min()"
        [attr.step]="step()"
        [appCorrectedValue]="value()"
        (input)="typed.emit($event)"
      />
    </label>
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }

    @media (width <= 720px) {
      .field {
        display: flex;
        align-items: center;
        justify-content: space-between;
        gap: var(--space-3);
      }

      .label {
        font-size: var(--text-body);
      }

      .input {
        flex: none;
        width: 124px;
        text-align: right;
      }

      .input:not([type='number']) {
        width: 164px;
      }
    }
  `,
})
export class RuleFieldComponent {
  readonly label = input.required<string>();
  readonly type = input<'number' | 'date' | 'time'>('number');
  readonly min = input<number>();
  readonly step = input<number>();
  readonly value = input.required<string | number>();
  readonly typed = output<Event>();
}
