import { itemsOf } from '../../src/app/core/data/people/notification-items';
import type { Draft } from '../documents/documents';
import { Timestamp } from '../documents/values';

/** Refuses the messages and files of a user for an hour. */
export function pauseUser(draft: Draft, userId: string): void {
  const end = Timestamp.at(new Date(draft.now.getTime() + 3_600_000));
  draft.update(`rights/${userId}`, { quietUntil: end });
  // Users can't read their rights. The inbox doesn't show this item, because it has no date.
  draft.set(`${itemsOf(userId)}/pause`, { forgetAt: end });
}
