import { expect, it } from 'vitest';

import type { AdminRole } from '../../core/data/people/user-profile.record';
import {
  fallbackSections,
  mayOpenSection,
  mayPerformAction,
  normalizeLeagueAdminActionPermissionRecord,
  normalizeLeagueAdminSectionPermissionRecord,
} from '../../core/rights/admin-permissions.rules';

const rightsOf = (role: AdminRole, stored: { sections?: unknown; actions?: unknown } = {}) => {
  const sections = normalizeLeagueAdminSectionPermissionRecord(stored.sections);
  return { role, sections, actions: normalizeLeagueAdminActionPermissionRecord(stored.actions, sections) };
};
const everySection = [...fallbackSections, 'roles', 'notifications', 'seasons', 'data'];
const openTo = (role: AdminRole, stored = {}, hasLeague = true) =>
  everySection.filter((key) =>
    mayOpenSection(key, rightsOf(role, stored), { hasLeague, visualSettingsEnabled: false }),
  );

it.each<[string, AdminRole, object, boolean, string]>([
  [
    'a super admin',
    'super_admin',
    {},
    true,
    'overview players training broadcasts matches chat setup structure audit roles',
  ],
  ['a league admin by default', 'league_admin', {}, true, 'overview players training broadcasts matches chat'],
  [
    'a league admin as the club decided',
    'league_admin',
    { sections: { players: false, audit: true, chat: 'no', roles: true, data: true } },
    true,
    'overview training broadcasts matches chat audit',
  ],
  ['a player', 'player', {}, true, ''],
  ['a player in a club without a league', 'player', {}, false, 'overview training broadcasts setup'],
])('opens the permitted sections to %s', (_, role, stored, hasLeague, sections) => {
  expect(openTo(role, stored, hasLeague).join(' ')).toBe(sections);
});

it('forbids only channel changes to a user who may just read chats', () => {
  const support = { ...rightsOf('super_admin'), readsChatsOnly: true };
  expect(['editChatChannels', 'deletePlayersPermanently'].map((action) => mayPerformAction(action, support))).toEqual([
    false,
    true,
  ]);
});

it('allows no action without its section, and no deletion without the right to disable', () => {
  const all = { disablePlayers: true, deletePlayersPermanently: true, deleteChatChannels: true };
  const may = (stored: object, action: string) => mayPerformAction(action, rightsOf('league_admin', stored));
  expect(may({ actions: all }, 'deletePlayersPermanently')).toBe(true);
  expect(may({ actions: { ...all, disablePlayers: false } }, 'deletePlayersPermanently')).toBe(false);
  expect(may({ actions: all, sections: { players: false } }, 'disablePlayers')).toBe(false);
  expect(may({ actions: all, sections: { chat: false } }, 'createChatChannels')).toBe(false);
  expect(may({ actions: ['createPlayers'] }, 'createPlayers')).toBe(true);
  expect(may({}, 'constructor')).toBe(false);
});
