import { ChangeDetectionStrategy, Component, input, output, signal } from '@angular/core';

/**
 * An input for a number, date or time. The typed text stays until the field loses the focus. Then it shows the
 * corrected value.
 */
@Component({
  selector: 'app-rule-field',
  template: `
    <label class="field">
      <span class="label">{{ label() }}</span>
      <input
        #field
        class="input numbers"
        autocomplete="off"
        [type]="type()"
        [attr.min]="min()"
        [attr.step]="step()"
        [value]="held() ?? value()"
        (focus)="held.set(field.value)"
        (input)="take(field, $event)"
        (blur)="leave(field)"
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
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RuleFieldComponent {
  readonly label = input.required<string>();
  readonly type = input<'number' | 'date' | 'time'>('number');
  readonly min = input<number>();
  readonly step = input<number>();
  readonly value = input.required<string | number>();
  readonly typed = output<Event>();
  protected readonly held = signal<string | null>(null);

  /** Stores the text before emitting it, because autofill can send `input` before the view is updated after `focus`. */
  protected take(field: HTMLInputElement, event: Event): void {
    this.held.set(field.value);
    this.typed.emit(event);
  }

  protected leave(field: HTMLInputElement): void {
    this.held.set(null);
    field.value = String(this.value());
  }
}
