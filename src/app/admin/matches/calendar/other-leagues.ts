/*
 * Collects the coming matches of a club's other leagues as engagements. For each league, the path
 * runs from its active season through the divisions to their matches and members. Leagues and
 * divisions are read in parallel, then flattened into one list. The outer function needs an
 * injection context, but the function it returns can run later.
 */
import { inject, untracked } from '@angular/core';

import { judgeFailure } from '../../../core/connection/failure.rules';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import type { League } from '../../../core/data/leagues/league.record';
import { getLeagueClubId, leagueBelongsToClub } from '../../../core/selection/league-club.rules';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { localDate } from '../../../core/tools/calendar.rules';
import { engagementsOf, type Engagement } from './round-places.rules';

/** Reads what the other leagues of a league's club have still to play: many records, for whoever is making a calendar. */
export function injectOtherLeagues(): (league: League) => Promise<readonly Engagement[]> {
  const read = inject(FirebaseReadService);
  const leagues = inject(LeagueContextService);

  async function engagementsIn({ id: leagueId, structureSettings }: League): Promise<readonly Engagement[]> {
    const { matchDurationMinutes } = structureSettings.scheduling;
    // Without an active season, the league has no divisions to read and adds nothing.
    const season = (await read.getSeasonsForLeague(leagueId)).find(({ status }) => status === 'active');
    const divisions = season ? await read.getDivisionsForSeason(season.id) : [];
    const today = localDate();
    const ofDivisions = await Promise.all(
      divisions.map(async ({ id }) => {
        // Dates written year first, such as 2027-01-07, sort correctly as text. Today's matches
        // are kept.
        const matches = (await read.getMatchesForDivision(id)).filter(
          ({ scheduledDate = '' }) => scheduledDate >= today,
        );
        // Saves reading the members when nothing is left to play.
        if (matches.length === 0) return [];
        return engagementsOf(matches, await read.getDivisionMembersForDivision(id), matchDurationMinutes);
      }),
    );
    return ofDivisions.flat();
  }

  return async (league) => {
    if (!read.isConfigured()) return [];
    // `untracked` keeps a calling effect or computed from running again when the leagues change.
    const others = untracked(leagues.availableLeagues).filter(
      ({ id, ...other }) => id !== league.id && leagueBelongsToClub(other, getLeagueClubId(league)),
    );
    const found = await Promise.all(
      others.map((other) =>
        engagementsIn(other).catch((failure: unknown) => {
          // What is closed to this admin can't be respected, and must not keep them from starting their own league.
          if (judgeFailure(failure).kind === 'rights') return [];
          // Any other failure rejects the whole call, so no calendar is built on half of the
          // engagements.
          throw failure;
        }),
      ),
    );
    return found.flat();
  };
}
