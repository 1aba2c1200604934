import type { Draft } from '../documents/documents';
import { text, Timestamp, type Fields } from '../documents/values';
import { dateOf, hoursFrom } from './calendar';
import { divisionIdOf, seasonIdOf, type League } from './seeded-leagues';
import type { Person } from './seeded-people';

interface Result {
  readonly day: Date;
  readonly status: 'scheduled' | 'submitted' | 'conflict' | 'final';
  /** The games in each set, team A first, such as "6-4 6-3". */
  readonly score?: string;
}

export interface Round extends Result {
  readonly number: 1 | 2 | 3;
}

export interface PlannedMatch extends Result {
  readonly round: number;
  /** The match's number within the round of its division. */
  readonly order: number;
  readonly court: number;
  readonly startTime: string;
  readonly endTime: string;
  /** Team A first. */
  readonly players: readonly Person[];
  /** A request for another date. */
  readonly rescheduleMeta?: Fields;
}

/** Indexes of the division's players, team A first. All players partner each other once. */
const pairings = {
  1: [0, 1, 2, 3],
  2: [0, 2, 1, 3],
  3: [0, 3, 1, 2],
} as const;

/** A round in a division of four players, which is one match. */
export function addRound(draft: Draft, league: League, division: number, round: Round, admin: Person): void {
  const { number, ...result } = round;
  const players = league.divisions[division - 1] ?? [];
  const slot = { round: number, order: 1, court: division, startTime: '19:00', endTime: '20:30' };
  addRoundOf(draft, league, division, number, result.day);
  const seats = pairings[number].map((place) => players[place]!);
  addMatch(draft, league, division, { ...slot, ...result, players: seats }, admin);
}

export function addRoundOf(draft: Draft, league: League, division: number, number: number, day: Date): void {
  const id = roundIdOf(league, division, number);
  draft.set(`rounds/${id}`, {
    ...placeOf(league, division),
    id,
    number,
    name: `Jornada ${number}`,
    scheduledDate: dateOf(day),
  });
}

const roundIdOf = (league: League, division: number, number: number): string =>
  `${divisionIdOf(league, division)}-round-${number}`;

export const matchIdOf = (league: League, division: number, { round, order }: PlannedMatch): string =>
  `${roundIdOf(league, division, round)}-match-${order}`;

const placeOf = (league: League, division: number): Fields => ({
  seasonId: seasonIdOf(league),
  divisionId: divisionIdOf(league, division),
  updatedAt: Timestamp.at(league.started),
});

/** The first player has submitted the result, if any. `admin` has decided it, unless its status is still `submitted`. */
export function addMatch(draft: Draft, league: League, division: number, match: PlannedMatch, admin: Person): void {
  const { players, score, rescheduleMeta } = match;
  const seats = players.map((player) => {
    const place = draft.get(`divisionMembers/${divisionIdOf(league, division)}-${player.uid}`);
    return { name: player.name, id: text(place?.fields['clubPlayerId']) };
  });
  const team = (first: number) => ({
    player1Name: seats[first]!.name,
    player2Name: seats[first + 1]!.name,
    player1Id: seats[first]!.id,
    player2Id: seats[first + 1]!.id,
  });
  const id = matchIdOf(league, division, match);
  draft.set(`matches/${id}`, {
    ...placeOf(league, division),
    id,
    roundId: roundIdOf(league, division, match.round),
    courtName: `Campo ${match.court}`,
    scheduledDate: dateOf(match.day),
    scheduledStartTime: match.startTime,
    scheduledEndTime: match.endTime,
    schedulingMeta: { mode: 'division_shared', availabilityConflict: false },
    teamA: team(0),
    teamB: team(2),
    status: match.status,
    ...(rescheduleMeta && { rescheduleMeta }),
    ...(score && {
      score: setsOf(score),
      workflowMeta: workflowOf(match, players, admin),
    }),
  });
}

export const setsOf = (score: string): Fields[] =>
  score.split(' ').map((set) => ({ teamA: Number(set[0]), teamB: Number(set[2]) }));

export const submittedOn = (day: Date): Date => new Date(`${dateOf(day)}T21:00:00.000Z`);

function workflowOf({ day, status }: Result, players: readonly Person[], admin: Person): Fields {
  const [player, , opponent] = players as [Person, Person, Person];
  const evening = submittedOn(day);
  const submitted = {
    upcomingPublishedAt: hoursFrom(evening, -48).toISOString(),
    submittedByName: player.name,
    submittedByUserId: player.uid,
    submittedAt: evening.toISOString(),
  };
  const decided = hoursFrom(evening, 12).toISOString();
  if (status === 'conflict') {
    return {
      ...submitted,
      conflictMarkedByName: admin.name,
      conflictMarkedByUserId: admin.uid,
      conflictMarkedAt: decided,
      conflictReason: 'O segundo set não bate certo com o que a outra equipa contou.',
    };
  }
  if (status !== 'final') return submitted;
  return {
    ...submitted,
    confirmedByName: opponent.name,
    confirmedByUserId: opponent.uid,
    confirmedAt: hoursFrom(evening, 1).toISOString(),
    finalizedByName: admin.name,
    finalizedByUserId: admin.uid,
    finalizedAt: decided,
  };
}
