import { inject, untracked } from '@angular/core';

import { getLeagueIdFromDivisionId } from '../../core/names/competition-id.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { DivisionService } from '../divisions/division.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { MatchService } from '../matches/match.service';
import { SeasonContextService } from '../seasons/season-context.service';
import type { RosterRecords } from './roster-steps';

/** Without a backend, what this device shows is all there is. */
export function demoRosterRecords(): RosterRecords {
  const leagues = inject(LeagueContextService);
  const divisions = inject(DivisionService);
  const seasons = inject(SeasonContextService);
  const memberships = inject(DivisionMembershipService);
  const matches = inject(MatchService);
  const all = untracked;
  const changed = <T extends object>(record: T, changes: Partial<Omit<T, 'id' | 'updatedAt'>>): T => ({
    ...record,
    ...changes,
  });

  return {
    season: async (id) =>
      all(() => seasons.getSeasonsForLeague(getLeagueIdFromDivisionId(`${id}-player-pool`))).find(
        (season) => season.id === id,
      ),
    card: async () => undefined,
    place: async (id) => all(memberships.members).find((place) => place.id === id),
    match: async (id) => all(() => matches.getMatchById(id.replace(/-round-\d+-match-\d+$/, ''), id)),
    placesIn: async (ids) => all(() => ids.flatMap((id) => memberships.getMembersForDivision(id))),
    matchesIn: async (ids) => all(() => ids.flatMap((id) => matches.getMatchesForDivision(id))),
    addCard: (card) => card,
    addPlace: (place) => place,
    changePlace: changed,
    removePlace: () => undefined,
    changeSeason: changed,
    changeMatch: changed,
    league: async (id) => all(() => leagues.getLeagueById(id)) ?? undefined,
    divisionsOf: async (seasonId) => [...all(() => divisions.getDivisionsForSeason(seasonId))],
    changeRules: (league) => league,
    putDivision: (division) => division,
    removeDivision: () => undefined,
  };
}
