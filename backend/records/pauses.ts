import { itemsOf } from '../../src/app/core/data/people/notification-items';
import type { Draft } from '../documents/documents';
import { Timestamp } from '../documents/values';

const inAnHour = (draft: Draft): Timestamp => Timestamp.at(new Date(draft.now.getTime() + 3_600_000));
// Users can't read their rights. The inbox doesn't show this item, because it has no date.
const noticeOf = (userId: string): string => `${itemsOf(userId)}/pause`;

/** Refuses the messages and files of a user for an hour. */
export function pauseUser(draft: Draft, userId: string): void {
  const end = inAnHour(draft);
  draft.update(`rights/${userId}`, { quietUntil: end });
  draft.set(noticeOf(userId), { forgetAt: end });
}

/** Refuses the files of a user for an hour, but not their texts. */
export function pauseFiles(draft: Draft, userId: string): void {
  const end = inAnHour(draft);
  draft.update(`rights/${userId}`, { noFilesUntil: end });
  draft.set(noticeOf(userId), { forgetAt: end, isForFiles: true });
}
