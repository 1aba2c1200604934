import type { KnownAccount, NewAccount } from '../accounts/account-world';
import type { DocumentReader, Draft } from '../documents/documents';
import type { Fields } from '../documents/values';

export interface ChannelVideo extends Fields {
  readonly youtubeVideoId: string;
  readonly broadcastState: 'live' | 'upcoming' | 'completed' | 'recorded';
}

export interface YouTubeChannel {
  readonly channelId: string;
  readonly uploadsPlaylistId: string;
  readonly channelTitle: string;
  readonly channelHandle: string;
  readonly channelThumbnailUrl: string;
  readonly videos: readonly ChannelVideo[];
}

/**
 * What functions need from their environment, the local backend or the hosted project. The hosted project repeats a
 * function until all documents that it reads are loaded. So take ids from `draft.newId()` (the same in each run), use
 * queries instead of reading whole collections, and do all reads before the first check.
 */
export interface FunctionWorld {
  readonly documents: DocumentReader;
  readonly accounts: {
    get(uid: string): KnownAccount | undefined;
    findByEmail(email: string): KnownAccount | undefined;
    create(account: NewAccount): KnownAccount;
  };
  /** Runs a transaction, which also stores the derived rows. */
  serve<T>(work: (draft: Draft) => T): T;
  /** Creates a token that signs in as this user. */
  customToken(uid: string): string;
  /** Loads a YouTube channel. `page` is its path on YouTube, `origin` the app's own. */
  readChannel(page: string, origin: string): YouTubeChannel;
}
