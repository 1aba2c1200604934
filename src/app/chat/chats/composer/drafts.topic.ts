import { computed, DestroyRef, inject, linkedSignal, type Signal } from '@angular/core';

import { CurrentUserService } from '../../../core/session/current-user.service';
import { unsentInput } from '../../../core/tools/unsent-input';
import { emptyDraft, localAddressOf, rejoined, type Draft } from './draft.rules';

type Drafts = ReadonlyMap<string, Draft>;

const storageKey = 'tovalo-drafts';
/** The drafts in the browser's storage. They have only the names of files, because those can't be stored there. */
const storedDrafts = unsentInput<readonly (readonly [channelId: string, draft: Draft])[]>(storageKey, []);

export type DraftsTopic = ReturnType<typeof draftsTopic>;

/** The draft of each conversation. Drafts survive a restart of the app. */
export function draftsTopic(channelId: Signal<string>) {
  const { currentUser } = inject(CurrentUserService);
  const userId = computed(() => currentUser()?.id);
  const drafts = linkedSignal<string | undefined, Drafts>({
    source: userId,
    computation: (id) => new Map(storedDrafts.of(id)),
  });
  /** Drafts that are being sent, until the device or the server has stored the message. */
  const sending = linkedSignal<string | undefined, Drafts>({ source: userId, computation: () => new Map() });
  const of = (id: string): Draft => drafts().get(id) ?? emptyDraft;

  /** Includes the text that is being sent, to restore it if the app is closed now. */
  const withSending = (id: string): Draft => rejoined(sending().get(id) ?? emptyDraft, of(id));

  /** Stores only this draft: another tab may have changed the others. */
  function store(id: string): void {
    const owner = userId();
    if (!owner) return;
    const { attachment, ...draft } = { ...withSending(id), lostFile: undefined };
    const kept = attachment ? { ...draft, lostFile: attachment.shown.name } : draft;
    const all = storedDrafts.of(owner).filter(([other]) => other !== id);
    const next = kept.text || kept.lostFile ? [...all, [id, kept] as const] : all;
    storedDrafts.write(owner, next.length > 0 ? next : undefined);
  }
  function put(id: string, next: Draft): void {
    drafts.update((all) => new Map(all).set(id, next));
    store(id);
  }
  function release(id: string, sent: Draft): void {
    if (sending().get(id) !== sent) return;
    sending.update((all) => new Map([...all].filter(([one]) => one !== id)));
    store(id);
  }

  /** Applies the changes that another tab has made to the stored drafts. */
  function syncFromOtherTab({ key }: StorageEvent): void {
    if (key !== storageKey) return;
    const written = new Map(storedDrafts.of(userId()));
    const changed = [...new Set([...written.keys(), ...drafts().keys()])].filter(
      (id) => (written.get(id) ?? emptyDraft).text !== withSending(id).text,
    );
    if (changed.length === 0) return;
    const theirs = changed.map(
      (id) => [id, { ...(written.get(id) ?? emptyDraft), attachment: of(id).attachment, lostFile: undefined }] as const,
    );
    drafts.update((all) => new Map([...all, ...theirs]));
  }
  window.addEventListener('storage', syncFromOtherTab);
  inject(DestroyRef).onDestroy(() => window.removeEventListener('storage', syncFromOtherTab));

  function change(part: Partial<Draft>): void {
    const id = channelId();
    if (!id) return;
    const [previous, next] = [of(id), { ...of(id), ...part }];
    if (previous.attachment !== next.attachment) forgetPreview(previous);
    put(id, next);
  }

  return {
    of,
    draft: computed(() => of(channelId())),
    change,
    holdsFile: computed(() => [...drafts().values()].some(({ attachment }) => attachment !== undefined)),
    /** Returns the draft for sending, and clears the field. */
    take(id: string): Draft {
      const draft = of(id);
      sending.update((all) => new Map(all).set(id, draft));
      put(id, emptyDraft);
      return draft;
    },
    /** Forgets a draft that is being sent. Call this once the device or the server has stored the message. */
    release,
    /** Puts a draft that could not be sent back into the field. */
    restore(id: string, lost: Draft): void {
      release(id, lost);
      put(id, rejoined(lost, of(id)));
    },
  };
}

/** Frees the memory of a selected image. */
export function forgetPreview(draft: Draft): void {
  const address = localAddressOf(draft);
  if (address) URL.revokeObjectURL(address);
}
