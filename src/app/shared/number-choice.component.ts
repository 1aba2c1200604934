import { Component, computed, input, signal } from '@angular/core';

/** A field for one of a few numbers: `<app-number-choice #sets [choices]="[1, 3]" (input)="change(sets.number())" />`. */
@Component({
  selector: 'app-number-choice',
  template: `
    <select #field class="input numbers" [attr.id]="fieldId()" (input)="number.set(+field.value)">
      @for (choice of choices(); track choice) {
        <option [value]="choice" [selected]="choice === chosen()">{{ choice }}</option>
      }
    </select>
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
  `,
})
export class NumberChoiceComponent {
  readonly choices = input.required<readonly number[]>();
  readonly value = input.required<number | string | null>();
  readonly fieldId = input<string>();

  readonly number = signal(0);
  protected readonly chosen = computed(() => this.choices().find((choice) => choice >= Number(this.value())));
}
