import { Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';

import type { InLanguages } from '../core/language/app-language';
import { AppLanguageService } from '../core/language/app-language.service';
import type { UserGender } from '../core/data/people/user-profile.record';
import { MenuKeysDirective } from './layers/menu-keys.directive';
import { PopoverComponent } from './layers/popover.component';

interface GenderSelectOption {
  readonly value: UserGender;
  readonly label: string;
  readonly description: string;
  readonly tone: 'teal' | 'purple' | 'slate';
}

const options = (...texts: readonly (readonly [label: string, description: string])[]): GenderSelectOption[] => {
  const values = ['male', 'female', 'unspecified'] as const;
  const tones = ['teal', 'purple', 'slate'] as const;
  return texts.map(([label, description], index) => ({
    value: values[index] ?? 'unspecified',
    tone: tones[index] ?? 'slate',
    label,
    description,
  }));
};

const texts: InLanguages<{ gender: string; close: string; options: GenderSelectOption[] }> = {
  'pt-PT': {
    gender: 'Género',
    close: 'Fechar',
    options: options(
      ['Masculino', 'Usar a versão masculina'],
      ['Feminino', 'Usar a versão feminina'],
      ['Prefiro não indicar', 'Manter esta informação privada'],
    ),
  },
  'en-GB': {
    gender: 'Gender',
    close: 'Close',
    options: options(
      ['Male', 'Use the male version'],
      ['Female', 'Use the female version'],
      ['Prefer not to say', 'Keep this information private'],
    ),
  },
  'es-ES': {
    gender: 'Género',
    close: 'Cerrar',
    options: options(
      ['Masculino', 'Usar la versión masculina'],
      ['Femenino', 'Usar la versión femenina'],
      ['Prefiero no indicarlo', 'Mantener esta información privada'],
    ),
  },
};

@Component({
  selector: 'app-gender-select',
  imports: [MenuKeysDirective, PopoverComponent],
  host: {
    '[class.open]': 'open()',
    '[class.menu-top]': "placement() === 'top'",
    '(keydown.escape)': 'closeOnEscape($event)',
  },
  template: `
    <button
      #trigger
      type="button"
      class="trigger"
      aria-haspopup="listbox"
      [attr.aria-expanded]="open()"
      [attr.aria-label]="resolvedAriaLabel() + ': ' + selectedOption()?.label"
      (click)="toggle()"
    >
      <span class="dot" aria-hidden="true" [class]="selectedOption()?.tone"></span>
      {{ selectedOption()?.label }}
      <span class="chevron" aria-hidden="true"></span>
    </button>
    @if (open()) {
      <app-popover
        [label]="resolvedAriaLabel()"
        [closeLabel]="texts().close"
        [beside]="trigger"
        [above]="placement() === 'top'"
        (closed)="open.set(false)"
      >
        <div role="listbox" appMenuKeys [attr.aria-label]="resolvedAriaLabel()">
          @for (option of options(); track option.value) {
            @let active = option.value === picked();
            <button
              type="button"
              role="option"
              [class.active]="active"
              [attr.aria-selected]="active"
              (click)="select(option)"
            >
              <span class="dot" aria-hidden="true" [class]="option.tone"></span>
              <span class="words">
                {{ option.label }}
                <span class="hint">{{ option.description }}</span>
              </span>
              @if (active) {
                <span class="check" aria-hidden="true">✓</span>
              }
            </button>
          }
        </div>
      </app-popover>
    }
  `,
  styles: `
    :host {
      display: block;
      color: var(--gender-select-color, var(--ink));
    }

    button {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      width: 100%;
      border: 0;
      background: transparent;
      text-align: left;
    }

    .trigger {
      min-height: var(--gender-select-height, 46px);
      padding: var(--space-1) var(--space-4);
      border: var(--gender-select-border, 1px solid var(--line));
      border-radius: var(--gender-select-radius, 14px);
      background: var(--gender-select-background, #fbfcfe);
      box-shadow: var(--gender-select-shadow, none);
      font-size: var(--text-field);
      font-weight: var(--weight-body);
      transition: border-color var(--time-control);
    }

    .trigger:focus-visible {
      border-color: var(--gender-select-focus, var(--primary-line));
      outline: none;
      box-shadow: var(--gender-select-focus-ring, 0 0 0 3px color-mix(in srgb, var(--primary-line) 35%, transparent));
    }

    .dot {
      flex: none;
      width: 10px;
      height: 10px;
      border-radius: 50%;
      background: var(--ink-faint);
    }

    .dot.teal {
      background: #12a68d;
    }

    .dot.purple {
      background: #9068f0;
    }

    .chevron {
      width: 8px;
      height: 8px;
      margin: -4px 2px 0 auto;
      border: solid var(--ink-soft);
      border-width: 0 2px 2px 0;
      transform: rotate(45deg);
      transition: transform var(--time-control);
    }

    :host(.open) .chevron {
      margin-top: 4px;
      transform: rotate(-135deg);
    }

    /* As wide as its field. */
    [role='listbox'] {
      width: calc(100vw - var(--opener-left) - var(--opener-right) - 2 * var(--space-2));
    }

    [role='option'] {
      min-height: 52px;
      padding: 0 var(--space-3);
      border-radius: var(--corner-small);
    }

    [role='option']:focus-visible {
      outline-offset: -3px;
    }

    [role='option'].active {
      background: var(--primary-wash);
    }

    .words {
      display: grid;
      font-weight: var(--weight-strong);
    }

    .check {
      margin-left: auto;
      color: var(--primary-deep);
      font-weight: var(--weight-title);
    }
  `,
})
export class GenderSelectComponent {
  readonly value = input<UserGender>('male');
  /** Also emits if the selected option is chosen again. */
  readonly valueChange = output<UserGender>();
  readonly ariaLabel = input('');
  readonly placement = input<'bottom' | 'top'>('bottom');

  private readonly languages = inject(AppLanguageService);
  protected readonly texts = computed(() => this.languages.resolve(texts));

  protected readonly picked = linkedSignal(() => this.value());
  protected readonly open = signal(false);
  readonly options = computed(() => this.texts().options);
  readonly resolvedAriaLabel = computed(() => this.ariaLabel() || this.texts().gender);
  readonly selectedOption = computed(
    () => this.options().find((option) => option.value === this.picked()) ?? this.options()[0],
  );

  toggle(): void {
    this.open.update((open) => !open);
  }

  select(option: GenderSelectOption): void {
    this.picked.set(option.value);
    this.open.set(false);
    this.valueChange.emit(option.value);
  }

  /** Until the menu has the focus, Escape would close the dialog around this field. */
  protected closeOnEscape(event: Event): void {
    if (!this.open()) return;
    event.preventDefault();
    this.open.set(false);
  }
}
