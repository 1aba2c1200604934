import {
  getDefaultLeagueAdminActionPermissions,
  getDefaultLeagueAdminPermissions,
} from '../../core/rights/admin-permissions.rules';
import { missingFor, withActionToggled, withSectionToggled } from './permission-edits.rules';

const defaults = {
  sections: getDefaultLeagueAdminPermissions(),
  actions: getDefaultLeagueAdminActionPermissions(),
};

it('takes the actions of a section along, and does not bring them back', () => {
  const again = withSectionToggled(withSectionToggled(defaults, 'players'), 'players');
  expect(again.sections).toEqual(defaults.sections);
  expect(again.actions).toMatchObject({ createPlayers: false, viewLeagueRanking: false, createChatChannels: true });
});

it('lets nobody delete players for good who may not disable them', () => {
  const allowed = ['disablePlayers', 'deletePlayersPermanently'] as const;
  const both = allowed.reduce(withActionToggled, defaults);
  expect(both.actions.deletePlayersPermanently).toBe(true);
  const again = withActionToggled(withActionToggled(both, 'disablePlayers'), 'disablePlayers');
  expect(again.actions).toMatchObject({ disablePlayers: true, deletePlayersPermanently: false });
});

it('names first what the action needs first', () => {
  expect(missingFor(defaults, 'createPlayers')).toBeUndefined();
  expect(missingFor(defaults, 'deletePlayersPermanently')).toBe('needsDisable');
  expect(missingFor(withSectionToggled(defaults, 'players'), 'deletePlayersPermanently')).toBe('needsPlayers');
  expect(missingFor(withSectionToggled(defaults, 'chat'), 'deleteChatChannels')).toBe('needsChat');
});
