import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';

/** A line to type into, with its label above and a hint below: `<app-field label="Nome" [(value)]="name" />`. */
@Component({
  selector: 'app-field',
  template: `
    <label class="field">
      <span class="label">{{ label() }}</span>
      <input
        #typed
        class="input"
        [type]="type()"
        [attr.autocomplete]="autocomplete()"
        [attr.inputmode]="type() === 'email' ? 'email' : null"
        [attr.autocapitalize]="type() === 'text' ? null : 'none'"
        [placeholder]="placeholder()"
        [readOnly]="readOnly()"
        [disabled]="disabled()"
        [value]="value()"
        (input)="value.set(typed.value)"
      />
      @if (hint(); as words) {
        <span class="hint">{{ words }}</span>
      }
    </label>
  `,
  styles: `
    :host {
      display: block;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FieldComponent {
  readonly label = input.required<string>();
  readonly type = input<'text' | 'email' | 'password'>('text');
  readonly autocomplete = input<string>('off');
  readonly placeholder = input('');
  readonly hint = input<string | null>();
  readonly readOnly = input(false);
  readonly disabled = input(false);
  readonly value = model('');
}
