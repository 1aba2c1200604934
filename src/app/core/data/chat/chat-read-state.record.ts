import { splitPairId } from '../collections';
import type { StoredFields } from '../document';
import { instant, longAgo, numbers, optionalCount, optionalText, text } from '../stored-values';
import type { ReadProgress } from './read-progress.rules';

export interface ChatReadState extends ReadProgress {
  readonly schemaVersion: 2;
  readonly leagueId: string;
  readonly channelId: string;
  readonly userId: string;
  readonly counterEpoch: string;
  readonly lastReadMessageId?: string;
  readonly lastReadMessageAt?: string;
  readonly lastReadAt?: string;
  readonly updatedAt: string;
}

/** How far a user has read a channel on this device. */
export type ChatReadMark = Pick<
  ChatReadState,
  'leagueId' | 'channelId' | 'userId' | 'counterEpoch' | 'readCount' | 'lastReadMessageId' | 'lastReadMessageAt'
>;

export const mapChatReadState = (id: string, stored: StoredFields): ChatReadState => ({
  schemaVersion: 2,
  leagueId: text(stored['leagueId']),
  channelId: text(stored['channelId'], splitPairId(id)[0]),
  userId: text(stored['userId']),
  counterEpoch: text(stored['counterEpoch']),
  readCount: optionalCount(stored['readCount']) ?? 0,
  ownSequences: numbers(stored['ownSequences']),
  lastReadMessageId: optionalText(stored['lastReadMessageId']),
  lastReadMessageAt: instant(stored['lastReadMessageAt']),
  lastReadAt: instant(stored['lastReadAt']),
  updatedAt: instant(stored['updatedAt']) ?? longAgo,
});
