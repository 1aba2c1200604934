import type { AdminRole } from '../data/people/user-profile.record';

const withDefaults = <Name extends string>(names: Readonly<Record<Name, boolean>>) => names;

/** Defaults for league admins. "roles" has no flag: only super admins can open it. */
const defaultSections = withDefaults({
  overview: true,
  visual: false,
  setup: false,
  structure: false,
  players: true,
  training: true,
  broadcasts: true,
  matches: true,
  chat: true,
  notifications: false,
  seasons: false,
  data: false,
  audit: false,
});

const defaultPlayerActions = withDefaults({
  createPlayers: true,
  importPlayers: true,
  editPlayers: true,
  movePlayers: true,
  disablePlayers: false,
  deletePlayersPermanently: false,
  viewLeagueRanking: true,
});

const defaultChatActions = withDefaults({
  createChatChannels: true,
  editChatChannels: true,
  archiveChatChannels: true,
  manageChatWritePermissions: true,
  deleteChatChannels: false,
});

export type LeagueAdminSectionPermissions = Readonly<typeof defaultSections>;
export type LeagueAdminActionPermissions = Readonly<typeof defaultPlayerActions & typeof defaultChatActions>;
export type SectionPermissionKey = keyof LeagueAdminSectionPermissions;
export type ActionPermissionKey = keyof LeagueAdminActionPermissions;
export type AdminSectionKey = SectionPermissionKey | 'roles';

export const getDefaultLeagueAdminPermissions = (): LeagueAdminSectionPermissions => ({ ...defaultSections });
export const getDefaultLeagueAdminActionPermissions = (): LeagueAdminActionPermissions => ({
  ...defaultPlayerActions,
  ...defaultChatActions,
});

export const isPlayerManagementAction = (action: string): boolean => Object.hasOwn(defaultPlayerActions, action);
export const isChatManagementAction = (action: string): boolean => Object.hasOwn(defaultChatActions, action);

export const isSectionPermission = (key: string): key is SectionPermissionKey => Object.hasOwn(defaultSections, key);
export const isActionPermission = (key: string): key is ActionPermissionKey =>
  isPlayerManagementAction(key) || isChatManagementAction(key);

/** The name of the section's permission flag. Null for "roles", which has no flag, and for unknown sections. */
export const getDashboardPermissionKeyForSection = (key: string): SectionPermissionKey | null =>
  isSectionPermission(key) ? key : null;

/** Returns the default flags, overridden by the stored ones. Ignores stored values that are not booleans. */
function takeFlags<T extends Readonly<Record<string, boolean>>>(defaults: T, stored: unknown): T {
  if (typeof stored !== 'object' || stored === null || Array.isArray(stored)) return defaults;
  const flags = new Map<string, unknown>(Object.entries(stored));
  const taken = Object.entries(defaults).map(([name, flag]) => [name, flags.get(name) ?? flag] as const);
  return { ...defaults, ...Object.fromEntries(taken.filter(([, flag]) => typeof flag === 'boolean')) };
}

export const normalizeLeagueAdminSectionPermissionRecord = (stored: unknown): LeagueAdminSectionPermissions =>
  takeFlags(getDefaultLeagueAdminPermissions(), stored);

export const normalizeLeagueAdminActionPermissionRecord = (
  stored: unknown,
  sections: LeagueAdminSectionPermissions,
): LeagueAdminActionPermissions =>
  normalizeLeagueAdminActionPermissions(takeFlags(getDefaultLeagueAdminActionPermissions(), stored), sections);

/** Turns off the actions of closed sections. Deleting players also requires the right to disable them. */
export function normalizeLeagueAdminActionPermissions(
  actions: LeagueAdminActionPermissions,
  sections: LeagueAdminSectionPermissions,
): LeagueAdminActionPermissions {
  const off = (names: object) => Object.fromEntries(Object.keys(names).map((name) => [name, false]));
  const allowed = {
    ...actions,
    ...(!sections.players && off(defaultPlayerActions)),
    ...(!sections.chat && off(defaultChatActions)),
  };
  return { ...allowed, deletePlayersPermanently: allowed.deletePlayersPermanently && allowed.disablePlayers };
}

/** The role of the user, and what the club allows its league admins. */
export interface AdminRights {
  readonly role: AdminRole;
  readonly sections: LeagueAdminSectionPermissions;
  readonly actions: LeagueAdminActionPermissions;
  readonly readsChatsOnly?: boolean;
}

/** These sections have stored flags, but no page in the dashboard. */
const closedSections: readonly string[] = ['notifications', 'seasons', 'data'];
/** The sections that are open before the club has a league. */
const sectionsWithoutLeague: readonly string[] = ['overview', 'setup', 'training', 'broadcasts'];

export function mayOpenSection(
  key: string,
  { role, sections }: AdminRights,
  club: { readonly hasLeague: boolean; readonly visualSettingsEnabled: boolean },
): boolean {
  if ((key === 'visual' && !club.visualSettingsEnabled) || closedSections.includes(key)) return false;
  // Join requests can come before the first league.
  if (!club.hasLeague && key !== 'players') return sectionsWithoutLeague.includes(key);
  if (role === 'super_admin') return true;
  return role === 'league_admin' && isSectionPermission(key) && sections[key];
}

export function mayPerformAction(action: string, rights: AdminRights): boolean {
  if (rights.readsChatsOnly && isChatManagementAction(action)) return false;
  if (rights.role !== 'league_admin') return rights.role === 'super_admin';
  if (!isActionPermission(action)) return false;
  return normalizeLeagueAdminActionPermissions(rights.actions, rights.sections)[action];
}

/** What a user may do with the matches of other players. */
export interface MatchRights {
  /** Validates and rejects results. */
  readonly decidesResults: boolean;
  /** Sets days, courts and door codes. */
  readonly runsMatches: boolean;
  /** Chooses substitutes. */
  readonly choosesPlayers: boolean;
}

/**
 * The rights of an admin in matches. The overview lists the results that need a decision, so an admin who may open the
 * overview may also decide results.
 */
export function matchRightsOf(rights: AdminRights): MatchRights {
  const { role, sections } = rights;
  const mayOpen = (...keys: readonly SectionPermissionKey[]) =>
    role === 'super_admin' || (role === 'league_admin' && keys.some((key) => sections[key]));
  return {
    decidesResults: mayOpen('matches', 'overview'),
    runsMatches: mayOpen('matches'),
    choosesPlayers: mayOpen('matches') || mayPerformAction('movePlayers', rights),
  };
}

/** What a user may do in conversations besides writing. */
export interface ChatRights {
  /** Removes messages of others. */
  readonly moderates: boolean;
  readonly archives: boolean;
}

/**
 * `isLeagueAdmin` is also true for users who are admins of this league only. They moderate its channels, but have no
 * rights in the dashboard.
 */
export const chatRightsOf = (rights: AdminRights, isLeagueAdmin: boolean): ChatRights => ({
  moderates: isLeagueAdmin && !rights.readsChatsOnly && (rights.role !== 'league_admin' || rights.sections.chat),
  archives: mayPerformAction('archiveChatChannels', rights),
});

/** An admin who may not open a section is redirected to the first section in this list that they may open. */
export const fallbackSections = [
  'overview',
  'players',
  'training',
  'broadcasts',
  'matches',
  'chat',
  'setup',
  'structure',
  'visual',
  'audit',
] as const satisfies readonly AdminSectionKey[];
