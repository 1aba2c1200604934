import { nowText } from '../../tools/time';
import type { StoredFields } from '../document';
import { fieldsOf, instant, oneOf, optionalText, text, trimmedText } from '../stored-values';

const divisionMemberAccountStatuses = ['local', 'invited', 'active', 'inactive'] as const;
export type DivisionMemberAccountStatus = (typeof divisionMemberAccountStatuses)[number];

const divisionMemberAccountRoles = ['super_admin', 'user'] as const;
type DivisionMemberAccountRole = (typeof divisionMemberAccountRoles)[number];

const divisionMemberRoles = ['league_admin', 'player'] as const;
type DivisionMemberRole = (typeof divisionMemberRoles)[number];

const divisionMemberLeagueStatuses = ['active', 'substitute', 'inactive', 'disabled'] as const;
export type DivisionMemberLeagueStatus = (typeof divisionMemberLeagueStatuses)[number];

const rosterExitDestinations = ['substitute', 'inactive'] as const;
export type RosterExitDestination = (typeof rosterExitDestinations)[number];

/** How, when and why a player left the season. Stored in the place of that player. */
export interface SeasonRosterExit {
  readonly status: 'withdrawn';
  readonly destination: RosterExitDestination;
  readonly effectiveAt: string;
  readonly reason?: string;
  readonly performedByUserId?: string;
  readonly performedByName?: string;
  readonly preserveHistoricalPoints: boolean;
  readonly annulHistoricalPoints: boolean;
  readonly placeholderMemberId?: string;
}

/** Marks the "Sub" placeholder for a withdrawn player. */
export interface SeasonPlaceholder {
  readonly kind: 'sub';
  readonly replacedMemberId: string;
  readonly replacedUserId: string;
  readonly createdAt: string;
}

/** The admin who last moved the player. */
export interface PlacedBy {
  readonly userId: string;
  readonly name: string;
  /** Time of the move. All places that one action changes get the same time. */
  readonly at: string;
}

/** A player's place in a division or in the season's player pool. */
export interface DivisionMember {
  readonly id: string;
  readonly divisionId: string;
  readonly clubPlayerId?: string;
  /** The same as `clubPlayerId`. In older places without that field, the id of the card or the account. */
  readonly playerId?: string;
  /** Also set for players without an account, so don't use this field to check for an account. */
  readonly userId: string;
  readonly displayName: string;
  readonly nickname?: string;
  readonly email?: string;
  readonly normalizedEmail?: string;
  readonly acceptedClubInviteId?: string;
  readonly avatarUrl?: string;
  readonly accountStatus: DivisionMemberAccountStatus;
  readonly accountRole: DivisionMemberAccountRole;
  readonly role: DivisionMemberRole;
  readonly leagueStatus: DivisionMemberLeagueStatus;
  readonly seasonRosterExit?: SeasonRosterExit;
  readonly seasonPlaceholder?: SeasonPlaceholder;
  readonly placedBy?: PlacedBy;
  readonly createdAt?: string;
  readonly updatedAt?: string;
}

/** The fields of a user's profile that the user's places show. The club manages all other fields of a place. */
export interface MemberProfile {
  readonly userId: string;
  readonly displayName?: string;
  readonly nickname?: string;
  readonly email?: string;
  readonly avatarUrl?: string;
}

export const mapDivisionMember = (id: string, stored: StoredFields): DivisionMember => ({
  id,
  divisionId: text(stored['divisionId']),
  clubPlayerId: trimmedText(stored['clubPlayerId']),
  playerId: trimmedText(stored['playerId']),
  userId: text(stored['userId']),
  displayName: text(stored['displayName'], 'Player'),
  nickname: optionalText(stored['nickname']),
  email: optionalText(stored['email']),
  normalizedEmail: trimmedText(stored['normalizedEmail'])?.toLowerCase(),
  acceptedClubInviteId: trimmedText(stored['acceptedClubInviteId']),
  avatarUrl: optionalText(stored['avatarUrl']),
  accountStatus: oneOf(divisionMemberAccountStatuses, stored['accountStatus'], 'local'),
  accountRole: oneOf(divisionMemberAccountRoles, stored['accountRole'], 'user'),
  role: oneOf(divisionMemberRoles, stored['role'], 'player'),
  leagueStatus: oneOf(divisionMemberLeagueStatuses, stored['leagueStatus'], 'active'),
  seasonRosterExit: mapSeasonRosterExit(stored['seasonRosterExit']),
  seasonPlaceholder: mapSeasonPlaceholder(stored['seasonPlaceholder']),
  placedBy: mapPlacedBy(stored['placedBy']),
  createdAt: instant(stored['createdAt']),
  updatedAt: instant(stored['updatedAt']),
});

function mapSeasonRosterExit(value: unknown): SeasonRosterExit | undefined {
  const stored = fieldsOf(value);
  const destination = oneOf(rosterExitDestinations, stored?.['destination']);
  const effectiveAt = instant(stored?.['effectiveAt']);
  if (stored?.['status'] !== 'withdrawn' || !destination || !effectiveAt) return undefined;
  return {
    status: 'withdrawn',
    destination,
    effectiveAt,
    reason: trimmedText(stored['reason']),
    performedByUserId: trimmedText(stored['performedByUserId']),
    performedByName: trimmedText(stored['performedByName']),
    preserveHistoricalPoints: stored['preserveHistoricalPoints'] !== false,
    annulHistoricalPoints: stored['annulHistoricalPoints'] === true,
    placeholderMemberId: trimmedText(stored['placeholderMemberId']),
  };
}

function mapPlacedBy(value: unknown): PlacedBy | undefined {
  const stored = fieldsOf(value);
  const at = instant(stored?.['at']);
  return at === undefined ? undefined : { userId: text(stored?.['userId']), name: text(stored?.['name']).trim(), at };
}

function mapSeasonPlaceholder(value: unknown): SeasonPlaceholder | undefined {
  const stored = fieldsOf(value);
  const replacedMemberId = trimmedText(stored?.['replacedMemberId']);
  const replacedUserId = trimmedText(stored?.['replacedUserId']);
  if (stored?.['kind'] !== 'sub' || !replacedMemberId || !replacedUserId) return undefined;
  return { kind: 'sub', replacedMemberId, replacedUserId, createdAt: instant(stored['createdAt']) ?? nowText() };
}
