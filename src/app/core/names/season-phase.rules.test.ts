import { getSeasonPhase } from './season-phase.rules';

describe('season phase', () => {
  it.each([
    ['closed', 'closed', 12, true],
    ['active', 'in_progress', 1, false],
    ['active', 'roster_confirmed', 0, true],
    [undefined, 'preparation', 0, false],
  ])('of a season that is %s is %s with %i matches, roster locked: %s', (status, phase, matchCount, rosterLocked) => {
    expect(getSeasonPhase({ seasonStatus: status, matchCount, rosterLocked })).toBe(phase);
  });
});
