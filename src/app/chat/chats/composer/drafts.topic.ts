import { computed, type Signal } from '@angular/core';

import type { ChatAttachment, ChatMessage, ChatMessageMention } from '../../../core/data/chat/chat-message.record';
import { cellOfUser } from '../../../core/session/cell-of-user';
import { keepDraftsForNextStart, keptDrafts } from './kept-drafts';

export interface DraftAttachment {
  /** How it is shown until it is sent; a picture has an address on this device only. */
  readonly shown: ChatAttachment;
  readonly file: File;
}

export interface Draft {
  readonly text: string;
  readonly mentions: readonly ChatMessageMention[];
  readonly mentionAll: boolean;
  readonly reply?: ChatMessage;
  readonly attachment?: DraftAttachment;
}

const emptyDraft: Draft = { text: '', mentions: [], mentionAll: false };

const localAddressOf = (draft: Draft | undefined): string | undefined => {
  const url = draft?.attachment?.shown.url;
  return url?.startsWith('blob:') ? url : undefined;
};

export type DraftsTopic = ReturnType<typeof draftsTopic>;

/** What is being written, in each conversation apart: nothing ever goes to another one. */
export function draftsTopic(channelId: Signal<string>) {
  const drafts = cellOfUser<ReadonlyMap<string, Draft>>(keptDrafts());
  keepDraftsForNextStart(drafts);
  const of = (id: string): Draft => drafts().get(id) ?? emptyDraft;

  function put(id: string, next: Draft): void {
    const held = localAddressOf(drafts().get(id));
    if (held && held !== localAddressOf(next)) URL.revokeObjectURL(held);
    drafts.update((all) => new Map(all).set(id, next));
  }

  return {
    draft: computed(() => of(channelId())),
    change(part: Partial<Draft>, id = channelId()): void {
      if (id) put(id, { ...of(id), ...part });
    },
    clear: (id: string): void => put(id, emptyDraft),
    /** What could not be sent after all comes back, before anything that was written since. */
    restore(id: string, { text, ...lost }: Draft): void {
      const now = of(id);
      put(id, { ...lost, ...now, text: [text, now.text].filter(Boolean).join('\n'), reply: now.reply ?? lost.reply });
    },
  };
}
