import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';

import { AppLanguageService } from '../core/language/app-language.service';
import { numberIn } from '../core/tools/typed-number';
import { CorrectedValueDirective } from './corrected-value.directive';

/**
 * A field for a number, inside a label: `<app-number #days [value]="7" (input)="change(days.number())" />`. In every
 * language, it takes a decimal comma or point. The typed text stays until the user leaves the field. Then it shows the
 * stored number, and the limits if they were ignored. `(input)` is only heard while the text is a number or empty.
 */
@Component({
  selector: 'app-number',
  imports: [CorrectedValueDirective],
  template: `
    <input
      #field
      class="input numbers"
      autocomplete="off"
      [attr.id]="fieldId()"
      [attr.inputmode]="keyboard()"
      [attr.aria-label]="name()"
      [attr.aria-invalid]="isRefused() || error() || problem() ? true : null"
      [placeholder]="placeholder()"
      [disabled]="disabled()"
      [appCorrectedValue]="shown()"
      (click)="field.select()"
      (input)="read(field.value, $event)"
      (keydown.arrowup)="move(field, 1, $event)"
      (keydown.arrowdown)="move(field, -1, $event)"
      (blur)="problem.set(problemIn(field.value))"
    />
    @if (error() || problem(); as sentence) {
      <span class="problem small">{{ sentence }}</span>
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }

    .input {
      text-align: inherit;
    }

    :host(.large) .input {
      padding: 0;
      font-size: 22px;
      font-weight: var(--weight-card);
    }

    :host(.large) .input::placeholder {
      font-weight: var(--weight-body);
    }

    .problem {
      color: var(--bad);
      font-weight: var(--weight-strong);
    }
  `,
})
export class NumberComponent {
  readonly value = input.required<number | string | null>();
  readonly smallest = input<number>();
  readonly most = input<number>();
  /** 1 allows only whole numbers. */
  readonly step = input(1);
  readonly fieldId = input<string>();
  /** For a field without a label. */
  readonly name = input<string>();
  readonly placeholder = input('');
  readonly disabled = input(false);
  readonly isRefused = input(false);
  /** Why the form has refused the number. */
  readonly error = input<string | null>();

  /** The typed text. */
  readonly text = signal('');
  readonly number = computed(() => numberIn(this.text()));

  private readonly languages = inject(AppLanguageService);
  protected readonly shown = computed(() => this.inWords(this.value() ?? ''));
  /** Disappears when the number changes without the field. */
  protected readonly problem = linkedSignal({ source: this.value, computation: () => '' });
  /** The keyboards for numbers have no minus on an iPhone. */
  protected readonly keyboard = computed(() =>
    this.smallest() === undefined ? null : this.step() === 1 ? 'numeric' : 'decimal',
  );

  protected read(text: string, event: Event): void {
    if (Number.isNaN(numberIn(text))) event.stopPropagation();
    else this.text.set(text);
  }

  protected move(field: HTMLInputElement, steps: number, event: Event): void {
    event.preventDefault();
    const moved = (numberIn(field.value) || 0) + steps * this.step();
    field.value = this.inWords(Math.min(this.most() ?? Infinity, Math.max(this.smallest() ?? -Infinity, moved)));
    field.dispatchEvent(new Event('input', { bubbles: true }));
  }

  protected problemIn(text: string): string {
    const { translate } = this.languages;
    const [number, smallest = -Infinity, most = Infinity] = [numberIn(text), this.smallest(), this.most()];
    if (Number.isNaN(number)) return translate('Escreve um número.', 'Enter a number.', 'Escribe un número.');
    if (this.step() === 1 && !Number.isInteger(number)) {
      return translate('Só números inteiros.', 'Whole numbers only.', 'Solo números enteros.');
    }
    if (number >= smallest && number <= most) return '';
    return most === Infinity
      ? translate(`Pelo menos ${smallest}.`, `At least ${smallest}.`, `Al menos ${smallest}.`)
      : translate(`De ${smallest} a ${most}.`, `From ${smallest} to ${most}.`, `De ${smallest} a ${most}.`);
  }

  private inWords = (value: number | string): string =>
    String(value).replace('.', this.languages.translate(',', '.', ','));
}
