/*
 * Runs matches written as short text through the real membership, match and standings services and
 * compares the finished tables. An example sets up a league with its settings, then members,
 * matches and adjustments, and lists the rows it expects in order. Ids do the joining: by default
 * the helpers give a player in a match the `userId` of the member. A separate test uses four
 * players of one name to show that points follow the ids.
 */
import { TestBed } from '@angular/core/testing';

import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { aLeague } from '../../core/data/leagues/league.fixture';
import {
  getDefaultLeagueStructureSettings,
  type AdjustmentRule,
  type LeagueStructureSettings,
} from '../../core/data/leagues/league-structure.record';
import { aMatch } from '../../core/data/matches/match.fixture';
import type { Match, MatchSubstitution } from '../../core/data/matches/match.record';
import { personIdOf } from '../../core/names/person-id.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { MatchService } from '../matches/match.service';
import { StandingsService } from './standings.service';

/**
 * Contains the ids of the league and the season used below, `liga` and `liga-season-1`; the rows
 * take their season from it.
 */
const divisionId = 'liga-season-1-division-1';

/**
 * `fields` come last and win, so an example can replace an id or a status.
 */
const member = (displayName: string, fields: Partial<DivisionMember> = {}): DivisionMember =>
  aDivisionMember({ id: displayName, divisionId, userId: `user-${displayName}`, displayName, ...fields });

/** A match such as "Ana Rui 6-4 6-3 Eva Gil". */
function played(text: string, fields: Partial<Match> = {}): Match {
  // Words that start with a digit are sets, the others are names in the order of the seats. A name
  // must not start with a digit or contain a space.
  const words = text.split(' ');
  const [a1 = '', a2 = '', b1 = '', b2 = ''] = words.filter((word) => !/^\d/.test(word));
  // Reads the first and the third character, so a set has one digit on each side: `6-4` gives 6
  // and 4.
  const score = words
    .filter((word) => /^\d/.test(word))
    .map((set) => ({ teamA: Number(set[0]), teamB: Number(set[2]) }));
  // The ids follow the same pattern as in `member`. A name without a member, such as Zita in the
  // example with tenths of points, gets no row.
  const team = (player1Name: string, player2Name: string) => ({
    ...{ player1Name, player1Id: `user-${player1Name}` },
    ...{ player2Name, player2Id: `user-${player2Name}` },
  });
  const teams = { teamA: team(a1, a2), teamB: team(b1, b2) };
  // `fields` override the teams and the score read from the text. The text is also the id, unless
  // `fields` bring one.
  return aMatch({ id: text, divisionId, seasonId: 'liga-season-1', status: 'final', score, ...teams, ...fields });
}

const rule = (trigger: AdjustmentRule['trigger'], pointsDelta: number, enabled = true): AdjustmentRule => ({
  id: trigger,
  name: trigger,
  description: '',
  trigger,
  pointsDelta,
  enabled,
});

/**
 * By default Zita has taken the place of Rui, and he gets no points for the match. The examples
 * change a field or two: he keeps his 3 points if the request was cancelled or not answered, or if
 * the scoring mode is another. An unanswered request still costs him the points if it comes from
 * leaving the season.
 */
const substitution = (fields: Partial<MatchSubstitution>): Partial<Match> => ({
  substitutions: [
    {
      id: 'substitution',
      status: 'assigned',
      replacedPlayerId: 'user-Rui',
      replacedPlayerName: 'Rui',
      substitutePlayerName: 'Zita',
      requestedAt: '2026-05-01T10:00:00.000Z',
      scoringMode: 'replaced_player_zero_points',
      ...fields,
    },
  ],
});

/**
 * `rankDivision` looks only at `annulHistoricalPoints`; the other flag is its opposite, so that
 * the record does not contradict itself.
 */
const leftSeason = (annulHistoricalPoints: boolean): Partial<DivisionMember> => ({
  leagueStatus: 'inactive',
  seasonRosterExit: {
    status: 'withdrawn',
    destination: 'inactive',
    effectiveAt: '2026-05-01T10:00:00.000Z',
    preserveHistoricalPoints: !annulHistoricalPoints,
    annulHistoricalPoints,
  },
});

interface Example {
  readonly what: string;
  readonly settings?: Partial<LeagueStructureSettings>;
  /**
   * `four` if left out.
   */
  readonly members?: readonly DivisionMember[];
  readonly matches: readonly Match[];
  /** Adjustments by an admin. */
  readonly adjusted?: Readonly<Record<string, number>>;
  /** Name, points, game difference. */
  readonly table: readonly string[];
}

