import { inject, untracked } from '@angular/core';

import { judgeFailure } from '../../core/connection/failure.rules';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { League } from '../../core/data/leagues/league.record';
import { getLeagueClubId, leagueBelongsToClub } from '../../core/selection/league-club.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { engagementsOf, type MatchEngagement } from './engagements.rules';

interface WantedEngagements {
  readonly day: string;
  /** Also includes all later days. */
  readonly andLater?: boolean;
  readonly without?: League;
}

/**
 * Returns a function that reads when the courts and players of a league's club are busy, in all of its leagues that the
 * user may read. Call this function before a match gets a time.
 */
export function injectClubEngagements(): (
  league: League,
  wanted: WantedEngagements,
) => Promise<readonly MatchEngagement[]> {
  const read = inject(FirebaseReadService);
  const leagues = inject(LeagueContextService);

  async function engagementsIn({ id: leagueId, structureSettings }: League, { day, andLater }: WantedEngagements) {
    const season = (await read.getSeasonsForLeague(leagueId)).find(({ status }) => status === 'active');
    const divisions = season ? await read.getDivisionsForSeason(season.id) : [];
    const ids = divisions.map(({ id }) => id);
    const matches = await (andLater ? read.getMatchesFrom(ids, day) : read.getMatchesOn(ids, day));
    return engagementsOf(matches, structureSettings.scheduling.matchDurationMinutes);
  }

  return async (league, wanted) => {
    const ofClub = untracked(leagues.availableLeagues).filter(
      (other) =>
        other.id !== wanted.without?.id &&
        (other.id === league.id || leagueBelongsToClub(other, getLeagueClubId(league))),
    );
    const found = await Promise.all(
      ofClub.map((one) =>
        engagementsIn(one, wanted).catch((failure: unknown) => {
          // Ignore leagues that the user may not read: they must not block matches in the user's own league.
          if (judgeFailure(failure).kind === 'rights') return [];
          throw failure;
        }),
      ),
    );
    return found.flat();
  };
}
