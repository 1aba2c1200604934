import {
  afterNextRender,
  Component,
  computed,
  EnvironmentInjector,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';

import { AppLanguageService } from '../core/language/app-language.service';
import { numberIn } from '../core/tools/typed-number';
import { uniqueId } from '../core/tools/unique-id';
import { ValueDirective } from './value.directive';

/**
 * A field for a number, inside a label: `<app-number #days [value]="7" (input)="change(days.number())" />`. In every
 * language, it takes a decimal comma or point. The typed text stays until the user leaves the field. Then it shows the
 * stored number, and the limits if they were ignored. `(input)` is only heard while the text is a number or empty.
 *
 * A tap selects the number, so that the next digit replaces it. WebKit would undo this when a tap on selected text ends:
 * after a second tap, a 2 typed into a field with 10 would give 210.
 */
@Component({
  selector: 'app-number',
  imports: [ValueDirective],
  template: `
    <input
      #field
      class="input numbers"
      autocomplete="off"
      [attr.id]="fieldId()"
      [attr.inputmode]="keyboard()"
      [attr.aria-label]="name()"
      [attr.aria-invalid]="isRefused() || sentence() ? true : null"
      [attr.aria-describedby]="sentence() ? sentenceId : null"
      [placeholder]="placeholder()"
      [disabled]="disabled()"
      [appValue]="shown()"
      (focus)="field.select()"
      (mouseup)="$event.preventDefault()"
      (click)="field.select()"
      (input)="read(field.value, $event)"
      (keydown.arrowup)="move(field, 1, $event)"
      (keydown.arrowdown)="move(field, -1, $event)"
      (blur)="leave(field.value)"
    />
    @if (sentence(); as text) {
      <!-- Hidden, because it would be a part of the field's name. Screen readers read it as the description. -->
      <span class="problem small" aria-hidden="true" [id]="sentenceId">{{ text }}</span>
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

    /* In the gap below the field, so that the fields of a result stay in their places. */
    :host(.large) {
      position: relative;
    }

    :host(.large) .problem {
      position: absolute;
      inset: 100% 0 auto;
      line-height: 1.4;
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
  /** Whether the form says elsewhere what is wrong with the number. */
  readonly isRefused = input(false);
  /** Why the form has refused the number. */
  readonly error = input<string | null>();

  /** The typed text. */
  readonly text = signal('');
  readonly number = computed(() => numberIn(this.text()));

  private readonly languages = inject(AppLanguageService);
  private readonly injector = inject(EnvironmentInjector);
  protected readonly shown = computed(() => this.inWords(this.value() ?? ''));
  /** Disappears when the number changes without the field. */
  protected readonly problem = linkedSignal({ source: this.value, computation: () => '' });
  protected readonly sentence = computed(() => this.error() || (this.isRefused() ? '' : this.problem()));
  protected readonly sentenceId = `number-${uniqueId()}`;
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

  /** The sentence moves what is below it. If a tap on a button there leaves the field, the sentence waits for its end. */
  protected leave(text: string): void {
    // Only the next render brings the number that was just typed.
    const tell = () => afterNextRender(() => this.problem.set(this.problemIn(text)), { injector: this.injector });
    if (document.querySelector(':active')) addEventListener('mouseup', tell, { capture: true, once: true });
    else tell();
  }

  private problemIn(text: string): string {
    const { translate } = this.languages;
    const [number, smallest = -Infinity, most = Infinity] = [numberIn(text), this.smallest(), this.most()];
    const isWhole = this.step() !== 1 || Number.isInteger(number);
    if (isWhole && number >= smallest && number <= most) return '';
    if (most < Infinity) {
      return translate(`De ${smallest} a ${most}.`, `From ${smallest} to ${most}.`, `De ${smallest} a ${most}.`);
    }
    if (Number.isNaN(number)) return translate('Escreve um número.', 'Enter a number.', 'Escribe un número.');
    return isWhole
      ? translate(`Pelo menos ${smallest}.`, `At least ${smallest}.`, `Al menos ${smallest}.`)
      : translate('Só números inteiros.', 'Whole numbers only.', 'Solo números enteros.');
  }

  private inWords = (value: number | string): string =>
    String(value).replace('.', this.languages.translate(',', '.', ','));
}
