import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  signal,
  type Signal,
} from '@angular/core';

import { AppLanguageService } from '../core/language/app-language.service';

const quietFor = 3000;

/** Why nothing has come yet, once that is worth a word. */
export function slowLineText(): Signal<string | undefined> {
  const languages = inject(AppLanguageService);
  const isLong = signal(false);
  const timer = setTimeout(() => isLong.set(true), quietFor);
  inject(DestroyRef).onDestroy(() => clearTimeout(timer));
  return computed(() =>
    isLong()
      ? languages.translate(
          'A ligação está lenta. Espera um pouco.',
          'The connection is slow. Bear with us.',
          'La conexión va lenta. Espera un poco.',
        )
      : undefined,
  );
}

/** Below the places of what is still being read: says after a while why nothing has come yet. */
@Component({
  selector: 'app-slow-line',
  host: { role: 'status' },
  template: `
    @if (text(); as why) {
      @if (!hasSpinner()) {
        <span class="spinner" aria-hidden="true"></span>
      }
      <span>{{ why }}</span>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--space-3);
      min-height: 44px;
      padding-inline: var(--space-4);
      color: var(--ink-soft);
      font-size: var(--text-small);
      font-weight: var(--weight-strong);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SlowLineComponent {
  /** Something turns beside it already. */
  readonly hasSpinner = input(false);

  protected readonly text = slowLineText();
}
