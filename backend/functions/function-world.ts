import type { KnownAccount, NewAccount } from '../accounts/account-world';
import type { DocumentReader, Draft } from '../documents/documents';
import type { Fields } from '../documents/values';

export interface ChannelVideo extends Fields {
  readonly youtubeVideoId: string;
  readonly broadcastState: 'live' | 'upcoming' | 'completed' | 'recorded';
}

/** A channel as YouTube tells it, with its latest videos. */
export interface YouTubeChannel {
  readonly channelId: string;
  readonly uploadsPlaylistId: string;
  readonly channelTitle: string;
  readonly channelHandle: string;
  readonly channelThumbnailUrl: string;
  readonly videos: readonly ChannelVideo[];
}

/**
 * What functions need of the place where they run: the local backend, or the hosted project. There a function runs again
 * until all that it asks for has been read, so it must ask the same each time: ids come from `draft.newId()`, searches
 * name their fields, and all questions stand before the first judgement.
 */
export interface FunctionWorld {
  readonly documents: DocumentReader;
  readonly accounts: {
    get(uid: string): KnownAccount | undefined;
    findByEmail(email: string): KnownAccount | undefined;
    create(account: NewAccount): KnownAccount;
  };
  /** All that is written in here is stored as a whole, with the records that follow from it. */
  serve<T>(work: (draft: Draft) => T): T;
  /** Signs its bearer in as this user. */
  customToken(uid: string): string;
  /** What YouTube tells of a channel. `page` is its address there, `origin` that of the app. */
  readChannel(page: string, origin: string): YouTubeChannel;
}
