import { aDivisionMember } from '../../../core/data/competition/division-member.fixture';
import { aDivision } from '../../../core/data/competition/division.fixture';
import { aMatch } from '../../../core/data/matches/match.fixture';
import { buildEligibleSubstituteCandidates, eligibleDivisions } from './substitute-candidates.rules';

const divisions = [1, 2, 3].map((order) => aDivision({ id: `d${order}`, name: `Divisão ${order}`, order }));
const player = (id: string, fields = {}) =>
  aDivisionMember({ id, userId: id, displayName: id, leagueStatus: 'active', ...fields });

const asked = {
  id: 's',
  replacedPlayerName: 'Ana',
  requestedAt: '2026-05-01T10:00:00.000Z',
  scoringMode: 'replaced_player_zero_points',
} as const;

describe('candidates for a substitute', () => {
  it('come from the division of the match, the lower ones and the player pool', () => {
    const ids = eligibleDivisions(divisions, divisions[1], 'Suplentes').map(({ id }) => id);
    expect(ids).toEqual(['d2', 'd3', `${divisions[1]!.seasonId}-player-pool`]);
    expect(eligibleDivisions(divisions, undefined, 'Suplentes')).toEqual([]);
  });

  it('are active, do not play in the match yet, and are listed once', () => {
    const members: Record<string, ReturnType<typeof player>[]> = {
      d1: [player('Ana'), player('Zé'), player('Eva'), player('Olga', { role: 'league_admin' })],
      d2: [player('Eva'), player('Gil', { leagueStatus: 'substitute' }), player('Rui', { accountStatus: 'inactive' })],
      'd-player-pool': [
        player('Xico', { divisionId: 'd-player-pool' }),
        player('Zita', { divisionId: 'd-player-pool', leagueStatus: 'substitute' }),
      ],
      d3: [player('Bia', { seasonPlaceholder: true }), player('Mia', { leagueStatus: 'pending' }), player('Ivo')],
    };
    const match = aMatch({
      teamA: { player1Name: 'Ana', player1Id: 'Ana', player2Name: 'Zé', player2Id: 'another-player' },
      substitutions: [{ ...asked, status: 'assigned', substitutePlayerId: 'Ivo', substitutePlayerName: 'Ivo' }],
    });
    const pool = aDivision({ id: 'd-player-pool', order: Infinity });
    const found = buildEligibleSubstituteCandidates([...divisions, pool], (id) => members[id] ?? [], match);
    expect(found.map(({ member, division }) => `${member.displayName} ${division.id}`)).toEqual([
      'Zé d1',
      'Eva d2',
      'Gil d2',
      'Zita d-player-pool',
    ]);
  });
});

it('lists players with another match at the same time last', () => {
  const busy = { ...aMatch({ id: 'own' }), scheduledStartTime: '19:00' };
  const engagement = { match: busy, date: '', start: 0, end: 90, court: '', people: ['Bia'] };
  const members = [player('Bia'), player('Caio')];
  const found = buildEligibleSubstituteCandidates([divisions[0]!], () => members, aMatch(), [engagement]);
  expect(found.map(({ member, ownMatch }) => [member.displayName, ownMatch?.id])).toEqual([
    ['Caio', undefined],
    ['Bia', 'own'],
  ]);
});
