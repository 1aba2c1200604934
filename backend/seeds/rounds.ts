import type { Draft } from '../documents/documents';
import { Timestamp, type Fields } from '../documents/values';
import { dateOf, hoursFrom } from './calendar';
import { divisionIdOf, seasonIdOf, type League } from './leagues';
import type { Person } from './people';

export interface Round {
  readonly number: 1 | 2 | 3;
  readonly day: Date;
  readonly status: 'scheduled' | 'submitted' | 'final';
  /** Games of team A and team B in each set, as in "6-4 6-3". */
  readonly score?: string;
}

/** Places in the division, team A before team B: each player has each other one as partner once. */
const pairings = {
  1: [0, 1, 2, 3],
  2: [0, 2, 1, 3],
  3: [0, 3, 1, 2],
} as const;

/** A round of a division of four, which is one match. */
export function addRound(draft: Draft, league: League, division: number, round: Round, admin: Person): void {
  const { number, day, status, score } = round;
  const divisionId = divisionIdOf(league, division);
  const roundId = `${divisionId}-round-${number}`;
  const shared = { seasonId: seasonIdOf(league), divisionId, updatedAt: Timestamp.at(league.started) };
  draft.set(`rounds/${roundId}`, {
    ...shared,
    id: roundId,
    number,
    name: `Jornada ${number}`,
    scheduledDate: dateOf(day),
  });

  const players = league.divisions[division - 1] ?? [];
  const nameAt = (place: number): string => players[pairings[number][place]!]!.name;
  const matchId = `${roundId}-match-1`;
  draft.set(`matches/${matchId}`, {
    ...shared,
    id: matchId,
    roundId,
    courtName: `Campo ${division}`,
    scheduledDate: dateOf(day),
    scheduledStartTime: '19:00',
    scheduledEndTime: '20:30',
    schedulingMeta: { mode: 'division_shared', availabilityConflict: false },
    teamA: { player1Name: nameAt(0), player2Name: nameAt(1) },
    teamB: { player1Name: nameAt(2), player2Name: nameAt(3) },
    status,
    ...(score && {
      score: score.split(' ').map((set) => ({ teamA: Number(set[0]), teamB: Number(set[2]) })),
      workflowMeta: workflowOf(round, players[0]!, admin),
    }),
  });
}

function workflowOf({ day, status }: Round, player: Person, admin: Person): Fields {
  const evening = new Date(`${dateOf(day)}T21:00:00.000Z`);
  const submitted = {
    submittedByName: player.name,
    submittedByUserId: player.uid,
    submittedAt: evening.toISOString(),
  };
  if (status !== 'final') return submitted;
  const decided = hoursFrom(evening, 12).toISOString();
  return {
    ...submitted,
    confirmedByName: admin.name,
    confirmedByUserId: admin.uid,
    confirmedAt: decided,
    finalizedByName: admin.name,
    finalizedByUserId: admin.uid,
    finalizedAt: decided,
  };
}
