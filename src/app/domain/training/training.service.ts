import { computed, Injectable } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import { isAccessRefused } from '../../core/connection/failure.rules';
import { collectionNames } from '../../core/data/collections';
import type { DocumentQuery } from '../../core/data/document';
import { latestNotificationItems } from '../../core/data/people/notification-items';
import { allOf, causeOf, isKnown, known, whenKnown, type Answer } from '../../core/data/live-records';
import { matching } from '../../core/data/record-reader';
import { mapTrainingCoach, type TrainingCoach } from '../../core/data/training/training-coach.record';
import { mapTrainingEnrollment, type TrainingEnrollment } from '../../core/data/training/training-enrollment.record';
import { mapTrainingGroup, type TrainingGroup } from '../../core/data/training/training-group.record';
import {
  mapTrainingJoinRequest,
  type TrainingJoinRequest,
} from '../../core/data/training/training-join-request.record';
import {
  mapTrainingNotification,
  type TrainingNotification,
} from '../../core/data/training/training-notification.record';
import type { AppLanguage } from '../../core/language/app-language';
import { preferredLanguage } from '../../core/language/preferred-language';
import { byField, latestFirst } from '../../core/language/text-order';
import { liveByKey, loadStateOf, type ClubFeatureLoadState } from '../../core/data/loaded/live-by-key';
import { loadRefusals } from '../../core/data/loaded/load-refusals.texts';
import { uniqueById } from '../../core/tools/lists';
import { clock } from '../../core/tools/clock';
import { trainingCalls } from './training-calls';
import {
  getUpcomingTrainingSessions,
  hasUpcomingTrainingSession,
  type TrainingSession,
} from './training-sessions.rules';

function textOf(error: Error, language = preferredLanguage()): string {
  const { classes, classesClosed } = loadRefusals[language];
  return isAccessRefused(error) ? classesClosed : failureText(error, classes, language);
}
const options = { textOf };

interface SessionLimits {
  readonly limit?: number;
  readonly now?: Date;
}

/** The keys of join requests: those of one player, the pending ones or all. Only admins may read the last two. */
const ownIn = (clubId: string, userId: string): string => `${clubId} userId ${userId}`;
const pendingIn = (clubId: string): string => `${clubId} status pending`;

/** The coaches and classes of a club, with the join requests and enrollments of its players. */
@Injectable({ providedIn: 'root' })
export class TrainingService {
  private readonly coachesIn = liveByKey(ofClub(collectionNames.trainingCoaches), mapTrainingCoach, options);
  private readonly groupsIn = liveByKey(ofClub(collectionNames.trainingGroups), mapTrainingGroup, options);
  private readonly requestsIn = liveByKey(requestsQuery, mapTrainingJoinRequest, options);
  private readonly enrollmentsOf = liveByKey(
    (userId) => matching(collectionNames.trainingEnrollments, { userId }),
    mapTrainingEnrollment,
    options,
  );
  private readonly notificationsOf = liveByKey(latestNotificationItems, mapTrainingNotification);

  readonly coaches = computed(() => this.coachesIn.all());
  readonly groups = computed(() => this.groupsIn.all());
  readonly requests = computed(() => uniqueById(this.requestsIn.all()));
  readonly enrollments = computed(() => this.enrollmentsOf.all());

  /** Whether the coaches and classes of a club are loaded. */
  readonly answerForClub = (clubId: string): Answer<true> =>
    whenKnown(allOf<unknown>([this.coachesIn.of(clubId), this.groupsIn.of(clubId)]), () => true);
  readonly getClubLoadState = (clubId: string): ClubFeatureLoadState =>
    this.coachesIn.isStarted(clubId) ? loadStateOf(this.answerForClub(clubId)) : 'idle';
  readonly getClubError = (clubId: string, language: AppLanguage = 'pt-PT'): string | null => {
    const cause = causeOf(this.answerForClub(clubId));
    return cause ? textOf(cause, language) : null;
  };

  readonly saveCoach = trainingCalls.saveCoach;
  readonly archiveCoach = trainingCalls.archiveCoach;
  readonly saveCoachUnavailability = trainingCalls.saveCoachUnavailability;
  readonly saveGroup = trainingCalls.saveGroup;
  readonly generateGroups = trainingCalls.generateGroups;
  readonly archiveGroup = trainingCalls.archiveGroup;
  readonly addGroupParticipant = trainingCalls.addGroupParticipant;
  readonly removeGroupParticipant = trainingCalls.removeGroupParticipant;
  readonly requestJoin = trainingCalls.requestJoin;
  readonly withdrawRequest = trainingCalls.withdrawRequest;
  readonly resolveRequest = trainingCalls.resolveRequest;

  /** Starts the queries ahead of their first read, and again after a failure. */
  ensureClubSubscription(clubId: string): void {
    const id = clubId.trim();
    if (id) [this.coachesIn, this.groupsIn].forEach(({ start }) => start(id));
  }

  /** The user's enrollments and notifications and, with a club, their join requests there. */
  ensureUserSubscription(userId: string, clubId = ''): void {
    const [user, club] = [userId.trim(), clubId.trim()];
    if (!user) return;
    if (club) this.requestsIn.start(ownIn(club, user));
    [this.enrollmentsOf, this.notificationsOf].forEach(({ start }) => start(user));
  }

  /** All join requests of the club. */
  ensureAdminRequestSubscription(clubId: string): void {
    const id = clubId.trim();
    if (id) this.requestsIn.start(id, pendingIn(id));
  }

  /** The pending join requests of the club only, to count them. */
  ensurePendingRequestSubscription(clubId: string): void {
    const id = clubId.trim();
    if (id && !this.requestsIn.isStarted(id)) this.requestsIn.start(pendingIn(id));
  }

