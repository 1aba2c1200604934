import { expect, it } from 'vitest';

import { openWorld } from './calls.fixture';

const clubId = 'clube-marlume';

it.each([
  ['players', 'listClubJoinRequests', { clubId }],
  ['training', 'saveTrainingCoachUnavailability', { clubId, coachId: `${clubId}-rui-lobo`, unavailability: [] }],
  ['broadcasts', 'setClubYouTubeChannelEnabled', { clubId, enabled: true }],
])('rejects admins without the permission "%s"', (section, name, data) => {
  const { call, put, refuses } = openWorld();
  put(`clubYouTubeChannels/${clubId}`, { clubId, channelId: 'c' });
  expect(() => call('rita', name, data)).not.toThrow();
  put(`clubAccounts/${clubId}/settings/adminDashboard`, { sections: { [section]: false } });
  refuses('permission-denied', ['rita'], name, data);
  expect(() => call('olga', name, data)).not.toThrow();
});

it('rejects league admins without a role in the club', () => {
  const { put, refuses } = openWorld();
  put('leagueMembers/liga-de-verao__ana', { leagueId: 'liga-de-verao', userId: 'ana', role: 'league_admin' });
  refuses('permission-denied', ['ana'], 'listClubJoinRequests', { clubId });
});
