import { Component, computed, inject, input, output } from '@angular/core';

import { AppLanguageService } from '../core/language/app-language.service';
import { ValueDirective } from './value.directive';

/** The longest texts that the access rules allow, by the type of the field. */
const longest = { text: 120, email: 254, password: null } as const;

/** Explains why no more text can be typed; undefined below the limit. */
export const limitHint = (languages: AppLanguageService, text: string, most: number): string | undefined =>
  text.length < most
    ? undefined
    : languages.translate(`Até ${most} caracteres.`, `Up to ${most} characters.`, `Hasta ${most} caracteres.`);

/** A text field with a label and a hint: `<app-field label="Nome" [(value)]="name" />`. */
@Component({
  selector: 'app-field',
  imports: [ValueDirective],
  template: `
    <label class="field">
      <span class="label">{{ label() }}</span>
      <input
        class="input"
        [type]="type()"
        [attr.autocomplete]="autocomplete()"
        [attr.inputmode]="type() === 'email' ? 'email' : null"
        [attr.autocapitalize]="type() !== 'text' ? 'none' : isName() ? 'words' : null"
        [attr.maxlength]="longest()"
        [placeholder]="placeholder()"
        [readOnly]="readOnly()"
        [disabled]="disabled()"
        [appValue]="value()"
        (appValueChange)="valueChange.emit($event)"
      />
      @if (shownHint(); as words) {
        <span class="hint">{{ words }}</span>
      }
    </label>
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class FieldComponent {
  readonly label = input.required<string>();
  readonly type = input<'text' | 'email' | 'password'>('text');
  readonly autocomplete = input<string>('off');
  /** Whether each word begins with a capital letter. */
  readonly isName = input(false);
  readonly placeholder = input('');
  readonly hint = input<string | null>();
  readonly readOnly = input(false);
  readonly disabled = input(false);
  readonly value = input('');
  readonly valueChange = output<string>();

  private readonly languages = inject(AppLanguageService);
  protected readonly longest = computed(() => longest[this.type()]);
  protected readonly shownHint = computed(() => {
    const most = this.longest();
    return (most && limitHint(this.languages, this.value(), most)) || this.hint();
  });
}