/**
 * Not in the order of names, so a table sorted by name cannot just repeat the input.
 */
const four = ['Eva', 'Gil', 'Ana', 'Rui'].map((name) => member(name));
const win = 'Ana Rui 6-4 6-3 Eva Gil';

/**
 * With sets that count double, 6-3 3-6 6-4 gives Ana 1 + 2 x 2 = 5 points and 15 games to 13. In
 * the last example, Gil comes first with 1 point because Ana, with 3, has left. Rui has results,
 * so his row stays, but annulled to 0. Eva and Ida left without results and get no row. The Sub
 * counts 0 in spite of the 2 points by hand.
 */
const examples: readonly Example[] = [
  { what: 'no match yet', matches: [], table: ['Ana 0 0', 'Eva 0 0', 'Gil 0 0', 'Rui 0 0'] },
  {
    // 1 point for playing, 1 for each set; 12 games to 7.
    what: 'one match',
    matches: [played(win)],
    table: ['Ana 3 5', 'Rui 3 5', 'Eva 1 -5', 'Gil 1 -5'],
  },
  {
    // The first match gives Ana and Rui 3, the second Ana and Eva 1 + 2 x 1: Ana 6, Rui 3 + 2, Eva 1 + 3, Gil 1 + 2.
    what: 'partners that change',
    matches: [played(win), played('Ana Eva 6-2 3-6 6-4 Rui Gil')],
    table: ['Ana 6 8', 'Rui 5 2', 'Eva 4 -2', 'Gil 3 -8'],
  },
  {
    // All four have 1 + 3 points. Gil and Rui have won more games.
    what: 'equal points by games, and then by names',
    matches: [played('Ana Eva 7-5 7-5 Gil Rui'), played('Gil Rui 6-0 6-0 Ana Eva')],
    table: ['Gil 4 8', 'Rui 4 8', 'Ana 4 -8', 'Eva 4 -8'],
  },
  {
    what: 'sets that count double',
    settings: { pointsPerSet: 2 },
    matches: [played('Ana Rui 6-3 3-6 6-4 Eva Gil')],
    table: ['Ana 5 2', 'Rui 5 2', 'Eva 3 -2', 'Gil 3 -2'],
  },
  {
    what: 'no results that are invalid or not final',
    matches: [
      played(win, { status: 'submitted' }),
      played(win, { status: 'confirmed' }),
      played('Ana Rui 6-5 Eva Gil'),
    ],
    table: ['Ana 0 0', 'Eva 0 0', 'Gil 0 0', 'Rui 0 0'],
  },
  {
    // Winners get 3 + 0.5 + 1, losers 1 + 0.5 - 1. Eva gets 2 by hand, and Rui loses 1.
    what: 'adjustments by rules and by hand',
    settings: {
      adjustmentRules: [
        rule('presence', 0.5),
        rule('win_bonus', 1),
        rule('loss_penalty', -1),
        rule('win_bonus', 9, false),
      ],
    },
    members: [...four.filter(({ id }) => id !== 'Eva'), member('Eva', { clubPlayerId: 'card-eva' })],
    matches: [
      played(win, {
        teamB: { player1Name: 'Eva', player1Id: 'card-eva', player2Name: 'Gil', player2Id: 'user-Gil' },
      }),
    ],
    adjusted: { Eva: 2, Rui: -1 },
    table: ['Ana 4.5 5', 'Rui 3.5 5', 'Eva 2.5 -5', 'Gil 0.5 -5'],
  },
  {
    // Three times 0.1 must equal 0.3, so that the games decide.
    what: 'ties in tenths of points',
    settings: { presencePoints: 0, adjustmentRules: [rule('presence', 0.1)] },
    matches: ['4-6 3-6', '4-6 2-6', '4-6 1-6'].map((score) => played(`Rui Zita ${score} Eva Gil`)),
    members: [member('Rui'), member('Ana')],
    adjusted: { Ana: 0.3 },
    table: ['Ana 0.3 0', 'Rui 0.3 -18'],
  },
  {
    what: 'no points for a replaced player and the substitute',
    members: [...four, member('Zita')],
    matches: [played(win, substitution({}))],
    table: ['Ana 3 5', 'Eva 1 -5', 'Gil 1 -5', 'Rui 0 0', 'Zita 0 0'],
  },
  {
    what: 'a player who has withdrawn a substitute request',
    matches: [played(win, substitution({ status: 'cancelled' }))],
    table: ['Ana 3 5', 'Rui 3 5', 'Eva 1 -5', 'Gil 1 -5'],
  },
  {
    what: 'a player whose substitution does not affect points',
    matches: [played(win, substitution({ scoringMode: 'none' as MatchSubstitution['scoringMode'] }))],
    table: ['Ana 3 5', 'Rui 3 5', 'Eva 1 -5', 'Gil 1 -5'],
  },
  {
    what: 'a player whose substitute request was not answered',
    matches: [played(win, substitution({ status: 'requested', substitutePlayerName: undefined }))],
    table: ['Ana 3 5', 'Rui 3 5', 'Eva 1 -5', 'Gil 1 -5'],
  },
  {
    what: 'no points for a player who has left the season, even without a substitute',
    matches: [
      played(win, substitution({ status: 'requested', substitutePlayerName: undefined, origin: 'season_withdrawal' })),
    ],
    table: ['Ana 3 5', 'Eva 1 -5', 'Gil 1 -5', 'Rui 0 0'],
  },
  {
    what: 'players who left: hidden without points, last with points, or annulled',
    members: [
      member('Ana', leftSeason(false)),
      member('Rui', leftSeason(true)),
      member('Eva', leftSeason(false)),
      member('Ida', { leagueStatus: 'inactive' }),
      member('Gil'),
      member('Sub', {
        seasonPlaceholder: { kind: 'sub', replacedMemberId: 'Eva', replacedUserId: 'user-Eva', createdAt: '' },
      }),
    ],
    matches: [played('Ana Rui 6-4 6-3 Gil Zita')],
    adjusted: { Sub: 2 },
    table: ['Gil 1 -5', 'Ana 3 5', 'Rui 0 0', 'Sub 0 0'],
  },
];

