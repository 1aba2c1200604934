import type { StandingViewRow } from '../division-table.rules';
import { getLeagueRankingMemberDisplayName, rankingWindow } from './ranking-rows.rules';

describe('overall ranking', () => {
  it.each([
    [20, 5, '1-20'],
    [45, 20, '1-20'],
    [45, 21, '11-30'],
    [45, 30, '20-39'],
    [45, 44, '26-45'],
    [45, undefined, '1-20'],
  ])('of %i players shows the user at rank %s the ranks %s', (length, own, expected) => {
    const rows = Array.from(
      { length },
      (_, index) => ({ rank: index + 1, isCurrentUser: index + 1 === own }) as StandingViewRow,
    );
    const shown = rankingWindow(rows);
    expect(`${shown[0]?.rank}-${shown.at(-1)?.rank}`).toBe(expected);
  });

  it('adds a nickname that differs from the name', () => {
    const shown = (displayName: string, nickname?: string) =>
      getLeagueRankingMemberDisplayName({ displayName, nickname }, 'Jogador');
    expect([shown(' José ', 'Zé'), shown('José', ' jose '), shown('', '')]).toEqual(['José (Zé)', 'José', 'Jogador']);
  });
});
