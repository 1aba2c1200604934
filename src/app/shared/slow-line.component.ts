import { Component, computed, effect, inject, input, signal, type Signal } from '@angular/core';

import { awaitsRows } from '../core/connection/late-rows';
import { AppLanguageService } from '../core/language/app-language.service';
import { lateRowsTexts } from './late-rows.texts';

const quietFor = 3000;

/**
 * Returns a text that explains a slow connection, undefined for the first three seconds. The time restarts when the
 * result of `waitsFor` changes. If `waitsFor` returns "", nothing is loading.
 */
export function slowLineText(waitsFor: () => string = () => 'this'): Signal<string | undefined> {
  const languages = inject(AppLanguageService);
  const isLong = signal(false);
  effect((onCleanup) => {
    isLong.set(false);
    if (!waitsFor()) return;
    const timer = setTimeout(() => isLong.set(true), quietFor);
    onCleanup(() => clearTimeout(timer));
  });
  return computed(() => {
    if (!isLong()) return undefined;
    if (awaitsRows()) return languages.resolve(lateRowsTexts);
    return languages.translate(
      'A ligação está lenta. Espera um pouco.',
      'The connection is slow. Bear with us.',
      'La conexión va lenta. Espera un poco.',
    );
  });
}

/** Shown below loading content: explains after a while why it takes so long. */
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
})
export class SlowLineComponent {
  /** Whether there is already a spinner beside this component. */
  readonly hasSpinner = input(false);

  /** What the user is waiting for; empty while nothing loads. */
  readonly waitsFor = input('this');

  protected readonly text = slowLineText(this.waitsFor);
}
