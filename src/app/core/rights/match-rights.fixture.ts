import type { AdminRole } from '../data/people/user-profile.record';
import {
  getDefaultLeagueAdminActionPermissions,
  getDefaultLeagueAdminPermissions,
  matchRightsOf,
  type LeagueAdminSectionPermissions,
  type MatchRights,
} from './admin-permissions.rules';

/** The default rights without the `closed` sections. */
export function someMatchRights(
  role: AdminRole,
  closed: readonly (keyof LeagueAdminSectionPermissions)[] = [],
): MatchRights {
  const sections = { ...getDefaultLeagueAdminPermissions(), ...Object.fromEntries(closed.map((key) => [key, false])) };
  return matchRightsOf({ role, sections, actions: getDefaultLeagueAdminActionPermissions() });
}
