/*
 * Generates all matches of a season, two per division and round, with their chats and read states.
 * For each match, `stateOf` picks a state from the round and the place, `planned` turns it into a
 * day, court, status and score, and `addTalk` writes the chat to go with it. The place is the
 * index of a match in its round across all divisions. Nothing is random, so the same `now` gives
 * the same season.
 */
import type { Draft } from '../documents/documents';
import type { Fields } from '../documents/values';
import { dateOf, daysFrom } from './calendar';
import { addMatchChannel, markRead, matchChannelIdOf } from './chats';
import { messagesOf } from './grande-match-talk';
import { seasonIdOf, type League } from './seeded-leagues';
import type { Person } from './seeded-people';
import { addMatch, addRoundOf, matchIdOf, type PlannedMatch } from './rounds';

const scores = ['6-4 6-3', '6-2 3-6 6-4', '7-5 6-4', '4-6 6-3 6-2', '6-1 6-2', '3-6 4-6', '7-6 6-7 6-3', '2-6 1-6'];
/**
 * Each slot starts when the one before it ends, so a court can take all three in one evening.
 */
const hours = [
  ['18:00', '19:30'],
  ['19:30', '21:00'],
  ['21:00', '22:30'],
] as const;

export type MatchState = 'played' | 'submitted' | 'conflict' | 'overdue' | 'postponed' | 'asked' | 'coming';

interface RoundState {
  /**
   * The state of every match in the round that `others` doesn't list.
   */
  readonly most: MatchState;
  /** Matches in other states, by their index in the round. */
  readonly others: Partial<Record<MatchState, readonly number[]>>;
}

/** The rounds with open work for admins. Earlier rounds have been played, later ones are still to come. */
const thisWeek: Readonly<Record<string, Readonly<Record<number, RoundState>>>> = {
  'liga-de-verao-season-4': {
    11: { most: 'played', others: { overdue: [2, 5, 8, 11, 14, 17, 20, 23] } },
    12: { most: 'submitted', others: { conflict: [4, 10, 16, 22], overdue: [7], postponed: [3, 13] } },
    13: { most: 'coming', others: { asked: [2, 6, 11, 17] } },
  },
  'liga-noturna-season-1': {
    5: { most: 'submitted', others: { conflict: [5], overdue: [8], postponed: [3, 10] } },
    6: { most: 'coming', others: { asked: [4, 9] } },
  },
};

/**
 * Finds the state of a match. In season 4 of the summer league, round 10 lies before the first
 * listed round and is played, round 14 is still to come, and place 7 of round 12 is overdue.
 */
function stateOf(league: League, round: number, place: number): MatchState {
  const rounds = thisWeek[seasonIdOf(league)] ?? {};
  const known = rounds[round];
  // For a season without an entry, the minimum of no numbers is Infinity, so all its rounds count
  // as played.
  if (!known) return league.ended || round < Math.min(...Object.keys(rounds).map(Number)) ? 'played' : 'coming';
  const [other] = Object.entries(known.others).find(([, places]) => places.includes(place)) ?? [];
  return (other as MatchState | undefined) ?? known.most;
}

/** One match a week for each player, with its channel. */
export function addSeasonMatches(draft: Draft, league: League, admin: Person): void {
  for (let round = 1; round <= (league.rounds ?? 0); round += 1) {
    // Round 1 falls on the first day of the season, round 12 on day 77.
    const day = daysFrom(league.started, (round - 1) * 7);
    league.divisions.forEach((players, index) => {
      addRoundOf(draft, league, index + 1, round, day);
      const seats = seatsIn(players, round);
      for (const order of [1, 2]) {
        // Counts through the divisions from 0: the second match of the sixth division has place 5
        // * 2 + 2 - 1 = 11.
        const place = index * 2 + order - 1;
        const state = stateOf(league, round, place);
        // The first match takes seats 0 to 3, the second 4 to 7, so a division needs eight
        // players.
        const match = planned(state, day, round, order, place, seats.slice(order * 4 - 4, order * 4));
        addMatch(draft, league, index + 1, match, admin);
        // Of the matches still to come, only every third has a chat, and only in a round listed in
        // `thisWeek`.
        const talks = state !== 'coming' || (place % 3 === 0 && thisWeek[seasonIdOf(league)]?.[round]);
        if (talks) addTalk(draft, league, index + 1, match, state, admin);
      }
    });
  }
}

