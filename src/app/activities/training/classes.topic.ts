import { computed, inject, untracked } from '@angular/core';

import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { allOf, failureOf, isKnown, known, liveAnswer } from '../../core/data/live-records';
import type { ClubPlayer } from '../../core/data/people/club-player.record';
import { cardOfClassPlayer } from '../../core/data/training/class-player.rules';
import type { TrainingGroup, TrainingLevel } from '../../core/data/training/training-group.record';
import type { TrainingJoinRequest } from '../../core/data/training/training-join-request.record';
import { AppLanguageService } from '../../core/language/app-language.service';
import { dateFormat } from '../../core/language/date-format';
import { translateCourtLabel } from '../../core/language/competition-label.rules';
import { translateWeekdayLabel } from '../../core/language/weekday-label.rules';
import { initialsOf } from '../../core/names/initials';
import { ClubContextService } from '../../core/selection/club-context.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { getUpcomingTrainingSessions } from '../../domain/training/training-sessions.rules';
import { TrainingService } from '../../domain/training/training.service';
import { trainingTexts } from './training.texts';

export type ClassesTopic = ReturnType<typeof classesTopic>;

/** The club's coaches and classes, and the player's classes and requests. */
export function classesTopic() {
  const training = inject(TrainingService);
  const read = inject(FirebaseReadService);
  const languages = inject(AppLanguageService);
  const selectedClub = inject(ClubContextService).selectedClub;
  const selectedLeague = inject(LeagueContextService).selectedLeague;
  const currentUser = inject(CurrentUserService).currentUser;
  const clubId = computed(() => selectedClub()?.id ?? '');
  const userId = computed(() => currentUser()?.id ?? '');
  const texts = computed(() => languages.resolve(trainingTexts));

  function follow(): void {
    const [club, user] = [clubId(), userId()];
    untracked(() => {
      if (club) training.ensureClubSubscription(club);
      if (user) training.ensureUserSubscription(user, club);
    });
  }

  const openGroups = computed(() => (clubId() ? training.getOpenGroupsForClub(clubId()) : []));
  const availableCoaches = computed(() => {
    const busy = new Set(openGroups().map(({ coachId }) => coachId));
    return clubId() ? training.getCoachesForClub(clubId()).filter(({ id }) => busy.has(id)) : [];
  });
  const myRequests = computed(() => (clubId() && userId() ? training.getRequestsForUser(clubId(), userId()) : []));
  const ownCards = liveAnswer<readonly ClubPlayer[]>(() => {
    const user = userId();
    return user ? (...callbacks) => read.followOwnClubPlayers([user], ...callbacks) : undefined;
  });
  const cards = computed(() =>
    (known(ownCards()) ?? []).filter((card) => card.clubId === clubId() && card.accountStatus !== 'merged'),
  );
  /** The players who use this account. The name of a single one is never shown, so it is "". */
  const people = computed(() =>
    cards().length > 1
      ? cards().map(({ id, displayName }) => ({ playerId: id, name: displayName }))
      : [{ playerId: '', name: '' }],
  );
  const isPlayer = (playerId: string, row: { readonly playerId?: string; readonly displayName: string }): boolean =>
    !playerId || cardOfClassPlayer(row, cards())?.id === playerId;
  const ownPlayersIn = ({ participants }: TrainingGroup) => participants.filter((player) => player.userId === userId());

  const acceptedGroups = computed(() => {
    if (!clubId() || !userId()) return [];
    const joined = new Set(training.getEnrollmentsForUser(clubId(), userId()).map(({ groupId }) => groupId));
    return training.getGroupsForClub(clubId()).filter(({ id }) => joined.has(id));
  });

  /** The data of the user's own classes and requests. */
  const ownPart = computed(() => {
    const [club, user] = [clubId(), userId()];
    return club && user
      ? allOf<unknown>([
          training.answerForClub(club),
          training.answerEnrollments(club, user),
          training.answerOwnRequests(club, user),
          ownCards(),
        ])
      : [];
  });

  const getCoach = (coachId: string) => training.getCoach(coachId);

  function getNextSessionLabel(group: TrainingGroup): string {
    const unavailableDates = getCoach(group.coachId)?.unavailability;
    const [session] = getUpcomingTrainingSessions(group, { limit: 1, unavailableDates });
    if (!session) return texts().noNextSession;
    return dateFormat(languages.language(), {
      weekday: 'long',
      day: 'numeric',
      month: 'short',
      hour: '2-digit',
      minute: '2-digit',
    }).format(new Date(session.startsAt));
  }

  return {
    selectedClub,
    hasContext: computed(() => selectedClub() !== null || selectedLeague() !== null),
    clubId,
    texts,
    openGroups,
    availableCoaches,
    myRequests,
    pendingRequests: computed(() => myRequests().filter(({ status }) => status === 'pending')),
    acceptedGroups,
    /** While true, an empty list doesn't mean that there are no classes. */
    isComing: computed(() => training.answerForClub(clubId()) === undefined),
    failure: computed(() => failureOf(training.answerForClub(clubId()))),
    isOwnPartKnown: computed(() => isKnown(ownPart())),
    whyOwnPartNotLoaded: computed(() => failureOf(ownPart())),
    retry: follow,
    people,
    isEnrolled: (groupId: string, playerId = ''): boolean =>
      acceptedGroups().some(
        (group) =>
          group.id === groupId && (!playerId || ownPlayersIn(group).some((player) => isPlayer(playerId, player))),
      ),
    /** The names of the players who use this account and are in the class; "" if only one uses it. */
    getOwnNames: (group: TrainingGroup): string =>
      people().length > 1
        ? ownPlayersIn(group)
            .map(({ displayName }) => displayName)
            .join(', ')
        : '',
    getCoach,
    getGroup: (groupId: string): TrainingGroup | null => training.groups().find(({ id }) => id === groupId) ?? null,
    getRequestForGroup: (groupId: string, playerId = ''): TrainingJoinRequest | null =>
      myRequests().find((request) => request.groupId === groupId && isPlayer(playerId, request)) ?? null,
    getOpenGroupCount: (coachId: string): number => openGroups().filter((group) => group.coachId === coachId).length,
    getGroupDisplayName: ({ name }: TrainingGroup): string => {
      const label = translateWeekdayLabel(name, languages.language());
      return label.charAt(0).toUpperCase() + label.slice(1);
    },
    formatGroupSchedule: ({ weeklySlots }: TrainingGroup): string =>
      weeklySlots
        .map(({ weekday, startTime }) => `${texts().weekdays[weekday]} ${texts().at} ${startTime}`)
        .join(' · '),
    getCourtLabel: ({ courtName }: TrainingGroup): string => translateCourtLabel(courtName, languages.language()),
    getLevelLabel: (level: TrainingLevel): string => texts().levels[level],
    getNextSessionLabel,
    getCoachInitials: (name: string): string => initialsOf(name, 'TR'),
  };
}
