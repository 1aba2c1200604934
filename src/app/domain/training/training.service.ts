import { computed, Injectable } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import { collectionNames } from '../../core/data/collections';
import type { DocumentQuery } from '../../core/data/document';
import { latestNotificationItems } from '../../core/data/people/notification-items';
import { allOf, known, whenKnown, type Answer } from '../../core/data/live-records';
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
import { byField, latestFirst } from '../../core/language/text-order';
import { keyedCell, liveForUser, replacePart, setKey } from '../../core/data/loaded/live-for-user';
import { isAccessRefused, loadStates, type ClubFeatureLoadState } from '../../core/data/loaded/load-states';
import { clock } from '../../core/tools/clock';
import { trainingCalls } from './training-calls';
import {
  getUpcomingTrainingSessions,
  hasUpcomingTrainingSession,
  type TrainingSession,
} from './training-sessions.rules';

const loadErrorText = (error: Error): string =>
  isAccessRefused(error)
    ? 'Este ambiente ainda não tem acesso à funcionalidade Aulas.'
    : failureText(error, 'Não foi possível carregar as aulas.');

interface SessionLimits {
  readonly limit?: number;
  readonly now?: Date;
}

const coachesOf = (clubId: string): string => `coaches of ${clubId}`;
const groupsOf = (clubId: string): string => `groups of ${clubId}`;
const placesOf = (userId: string): string => `places of ${userId}`;
const ownRequestsOf = (userId: string, clubId: string): string => `requests of ${userId} in ${clubId}`;
const requestsOf = (clubId: string): string => `requests in ${clubId}`;
const pendingRequestsIn = (clubId: string): string => `pending requests in ${clubId}`;

/** The coaches and classes of a club, with the join requests and enrollments of its players. */
@Injectable({ providedIn: 'root' })
export class TrainingService {
  private readonly live = liveForUser();
  private readonly loads = loadStates(loadErrorText);
  private readonly coachesById = keyedCell<TrainingCoach>();
  private readonly groupsById = keyedCell<TrainingGroup>();
  private readonly requestsById = keyedCell<TrainingJoinRequest>();
  private readonly enrollmentsById = keyedCell<TrainingEnrollment>();
  private readonly notificationsByUser = keyedCell<readonly TrainingNotification[]>();

  readonly coaches = computed(() => [...this.coachesById().values()]);
  readonly groups = computed(() => [...this.groupsById().values()]);
  readonly requests = computed(() => [...this.requestsById().values()]);
  readonly enrollments = computed(() => [...this.enrollmentsById().values()]);

  /** Whether the coaches and classes of a club are loaded. */
  readonly answerForClub = this.loads.answerOf;
  readonly getClubLoadState = (clubId: string): ClubFeatureLoadState => this.loads.stateOf(clubId);
  readonly getClubError = (clubId: string): string | null => this.loads.errorOf(clubId);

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

  ensureClubSubscription(clubId: string): void {
    const id = clubId.trim();
    const { live, loads } = this;
    const runs = live.follows(coachesOf(id)) && live.follows(groupsOf(id));
    if (!id || runs) return;
    loads.started(id);
    const ofClub = (record: { readonly clubId: string }) => record.clubId === id;
    const failed = (error: Error) => loads.failed(id, error);
    live.follow(
      coachesOf(id),
      live.records(matching(collectionNames.trainingCoaches, { clubId: id }), mapTrainingCoach),
      (coaches) => {
        replacePart(this.coachesById, ofClub, coaches);
        this.answered(id);
      },
      failed,
    );
    live.follow(
      groupsOf(id),
      live.records(matching(collectionNames.trainingGroups, { clubId: id }), mapTrainingGroup),
      (groups) => {
        replacePart(this.groupsById, ofClub, groups);
        this.answered(id);
      },
      failed,
    );
  }

  /** Listens to the user's enrollments and notifications and, with a club, to their join requests there. */
  ensureUserSubscription(userId: string, clubId = ''): void {
    const user = userId.trim();
    const club = clubId.trim();
    if (!user) return;
    const { live } = this;
    const failed = (error: Error) => {
      if (club) this.loads.failed(club, error);
    };
    if (club) {
      live.follow(
        ownRequestsOf(user, club),
        live.records(requestsIn(club, { userId: user }), mapTrainingJoinRequest),
        (requests) => {
          replacePart(this.requestsById, (held) => held.clubId === club && held.userId === user, requests);
          this.answered(club);
        },
        failed,
      );
    }
    live.follow(
      placesOf(user),
      live.records(matching(collectionNames.trainingEnrollments, { userId: user }), mapTrainingEnrollment),
      (places) => replacePart(this.enrollmentsById, (held) => held.userId === user, places),
      failed,
    );
    live.follow(
      `notifications of ${user}`,
      live.records(latestNotificationItems(user), mapTrainingNotification),
      (notifications) => setKey(this.notificationsByUser, user, notifications),
      failed,
    );
  }

