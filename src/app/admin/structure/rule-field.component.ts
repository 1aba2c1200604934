import { Component, input, output } from '@angular/core';

import { ValueDirective } from '../../shared/value.directive';
import { NumberChoiceComponent } from '../../shared/number-choice.component';
import { NumberComponent } from '../../shared/number.component';

/** An input for a number, date or time. */
@Component({
  selector: 'app-rule-field',
  imports: [NumberChoiceComponent, NumberComponent, ValueDirective],
  template: `
    @if (choices(); as choices) {
      <label class="field">
        <span class="label">{{ label() }}</span>
        <app-number-choice [choices]="choices" [value]="value()" (input)="typed.emit($event)" />
      </label>
    } @else if (type() === 'number') {
      <label class="field">
        <span class="label">{{ label() }}</span>
        <app-number [smallest]="min()" [most]="most()" [step]="step()" [value]="value()" (input)="typed.emit($event)" />
      </label>
    } @else {
      <label class="field">
        <span class="label">{{ label() }}</span>
        <input
          class="input numbers"
          autocomplete="off"
          [type]="type()"
          [attr.min]="type() === 'date' ? '2000-01-01' : null"
          [attr.max]="type() === 'date' ? '2099-12-31' : null"
          [appValue]="value()"
          (input)="typed.emit($event)"
        />
      </label>
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }

    /* The fields stay in one row beside a label of two lines, and beside a field that says what is wrong with it. */
    @media (width > 720px) {
      :host,
      .field {
        display: grid;
        grid-row: span 2;
        grid-template-rows: subgrid;
      }

      .field {
        row-gap: 6px;
        align-items: start;
      }

      .label {
        align-self: end;
      }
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

      app-number,
      app-number-choice,
      .input {
        flex: none;
        width: 124px;
        text-align: right;
      }

      .input {
        width: 164px;
      }
    }
  `,
})
export class RuleFieldComponent {
  readonly label = input.required<string>();
  readonly type = input<'number' | 'date' | 'time'>('number');
  readonly min = input<number>();
  readonly most = input<number>();
  readonly step = input(1);
  readonly choices = input<readonly number[]>();
  readonly value = input.required<string | number>();
  readonly typed = output<Event>();
}
