import { aMatch } from '../../../core/data/matches/match.fixture';
import type { Match } from '../../../core/data/matches/match.record';
import { buildReviewMatches, listMatches, listUpcoming } from '../lists/match-lists.rules';
import { buildFinalizedMatchChatMessage, buildUpcomingMatchChatMessage } from './communication.rules';
import { isInRange, sortFinalizedMatches } from './finalized-tracking.rules';

const now = new Date(2027, 0, 10, 12);
const division = { id: 'd', seasonId: 's', name: 'Divisão 1', order: 1, maxPlayers: 8, preferredDaysOfWeek: [] };
const listed = (...matches: Partial<Match>[]) =>
  listMatches(division, matches.map(aMatch), [], null, () => 'Jornada 3');
const finals = (...matches: Partial<Match>[]) =>
  buildReviewMatches(listed(...matches.map((match) => ({ ...match, status: 'final' as const }))), ['final'], 'en-GB');

describe('match announcements', () => {
  it('name day, place and players of an upcoming match', () => {
    const [match] = listUpcoming(
      listed({
        scheduledDate: '2027-01-12',
        scheduledStartTime: '19:00',
        scheduledEndTime: '20:30',
        courtName: 'Campo 2',
      }),
      now,
      3,
    );
    expect(match && buildUpcomingMatchChatMessage(match, 'Liga de Verão', 'en-GB')).toBe(
      '📅 Upcoming match\nLiga de Verão\nTue 12 Jan · 19:00 - 20:30 · Court 2 · Division 1 · Round 3\nAna / Bruno vs Carla / Duarte',
    );
  });

  it('omit unknown parts of a result', () => {
    const [match] = finals({ courtName: '', score: [] });
    expect(match && buildFinalizedMatchChatMessage(match, 'Liga', 'en-GB')).toBe(
      '✅ Final result\nLiga\nAna / Bruno vs Carla / Duarte\nResult: —\nDivision 1 · Round 3',
    );
  });

  it('sorts and filters finished matches by the time of their result, or else of the match', () => {
    const items = sortFinalizedMatches(
      finals(
        { id: 'unknown' },
        { id: 'played', scheduledDate: '2027-01-05' },
        { id: 'tonight', scheduledDate: '2027-01-10', scheduledStartTime: '21:00' },
        { id: 'old', workflowMeta: { finalizedAt: '2026-12-01T10:00:00Z' } },
        { id: 'today', workflowMeta: { finalizedAt: now.toISOString(), submittedAt: '2026-12-01T10:00:00Z' } },
      ),
    );
    const inRange = (range: 'all' | 'today' | 'seven-days') =>
      items.filter((item) => isInRange(item, range, now)).map(({ matchId }) => matchId);
    expect(inRange('all')).toEqual(['tonight', 'today', 'played', 'old', 'unknown']);
    expect(inRange('today')).toEqual(['tonight', 'today']);
    expect(inRange('seven-days')).toEqual(['today', 'played']);
  });
});
