import { computed, DestroyRef, inject, linkedSignal, type Signal } from '@angular/core';

import { CurrentUserService } from '../../../core/session/current-user.service';
import { keptForUser } from '../../../core/tools/kept-for-user';
import { emptyDraft, localAddressOf, rejoined, type Draft } from './draft.rules';

type Drafts = ReadonlyMap<string, Draft>;

const keptKey = 'tovalo-drafts';
/** All but a chosen file, which only this run of the app has. */
const kept = keptForUser<readonly (readonly [channelId: string, draft: Draft])[]>(keptKey, []);

export type DraftsTopic = ReturnType<typeof draftsTopic>;

/** What is being written, in each conversation apart: nothing ever goes to another one, and it is there after a new start. */
export function draftsTopic(channelId: Signal<string>) {
  const { currentUser } = inject(CurrentUserService);
  const userId = computed(() => currentUser()?.id);
  const drafts = linkedSignal<string | undefined, Drafts>({
    source: userId,
    computation: (id) => new Map(kept.of(id)),
  });
  /** Sent by the user, and not yet in other hands. */
  const taken = linkedSignal<string | undefined, Drafts>({ source: userId, computation: () => new Map() });
  const of = (id: string): Draft => drafts().get(id) ?? emptyDraft;

  /** With what is on its way: should the app be closed now, it is there again. */
  const held = (id: string): Draft => rejoined(taken().get(id) ?? emptyDraft, of(id));

  /** Only this conversation: another tab may be writing in the others. */
  function keep(id: string): void {
    const owner = userId();
    if (!owner) return;
    const { attachment: _, ...draft } = held(id);
    const all = kept.of(owner).filter(([other]) => other !== id);
    const next = draft.text ? [...all, [id, draft] as const] : all;
    kept.keep(owner, next.length > 0 ? next : undefined);
  }
  function put(id: string, next: Draft): void {
    drafts.update((all) => new Map(all).set(id, next));
    keep(id);
  }
  function letGo(id: string): void {
    taken.update((all) => new Map([...all].filter(([one]) => one !== id)));
    keep(id);
  }

  /** What was written in another tab goes on in this one, also while this one sends something. */
  function takeOver({ key }: StorageEvent): void {
    if (key !== keptKey) return;
    const written = new Map(kept.of(userId()));
    const changed = [...new Set([...written.keys(), ...drafts().keys()])].filter(
      (id) => (written.get(id) ?? emptyDraft).text !== held(id).text,
    );
    if (changed.length === 0) return;
    const theirs = changed.map(
      (id) => [id, { ...(written.get(id) ?? emptyDraft), attachment: of(id).attachment }] as const,
    );
    drafts.update((all) => new Map([...all, ...theirs]));
  }
  window.addEventListener('storage', takeOver);
  inject(DestroyRef).onDestroy(() => window.removeEventListener('storage', takeOver));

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
      const draft = of(id);
      taken.update((all) => new Map(all).set(id, draft));
      put(id, emptyDraft);
      return draft;
    },
    /** Somebody else keeps it from now on. */
    letGo,
    /** What could not be sent after all comes back. */
    restore(id: string, lost: Draft): void {
      letGo(id);
      put(id, rejoined(lost, of(id)));
    },
  };
}

/** A chosen picture has an address on this device, which holds its bytes. */
export function forgetPreview(draft: Draft): void {
  const address = localAddressOf(draft);
  if (address) URL.revokeObjectURL(address);
}
