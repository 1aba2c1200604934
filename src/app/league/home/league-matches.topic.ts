import { computed, inject, type Signal } from '@angular/core';

import { clock } from '../../core/tools/clock';
import { failureOf, isKnown, known } from '../../core/data/live-records';
import type { Match } from '../../core/data/matches/match.record';
import { awaitsAnswers } from '../../core/data/until-answered';
import { personIdOf } from '../../core/names/person-id.rules';
import { MatchRequestsService } from '../../domain/match-workflow/requests/match-requests.service';
import { nextStepsOf } from '../../domain/match-workflow/requests/next-step.rules';
import { DivisionService } from '../../domain/divisions/division.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { isOpenToResult, isPendingMatchReschedule } from '../../domain/matches/match-list.rules';
import { isMatchReadyForResult } from '../../domain/matches/match-time.rules';
import { MatchPeopleService } from '../../domain/matches/match-people.service';
import { RoundService } from '../../domain/matches/round.service';
import { countedPlayers } from '../../domain/matches/match-impact.rules';
import { hasTableBegun } from '../../domain/standings/standings.rules';
import { StandingsService } from '../../domain/standings/standings.service';
import type { PlayerTopic } from '../../shared/player/player.topic';
import { buildAttentionItems, groupAttentionItems } from './attention.rules';
import { sortHomeMatches, toHomeMatchCardItem } from './home-cards.rules';
import type { HomeWords } from './home-cards.texts';

export interface HomeSummaryMetric {
  readonly id: 'position' | 'played' | 'messages';
  readonly label: string;
  readonly value: string;
}

export type LeagueMatchesTopic = ReturnType<typeof leagueMatchesTopic>;

/** The user's matches in the selected league: upcoming, waiting and final. */
export function leagueMatchesTopic(player: PlayerTopic, words: Signal<HomeWords>) {
  const leagueData = inject(LeagueDataSyncService);
  const rounds = inject(RoundService);
  const divisions = inject(DivisionService);
  const people = inject(MatchPeopleService);
  const standings = inject(StandingsService);
  const requests = inject(MatchRequestsService);
  const { currentDivision, currentDivisionMembership, currentDivisionMatches, ownMatches } = player;

  const hasMatches = computed(() => ownMatches().length > 0);
  /** The matches of a new season load without a new load of the league. */
  const areMatchesComing = () => {
    const division = currentDivision();
    return !hasMatches() && division !== null && leagueData.answerForDivision(division.id) === undefined;
  };
  const isHomeDataLoading = computed(
    () =>
      player.isLeagueOnItsWay() ||
      (player.leagueId() !== '' && (leagueData.isLeagueLoading(player.leagueId()) || areMatchesComing())),
  );
  // Without a connection, a part of the league can fail although the device knows that there are no matches.
  const areMatchesKnown = computed(
    () => hasMatches() || isKnown(leagueData.answerForDivision(currentDivision()?.id ?? '')),
  );
  const failure = computed(() =>
    isHomeDataLoading() || areMatchesKnown() ? undefined : leagueData.getLeagueError(player.leagueId()),
  );

  const currentDivisionName = computed(() => currentDivision()?.name ?? words().shared.divisionFallback);

  const cardOf = (match: Match) =>
    toHomeMatchCardItem(
      match,
      {
        round: rounds.getRoundById(match.roundId),
        division: divisions.getDivisionById(match.divisionId),
        currentDivisionName: currentDivisionName(),
        players: people.of(match),
      },
      words(),
    );

  const matchesWith = (isWanted: (match: Match) => boolean) => computed(() => ownMatches().filter(isWanted));
  const sentScoreOf = (match: Match) => requests.of(match).scene.sentScore;
  // A match can end early, so its result may be on the way before the scheduled end.
  const matchesNeedingResult = matchesWith(
    (match) => isMatchReadyForResult(match, clock.now()) || (isOpenToResult(match) && sentScoreOf(match) !== undefined),
  );
  const matchesNeedingResultAcceptance = matchesWith((match) => requests.of(match).result?.canApprove === true);
  const matchesNeedingSubstitute = matchesWith((match) =>
    requests.of(match).substitutes.some(({ isAsked }) => isAsked),
  );
  const matchesWaitingAdmin = matchesWith((match) => requests.of(match).result?.canApprove === false);
  const pendingRescheduleMatches = matchesWith(isPendingMatchReschedule);
  const finalMatches = matchesWith(({ status }) => status === 'final');
  const comingMatches = matchesWith((match) => isOpenToResult(match) && !matchesNeedingResult().includes(match));

  const attentionItems = computed(() =>
    buildAttentionItems(
      {
        pendingReschedules: pendingRescheduleMatches(),
        needingResult: matchesNeedingResult(),
        sentScoreOf,
        needingAcceptance: matchesNeedingResultAcceptance(),
        needingSubstitute: matchesNeedingSubstitute(),
        waitingForAdmin: matchesWaitingAdmin(),
        unreadMessages: player.unreadMessagesCount(),
        stepsOf: (match) => nextStepsOf(requests.of(match), clock.now()),
        roundNameOf: (roundId) => rounds.getRoundById(roundId)?.name,
      },
      words(),
    ),
  );

  const myStandingRow = computed(() => {
    const [division, member] = [currentDivision(), currentDivisionMembership()];
    if (!division || !member) return undefined;
    const rows = standings.getStandingsForDivision(division.id);
    if (!hasTableBegun(rows)) return undefined;
    return rows.find(({ playerId }) => playerId === personIdOf(member));
  });

  const summaryMetrics = computed((): readonly HomeSummaryMetric[] => {
    const { shared } = words();
    const rank = myStandingRow()?.rank;
    const member = currentDivisionMembership();
    const own = currentDivisionMatches().filter((match) =>
      countedPlayers(match).some(({ playerId }) => member && playerId === personIdOf(member)),
    );
    const played = `${own.filter(({ status }) => status === 'final').length}/${own.length || '—'}`;
    // If the league can't be loaded, show a dash instead of zero.
    const unknown = failure() === undefined ? undefined : '—';
    return [
      {
        id: 'position',
        label: shared.positionLabel,
        value: unknown ?? (rank ? `#${rank}` : shared.positionEmptyLabel),
      },
      { id: 'played', label: shared.matchesPlayedLabel, value: unknown ?? played },
      {
        id: 'messages',
        label: shared.messagesLabel,
        value: String(known(player.unreadMessages()) ?? '—'),
      },
    ];
  });

  return {
    isHomeDataLoading,
    isSummaryComing: computed(() => !hasMatches() && isHomeDataLoading()),
    failure,
    retry: (): void => void leagueData.ensureLeagueFresh(player.leagueId(), { force: true }).catch(() => undefined),
    cardOf,
    upcomingMatches: computed(() => sortHomeMatches(comingMatches().map(cardOf), 'ascending')),
    latestResultMatches: computed(() => sortHomeMatches(finalMatches().map(cardOf), 'descending').slice(0, 3)),
    attentionItems,
    /** True if nothing needs the user's attention. False until everything is loaded. */
    isCalm: computed(() => isKnown(player.unreadMessages()) && !awaitsAnswers() && attentionItems().length === 0),
    whyMessagesNotLoaded: computed(() => failureOf(player.unreadMessages())),
    attentionGroups: computed(() => groupAttentionItems(attentionItems())),
    summaryMetrics,
  };
}
