/*
 * Measures how long it takes to bring the tables of 20 divisions up to date after one match
 * changes. Members and matches are built once and put into the services; each run then replaces
 * one match and reads all tables through a single `computed`. The median goes into the task's
 * metadata, and no limit is checked here.
 */
import { computed } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { medianTime } from '../../../testing/median-time';
import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import { aMatch } from '../../core/data/matches/match.fixture';
import type { Match } from '../../core/data/matches/match.record';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { MatchService } from '../matches/match.service';
import { StandingsService } from './standings.service';

const seasonId = 'liga-season-1';
const upTo = (count: number) => Array.from({ length: count }, (_, index) => index + 1);
const divisionIds = upTo(20).map((number) => `${seasonId}-division-${number}`);
/**
 * The remainder makes places wrap around: place 12 ends in `/0`, and higher places in the matches
 * land on the same 12 names.
 */
const nameOf = (divisionId: string, place: number) => `José Conceição ${divisionId.split('-').at(-1)}/${place % 12}`;

const members = divisionIds.flatMap((divisionId) =>
  upTo(12).map((place) => {
    const displayName = nameOf(divisionId, place);
    return aDivisionMember({ id: displayName, userId: displayName, divisionId, displayName });
  }),
);
const matches = divisionIds.flatMap((divisionId) =>
  upTo(66).map((number): Match => {
    const roundId = `${divisionId}-round-${Math.ceil(number / 3)}`;
    // Four places in a row give four different players: match 9 has places 10, 11, 0 and 1.
    const [a1 = '', a2 = '', b1 = '', b2 = ''] = upTo(4).map((place) => nameOf(divisionId, number + place));
    const teamA = { player1Name: a1, player2Name: a2 };
    const teamB = { player1Name: b1, player2Name: b2 };
    const score = [
      { teamA: 6, teamB: 4 },
      { teamA: 3, teamB: 6 },
      { teamA: 7, teamB: 5 },
    ];
    return aMatch({
      id: `${roundId}-match-${number % 3}`,
      seasonId,
      divisionId,
      roundId,
      teamA,
      teamB,
      score,
      status: 'final',
    });
  }),
);

it('all tables of 20 divisions, 12 players and 66 matches each, after one match changes', ({ task }) => {
  TestBed.inject(DivisionMembershipService).setSeasonMembers(seasonId, members);
  const service = TestBed.inject(MatchService);
  service.setSeasonMatches(seasonId, matches);
  const standings = TestBed.inject(StandingsService);
  const tables = computed(() => divisionIds.map((id) => standings.getStandingsForDivision(id)));
  // A first read, so that the initial calculation is not part of the measured time.
  tables();

  task.meta.milliseconds = medianTime(200, (run) => {
    // 37 and the 1320 matches share no factor, so consecutive runs do not soon repeat a match.
    const match = matches[(run * 37) % matches.length]!;
    service.upsertLocalMatch({
      ...match,
      score: [
        { teamA: 6, teamB: run % 5 },
        { teamA: 6, teamB: 1 },
      ],
    });
    // A `computed` is lazy: without this read, the run would not include the calculation of the
    // tables.
    tables();
  });
});
