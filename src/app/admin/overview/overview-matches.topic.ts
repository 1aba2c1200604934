import { computed, inject, signal, type Signal } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import type { League } from '../../core/data/leagues/league.record';
import type { Match, MatchStatus } from '../../core/data/matches/match.record';
import { clock } from '../../core/tools/clock';
import { scoreLabel } from '../../domain/match-workflow/messages/match-workflow';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { derivedByKey } from '../../core/data/loaded/derived-by-key';
import { MatchPeopleService } from '../../domain/matches/match-people.service';
import { matchStart } from '../../domain/matches/match-time.rules';
import { RoundService } from '../../domain/matches/round.service';
import { startsWithinDays } from '../../domain/matches/match-attention.rules';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { adminReviewTexts } from '../shared/admin-review.texts';
import { matchAvatars } from '../shared/matches/match-avatars.rules';
import type { MatchItem } from '../shared/matches/match-item';
import {
  buildAdminMatchPlayersLabel,
  buildAdminScheduleSlotLabel,
  matchSlotLabel,
} from '../shared/matches/match-labels.rules';
import { matchKeyOf } from '../shared/matches/busy-matches';
import { injectResultApprovals } from '../shared/matches/result-approvals';
import { taskList } from '../shared/tasks/task-list';
import { MatchReviewService } from './match-review.service';
import type { SeasonsTopic } from './seasons.topic';

export interface ReviewMatchItem extends MatchItem {
  readonly match: Match;
  readonly submittedByName?: string;
  readonly confirmedByName?: string;
  readonly status: MatchStatus;
}

const upcomingTabs = [
  { id: 'today', label: 'Hoje', days: 1 },
  { id: '3days', label: '3 Dias', days: 3 },
  { id: '7days', label: '7 dias', days: 7 },
] as const;
export type UpcomingWindowTab = (typeof upcomingTabs)[number];
export type UpcomingWindow = UpcomingWindowTab['id'];

const reviewedAtOnce = 5;

export type OverviewMatchesTopic = ReturnType<typeof overviewMatchesTopic>;

/** Matches of the selected league: those that need a decision, and the next ones. */
export function overviewMatchesTopic(league: Signal<League>, seasons: SeasonsTopic) {
  const { language } = inject(AppLanguageService);
  const members = inject(DivisionMembershipService);
  const rounds = inject(RoundService);
  const people = inject(MatchPeopleService);
  const leagueData = inject(LeagueDataSyncService);
  const selectedUpcomingWindow = signal<UpcomingWindow>('7days');

  const activeDivisions = computed(() => seasons.activeDivisionsOf(league().id));
  const activeSeasonMatches = computed(() => seasons.activeMatchesOf(league().id));
  const divisionNames = computed(() => new Map(activeDivisions().map(({ id, name }) => [id, name])));
  const avatarsIn = derivedByKey((divisionId) =>
    matchAvatars(divisionNames().get(divisionId) ?? '', members.getMembersForDivision(divisionId), null),
  );

  const getMatchDivisionName = ({ divisionId }: Match): string => divisionNames().get(divisionId) ?? '';
  const getMatchRoundName = ({ roundId }: Match): string => rounds.getRoundById(roundId)?.name ?? roundId;
  const getMatchDateLabel = (match: Match): string => buildAdminScheduleSlotLabel(match, false);
  const slotOf = (match: Match): string => matchSlotLabel(match, language(), false);
  const getMatchCourtLabel = ({ courtName }: Match): string => courtName.trim() || 'Sem campo';
  const itemOf = (match: Match): MatchItem => ({
    divisionId: match.divisionId,
    matchId: match.id,
    divisionName: getMatchDivisionName(match),
    roundName: getMatchRoundName(match),
    courtName: match.courtName,
    playersLabel: buildAdminMatchPlayersLabel(people.withNamesOfNow(match)),
    avatarItems: avatarsIn(match.divisionId)(match),
  });

  const inStatus = (...statuses: readonly MatchStatus[]): readonly Match[] =>
    activeSeasonMatches().filter(({ status }) => statuses.includes(status));
  const priorityMatches = computed((): readonly ReviewMatchItem[] =>
    [...inStatus('submitted', 'conflict'), ...inStatus('confirmed')].map((match) => ({
      ...itemOf(match),
      match,
      submittedByName: match.workflowMeta?.submittedByName,
      confirmedByName: match.workflowMeta?.confirmedByName,
      status: match.status,
    })),
  );
  const recentPriorityMatches = taskList({
    open: () => (leagueData.answerForActiveSeason(league().id) === undefined ? undefined : priorityMatches()),
    keyOf: matchKeyOf,
    first: reviewedAtOnce,
  });

  const comingMatches = computed(() => {
    const startOf = (match: Match) => matchStart(match)?.getTime() ?? 0;
    return activeSeasonMatches()
      .filter((match) => match.status !== 'final' && startsWithinDays(match, clock.now(), 6))
      .sort((a, b) => startOf(a) - startOf(b));
  });
  const getUpcomingMatchesForDays = (days: number, limit = Infinity): readonly Match[] =>
    comingMatches()
      .filter((match) => startsWithinDays(match, clock.now(), Math.max(0, days - 1)))
      .slice(0, limit);

  return {
    recentPriorityMatches,
    approvalsOf: injectResultApprovals(),
    review: inject(MatchReviewService),
    selectedUpcomingWindow: selectedUpcomingWindow.asReadonly(),
    selectUpcomingWindow: (id: UpcomingWindow) => selectedUpcomingWindow.set(id),
    upcomingCounts: computed(() =>
      upcomingTabs.map((tab) => ({ ...tab, count: getUpcomingMatchesForDays(tab.days).length })),
    ),
    visibleUpcomingMatches: computed(() => {
      const tab = upcomingTabs.find(({ id }) => id === selectedUpcomingWindow());
      return getUpcomingMatchesForDays(tab?.days ?? 7);
    }),
    isUpcomingMatchPublished: ({ workflowMeta }: Match): boolean => !!workflowMeta?.upcomingPublishedAt,

    itemOf,
    slotOf,
    language,
    getMatchStatusLabel: ({ status }: Match): string => adminReviewTexts[language()].formatStatus(status),
    getMatchScoreLabel: ({ score }: Match): string => scoreLabel(score),
    getMatchDateLabel,
    getMatchDivisionName,
    getMatchRoundName,

    /** The text of an announcement. It is always Portuguese, so that a channel has a single language. */
    buildUpcomingMatchAnnouncement: (match: Match): string =>
      [
        `Próximo jogo: ${getMatchDivisionName(match)} · ${getMatchRoundName(match)}`,
        getMatchDateLabel(match),
        buildAdminMatchPlayersLabel(people.withNamesOfNow(match)),
        `Campo: ${getMatchCourtLabel(match)}.`,
      ].join('. '),
  };
}
