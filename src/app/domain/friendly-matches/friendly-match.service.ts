import { computed, inject, Injectable, untracked } from '@angular/core';
import { fileRefusals } from '../../core/files/file-refusals.texts';
import { Refusal } from '../../core/connection/refusal';

import { failureText } from '../../core/connection/failure-text';
import { CurrentUserService } from '../../core/session/current-user.service';
import { collectionNames } from '../../core/data/collections';
import type { DocumentQuery, StoredDocument } from '../../core/data/document';
import { DocumentStore } from '../../core/data/document-store';
import {
  mapFriendlyMatch,
  mapFriendlyMatchNotification,
  type FriendlyMatch,
  type FriendlyMatchCapacity,
  type FriendlyMatchLevel,
  type FriendlyMatchNotification,
  type FriendlyMatchType,
} from '../../core/data/matches/friendly-match.record';
import { latestNotificationItems } from '../../core/data/people/notification-items';
import { whenKnown, type Answer } from '../../core/data/live-records';
import { matching } from '../../core/data/record-reader';
import { text } from '../../core/data/stored-values';
import type { StoredFileRef } from '../../core/files/firebase-storage.service';
import { injectFileStorage } from '../../core/files/lazy-file-storage';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { mayHaveHappened } from '../../core/connection/failure.rules';
import { answerField, callServerFunction } from '../../core/connection/server-functions';
import { clock } from '../../core/tools/clock';
import { localDate } from '../../core/tools/calendar.rules';
import { uniqueId } from '../../core/tools/unique-id';
import { clockText } from '../../core/language/date-format';
import { byField, latestFirst, timeOf } from '../../core/language/text-order';
import { keyedCell, liveForUser, replacePart, setKey } from '../../core/data/loaded/live-for-user';
import { isAccessRefused, loadStates } from '../../core/data/loaded/load-states';

type FriendlyMatchLoadState = 'idle' | 'loading' | 'loaded' | 'error' | 'missing';

export interface FriendlyMatchCreateInput {
  readonly leagueId: string;
  /** The channels in which the match is announced. */
  readonly channelIds: readonly string[];
  readonly startsAt: string;
  readonly capacity: FriendlyMatchCapacity;
  readonly level: FriendlyMatchLevel;
  readonly type: FriendlyMatchType;
  /** Only events have a description and a picture. */
  readonly description?: string;
  readonly eventImageFile?: File;
}

/** The message that announces a new match. */
export interface FriendlyMatchAnnouncement {
  readonly channelId: string;
  readonly messageId: string;
}

/** In local time, without a time zone: "2030-05-04T19:00". */
const localMoment = (start: Date): string => `${localDate(start)}T${clockText(start)}`;

const retryDelays = [250, 750, 2000, 5000];

/** Latest start first, so that the limit only drops old matches. */
const latestMatchesOf = (leagueId: string): DocumentQuery => ({
  ...matching(collectionNames.friendlyMatches, { leagueId }),
  orderBy: [['startsAt', 'desc']],
  limit: 60,
});

/** Whether the server cancels the match when these channels are deleted. */
const isCancelledWith =
  (channelIds: readonly string[]) =>
  ({ status, startsAt, publications }: FriendlyMatch): boolean =>
    status !== 'cancelled' &&
    timeOf(startsAt) > clock.now().getTime() &&
    publications.every(({ channelId }) => channelIds.includes(channelId));

const listenerKeyOf = (matchId: string): string => `match ${matchId}`;

/** Friendly matches and events. Server functions write them, listeners keep them up to date. */
@Injectable({ providedIn: 'root' })
export class FriendlyMatchService {
  private readonly store = inject(DocumentStore);
  private readonly auth = inject(FirebaseAuthService);
  private readonly files = injectFileStorage();
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly userId = (): string => untracked(this.currentUser)?.id.trim() ?? '';

  private readonly live = liveForUser();
  private readonly leagueLoads = loadStates((error) =>
    failureText(error, 'Não foi possível carregar os jogos amigáveis.'),
  );
  private readonly matchesById = keyedCell<FriendlyMatch>();
  private readonly notificationsByUser = keyedCell<readonly FriendlyMatchNotification[]>();
  private readonly matchLoadStates = keyedCell<FriendlyMatchLoadState>();
  private readonly retriesByMatch = keyedCell<number>();

  /** A request without a response may have succeeded: retrying the same plan reuses its id, to publish it only once. */
  private unanswered:
    { readonly plan: string; readonly requestId: string; readonly image: StoredFileRef | undefined } | undefined;

