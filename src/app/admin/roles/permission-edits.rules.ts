import {
  isChatManagementAction,
  isPlayerManagementAction,
  normalizeLeagueAdminActionPermissions,
  type ActionPermissionKey,
  type LeagueAdminActionPermissions,
  type LeagueAdminSectionPermissions,
  type SectionPermissionKey,
} from '../../core/rights/admin-permissions.rules';

/** What league admins may open and do, as it is being edited. */
export interface PermissionDraft {
  readonly sections: LeagueAdminSectionPermissions;
  readonly actions: LeagueAdminActionPermissions;
}

/** Switching a section off takes its actions along; switching it on again does not bring them back. */
export function withSectionToggled({ sections, actions }: PermissionDraft, key: SectionPermissionKey): PermissionDraft {
  const toggled = { ...sections, [key]: !sections[key] };
  return { sections: toggled, actions: normalizeLeagueAdminActionPermissions(actions, toggled) };
}

export const withActionToggled = (
  { sections, actions }: PermissionDraft,
  key: ActionPermissionKey,
): PermissionDraft => ({
  sections,
  actions: normalizeLeagueAdminActionPermissions({ ...actions, [key]: !actions[key] }, sections),
});

/** What an action still needs before it can be switched on, if anything. */
export function missingFor(
  { sections, actions }: PermissionDraft,
  key: string,
): 'needsPlayers' | 'needsChat' | 'needsDisable' | undefined {
  if (isPlayerManagementAction(key) && !sections.players) return 'needsPlayers';
  if (isChatManagementAction(key) && !sections.chat) return 'needsChat';
  return key === 'deletePlayersPermanently' && !actions.disablePlayers ? 'needsDisable' : undefined;
}
