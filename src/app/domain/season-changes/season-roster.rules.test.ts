import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import { aDivision } from '../../core/data/competition/division.fixture';
import { aSeason } from '../../core/data/competition/season.fixture';
import { aMatch } from '../../core/data/matches/match.fixture';
import type { Match } from '../../core/data/matches/match.record';
import {
  analyzeMember,
  requireFullDivisions,
  eligibleReplacements,
  getRosterCapacityState,
  getRosterLockState,
  rosterLockOf,
  withWithdrawalRequest,
} from './season-roster.rules';

const season = aSeason({ startDate: '2026-05-01' });
const local = (time: string) => new Date(time).toISOString();
const at = (scheduledDate: string, fields: Partial<Match> = {}) =>
  aMatch({ scheduledDate, scheduledStartTime: '19:00', ...fields });
const now = local('2026-05-10T12:00');
const submittedAt = '2026-05-09T21:00:00.000Z';

describe('the season roster', () => {
  it.each([
    ['open before the first match', season, [at('2026-05-11'), at('2026-05-12')], 'open', undefined],
    ['open without matches', season, [], 'open', undefined],
    [
      'locked since the first match was due',
      season,
      [at('2026-05-11'), at('2026-05-10', { scheduledStartTime: '11:00' })],
      'automatic',
      local('2026-05-10T11:00'),
    ],
    [
      'locked since the first result',
      season,
      [at('2026-05-12'), at('2026-05-13', { status: 'submitted', workflowMeta: { submittedAt } })],
      'automatic',
      submittedAt,
    ],
    [
      'locked since the start of the season, if no other date is known',
      season,
      [aMatch({ status: 'final' })],
      'automatic',
      '2026-05-01',
    ],
    ['locked by an admin', { ...season, rosterLockedAt: submittedAt }, [], 'manual', submittedAt],
  ])('is %s', (_what, of, matches, source, lockedAt) => {
    expect(getRosterLockState(of, matches, now)).toMatchObject({ locked: source !== 'open', source });
    expect(getRosterLockState(of, matches, now).lockedAt).toBe(lockedAt);
  });

  it('stores who has locked it, unless a match has locked it before', () => {
    const olga = { userId: 'olga', name: 'Olga Dias', at: now };
    const played = at('2026-05-12', { status: 'submitted', workflowMeta: { submittedAt } });
    expect(rosterLockOf(season, [at('2026-05-12')], olga)).toMatchObject({
      rosterLockedAt: now,
      rosterLockedByName: 'Olga Dias',
    });
    expect(rosterLockOf(season, [played], olga)).toMatchObject({
      rosterLockedAt: submittedAt,
      rosterLockedByName: 'Sistema',
    });
  });

  const players = (count: number) => Array.from({ length: count }, () => aDivisionMember());
  const placeholder = aDivisionMember({
    seasonPlaceholder: { kind: 'sub', replacedMemberId: 'a', replacedUserId: 'a', createdAt: '' },
  });

  it.each([
    [[8, 8], undefined],
    [[], 'Cria pelo menos uma divisão antes de confirmares os plantéis.'],
    [[7, 9], 'Completa todas as divisões antes de continuares: 1 vaga por preencher e 1 jogador acima do limite.'],
    [[8, 6], 'Completa todas as divisões antes de continuares: 2 vagas por preencher.'],
  ])('checks divisions with %s players: %s', (counts, problem) => {
    const divisions = counts.map((count) => ({
      division: aDivision({ maxPlayers: 8 }),
      members: [...players(count), placeholder, aDivisionMember({ leagueStatus: 'substitute' })],
    }));
    const check = () => requireFullDivisions(getRosterCapacityState(divisions));
    if (problem) expect(check).toThrow(problem);
    else expect(check).not.toThrow();
  });

  it('finds the matches of a player by id, not by name', () => {
    const ana = aDivisionMember({ id: 'place-1', clubPlayerId: 'ana', displayName: 'Ana Lopes' });
    const namesake = aDivisionMember({ id: 'place-2', clubPlayerId: 'ana-2', displayName: 'Ana' });
    const matches = [aMatch({ id: 'played', status: 'confirmed' }), aMatch({ id: 'open' })];
    const analysis = analyzeMember(ana, matches);
    expect(analysis.playedMatches.map(({ id }) => id)).toEqual(['played']);
    expect(analysis.remainingMatches.map(({ id }) => id)).toEqual(['open']);
    expect(analysis.canDirectReplace).toBe(false);
    expect(analyzeMember(namesake, matches).canDirectReplace).toBe(true);
  });

  it('offers only free players, in natural order', () => {
    const free = ['Rui 10', 'rui 9', 'Ágata'].map((displayName) => aDivisionMember({ id: displayName, displayName }));
    const others = [
      placeholder,
      aDivisionMember({ id: 'x', accountStatus: 'inactive' }),
      aDivisionMember({ id: 'y', leagueStatus: 'disabled' }),
    ];
    expect(eligibleReplacements(aDivisionMember({ id: 'me' }), [...free, ...others]).map(({ id }) => id)).toEqual([
      'Ágata',
      'rui 9',
      'Rui 10',
    ]);
  });
});

it('renews an open substitute request when its player leaves the season', () => {
  const ana = aDivisionMember({ id: 'ana', userId: 'ana', displayName: 'Ana' });
  const asked = {
    id: 's',
    status: 'requested',
    replacedPlayerId: 'ana',
    replacedPlayerName: 'Ana',
    requestedAt: '2026-05-01T10:00:00.000Z',
    sourceChannelId: 'channel',
    scoringMode: 'replaced_player_zero_points',
  } as const;
  const teamA = { player1Name: 'Ana', player1Id: 'ana', player2Name: 'Bruno', player2Id: 'bruno' };
  const [request] = withWithdrawalRequest(aMatch({ teamA, substitutions: [asked] }), ana, [ana], now) ?? [];
  // The id of the message contains the id and the time of the request.
  expect(request).toMatchObject({ id: 's', requestedAt: now, origin: 'season_withdrawal', sourceChannelId: undefined });
});
