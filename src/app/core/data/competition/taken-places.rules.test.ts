import { expect, it } from 'vitest';

import { mapDivisionMember } from './division-member.record';
import { countSubstitutes } from './taken-places.rules';

it.each([
  ['liga-season-1-player-pool', 'substitute', 'active', 1],
  ['liga-season-1-player-pool', 'substitute', 'inactive', 0],
  ['liga-season-1-player-pool', 'inactive', 'active', 0],
  ['outra-season-1-player-pool', 'substitute', 'active', 0],
])('counts a player in %s who is %s, with an account that is %s, as %d substitutes', (...row) => {
  const [divisionId, leagueStatus, accountStatus, count] = row;
  const place = mapDivisionMember('ana', { divisionId, leagueStatus, accountStatus });
  expect(countSubstitutes([place], 'liga-season-1')).toBe(count);
});
