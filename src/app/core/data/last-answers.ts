import { userCache } from '../tools/user-cache';
import type { StoredDocument } from './document';
import { plain } from './stored-values';

export type LastAnswer = readonly StoredDocument[];

/** Storage key of the id of the user to whom the answers belong. */
const ownerKey = 'answers of';
/** Start of the storage keys. Each answer has its own, so that a page reads only what it asks for. */
const keyPrefix = 'answer ';
/** Some phones store only 2.5 million characters for an app, and unsent text needs room, too. */
const mostText = 1_500_000;
const pauseBeforeSaving = 1000;

/** The collections of the first page, which renders from the device before the server is asked. */
const ofFirstPage = new Set([
  'userClubAccess/clubs',
  'clubAccounts',
  'clubPlayerLeagueMemberships',
  'leagueMembers',
  'leagueMemberAccess/members',
  'leagues',
  'seasons',
  'seasonTransitions',
  'divisions',
  'divisionMembers',
  'rounds',
  'matches',
  'penalties',
]);

/** The list of chats. Its live queries show cached data at once, too, but the first page doesn't wait for it. */
const ofChatList = new Set(['chats', 'chatChannelMemberships', 'chatReadStates']);

/** The collections of the other pages for players, which show cached data only while the server does not respond. */
const ofOtherPages = new Set([
  'messages',
  'users/chatChannelPreferences',
  'userNotifications/items',
  'friendlyMatches',
  'trainingCoaches',
  'trainingGroups',
  'trainingEnrollments',
  'clubYouTubeChannels',
  'clubYouTubeVideos',
]);

/** The collection of a query, or of the document at a path, without the ids in it. */
function collectionOf(name: string): string {
  const path = /^(?:\{"collection":")?([^"]+)/.exec(name)?.[1] ?? '';
  return path
    .split('/')
    .filter((_, index) => index % 2 === 0)
    .join('/');
}

function isCached(name: string): boolean {
  const collection = collectionOf(name);
  // The requests of other players contain their email addresses.
  if (collection === 'clubAccounts/trainingJoinRequests') return name.includes('"userId","=="');
  // Conversations are cached with the numbering of their channel, see `chat-message.reads.ts`.
  if (name.includes('"channelId","=="')) return false;
  return [ofFirstPage, ofChatList, ofOtherPages].some((cached) => cached.has(collection));
}

/** Whether the device has answers of an earlier run. */
export const hasLastAnswers = (): boolean => userCache.readText(ownerKey) !== undefined;

/** The last answer to each query, cached on the device until the user signs out. */
class LastAnswers {
  private owner = '';
  /** Names of the answers that the server has given in this run. */
  private readonly current = new Set<string>();
  /** Changes that are not on the device yet. Undefined deletes an answer. */
  private readonly unsaved = new Map<string, LastAnswer | undefined>();
  private painted: Promise<void> = Promise.resolve();
  private endPainting: (() => void) | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    addEventListener('pagehide', () => this.timer && this.save());
  }

  /** Caches answers for this user from now on, and deletes those of another user. */
  cacheFor(userId: string): void {
    if (userId === this.owner || this.load(userId)) return;
    this.forget();
    this.owner = userId;
    userCache.writeText(ownerKey, userId);
  }

  /**
   * Lets the first page render from cached answers: database calls wait until `close`. Returns false if there are none
   * for this user.
   */
  open(userId: string): boolean {
    if (!this.load(userId)) return false;
    this.painted = new Promise((resolve) => (this.endPainting = resolve));
    return true;
  }

  isOpen = (): boolean => this.endPainting !== undefined;
  whenPainted = (): Promise<void> => this.painted;

  close(): void {
    this.endPainting?.();
    this.endPainting = undefined;
  }

  /** The last answer, of this run or an earlier one. */
  latest(name: string): LastAnswer | undefined {
    if (!this.owner) return undefined;
    return this.unsaved.has(name) ? this.unsaved.get(name) : userCache.read<LastAnswer>(keyPrefix + name);
  }

  /** The answer of an earlier run, until this run has one. */
  of(name: string): LastAnswer | undefined {
    return this.current.has(name) ? undefined : this.latest(name);
  }

  /** The cached answer that a live query shows at once. */
  forLiveQuery(name: string): LastAnswer | undefined {
    return ofChatList.has(collectionOf(name)) ? this.of(name) : this.forFirstPage(name);
  }

  /** As `of`, but only for data of the first page. If none is cached, database calls no longer wait for that page. */
  private forFirstPage(name: string): LastAnswer | undefined {
    if (!ofFirstPage.has(collectionOf(name))) return undefined;
    const last = this.of(name);
    if (!last) this.close();
    return last;
  }

  /** Returns the cached answer while the first page renders. Without one, or later, asks the database. */
  async orElse(name: string, ask: () => Promise<LastAnswer>): Promise<LastAnswer> {
    const last = this.isOpen() ? this.forFirstPage(name) : undefined;
    if (last) return last;
    const { owner } = this;
    const answer = await ask();
    if (owner === this.owner) this.write(name, answer);
    return answer;
  }

  /** Without an answer, deletes the last one: the user may no longer read it. */
  write(name: string, answer: LastAnswer | undefined): void {
    if (!this.owner || !isCached(name)) return;
    this.current.add(name);
    this.unsaved.set(name, answer);
    this.timer ??= setTimeout(() => this.save(), pauseBeforeSaving);
  }

  forget(): void {
    this.clear();
    this.owner = '';
    this.close();
    userCache.forget();
  }

  /** Deletes the cached data of a club or league, whose id is part of their names. */
  forgetAbout(id: string): void {
    for (const name of [...this.unsaved.keys()]) if (name.includes(id)) this.unsaved.delete(name);
    for (const name of userCache.names()) {
      if (name !== ownerKey && name.includes(id)) userCache.remove(name);
    }
  }

  private clear(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.current.clear();
    this.unsaved.clear();
  }

  private load(userId: string): boolean {
    if (userCache.readText(ownerKey) !== userId) return false;
    this.clear();
    this.owner = userId;
    return true;
  }

  private save(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    // In another tab, the user may have signed out.
    if (userCache.readText(ownerKey) === this.owner) {
      for (const [name, answer] of this.unsaved) userCache.write(keyPrefix + name, answer && plain(answer));
      this.makeRoom();
    }
    this.unsaved.clear();
  }

  /** Deletes answers until the others fit: first those that this run has not needed, then the largest. */
  private makeRoom(): void {
    const cached = userCache
      .names()
      .filter((name) => name.startsWith(keyPrefix))
      .map((name) => ({
        name,
        length: name.length + (userCache.readText(name)?.length ?? 0),
        isCurrent: this.current.has(name.slice(keyPrefix.length)),
      }))
      .sort((a, b) => Number(a.isCurrent) - Number(b.isCurrent) || b.length - a.length);
    let length = cached.reduce((sum, answer) => sum + answer.length, 0);
    for (const answer of cached) {
      if (length <= mostText) return;
      length -= answer.length;
      userCache.remove(answer.name);
    }
  }
}

export const lastAnswers = new LastAnswers();
