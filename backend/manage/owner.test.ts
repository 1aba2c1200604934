import { expect, it } from 'vitest';

import { openWorld } from '../functions/calls.fixture';
import { changeOwner } from './owner';

it('leaves a former owner who plays in a league they have created a player there, and no admin', () => {
  const { world, fields, put } = openWorld();
  const giveTo = (uid: string) => world.serve((draft) => changeOwner(draft, 'clube-marlume', world.accounts.get(uid)!));
  giveTo('ana');
  put('leagueMembers/liga-de-verao__ana', { role: 'super_admin' });
  expect(fields('rights/ana')).toMatchObject({ runsClubIds: ['clube-marlume'] });

  giveTo('nuno');
  expect(fields('rights/ana')).toMatchObject({ runsClubIds: [], runsLeagueIds: [] });
  expect([...fields('rights/ana').leagueIds].sort()).toEqual(['liga-de-verao', 'liga-noturna']);
  expect(fields('leagueMemberAccess/liga-de-verao/members/ana')).toMatchObject({ role: 'player', status: 'active' });
});