  /** Listens to all join requests of the club. */
  ensureAdminRequestSubscription(clubId: string): void {
    const id = clubId.trim();
    if (!id) return;
    this.live.unfollow(pendingRequestsIn(id));
    this.live.follow(
      requestsOf(id),
      this.live.records(requestsIn(id), mapTrainingJoinRequest),
      (requests) => {
        replacePart(this.requestsById, (held) => held.clubId === id, requests);
        this.answered(id);
      },
      (error) => this.loads.failed(id, error),
    );
  }

  /** Listens to the pending join requests of the club only, to count them. */
  ensurePendingRequestSubscription(clubId: string): void {
    const id = clubId.trim();
    if (!id || this.live.follows(requestsOf(id))) return;
    this.live.follow(
      pendingRequestsIn(id),
      this.live.records(requestsIn(id, { status: 'pending' }), mapTrainingJoinRequest),
      (requests) => replacePart(this.requestsById, (held) => held.clubId === id && held.status === 'pending', requests),
    );
  }

  knowsPendingRequests(clubId: string): boolean {
    const { live } = this;
    return live.hasAnswered(requestsOf(clubId)) || live.hasAnswered(pendingRequestsIn(clubId));
  }

  getCoachesForClub(clubId: string, includeInactive = false): TrainingCoach[] {
    return this.coaches()
      .filter((coach) => coach.clubId === clubId && (includeInactive || coach.status === 'active'))
      .sort(byField('name'));
  }

  /** All coaches of a club, also inactive ones. */
  readonly answerCoaches = (clubId: string): Answer<readonly TrainingCoach[]> =>
    this.live.answerOf(coachesOf(clubId), this.getCoachesForClub(clubId, true), this.getClubError(clubId));
  readonly answerGroups = (clubId: string): Answer<readonly TrainingGroup[]> =>
    this.live.answerOf(groupsOf(clubId), this.getGroupsForClub(clubId, true), this.getClubError(clubId));
  readonly answerRequests = (clubId: string): Answer<readonly TrainingJoinRequest[]> =>
    this.live.answerOf(requestsOf(clubId), this.getPendingRequestsForClub(clubId), this.getClubError(clubId));

  getCoach(coachId: string): TrainingCoach | null {
    return this.coachesById().get(coachId) ?? null;
  }

  getGroupsForClub(clubId: string, includeArchived = false): TrainingGroup[] {
    return this.groupsByName((group) => group.clubId === clubId, includeArchived);
  }

  getGroupsForCoach(coachId: string, includeArchived = false): TrainingGroup[] {
    return this.groupsByName((group) => group.coachId === coachId, includeArchived);
  }

  /** The classes in which a player could still get a place. */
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
    return this.enrollments().filter(
      (place) => place.clubId === clubId && place.userId === userId && place.status === 'active',
    );
  }

  getNotificationsForUser(userId: string): TrainingNotification[] {
    return [...(this.notificationsByUser().get(userId) ?? [])].sort(latestFirst('createdAt'));
  }

  readonly answerPlaces = (clubId: string, userId: string): Answer<readonly TrainingEnrollment[]> =>
    this.live.answerOf(placesOf(userId), this.getEnrollmentsForUser(clubId, userId), this.getClubError(clubId));
  readonly answerOwnRequests = (clubId: string, userId: string): Answer<readonly TrainingJoinRequest[]> =>
    this.live.answerOf(
      ownRequestsOf(userId, clubId),
      this.getRequestsForUser(clubId, userId),
      this.getClubError(clubId),
    );

  /** The user's next lessons. Needs the coaches and classes only if the user is enrolled in a class. */
  answerUpcomingSessions(clubId: string, userId: string, limits?: SessionLimits): Answer<readonly TrainingSession[]> {
    const places = this.answerPlaces(clubId, userId);
    const needed = known(places)?.length ? [this.answerCoaches(clubId), this.answerGroups(clubId)] : [places];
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

  private answered(clubId: string): void {
    const { live } = this;
    if (live.hasAnswered(coachesOf(clubId)) && live.hasAnswered(groupsOf(clubId))) this.loads.loaded(clubId);
  }

  private groupsByName(isWanted: (group: TrainingGroup) => boolean, includeArchived: boolean): TrainingGroup[] {
    return this.groups()
      .filter((group) => isWanted(group) && (includeArchived || group.status !== 'archived'))
      .sort(byField('name'));
  }
}

const requestsIn = (
  clubId: string,
  fields: { readonly userId?: string; readonly status?: 'pending' } = {},
): DocumentQuery =>
  matching(`${collectionNames.clubAccounts}/${clubId}/${collectionNames.trainingJoinRequests}`, { clubId, ...fields });
