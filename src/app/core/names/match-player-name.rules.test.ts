import type { MatchSubstitution } from '../data/matches/match.record';
import { getMatchPlayerDisplayName } from './match-player-name.rules';

describe('player on court', () => {
  it.each<[string, Partial<MatchSubstitution>]>([
    ['(Sub) Rui Lobo', { status: 'assigned', substitutePlayerName: ' Rui Lobo ' }],
    ['João  Sá', { status: 'cancelled', substitutePlayerName: 'Rui Lobo' }],
    ['João  Sá', { status: 'requested', substitutePlayerName: 'Rui Lobo' }],
    ['Sub 2', { status: 'requested', origin: 'season_withdrawal', displayPlaceholderName: 'Sub 2 ' }],
    ['Sub', { status: 'assigned', origin: 'season_withdrawal', substitutePlayerName: ' ' }],
    ['João  Sá', { status: 'assigned', replacedPlayerName: 'João', substitutePlayerName: 'Rui Lobo' }],
  ])('is "%s" with %o', (expected, fields) => {
    const substitution: MatchSubstitution = {
      id: 's1',
      status: 'requested',
      replacedPlayerName: 'joao sa',
      requestedAt: '2026-01-01T00:00:00.000Z',
      scoringMode: 'replaced_player_zero_points',
      ...fields,
    };
    expect(getMatchPlayerDisplayName({ substitutions: [substitution] }, 'João  Sá')).toBe(expected);
  });

  it('is the last of several substitutes', () => {
    const [first, second] = [
      ['João Sá', 'Rui Lobo'],
      ['Rui Lobo', 'Eva Couto'],
    ].map(([replacedPlayerName = '', substitutePlayerName]) => ({
      id: replacedPlayerName,
      status: 'assigned' as const,
      replacedPlayerName,
      substitutePlayerName,
      requestedAt: '2026-01-01T00:00:00.000Z',
      scoringMode: 'replaced_player_zero_points' as const,
    }));
    expect(getMatchPlayerDisplayName({ substitutions: [first!, second!] }, 'João Sá')).toBe('(Sub) Eva Couto');
  });
});
