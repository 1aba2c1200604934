/*
 * Checks, against one fixed moment, which status a match gets and in which scopes it is listed,
 * and then how cards are grouped by round. `scopes` tests each scope separately, because a match
 * can be in two at once: a pending match is also upcoming.
 */
import { aMatch } from '../../../core/data/matches/match.fixture';
import type { Match } from '../../../core/data/matches/match.record';
import {
  getOpenMatchStatus,
  groupByRound,
  isMatchInSelectedScope,
  type LeagueMatchCard,
  type MatchScope,
} from './division-games.rules';

/**
 * Months count from 0, so this is noon on 10 May 2026 in local time. A match at 19:00 that day is
 * still ahead, and one on 9 May is past.
 */
const now = new Date(2026, 4, 10, 12).getTime();
const on = (scheduledDate: string, fields: Partial<Match> = {}): Match =>
  aMatch({ scheduledDate, scheduledStartTime: '19:00', ...fields });

const scopes = (match: Match): string =>
  (['upcoming', 'pending', 'completed'] satisfies MatchScope[])
    .filter((scope) => isMatchInSelectedScope(match, scope, now))
    .join(' ');

describe('matches of a division', () => {
  it.each([
    ['to be played', on('2026-05-10'), 'scheduled', 'upcoming'],
    [
      'being played',
      on('2026-05-10', { scheduledStartTime: '11:00', scheduledEndTime: '12:30' }),
      'scheduled',
      'upcoming',
    ],
    ['to be played at any time of this day', on('2026-05-10', { scheduledStartTime: '' }), 'scheduled', 'upcoming'],
    ['without a date', aMatch(), 'scheduled', 'upcoming'],
    ['played without a result', on('2026-05-09'), 'noResult', 'upcoming pending'],
    ['waiting for admin', on('2026-05-12', { status: 'submitted' }), 'admin', 'upcoming pending'],
    ['in dispute', on('2026-05-09', { status: 'conflict' }), 'conflict', 'upcoming pending'],
    [
      'put off, whatever its result',
      on('2026-05-09', { status: 'submitted', rescheduleMeta: { status: 'waiting_new_date' } }),
      'postponed',
      'upcoming pending',
    ],
  ])('%s', (_what, match, status, found) => {
    expect([getOpenMatchStatus(match, now), scopes(match)]).toEqual([status, found]);
  });

  // The date is past, yet the match is not pending, because a final status rules that out before
  // the date matters.
  it('are completed once they are final', () =>
    expect(scopes(on('2026-05-09', { status: 'final' }))).toBe('completed'));

  it('are grouped by round, with unknown rounds first', () => {
    const card = (id: string, roundNumber: number) =>
      ({ id, roundNumber, roundId: `r${roundNumber}` }) as LeagueMatchCard;
    // Cards a and d share round 2 and keep their input order, giving 'ad'. Number 0 sorts before
    // the real rounds.
    const rounds = groupByRound([card('a', 2), card('b', 1), card('c', 0), card('d', 2)]);
    expect(rounds.map(({ matches }) => matches.map(({ id }) => id).join(''))).toEqual(['c', 'b', 'ad']);
    expect(groupByRound([card('a', 1), card('b', 2)], true).map(({ roundId }) => roundId)).toEqual(['r2', 'r1']);
  });
});
