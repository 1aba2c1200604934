import { computed, type Signal } from '@angular/core';

import { cellOfUser } from '../../../core/session/cell-of-user';
import { emptyDraft, localAddressOf, rejoined, type Draft } from './draft.rules';
import { keepDraftsForNextStart, keptDrafts } from './kept-drafts';

export type DraftsTopic = ReturnType<typeof draftsTopic>;

/** What is being written, in each conversation apart: nothing ever goes to another one. */
export function draftsTopic(channelId: Signal<string>) {
  const drafts = cellOfUser<ReadonlyMap<string, Draft>>(keptDrafts());
  keepDraftsForNextStart(drafts);
  const of = (id: string): Draft => drafts().get(id) ?? emptyDraft;
  const put = (id: string, next: Draft): void => drafts.update((all) => new Map(all).set(id, next));

  function change(part: Partial<Draft>): void {
    const id = channelId();
    if (!id) return;
    const [held, next] = [of(id), { ...of(id), ...part }];
    if (held.attachment !== next.attachment) forgetPreview(held);
    put(id, next);
  }

  return {
    of,
    draft: computed(() => of(channelId())),
    change,
    holdsFile: computed(() => [...drafts().values()].some(({ attachment }) => attachment !== undefined)),
    /** Whoever sends it takes it away, and the next words have the field to themselves. */
    take(id: string): Draft {
      const taken = of(id);
      put(id, emptyDraft);
      return taken;
    },
    /** What could not be sent after all comes back. */
    restore: (id: string, lost: Draft): void => put(id, rejoined(lost, of(id))),
  };
}

/** A chosen picture has an address on this device, which holds its bytes. */
export function forgetPreview(draft: Draft): void {
  const address = localAddressOf(draft);
  if (address) URL.revokeObjectURL(address);
}
