import { computed, effect, inject, signal, untracked, type Signal } from '@angular/core';

import { uniqueId } from '../tools/unique-id';
import { KeptInputService } from './kept-input';

/**
 * A picture in a long form, see `keptInput`. The form's input contains only its id. A picture that no form refers to is
 * deleted from the device.
 */
export function keptFile(id: Signal<string>) {
  const inputs = inject(KeptInputService);
  const held = signal<{ readonly id: string; readonly file: File } | undefined>(undefined);
  const file = computed(() => (held()?.id === id() ? held()?.file : undefined));
  /** A local address, to show the picture. */
  const url = computed(() => {
    const shown = file();
    return shown ? URL.createObjectURL(shown) : '';
  });

  async function follow(wanted: string): Promise<void> {
    if (wanted && untracked(held)?.id !== wanted) {
      const found = await inputs.readFile(wanted);
      if (found && untracked(id) === wanted) held.set({ id: wanted, file: found });
    }
    await inputs.removeUnusedFiles();
  }
  effect(() => void follow(id()));
  effect((onCleanup) => {
    const shown = url();
    if (shown) onCleanup(() => URL.revokeObjectURL(shown));
  });

  return {
    file,
    url,
    /** Returns the id for the form. */
    add(chosen: File): string {
      const next = { id: uniqueId(), file: chosen };
      held.set(next);
      void inputs.writeFile(next.id, chosen);
      return next.id;
    },
  };
}