  readonly matches = computed(() => [...this.matchesById().values()]);

  readonly isLeagueLoading = (leagueId: string): boolean => this.leagueLoads.stateOf(leagueId) === 'loading'; // no page calls this
  readonly getLeagueError = (leagueId: string): string | null => this.leagueLoads.errorOf(leagueId); // no page calls this
  readonly answerForLeague = (leagueId: string): Answer<readonly FriendlyMatch[]> => {
    const held = this.getMatchesForLeague(leagueId);
    return held.length > 0 ? held : whenKnown(this.leagueLoads.answerOf(leagueId), () => held);
  };

  ensureLeagueSubscription(leagueId: string): void {
    const id = leagueId.trim();
    const key = `matches of ${id}`;
    if (!id || this.live.follows(key)) return;
    this.leagueLoads.started(id);
    this.live.follow(
      key,
      this.live.records(latestMatchesOf(id), mapFriendlyMatch),
      (matches) => {
        // The league's answer has only its latest matches. Keep older ones that have a listener of their own.
        const isOfAnswer = (held: FriendlyMatch) => held.leagueId === id && !this.live.follows(listenerKeyOf(held.id));
        replacePart(this.matchesById, isOfAnswer, matches);
        this.leagueLoads.loaded(id);
      },
      // A shared channel can belong to a league that the user may not read: show no matches there.
      (error) => (isAccessRefused(error) ? this.leagueLoads.loaded(id) : this.leagueLoads.failed(id, error)),
    );
  }

  ensureUserNotificationsSubscription(userId: string): void {
    const id = userId.trim();
    if (!id) return;
    const found = (notifications: readonly FriendlyMatchNotification[]) =>
      setKey(this.notificationsByUser, id, notifications);
    this.live.follow(
      `notifications of ${id}`,
      this.live.records(latestNotificationItems(id), mapFriendlyMatchNotification),
      found,
      () => found([]),
    );
  }

  getNotificationsForUser(userId: string): FriendlyMatchNotification[] {
    return [...(this.notificationsByUser().get(userId) ?? [])].sort(latestFirst('createdAt'));
  }

  /** Listens to single matches, such as one that a message announces. */
  ensureMatchSubscriptions(matchIds: readonly string[]): void {
    for (const id of matchIds) this.followMatch(id.trim());
  }

  retryMatchSubscription(matchId: string): void {
    const id = matchId.trim();
    if (!id) return;
    this.live.unfollow(listenerKeyOf(id));
    setKey(this.retriesByMatch, id, 0);
    this.followMatch(id);
  }

  getMatch(matchId: string): FriendlyMatch | null {
    return this.matchesById().get(matchId.trim()) ?? null;
  }

  getMatchLoadState(matchId: string): FriendlyMatchLoadState {
    const id = matchId.trim();
    if (!id) return 'missing';
    return this.matchesById().has(id) ? 'loaded' : (this.matchLoadStates().get(id) ?? 'idle');
  }

  getMatchesForLeague(leagueId: string): FriendlyMatch[] {
    return this.matches()
      .filter((match) => match.leagueId === leagueId)
      .sort(byField('startsAt'));
  }

  getClosedUpcomingMatchesForUser(leagueId: string, userId: string): FriendlyMatch[] {
    return this.getUpcomingMatchesForUser(leagueId, userId, 'closed');
  }

  getUpcomingMatchesForUser(leagueId: string, userId: string, wanted: FriendlyMatch['status']): FriendlyMatch[] {
    const now = clock.now().getTime();
    return this.getMatchesForLeague(leagueId).filter(
      ({ status, participantUserIds, startsAt }) =>
        status === wanted && participantUserIds.includes(userId) && timeOf(startsAt) >= now,
    );
  }

  async createFriendlyMatch({
    eventImageFile: file,
    ...match
  }: FriendlyMatchCreateInput): Promise<FriendlyMatchAnnouncement> {
    const plan = JSON.stringify([this.userId(), match, file && [file.name, file.size, file.lastModified]]);
    const last = this.unanswered?.plan === plan ? this.unanswered : undefined;
    const image =
      last?.image ?? (match.type === 'event' && file ? await this.uploadImage(match.leagueId, file) : undefined);
    const request = { plan, image, requestId: last?.requestId ?? uniqueId() };
    this.unanswered = undefined;
    try {
      const answer = await callServerFunction('createFriendlyMatch', {
        ...match,
        localStart: localMoment(new Date(match.startsAt)),
        imageUrl: image?.url,
        imageStoragePath: image?.storagePath,
        requestId: request.requestId,
      });
      return { channelId: text(answerField(answer, 'channelId')), messageId: text(answerField(answer, 'messageId')) };
    } catch (error) {
      if (mayHaveHappened(error)) this.unanswered = request;
      else if (image)
        await (await this.files()).deleteFriendlyMatchEventImage(image.storagePath).catch(() => undefined);
      throw error;
    }
  }