  knowsPendingRequests(clubId: string): boolean {
    return [clubId, pendingIn(clubId)].some((key) => isKnown(this.requestsIn.held(key)));
  }

  getCoachesForClub(clubId: string, includeInactive = false): TrainingCoach[] {
    return (known(this.coachesIn.of(clubId)) ?? [])
      .filter((coach) => includeInactive || coach.status === 'active')
      .sort(byField('name'));
  }

  /** All coaches of a club, also inactive ones. */
  readonly answerCoaches = (clubId: string): Answer<readonly TrainingCoach[]> =>
    whenKnown(this.coachesIn.of(clubId), () => this.getCoachesForClub(clubId, true));
  readonly answerGroups = (clubId: string): Answer<readonly TrainingGroup[]> =>
    whenKnown(this.groupsIn.of(clubId), () => this.getGroupsForClub(clubId, true));
  readonly answerRequests = (clubId: string): Answer<readonly TrainingJoinRequest[]> =>
    whenKnown(this.requestsIn.of(clubId), () => this.getPendingRequestsForClub(clubId));

  getCoach(coachId: string): TrainingCoach | null {
    return this.coaches().find(({ id }) => id === coachId) ?? null;
  }

  getGroupsForClub(clubId: string, includeArchived = false): TrainingGroup[] {
    return this.groupsByName(known(this.groupsIn.of(clubId)) ?? [], includeArchived);
  }

  getGroupsForCoach(coachId: string, includeArchived = false): TrainingGroup[] {
    const ofCoach = this.groups().filter((group) => group.coachId === coachId);
    return this.groupsByName(ofCoach, includeArchived);
  }

  /** The classes in which a player could still get a spot. */
  getOpenGroupsForClub(clubId: string, now = clock.now()): TrainingGroup[] {
    return this.getGroupsForClub(clubId).filter((group) => {
      const coach = this.getCoach(group.coachId);
      const isGiven = coach?.clubId === clubId && coach.status === 'active';
      const hasPlace = group.status === 'open' && group.acceptedCount < group.capacity;
      return isGiven && hasPlace && hasUpcomingTrainingSession(group, { now, unavailableDates: coach.unavailability });
    });
  }

  getRequestsForClub(clubId: string): TrainingJoinRequest[] {
    return this.requests()
      .filter((request) => request.clubId === clubId)
      .sort(latestFirst('requestedAt'));
  }

  getPendingRequestsForClub(clubId: string): TrainingJoinRequest[] {
    return this.getRequestsForClub(clubId).filter(({ status }) => status === 'pending');
  }

  getRequestsForUser(clubId: string, userId: string): TrainingJoinRequest[] {
    return this.getRequestsForClub(clubId).filter((request) => request.userId === userId);
  }

  getRequestForGroupAndUser(groupId: string, userId: string): TrainingJoinRequest | null {
    return this.requests().find((request) => request.groupId === groupId && request.userId === userId) ?? null;
  }

  getEnrollmentsForUser(clubId: string, userId: string): TrainingEnrollment[] {
    const enrollments = known(this.enrollmentsOf.of(userId)) ?? [];
    return enrollments.filter((one) => one.clubId === clubId && one.status === 'active');
  }

  getNotificationsForUser(userId: string): TrainingNotification[] {
    return [...(known(this.notificationsOf.of(userId)) ?? [])].sort(latestFirst('createdAt'));
  }

  readonly answerEnrollments = (clubId: string, userId: string): Answer<readonly TrainingEnrollment[]> =>
    whenKnown(this.enrollmentsOf.of(userId), () => this.getEnrollmentsForUser(clubId, userId));
  readonly answerOwnRequests = (clubId: string, userId: string): Answer<readonly TrainingJoinRequest[]> =>
    whenKnown(this.requestsIn.of(ownIn(clubId, userId)), () => this.getRequestsForUser(clubId, userId));

  /** The user's next lessons. Needs the coaches and classes only if the user is enrolled in a class. */
  answerUpcomingSessions(clubId: string, userId: string, limits?: SessionLimits): Answer<readonly TrainingSession[]> {
    const enrollments = this.answerEnrollments(clubId, userId);
    const needed = known(enrollments)?.length ? [this.answerCoaches(clubId), this.answerGroups(clubId)] : [enrollments];
    return whenKnown(allOf<unknown>(needed), () => this.getUpcomingSessionsForUser(clubId, userId, limits));
  }

  getUpcomingSessionsForUser(
    clubId: string,
    userId: string,
    { limit = 12, now = clock.now() }: SessionLimits = {},
  ): TrainingSession[] {
    const joined = new Set(this.getEnrollmentsForUser(clubId, userId).map(({ groupId }) => groupId));
    return this.getGroupsForClub(clubId)
      .filter(({ id }) => joined.has(id))
      .flatMap((group) => {
        const unavailableDates = this.getCoach(group.coachId)?.unavailability;
        return getUpcomingTrainingSessions(group, { now, limit, unavailableDates });
      })
      .sort(byField('startsAt'))
      .slice(0, Math.max(1, limit));
  }

  private groupsByName(found: readonly TrainingGroup[], includeArchived: boolean): TrainingGroup[] {
    return found.filter(({ status }) => includeArchived || status !== 'archived').sort(byField('name'));
  }
}

function ofClub(collection: string): (clubId: string) => DocumentQuery {
  return (clubId) => matching(collection, { clubId });
}

function requestsQuery(key: string): DocumentQuery {
  const [clubId = '', field, value] = key.split(' ');
  const collection = `${collectionNames.clubAccounts}/${clubId}/${collectionNames.trainingJoinRequests}`;
  return matching(collection, { clubId, ...(field && { [field]: value }) });
}
