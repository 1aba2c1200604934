import { aMatch } from '../data/matches/match.fixture';
import type { MatchSubstitution } from '../data/matches/match.record';
import { getMatchPlayerDisplayNames, peopleOnCourt } from './match-player-name.rules';

const silva = 'João Silva';
const substitution = (fields: Partial<MatchSubstitution>): MatchSubstitution => ({
  id: fields.replacedPlayerId ?? 's1',
  status: 'assigned',
  replacedPlayerId: 'joao-1',
  replacedPlayerName: silva,
  requestedAt: '2026-01-01T00:00:00.000Z',
  scoringMode: 'replaced_player_zero_points',
  ...fields,
});

describe('players on court', () => {
  const match = (...substitutions: readonly MatchSubstitution[]) =>
    aMatch({
      teamA: { player1Name: silva, player1Id: 'joao-1', player2Name: 'Nuno' },
      teamB: { player1Name: silva, player1Id: 'joao-2', player2Name: 'Marta' },
      substitutions,
    });

  it.each<[string, Partial<MatchSubstitution>]>([
    ['(Sub) Rui Lobo', { substitutePlayerId: 'rui', substitutePlayerName: ' Rui Lobo ' }],
    [silva, { status: 'cancelled', substitutePlayerName: 'Rui Lobo' }],
    [silva, { status: 'requested' }],
    ['Sub 2', { status: 'requested', origin: 'season_withdrawal', displayPlaceholderName: 'Sub 2 ' }],
    ['Sub', { origin: 'season_withdrawal', substitutePlayerName: ' ' }],
  ])('shows "%s" with %o, and does not replace another player of the same name', (expected, fields) => {
    expect(getMatchPlayerDisplayNames(match(substitution(fields)))).toEqual([expected, 'Nuno', silva, 'Marta']);
  });

  it('finds the last of several substitutes, even if they share a name', () => {
    const first = substitution({ substitutePlayerId: 'joao-3', substitutePlayerName: silva });
    const second = substitution({ replacedPlayerId: 'joao-3', substitutePlayerId: 'eva', substitutePlayerName: 'Eva' });
    expect(peopleOnCourt(match(first, second)).map(({ id }) => id)).toEqual(['eva', 'nuno', 'joao-2', 'marta']);
  });
});
