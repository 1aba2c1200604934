import { ChangeDetectionStrategy, Component, computed, inject, input, model } from '@angular/core';

import { AppLanguageService } from '../core/language/app-language.service';

/** What others must read ends here: the access rules take no more. */
const longest = { text: 120, email: 254, password: null } as const;

/** Says why no more letters come; nothing while there is room. */
export const limitHint = (languages: AppLanguageService, text: string, most: number): string | undefined =>
  text.length < most
    ? undefined
    : languages.translate(`Até ${most} caracteres.`, `Up to ${most} characters.`, `Hasta ${most} caracteres.`);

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
        [attr.maxlength]="longest()"
        [placeholder]="placeholder()"
        [readOnly]="readOnly()"
        [disabled]="disabled()"
        [value]="value()"
        (input)="value.set(typed.value)"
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

  private readonly languages = inject(AppLanguageService);
  protected readonly longest = computed(() => longest[this.type()]);
  protected readonly shownHint = computed(() => {
    const most = this.longest();
    return (most && limitHint(this.languages, this.value(), most)) || this.hint();
  });
}
