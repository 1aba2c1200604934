import { computed, DestroyRef, inject, linkedSignal, type Signal } from '@angular/core';

import { CurrentUserService } from '../../../core/session/current-user.service';
import { unsentInput } from '../../../core/tools/unsent-input';
import { emptyDraft, localAddressOf, type Draft } from './draft.rules';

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
  const of = (id: string): Draft => drafts().get(id) ?? emptyDraft;

  /** Stores only this draft: another tab may have changed the others. */
  function store(id: string): void {
    const owner = userId();
    if (!owner) return;
    const { attachment, ...draft } = { ...of(id), lostFile: undefined };
    const kept = attachment ? { ...draft, lostFile: attachment.shown.name } : draft;
    const all = storedDrafts.of(owner).filter(([other]) => other !== id);
    const next = kept.text || kept.lostFile ? [...all, [id, kept] as const] : all;
    storedDrafts.write(owner, next.length > 0 ? next : undefined);
  }
  function show(id: string, next: Draft): void {
    const previous = of(id);
    if (previous.attachment !== next.attachment) forgetPreview(previous);
    drafts.update((all) => new Map(all).set(id, next));
  }

  /** Applies the changes that another tab has made to the stored drafts. */
  function syncFromOtherTab({ key }: StorageEvent): void {
    if (key !== storageKey) return;
    const written = new Map(storedDrafts.of(userId()));
    const changed = [...new Set([...written.keys(), ...drafts().keys()])].filter(
      (id) => (written.get(id) ?? emptyDraft).text !== of(id).text,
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
    show(id, { ...of(id), ...part });
    store(id);
  }

  return {
    of,
    draft: computed(() => of(channelId())),
    change,
    holdsFile: computed(() => [...drafts().values()].some(({ attachment }) => attachment !== undefined)),
    clear: (id: string): void => show(id, emptyDraft),
    /** Call this after `clear` once the text is stored elsewhere: a restart restores it until then. */
    store,
  };
}

/** Frees the memory of a selected image. */
function forgetPreview(draft: Draft): void {
  const address = localAddressOf(draft);
  if (address) URL.revokeObjectURL(address);
}