/** Returns the players in their order for a round. All but the first move by one seat each week, to change partners. */
function seatsIn([first, ...others]: readonly Person[], round: number): readonly Person[] {
  // With eight players, the seven others are back in their first order in round 8.
  const turn = (round - 1) % others.length;
  const circle = [first!, ...others.slice(turn), ...others.slice(0, turn)];
  // Pairs the circle from both ends. For players 1 to 8, round 1 gives 1-8, 2-7, 3-6, 4-5. Round 2
  // gives 1-2, 3-8, 4-7, 5-6, so everyone has a new partner.
  return circle.slice(0, circle.length / 2).flatMap((player, seat) => [player, circle.at(-1 - seat)!]);
}

function planned(
  state: MatchState,
  roundDay: Date,
  round: number,
  order: number,
  place: number,
  players: readonly Person[],
): PlannedMatch {
  // Three matches an evening on each of four courts.
  const evening = daysFrom(roundDay, Math.floor(place / 12));
  // A postponed match already stands on its new day. The nine days must equal those in
  // `requestOf`, or the match and its request would name different dates.
  const day = state === 'postponed' ? daysFrom(evening, 9) : evening;
  // Places 0 to 3 play at 18:00, 4 to 7 at 19:30 and 8 to 11 at 21:00. Place 17 plays on the
  // second evening at 19:30, on court 2.
  const [startTime, endTime] = hours[Math.floor((place % 12) / 4)]!;
  const slot = { round, order, day, court: (place % 4) + 1, startTime, endTime, players };
  if (state === 'played') return { ...slot, status: 'final', score: scoreOf(round, place) };
  if (state === 'submitted' || state === 'conflict') return { ...slot, status: state, score: scoreOf(round, place) };
  // Overdue and coming matches are stored alike. Only their day tells them apart.
  if (state !== 'asked' && state !== 'postponed') return { ...slot, status: 'scheduled' };
  return { ...slot, status: 'scheduled', rescheduleMeta: requestOf(state, players[1]!, evening, startTime, endTime) };
}

const scoreOf = (round: number, place: number): string => scores[(round * 5 + place * 3) % scores.length]!;

/**
 * Describes the wish to move a match by nine days at the same hours. An "asked" request is still
 * open, a postponed one was resolved a day after it was made. Asking four days ahead keeps the
 * time of the request out of the future, even for a round that starts in four days.
 */
function requestOf(state: MatchState, by: Person, original: Date, startTime: string, endTime: string): Fields {
  const proposed = dateOf(daysFrom(original, 9));
  return {
    status: state === 'asked' ? 'requested' : 'scheduled',
    requestedByName: by.name,
    requestedByUserId: by.uid,
    requestedAt: daysFrom(original, -4).toISOString(),
    reason: 'Nesse dia estou fora em trabalho.',
    originalScheduledDate: dateOf(original),
    originalScheduledStartTime: startTime,
    originalScheduledEndTime: endTime,
    proposedScheduledDate: proposed,
    proposedScheduledStartTime: startTime,
    proposedScheduledEndTime: endTime,
    ...(state === 'postponed' && { resolvedAt: daysFrom(original, -3).toISOString() }),
  };
}

function addTalk(
  draft: Draft,
  league: League,
  division: number,
  match: PlannedMatch,
  state: MatchState,
  admin: Person,
): void {
  const { round, players, day } = match;
  const isOver = state === 'played';
  // A chat with a result ends the day after the match, any other one yesterday.
  const latest = isOver || state === 'submitted' || state === 'conflict' ? daysFrom(day, 1) : daysFrom(draft.now, -1);
  // The last message is capped at the present, so that no chat ends in the future.
  const channel = {
    matchId: matchIdOf(league, division, match),
    division,
    round,
    players,
    latest: latest < draft.now ? latest : draft.now,
    ...(isOver && { archivedBy: admin }),
  };
  addMatchChannel(draft, league, channel, messagesOf(match, state, admin));
  // Most players haven't read the last message.
  const unreadOf = (place: number) => (place < 2 ? 0 : 1);
  // The admin and the first player have read everything; the other three have one unread message.
  markRead(draft, matchChannelIdOf(league, channel.matchId), [admin, ...players], unreadOf);
}
