import {
  isChatManagementAction,
  isPlayerManagementAction,
  normalizeLeagueAdminActionPermissions,
  type ActionPermissionKey,
  type LeagueAdminActionPermissions,
  type LeagueAdminSectionPermissions,
  type SectionPermissionKey,
} from '../../core/rights/admin-permissions.rules';

/** Permissions of league admins while they are edited. */
export interface PermissionDraft {
  readonly sections: LeagueAdminSectionPermissions;
  readonly actions: LeagueAdminActionPermissions;
}

/** Disabling a section also disables its actions. Enabling it again doesn't restore them. */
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

/** The permission that must be enabled first, if any. */
export function missingFor(
  { sections, actions }: PermissionDraft,
  key: string,
): 'needsPlayers' | 'needsChat' | 'needsDisable' | undefined {
  if (isPlayerManagementAction(key) && !sections.players) return 'needsPlayers';
  if (isChatManagementAction(key) && !sections.chat) return 'needsChat';
  return key === 'deletePlayersPermanently' && !actions.disablePlayers ? 'needsDisable' : undefined;
}