// All four names are equal, so only the ids can keep the players apart.
it('standings distinguish four players with the same name', () => {
  const silva = 'João Silva';
  const members = ['1', '2', '3', '4'].map((id) => member(silva, { id, clubPlayerId: id, userId: `user-${id}` }));
  // Player 1 wins with each of the others.
  const matches = ['1234', '1324', '1423'].map((seats) => {
    // Each character of the text is one seat: `1324` puts 1 and 3 against 2 and 4.
    const [a1, a2, b1, b2] = seats;
    // Only the score of this text counts, since both teams are replaced below.
    return played('x x 6-0 6-0 x x', {
      id: seats,
      teamA: { player1Name: silva, player1Id: a1, player2Name: silva, player2Id: a2 },
      teamB: { player1Name: silva, player1Id: b1, player2Name: silva, player2Id: b2 },
    });
  });
  TestBed.inject(LeagueContextService).setAvailableLeagues([aLeague({ id: 'liga' })]);
  TestBed.inject(DivisionMembershipService).setSeasonMembers('liga-season-1', members);
  TestBed.inject(MatchService).setSeasonMatches('liga-season-1', matches);
  const rows = TestBed.inject(StandingsService).getStandingsForDivision(divisionId);
  // A win is worth 1 + 2 = 3 and a loss 1. Player 1 wins three times for 9; the others win once
  // and lose twice for 3 + 1 + 1 = 5. They also tie on games and name, and the stable sort leaves
  // them in the order of the members.
  expect(rows.map(({ playerId, totalPoints }) => `${playerId} ${totalPoints}`)).toEqual(['1 9', '2 5', '3 5', '4 5']);
});

describe('standings', () => {
  it.each(examples)('count $what', ({ settings, members = four, matches, adjusted = {}, table }) => {
    // The defaults are filled in, so an example names only the settings it changes.
    TestBed.inject(LeagueContextService).setAvailableLeagues([
      aLeague({ id: 'liga', structureSettings: { ...getDefaultLeagueStructureSettings(), ...settings } }),
    ]);
    TestBed.inject(DivisionMembershipService).setSeasonMembers('liga-season-1', members);
    TestBed.inject(MatchService).setSeasonMatches('liga-season-1', matches);
    const standings = TestBed.inject(StandingsService);
    for (const [name, points] of Object.entries(adjusted)) {
      // Adjustments are listed by name but applied by id, so an adjusted name must be unique
      // within its example.
      const player = members.find(({ displayName }) => displayName === name)!;
      standings.applyAdjustmentOverride(divisionId, personIdOf(player), points);
    }

    const rows = standings.getStandingsForDivision(divisionId);
    expect(rows.map(({ playerName, totalPoints, gameDiff }) => `${playerName} ${totalPoints} ${gameDiff}`)).toEqual(
      table,
    );
    // Ranks run from 1 without gaps or shared places, also for equal points and for players who
    // have left.
    expect(rows.map(({ rank }) => rank)).toEqual(rows.map((_, index) => index + 1));
  });
});
