import { computed, effect, signal } from '@angular/core';

export interface ActionToast {
  readonly tone: 'success' | 'error';
  readonly message: string;
}

const shownForMs = 4500;

/** The toast with the result of the last action in any section. An error takes precedence over a success. */
export function actionMessagesTopic() {
  const playerMoveSavingSignal = signal(false);
  const playerMoveMessageSignal = signal<string | null>(null);
  const playerMoveErrorSignal = signal<string | null>(null);

  const actionToast = computed(
    (): ActionToast | null => {
      const [error, message] = [playerMoveErrorSignal(), playerMoveMessageSignal()];
      if (error) return { tone: 'error', message: error };
      return message ? { tone: 'success', message } : null;
    },
    { equal: (a, b) => a?.tone === b?.tone && a?.message === b?.message },
  );

  function showResult({ message, error }: { readonly message?: string; readonly error?: string } = {}): void {
    playerMoveMessageSignal.set(message ?? null);
    playerMoveErrorSignal.set(error ?? null);
  }
  const dismissActionToast = () => showResult();

  effect((onCleanup) => {
    if (!actionToast()) return;
    const timer = setTimeout(dismissActionToast, shownForMs);
    onCleanup(() => clearTimeout(timer));
  });

  return {
    playerMoveSavingSignal,
    playerMoveMessageSignal,
    playerMoveErrorSignal,
    playerMoveSaving: playerMoveSavingSignal.asReadonly(),
    playerMoveMessage: playerMoveMessageSignal.asReadonly(),
    playerMoveError: playerMoveErrorSignal.asReadonly(),
    actionToast,
    showResult,
    dismissActionToast,
  };
}
