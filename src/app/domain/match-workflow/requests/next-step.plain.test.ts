import { someMatchRights } from '../../../core/rights/match-rights.fixture';
import { aMatch } from '../../../core/data/matches/match.fixture';
import type { Match } from '../../../core/data/matches/match.record';
import { matchRequests } from './match-requests.rules';
import { nextStepOf } from './next-step.rules';

const now = new Date(2026, 4, 10, 12);
const played: Match = aMatch({
  teamA: { player1Name: 'Ana', player2Name: 'Bruno' },
  teamB: { player1Name: 'Carla', player2Name: 'Duarte' },
  scheduledDate: '2026-05-09',
  scheduledStartTime: '19:00',
});
/** The message about the request is too old to be loaded. */
const absent: Match = {
  ...played,
  scheduledDate: '2026-05-11',
  substitutions: [
    {
      ...{ id: 's', status: 'requested', scoringMode: 'replaced_player_zero_points', requestedAt: 'then' },
      ...{ replacedPlayerId: 'ana', replacedPlayerName: 'Ana' },
    },
  ],
};
const sent: Match = { ...played, status: 'submitted', workflowMeta: { submittedByUserId: 'ana', submittedAt: 'then' } };

it('asks admins to set a new date once all players have accepted it', () => {
  const requestedAt = '2026-05-08T10:00:00.000Z';
  const match: Match = { ...played, rescheduleMeta: { status: 'requested', requestedAt } };
  const stepBy = (senderUserId: string, happened: 'schedule_requested' | 'schedule_approved') => ({
    id: `${happened} ${senderUserId}`,
    senderUserId,
    step: { happened, about: requestedAt, playerName: 'Ana' },
  });
  const stepFor = (userId: string, ...agreeing: readonly string[]) => {
    const viewer = { userId, playerIds: [userId], rights: someMatchRights('league_admin') };
    const messages = [stepBy('ana', 'schedule_requested'), ...agreeing.map((id) => stepBy(id, 'schedule_approved'))];
    return nextStepOf(matchRequests({ match, messages, viewer }), now);
  };
  expect([stepFor('rita', 'bruno', 'carla'), stepFor('rita', 'bruno', 'carla', 'duarte')]).toEqual([
    undefined,
    'set_date',
  ]);
  // An admin who plays must accept the date first, like the other players.
  expect([stepFor('duarte', 'bruno', 'carla'), stepFor('duarte', 'bruno', 'carla', 'duarte')]).toEqual([
    'answer_date',
    'set_date',
  ]);
});

it.each([
  ['Ana', false, played, 'submit'],
  ['Ana', false, { ...played, scheduledDate: '2026-05-11' }, undefined],
  ['Eva', false, played, undefined],
  ['Ana', false, sent, undefined],
  ['Carla', false, sent, 'answer_result'],
  ['Rita', true, sent, 'validate'],
  ['Rita', true, { ...sent, status: 'final' } as const, undefined],
  ['Bruno', false, absent, 'choose_substitute'],
  ['Rita', true, absent, 'choose_substitute'],
  ['Carla', false, absent, undefined],
])('asks %s (admin: %s) for one step at a time', (name, isAdmin, match, step) => {
  const userId = name.toLowerCase();
  const viewer = { userId, playerIds: [userId], rights: someMatchRights(isAdmin ? 'league_admin' : 'player') };
  expect(nextStepOf(matchRequests({ match, messages: [], viewer }), now)).toBe(step);
});

it('asks an admin who plays to accept a result if both sections that validate results are closed to them', () => {
  const stepWith = (...closed: readonly ('matches' | 'overview')[]) => {
    const viewer = { userId: 'carla', playerIds: ['carla'], rights: someMatchRights('league_admin', closed) };
    return nextStepOf(matchRequests({ match: sent, messages: [], viewer }), now);
  };
  expect([stepWith('matches'), stepWith('matches', 'overview')]).toEqual(['validate', 'answer_result']);
});
