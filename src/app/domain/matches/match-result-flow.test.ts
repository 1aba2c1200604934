import { TestBed } from '@angular/core/testing';

import { MatchResultFlowService } from './match-result-flow.service';

const typedSets = () => TestBed.inject(MatchResultFlowService).getOverride('jogo')?.score;
const type = (place: number, teamA: string, teamB: string): void =>
  TestBed.inject(MatchResultFlowService).updateSetScore('jogo', place, Number(teamA), Number(teamB));

describe('a typed result', () => {
  it.each([
    // Limiting 10 to 7 could turn a typing error into a victory. The validation of the result refuses it instead.
    ['10', 10],
    ['-2', 0],
    ['6.5', 6],
    ['', 0],
    ['e', 0],
  ])('reads "%s" as %i games', (typed, games) => {
    type(0, typed, '4');
    expect(typedSets()?.[0]).toEqual({ teamA: games, teamB: 4 });
  });

  it('has no gaps if the last set is typed first', () => {
    type(4, '6', '');
    type(4, '6', '4');
    const open = { teamA: 0, teamB: 0 };
    expect(typedSets()).toEqual([open, open, open, open, { teamA: 6, teamB: 4 }]);
  });
});
