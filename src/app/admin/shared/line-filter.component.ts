import { Component, computed, inject, input, linkedSignal, untracked, type Signal } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { lineFilterTexts, type LinesShown } from './line-filter.texts';

const filters: readonly LinesShown[] = ['all', 'valid', 'error', 'warning'];

export type LineFilter = ReturnType<typeof lineFilter>;

/** Finds the lines of a long preview that need attention. */
export function lineFilter<T extends { readonly valid: boolean }>(
  lines: Signal<readonly T[]>,
  hasWarning: (line: T) => boolean,
  text: () => string,
) {
  const matches: Readonly<Record<LinesShown, (line: T) => boolean>> = {
    all: () => true,
    valid: ({ valid }) => valid,
    error: ({ valid }) => !valid,
    warning: hasWarning,
  };
  const countOf = (filter: LinesShown): number => lines().filter(matches[filter]).length;
  const counts = computed(() => filters.map((filter) => ({ filter, count: countOf(filter) })));
  /** Shows all lines again when the last one with an error is corrected in the text. */
  const chosen = linkedSignal<string, LinesShown>({
    source: text,
    computation: (_, before) => (before && untracked(() => countOf(before.value)) > 0 ? before.value : 'all'),
  });
  /** A corrected line stays in its place until the text changes. */
  const found = linkedSignal({
    source: () => ({ text: text(), filter: chosen() }),
    computation: ({ filter }) =>
      untracked(() => new Set(lines().flatMap((line, at) => (matches[filter](line) ? at : [])))),
  });
  return {
    counts,
    chosen: chosen.asReadonly(),
    shown: computed(() => (chosen() === 'all' ? lines() : lines().filter((_, at) => found().has(at)))),
    choose: (filter: LinesShown): void => chosen.set(filter === chosen() ? 'all' : filter),
  };
}

/** Counts the lines of a preview, and shows only some of them after a tap. */
@Component({
  selector: 'app-line-filter',
  template: `
    @for (option of filter().counts(); track option.filter) {
      <button
        type="button"
        class="chip"
        [class.bad]="option.filter === 'error' && option.count > 0"
        [class.warn]="option.filter === 'warning' && option.count > 0"
        [disabled]="option.count === 0 && option.filter !== filter().chosen()"
        [attr.aria-pressed]="option.filter === filter().chosen()"
        (click)="filter().choose(option.filter)"
      >
        {{ texts()[option.filter](option.count) }}
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-2);
    }

    .chip:disabled {
      color: var(--ink-soft);
    }

    .bad:not([aria-pressed='true']) {
      border-color: var(--bad);
      background: var(--bad-wash);
      color: var(--bad);
    }

    .warn:not([aria-pressed='true']) {
      border-color: var(--warn);
      background: var(--warn-wash);
      color: var(--warn);
    }
  `,
  host: { role: 'group', 'aria-live': 'polite' },
})
export class LineFilterComponent {
  readonly filter = input.required<Pick<LineFilter, 'counts' | 'chosen' | 'choose'>>();
  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => lineFilterTexts[this.language()]);
}
