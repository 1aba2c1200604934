import { computed, inject, Injectable, untracked } from '@angular/core';
import { fileRefusals } from '../../core/files/file-refusals.texts';
import { Refusal } from '../../core/connection/refusal';

import { failureText } from '../../core/connection/failure-text';
import { CurrentUserService } from '../../core/session/current-user.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { collectionNames } from '../../core/data/collections';
import { nameOf, type DocumentQuery } from '../../core/data/document';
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
import { failureOf, known, whenKnown, type Answer } from '../../core/data/live-records';
import { distinctIds, matching } from '../../core/data/record-reader';
import { text } from '../../core/data/stored-values';
import type { StoredFileRef } from '../../core/files/firebase-storage.service';
import { injectFileStorage } from '../../core/files/lazy-file-storage';
import { isAccessRefused, mayHaveHappened } from '../../core/connection/failure.rules';
import { expectRefusals } from '../../core/connection/late-rows';
import { pausesOf } from '../../core/connection/retries';
import { answerField, callServerFunction } from '../../core/connection/server-functions';
import { clock } from '../../core/tools/clock';
import { localDate } from '../../core/tools/calendar.rules';
import { uniqueId } from '../../core/tools/unique-id';
import { clockText } from '../../core/language/date-format';
import { byField, latestFirst, timeOf } from '../../core/language/text-order';
import { liveByKey, loadStateOf } from '../../core/data/loaded/live-by-key';
import { loadRefusals } from '../../core/data/loaded/load-refusals.texts';
import { preferredLanguage } from '../../core/language/preferred-language';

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
  /** The same for all attempts to create this match, also after a restart of the app. */
  readonly requestId?: string;
}

/** The message that announces a new match. */
export interface FriendlyMatchAnnouncement {
  readonly channelId: string;
  readonly messageId: string;
}

/** In local time, without a time zone: "2030-05-04T19:00". */
const localMoment = (start: Date): string => `${localDate(start)}T${clockText(start)}`;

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

/** Friendly matches and events. Server functions write them, listeners keep them up to date. */
@Injectable({ providedIn: 'root' })
export class FriendlyMatchService {
  private readonly store = inject(DocumentStore);
  private readonly files = injectFileStorage();
  private readonly leagues = inject(LeagueContextService);
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly userId = (): string => untracked(this.currentUser)?.id.trim() ?? '';

  private readonly matchesIn = liveByKey(latestMatchesOf, mapFriendlyMatch, {
    // A shared channel can belong to a league that the user may not read: show no matches there.
    textOf: (error) =>
      isAccessRefused(error) ? undefined : failureText(error, loadRefusals[preferredLanguage()].friendlyMatches),
  });
  /** Single matches. A stored match that the app can't read is an empty object. */
  private readonly matchOf = liveByKey(
    (matchId) => `${collectionNames.friendlyMatches}/${matchId}`,
    (id, stored) => ({ match: mapFriendlyMatch(id, stored) }),
    { pauses: pausesOf.friendlyMatch },
  );
  private readonly notificationsOf = liveByKey(latestNotificationItems, mapFriendlyMatchNotification);

  /** A request without a response may have succeeded: retrying the same plan reuses its id, to publish it only once. */
  private unanswered:
    { readonly plan: string; readonly requestId: string; readonly image: StoredFileRef | undefined } | undefined;

  /** Old matches are only among the single ones, since the answer for a league has a limit. */
  private readonly matchesById = computed(() => {
    const single = this.matchOf.all().flatMap(({ match }) => match ?? []);
    return new Map([...this.matchesIn.all(), ...single].map((match) => [match.id, match]));
  });
  readonly matches = computed(() => [...this.matchesById().values()]);

  readonly isLeagueLoading = (leagueId: string): boolean =>
    // no page calls this
    this.matchesIn.isStarted(leagueId) && this.matchesIn.held(leagueId) === undefined;
  readonly getLeagueError = (leagueId: string): string | null => failureOf(this.matchesIn.held(leagueId)) ?? null; // no page calls this
  readonly answerForLeague = (leagueId: string): Answer<readonly FriendlyMatch[]> =>
    whenKnown(this.matchesIn.held(leagueId), () => this.getMatchesForLeague(leagueId));

  ensureLeagueSubscription(leagueId: string): void {
    const id = leagueId.trim();
    if (!id) return;
    // Shared channels can name leagues that are deleted, or closed to the user. Their rows will never come.
    if (!untracked(() => this.leagues.getLeagueById(id))) expectRefusals([nameOf(latestMatchesOf(id))]);
    this.matchesIn.start(id);
  }

  ensureUserNotificationsSubscription(userId: string): void {
    if (userId.trim()) this.notificationsOf.start(userId.trim());
  }

  getNotificationsForUser(userId: string): FriendlyMatchNotification[] {
    return [...(known(this.notificationsOf.held(userId)) ?? [])].sort(latestFirst('createdAt'));
  }

  /** Follows single matches, such as one that a message announces. */
  ensureMatchSubscriptions(matchIds: readonly string[]): void {
    distinctIds(matchIds).forEach((id) => this.matchOf.start(id));
  }

  retryMatchSubscription(matchId: string): void {
    if (matchId.trim()) this.matchOf.restart(matchId.trim());
  }

  getMatch(matchId: string): FriendlyMatch | null {
    return this.matchesById().get(matchId.trim()) ?? null;
  }

  getMatchLoadState(matchId: string): FriendlyMatchLoadState {
    const id = matchId.trim();
    if (!id) return 'missing';
    if (this.matchesById().has(id)) return 'loaded';
    const answer = this.matchOf.held(id);
    if (known(answer)) return known(answer)?.length ? 'error' : 'missing';
    return this.matchOf.isStarted(id) ? loadStateOf(answer) : 'idle';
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
    requestId = uniqueId(),
    ...match
  }: FriendlyMatchCreateInput): Promise<FriendlyMatchAnnouncement> {
    const plan = JSON.stringify([this.userId(), match, file && [file.name, file.size, file.lastModified]]);
    const last = this.unanswered?.plan === plan ? this.unanswered : undefined;
    const image =
      last?.image ?? (match.type === 'event' && file ? await this.uploadImage(match.leagueId, file) : undefined);
    const request = { plan, image, requestId: last?.requestId ?? requestId };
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
}
