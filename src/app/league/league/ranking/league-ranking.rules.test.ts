import { aDivisionMember } from '../../../core/data/competition/division-member.fixture';
import { aDivision } from '../../../core/data/competition/division.fixture';
import type { StandingViewRow } from '../division-table.rules';
import { getLeagueRankingMemberDisplayName, rankingWindow, rankLeague } from './league-ranking.rules';

describe('overall ranking', () => {
  it('follows the divisions and then the alphabet, in equal steps', () => {
    const members: Record<string, string[]> = { top: ['Zé 10', 'ána', 'Zé 2'], middle: [], low: ['Bruno', '-Sub'] };
    const ranked = rankLeague(
      [aDivision({ id: 'low', order: 3 }), aDivision({ id: 'middle', order: 2 }), aDivision({ id: 'top', order: 1 })],
      (id) =>
        (members[id] ?? []).map((displayName) =>
          aDivisionMember({ displayName, leagueStatus: displayName.startsWith('-') ? 'substitute' : 'active' }),
        ),
    );
    expect(ranked.map(({ member, rank, points }) => `${rank} ${member.displayName} ${points}`)).toEqual([
      '1 ána 10000',
      '2 Zé 2 7500',
      '3 Zé 10 5000',
      '4 Bruno 2500',
    ]);
  });

  it.each([
    [20, 5, '1-20'],
    [45, 20, '1-20'],
    [45, 21, '11-30'],
    [45, 30, '20-39'],
    [45, 44, '26-45'],
    [45, undefined, '1-20'],
  ])('of %i players shows number %s the places %s', (length, own, expected) => {
    const rows = Array.from(
      { length },
      (_, index) => ({ rank: index + 1, isCurrentUser: index + 1 === own }) as StandingViewRow,
    );
    const shown = rankingWindow(rows);
    expect(`${shown[0]?.rank}-${shown.at(-1)?.rank}`).toBe(expected);
  });

  it('adds a nickname that says something new', () => {
    const shown = (displayName: string, nickname?: string) =>
      getLeagueRankingMemberDisplayName({ displayName, nickname }, 'Jogador');
    expect([shown(' José ', 'Zé'), shown('José', ' jose '), shown('', '')]).toEqual(['José (Zé)', 'José', 'Jogador']);
  });
});
