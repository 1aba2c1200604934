import { Component, computed, input } from '@angular/core';

import type { PasswordStrength } from '../core/session/password-strength.rules';

type StrengthWords = Readonly<Record<'strengthWeak' | 'strengthGood' | 'strengthStrong', string>>;

/** The word for the strength of a password. An empty password counts as weak. */
export function strengthLabel(text: StrengthWords, tone: PasswordStrength['tone']): string {
  if (tone === 'strong') return text.strengthStrong;
  return tone === 'medium' ? text.strengthGood : text.strengthWeak;
}

/** Shows the strength of a new password while the user types, with optional criteria below. */
@Component({
  selector: 'app-password-strength',
  host: { 'aria-live': 'polite', '[attr.data-tone]': 'strength().tone' },
  template: `
    <p class="line">
      <span>{{ heading() }}</span>
      <strong>{{ label() }}</strong>
    </p>
    <span class="bar"><span [style.width.%]="width()"></span></span>
    @for (criterion of criteria(); track criterion.label) {
      <p class="criterion small" [class.met]="criterion.met">
        <span aria-hidden="true">{{ criterion.met ? '✓' : '○' }}</span>
        {{ criterion.label }}
      </p>
    }
    @if (note(); as words) {
      <p class="soft small">{{ words }}</p>
    }
  `,
  styles: `
    :host {
      --tone: var(--ink-soft);
      display: grid;
      gap: var(--space-2);
      padding: var(--space-3) var(--space-4);
      border-radius: var(--corner-control);
      background: var(--ground);
    }

    :host([data-tone='weak']) {
      --tone: var(--bad);
    }

    :host([data-tone='medium']) {
      --tone: var(--warn);
    }

    :host([data-tone='strong']) {
      --tone: var(--good);
    }

    .line {
      display: flex;
      justify-content: space-between;
      gap: var(--space-3);
      font-size: var(--text-small);
    }

    strong,
    .met {
      color: var(--tone);
    }

    .criterion > span {
      display: inline-block;
      width: 1.3em;
    }

    .bar {
      height: 6px;
      overflow: hidden;
      border-radius: var(--corner-round);
      background: var(--line);
    }

    .bar > span {
      display: block;
      height: 100%;
      border-radius: inherit;
      background: var(--tone);
      transition: width var(--time-control);
    }
  `,
})
export class PasswordStrengthComponent {
  readonly strength = input.required<PasswordStrength>();
  readonly heading = input.required<string>();
  readonly label = input.required<string>();
  readonly note = input<string>();
  readonly criteria = input<readonly { readonly label: string; readonly met: boolean }[]>([]);

  protected readonly width = computed(() => (this.strength().score * 100) / 6);
}
