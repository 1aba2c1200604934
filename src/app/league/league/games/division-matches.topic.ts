/*
 * Turns the matches of the focused division into the state of the games card: the scopes with
 * their counts, the scope shown, and the cards grouped by round. The computed signals build on one
 * another, from the division's matches through the shown scope to the groups. The chosen scope is
 * kept in the league topic, so `selectMatchScope` writes there and the signals here follow.
 */
import { computed, inject } from '@angular/core';
import { Router } from '@angular/router';

import { clock } from '../../../core/tools/clock';
import { translateCourtLabel, translateRoundLabel } from '../../../core/language/competition-label.rules';
import type { Match } from '../../../core/data/matches/match.record';
import { MatchRequestsService } from '../../../domain/match-workflow/requests/match-requests.service';
import { nextStepOf, nextStepTexts } from '../../../domain/match-workflow/requests/next-step.rules';
import { MatchPeopleService, type ShownPerson } from '../../../domain/matches/match-people.service';
import { winnerOf } from '../../../domain/matches/match-score.rules';
import { MatchService } from '../../../domain/matches/match.service';
import { RoundService } from '../../../domain/matches/round.service';
import {
  getMatchSortValue,
  getOpenMatchStatus,
  groupByRound,
  isCompletedMatch,
  isMatchInSelectedScope,
  type LeagueMatchCard,
  type MatchScope,
} from './division-games.rules';
import { setsLabelOf, slotLabelOf } from '../../../domain/matches/match-words.rules';
import type { LeagueTopic } from '../league.topic';
import { openMatchStatusLabels } from '../league.texts';
import type { PlayersTopic } from '../players.topic';

export interface MatchScopeItem {
  readonly id: MatchScope;
  readonly label: string;
  readonly count: number;
}

export type DivisionMatchesTopic = ReturnType<typeof divisionMatchesTopic>;

/** The matches of the focused division, filtered by their progress. */
export function divisionMatchesTopic(league: LeagueTopic, players: PlayersTopic) {
  // `inject` works only in an injection context, so the topic has to be created in one, such as a
  // field initializer of a component.
  const router = inject(Router);
  const matches = inject(MatchService);
  const rounds = inject(RoundService);
  const requests = inject(MatchRequestsService);
  const people = inject(MatchPeopleService);
  const { texts, language } = league;

  // The counts, the groups and `areAllPlayed` all read this signal, so they switch together when
  // another division is focused.
  const focusedDivisionMatches = computed(() => matches.getMatchesForDivision(league.focusedDivision()?.id ?? ''));
  // The counts can add up to more than the number of matches: for an admin, a past match without a
  // result counts as upcoming and as pending.
  const matchScopeItems = computed((): readonly MatchScopeItem[] => {
    // Read once, so that every scope is counted against the same moment.
    const now = clock.now().getTime();
    const scope = (id: MatchScope, label: string): MatchScopeItem => ({
      id,
      label,
      count: focusedDivisionMatches().filter((match) => isMatchInSelectedScope(match, id, now)).length,
    });
    return [
      scope('upcoming', texts().upcomingGamesLabel),
      ...(league.isCurrentUserLeagueAdmin() ? [scope('pending', texts().pendingGamesLabel)] : []),
      scope('completed', texts().completedGamesLabel),
    ];
  });
  // Falls back to 'upcoming' if the selected scope is not on offer, for example 'pending' for a
  // user who is not an admin. The stored selection is left alone, so it applies again once that
  // scope is offered.
  const shownScope = computed(() =>
    matchScopeItems().some(({ id }) => id === league.selectedMatchScope()) ? league.selectedMatchScope() : 'upcoming',
  );
  // `filter` returns a new array, so the in-place `sort` does not reorder the source. Sorting
  // comes before grouping because `groupByRound` keeps the order within a round. Matches without a
  // date have the sort value 0 and come first, and the reversal for results affects only the
  // rounds.
  const visibleMatchRoundGroups = computed(() => {
    const now = clock.now().getTime();
    return groupByRound(
      focusedDivisionMatches()
        .filter((match) => isMatchInSelectedScope(match, shownScope(), now))
        .sort((a, b) => getMatchSortValue(a) - getMatchSortValue(b))
        .map((match) => buildMatchCard(match, now)),
      // Show the latest round first if the list has results.
      shownScope() === 'completed',
    );
  });

  // `every` is true for an empty list, so the length check keeps a division without matches from
  // counting as fully played.
  const areAllPlayed = computed(
    () => focusedDivisionMatches().length > 0 && focusedDivisionMatches().every(isCompletedMatch),
  );

  function buildMatchCard(match: Match, now: number): LeagueMatchCard {
    const { id, divisionId, roundId } = match;
    const round = rounds.getRoundById(roundId);
    const completed = isCompletedMatch(match);
    // The order matters: the first two people form team A and the last two form team B.
    const [a1, a2, b1, b2] = people.of(match);
    const isOwnTeam = (...team: readonly ShownPerson[]) => team.some(({ isCurrentUser }) => isCurrentUser);
    // A winner is set only for a final match, so a submitted or disputed score highlights no team.
    const winner = completed ? winnerOf(match.score) : undefined;
    const ownSide = isOwnTeam(a1, a2) ? 'teamA' : isOwnTeam(b1, b2) ? 'teamB' : undefined;
    // With winner 'teamB' and the user in team A, this gives 'lost'. It stays 'neutral' if there
    // is no winner or the user is in neither team.
    const outcome = winner && ownSide ? (winner === ownSide ? 'won' : 'lost') : 'neutral';
    const isCurrentPlayer = players.isCurrentPlayerIn(match);
    // Only the user's own matches get a step; the others fall through to their result or status
    // below.
    const step = isCurrentPlayer ? nextStepOf(requests.of(match), clock.now()) : undefined;
    // The score label prefers the final sets, then the user's next step, then the open status. An
    // unknown round gets the number 0, which places it first in ascending order.
    return {
      id,
      divisionId,
      roundId,
      roundName: translateRoundLabel(round?.name ?? texts().roundFallback, language()),
      roundNumber: round?.number ?? 0,
      scheduleLabel: slotLabelOf(
        match,
        language(),
        { date: texts().noDateLabel, time: texts().noTimeLabel },
        clock.today(),
      ),
      courtName: translateCourtLabel(match.courtName, language()) || texts().noCourtLabel,
      teamA: [a1, a2],
      teamB: [b1, b2],
      scoreLabel: completed
        ? setsLabelOf(match.score) || texts().noScoreLabel
        : step
          ? nextStepTexts[language()][step]
          : openMatchStatusLabels[language()][getOpenMatchStatus(match, now)],
      winner,
      tone: match.status === 'conflict' ? 'warning' : outcome,
      isCurrentPlayer,
      step,
    };
  }

  // Without a step, the second argument is undefined and the address gets no `focus` parameter.
  const openMatchDetail = ({ divisionId, id, step }: LeagueMatchCard): Promise<boolean> =>
    router.navigate(['/app/league/division', divisionId, 'match', id], step && { queryParams: { focus: step } });

  return {
    matchScopeItems,
    shownScope,
    visibleMatchRoundGroups,
    areAllPlayed,
    selectMatchScope: (scope: MatchScope) => league.selectedMatchScope.set(scope),
    openMatchDetail,
  };
}
