import { computed, DestroyRef, inject, linkedSignal } from '@angular/core';

import { unsentInput } from '../../../core/tools/unsent-input';
import { emptyDraft, type MessageDraft } from './draft.rules';

type Drafts = ReadonlyMap<string, MessageDraft>;

const storageKey = 'tovalo-drafts';
/** The drafts in the browser's storage. `waitingFiles` has their files. */
const storedDrafts = unsentInput<readonly (readonly [channelId: string, draft: MessageDraft])[]>(storageKey, []);

/** The draft of each conversation. Drafts survive a restart of the app. */
export function draftsTopic(user: () => string) {
  const userId = computed(user);
  const drafts = linkedSignal<string, Drafts>({
    source: userId,
    computation: (id) => new Map(storedDrafts.of(id)),
  });
  const of = (id: string): MessageDraft => drafts().get(id) ?? emptyDraft;

  /** Stores only this draft: another tab may have changed the others. */
  function store(id: string): void {
    const owner = userId();
    if (!owner) return;
    const draft = of(id);
    const all = storedDrafts.of(owner).filter(([other]) => other !== id);
    const next = draft.text || draft.attachment ? [...all, [id, draft] as const] : all;
    storedDrafts.write(owner, next.length > 0 ? next : undefined);
  }
  const show = (id: string, next: MessageDraft): void => drafts.update((all) => new Map(all).set(id, next));

  /** Applies the changes that another tab has made to the stored drafts. */
  function syncFromOtherTab({ key }: StorageEvent): void {
    if (key !== storageKey) return;
    const written = new Map(storedDrafts.of(userId()));
    const contentOf = ({ text, attachment }: MessageDraft): string => `${attachment?.id} ${text}`;
    const theirs = [...new Set([...written.keys(), ...drafts().keys()])]
      .map((id) => [id, written.get(id) ?? emptyDraft] as const)
      .filter(([id, draft]) => contentOf(draft) !== contentOf(of(id)));
    if (theirs.length > 0) drafts.update((all) => new Map([...all, ...theirs]));
  }
  window.addEventListener('storage', syncFromOtherTab);
  inject(DestroyRef).onDestroy(() => window.removeEventListener('storage', syncFromOtherTab));

  return {
    of,
    change(id: string, part: Partial<MessageDraft>): void {
      if (!id) return;
      show(id, { ...of(id), ...part });
      store(id);
    },
    fileIds: computed(() => [...drafts().values()].flatMap(({ attachment }) => (attachment ? [attachment.id] : []))),
    clear: (id: string): void => show(id, emptyDraft),
    /** Call this after `clear` once the text is stored elsewhere: a restart restores it until then. */
    store,
  };
}