  /** Joins or leaves the match. `joins` is the action that the user has confirmed, if the app has asked. */
  async toggleParticipation(matchId: string, joins = !this.isParticipant(matchId)): Promise<void> {
    await callServerFunction('toggleFriendlyMatchParticipation', { friendlyMatchId: matchId, joins });
    this.retryMatchSubscription(matchId);
  }

  /** The league's matches that the server cancels when these channels are deleted. */
  getMatchesOnlyIn(leagueId: string, channelIds: readonly string[]): FriendlyMatch[] {
    return this.getMatchesForLeague(leagueId).filter(isCancelledWith(channelIds));
  }

  /** The matches of all leagues that the server cancels when the channel is deleted. */
  async findMatchesOnlyIn(announcedIn: string): Promise<readonly FriendlyMatch[]> {
    // Search the messages: the league of a match may have stopped sharing the channel since.
    const announcements = await this.store.find(
      matching(collectionNames.messages, { channelId: announcedIn, systemKind: 'open_match_created' }),
    );
    const ids = announcements.map(({ fields }) => text(fields['friendlyMatchId'])).filter(Boolean);
    const found = await this.store.readAll(ids.map((id) => `${collectionNames.friendlyMatches}/${id}`));
    return found
      .flatMap((document) => mapFriendlyMatch(document.id, document.fields) ?? [])
      .filter(isCancelledWith([announcedIn]));
  }

  async cancelFriendlyMatch(matchId: string): Promise<void> {
    await callServerFunction('cancelFriendlyMatch', { friendlyMatchId: matchId });
  }

  private isParticipant(matchId: string): boolean {
    return untracked(() => this.getMatch(matchId))?.participantUserIds.includes(this.userId()) ?? false;
  }

  private async uploadImage(leagueId: string, file: File): Promise<StoredFileRef> {
    const uploadedByUserId = this.userId();
    if (!uploadedByUserId) throw new Refusal(fileRefusals, 'signedOut');
    return (await this.files()).uploadFriendlyMatchEventImage({ leagueId, file, uploadedByUserId });
  }

  private followMatch(id: string): void {
    const key = listenerKeyOf(id);
    if (!id || this.live.follows(key)) return;
    setKey(this.matchLoadStates, id, 'loading');
    const userId = this.userId();
    // Right after the sign-in, wait for both the profile and the Firebase user, which arrive in any order.
    const isArriving = !userId || this.auth.getCurrentFirebaseUser()?.uid !== userId;
    if (isArriving && this.auth.isConfigured()) return this.retryMatchLater(id);
    this.live.follow<[StoredDocument | undefined, boolean]>(
      key,
      (found, failed) => this.store.listenToDocument(`${collectionNames.friendlyMatches}/${id}`, found, failed),
      (document, fromCache) => {
        if (!fromCache) setKey(this.retriesByMatch, id, 0);
        // A match that is missing in the cache may exist on the server.
        if (!document && fromCache) return setKey(this.matchLoadStates, id, 'loading');
        const match = document && mapFriendlyMatch(id, document.fields);
        replacePart(this.matchesById, (held) => held.id === id, match ? [match] : []);
        setKey(this.matchLoadStates, id, match ? 'loaded' : document ? 'error' : 'missing');
      },
      () => {
        setKey(this.matchLoadStates, id, 'error');
        this.retryMatchLater(id);
      },
    );
  }

  private retryMatchLater(id: string): void {
    const retries = untracked(this.retriesByMatch).get(id) ?? 0;
    const delay = retryDelays[retries];
    if (delay === undefined) return;
    setKey(this.retriesByMatch, id, retries + 1);
    const key = listenerKeyOf(id);
    this.live.follow(
      key,
      (isTime) => {
        const timer = setTimeout(isTime, delay);
        return () => clearTimeout(timer);
      },
      () => {
        this.live.unfollow(key);
        this.followMatch(id);
      },
    );
  }
}
