import { computed, inject, linkedSignal, signal, type Signal } from '@angular/core';
import { Router } from '@angular/router';

import { LeagueContextService } from '../../../core/selection/league-context.service';
import { clock } from '../../../core/tools/clock';

/** A task in a list. Its row stays in place when the task is done. */
export interface TaskRow<T> {
  readonly key: string;
  /** The task as it was when it was last open. */
  readonly task: T;
  readonly isDone: boolean;
}

interface TaskSource<T> {
  /** The open tasks; undefined until they are loaded. */
  readonly open: () => readonly T[] | undefined;
  readonly keyOf: (task: T) => string;
  /** What the list shows, such as a filter. */
  readonly of?: () => unknown;
  /** How many open tasks the list shows before it grows. */
  readonly first?: number;
}

/** How often the user has come back to the app. */
const returns = signal(0);
document.addEventListener('visibilitychange', () => {
  if (document.visibilityState === 'visible') returns.update((count) => count + 1);
});

/**
 * A list of open tasks. If rows moved when a task is done, a second tap would hit the next task. So a row stays until the
 * user moves on to another page, league or filter, or the day ends. New tasks are added at the end.
 */
export function taskList<T>({ open, keyOf, of = () => '', first = Infinity }: TaskSource<T>) {
  const { selectedLeague } = inject(LeagueContextService);
  const { lastSuccessfulNavigation } = inject(Router);
  const view = computed(() =>
    [returns(), lastSuccessfulNavigation()?.id, clock.today(), selectedLeague()?.id, of()].join('\n'),
  );
  const limit = linkedSignal({ source: view, computation: () => first });

  const rows: Signal<readonly TaskRow<T>[]> = linkedSignal<
    { readonly tasks?: readonly T[]; readonly view: string; readonly limit: number },
    readonly TaskRow<T>[]
  >({
    source: () => ({ tasks: open(), view: view(), limit: limit() }),
    computation: (now, previous) => {
      const shown = previous?.source.view === now.view ? previous.value : [];
      // While the tasks load again, the rows stay.
      if (!now.tasks) return shown;
      const waiting = new Map(now.tasks.map((task) => [keyOf(task), { key: keyOf(task), task, isDone: false }]));
      const kept = shown.map((row) => waiting.get(row.key) ?? { ...row, isDone: true });
      for (const { key } of kept) waiting.delete(key);
      const room = now.limit - kept.filter(({ isDone }) => !isDone).length;
      return [...kept, ...[...waiting.values()].slice(0, Math.max(0, room))];
    },
  });

  const count = computed(() => open()?.length ?? 0);
  return {
    rows,
    /** The number of open tasks, shown or not. */
    count,
    /** Changes when the user moves on. */
    view,
    /** Undefined when all open tasks are shown. */
    end: computed(() => (count() > limit() ? limit() : undefined)),
    grow: (): void => limit.update((shown) => shown + first),
  };
}
