import type { StoredFields } from '../document';
import { numbers, optionalCount } from '../stored-values';

/** How far a user has read a channel. */
export interface ReadProgress {
  /** All messages up to this number are read. */
  readonly readCount: number;
  /** The numbers of own messages that come after an unread one. They don't count as unread. */
  readonly ownSequences?: readonly number[];
}

/** Reads a stored read state. With another numbering, it belongs to an earlier channel with the same id. */
export const progressIn = (state: StoredFields | undefined, counterEpoch: string): ReadProgress =>
  state?.['counterEpoch'] === counterEpoch
    ? { readCount: optionalCount(state['readCount']) ?? 0, ownSequences: numbers(state['ownSequences']) }
    : { readCount: 0 };

/** Adds own messages. The messages that others have sent before them stay unread. */
export function withOwnMessages(
  { readCount, ownSequences = [] }: ReadProgress,
  added: readonly number[],
): Required<ReadProgress> {
  const own = new Set([...ownSequences, ...added].filter((sequence) => sequence > readCount));
  let read = readCount;
  while (own.delete(read + 1)) read += 1;
  return { readCount: read, ownSequences: [...own] };
}

export const unreadAmong = (messageCount: number, progress: ReadProgress): number => {
  const { readCount, ownSequences } = withOwnMessages(progress, []);
  return Math.max(0, messageCount - readCount - ownSequences.length);
};
