import { computed, effect, inject, untracked } from '@angular/core';

import type { League } from '../../core/data/leagues/league.record';
import { known, whenKnown, type Answer } from '../../core/data/live-records';
import type { Match } from '../../core/data/matches/match.record';
import { getLeagueIdFromDivisionId } from '../../core/names/competition-id.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { clock } from '../../core/tools/clock';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { matchRequests } from '../../domain/match-workflow/requests/match-requests.rules';
import { plays } from '../../domain/match-workflow/requests/match-scene.rules';
import { nextStepOf, type NextStep } from '../../domain/match-workflow/requests/next-step.rules';
import { isOpenToResult } from '../../domain/matches/match-list.rules';
import { MatchService } from '../../domain/matches/match.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import type { PlayerTopic } from '../../shared/player/player.topic';
import { startValueOf } from './home-cards.rules';

export interface MatchElsewhere {
  readonly league: League;
  readonly match: Match;
  readonly step?: NextStep;
}

/** For each other league in which the user plays: the match that waits for the user, or else the next one. */
export function otherLeaguesTopic(player: PlayerTopic) {
  const leagues = inject(LeagueContextService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const memberships = inject(DivisionMembershipService);
  const matches = inject(MatchService);

  const others = computed(() => {
    const places = memberships.members().filter(({ userId }) => userId !== '' && userId === player.userId());
    const played = new Set(places.map(({ divisionId }) => getLeagueIdFromDivisionId(divisionId)));
    return leagues
      .availableLeagues()
      .filter(({ id, active }) => id !== player.leagueId() && active !== false && played.has(id));
  });

  async function loadMatches(seasonId: string): Promise<void> {
    await divisions.refreshSeasonDivisions(seasonId);
    await matches.refreshMatchesOfUser(seasonId);
  }
  effect(() => {
    // The selected league comes first.
    if (player.isLeagueOnItsWay()) return;
    for (const { id } of others()) {
      const season = seasons.getActiveSeasonForLeague(id);
      void untracked(() => (season ? loadMatches(season.id) : seasons.refreshLeagueSeasons(id)));
    }
  });

  function nextOf(league: League, found: readonly Match[]): readonly MatchElsewhere[] {
    const viewer = player.viewer();
    const playerIds = memberships.getPersonIdsOfUser(player.userId(), league.id);
    return found
      .map((match) => ({ match, messages: [], viewer: viewer && { ...viewer, playerIds } }))
      .filter(plays)
      .map((scene) => ({ league, match: scene.match, step: nextStepOf(matchRequests(scene), clock.now()) }))
      .filter(({ match, step }) => step || isOpenToResult(match))
      .sort((a, b) => Number(!a.step) - Number(!b.step) || startValueOf(a.match) - startValueOf(b.match))
      .slice(0, 1);
  }

  const answers = computed(() =>
    others().map((league): Answer<readonly MatchElsewhere[]> =>
      whenKnown(seasons.answerForLeague(league.id), () => {
        const season = seasons.getActiveSeasonForLeague(league.id);
        return season ? whenKnown(matches.answerForUser(season.id), (found) => nextOf(league, found)) : [];
      }),
    ),
  );

  return {
    isComing: computed(() => answers().includes(undefined)),
    matches: computed(() => answers().flatMap((answer) => known(answer) ?? [])),
    openLeague: (league: League): void => leagues.selectLeague(league),
  };
}
