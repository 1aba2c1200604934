import { computed } from '@angular/core';

import { keptDrafts } from '../../../core/session/kept-input';
import { emptyDraft, type MessageDraft } from './draft.rules';

/** The draft of each conversation. Drafts survive a restart of the app, but not a sign-out. */
export function draftsTopic() {
  const drafts = keptDrafts<MessageDraft>('message');
  const of = (id: string): MessageDraft => drafts.all().get(id) ?? emptyDraft;

  return {
    of,
    change(id: string, part: Partial<MessageDraft>): void {
      if (!id) return;
      const draft = { ...of(id), ...part };
      drafts.put(id, draft);
      if (!draft.text && !draft.attachment) drafts.forgetOnDevice(id);
    },
    fileIds: computed(() =>
      [...drafts.all().values()].flatMap(({ attachment }) => (attachment ? [attachment.id] : [])),
    ),
    /** Empties the field. A restart restores the draft until the next `change`. */
    clear: (id: string): void => drafts.show(id, undefined),
  };
}
