import {
  getDefaultLeagueAdminActionPermissions,
  getDefaultLeagueAdminPermissions,
} from '../../core/rights/admin-permissions.rules';
import { missingFor, withActionToggled, withSectionToggled } from './permission-edits.rules';

const defaults = {
  sections: getDefaultLeagueAdminPermissions(),
  actions: getDefaultLeagueAdminActionPermissions(),
};

it("disables the actions of a disabled section, and doesn't restore them with it", () => {
  const again = withSectionToggled(withSectionToggled(defaults, 'players'), 'players');
  expect(again.sections).toEqual(defaults.sections);
  expect(again.actions).toMatchObject({ createPlayers: false, viewLeagueRanking: false, createChatChannels: true });
});

it('allows permanent deletion only with the right to disable players', () => {
  const allowed = ['disablePlayers', 'deletePlayersPermanently'] as const;
  const both = allowed.reduce(withActionToggled, defaults);
  expect(both.actions.deletePlayersPermanently).toBe(true);
  const again = withActionToggled(withActionToggled(both, 'disablePlayers'), 'disablePlayers');
  expect(again.actions).toMatchObject({ disablePlayers: true, deletePlayersPermanently: false });
});

it('names the first requirement that is missing', () => {
  expect(missingFor(defaults, 'createPlayers')).toBeUndefined();
  expect(missingFor(defaults, 'deletePlayersPermanently')).toBe('needsDisable');
  expect(missingFor(withSectionToggled(defaults, 'players'), 'deletePlayersPermanently')).toBe('needsPlayers');
  expect(missingFor(withSectionToggled(defaults, 'chat'), 'deleteChatChannels')).toBe('needsChat');
});
