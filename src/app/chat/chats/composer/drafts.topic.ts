import { computed, DestroyRef, effect, EnvironmentInjector, inject, linkedSignal, type Signal } from '@angular/core';

import { CurrentUserService } from '../../../core/session/current-user.service';
import { keptForUser } from '../../../core/tools/kept-for-user';
import { emptyDraft, localAddressOf, rejoined, type Draft } from './draft.rules';

type Drafts = ReadonlyMap<string, Draft>;

/** All but a chosen file, which only this run of the app has. */
const kept = keptForUser<readonly (readonly [channelId: string, draft: Draft])[]>('tovalo-drafts', []);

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
  const put = (id: string, next: Draft): void => drafts.update((all) => new Map(all).set(id, next));
  const letGo = (id: string): void => taken.update((all) => new Map([...all].filter(([one]) => one !== id)));

  const keep = () => {
    const [owner, sent, written] = [userId(), taken(), drafts()];
    const all = [...new Set([...sent.keys(), ...written.keys()])].flatMap((id) => {
      const draft = rejoined(sent.get(id) ?? emptyDraft, written.get(id) ?? emptyDraft);
      return draft.text ? [[id, { ...draft, attachment: undefined }] as const] : [];
    });
    if (owner) kept.keep(owner, all.length > 0 ? all : undefined);
  };
  // The app's injector keeps it awake on a hidden page, to which lost words may come back.
  const keeper = effect(keep, { injector: inject(EnvironmentInjector), manualCleanup: true });
  inject(DestroyRef).onDestroy(() => keeper.destroy());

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
