import { nowText } from '../../tools/time';
import type { StoredFields } from '../document';
import { filledText, firstText, flag, oneOf, optionalText, text } from '../stored-values';

const clubMemberRoles = ['club_owner', 'club_admin', 'member'] as const;
export type ClubMemberRole = (typeof clubMemberRoles)[number];

const clubAccountStatuses = ['provisioning', 'active', 'suspended', 'pending_deletion'] as const;
export type ClubAccountStatus = (typeof clubAccountStatuses)[number];

export interface ClubAccount {
  readonly id: string;
  readonly name: string;
  readonly slug: string;
  readonly logoUrl?: string;
  readonly logoStoragePath?: string;
  readonly ownerUserId?: string;
  readonly status?: ClubAccountStatus;
  readonly active: boolean;
  readonly suspendedAt?: string;
  readonly suspendedByUserId?: string;
  readonly createdAt: string;
  readonly createdByPlatformUserId?: string;
  readonly updatedAt?: string;
}

export interface AccessibleClubAccount extends ClubAccount {
  readonly currentUserRole: ClubMemberRole;
  readonly closed?: ClosedClub;
}

/** Why a user can't open one of their clubs. The owner is the person to contact if the club has disabled the account. */
interface ClosedClub {
  readonly reason: 'suspended' | 'disabled';
  readonly since: string;
  readonly ownerName: string;
}

const clubAccountMemberStatuses = ['invited', 'active', 'disabled'] as const;
type ClubAccountMemberStatus = (typeof clubAccountMemberStatuses)[number];

export interface ClubAccountMember {
  readonly clubId: string;
  readonly userId: string;
  readonly role: ClubMemberRole;
  readonly status: ClubAccountMemberStatus;
  readonly invitedEmail?: string;
  readonly invitedAt?: string;
  readonly joinedAt?: string;
  readonly updatedAt?: string;
}

const userClubAccessStatuses = ['active', 'suspended', 'disabled'] as const;
type UserClubAccessStatus = (typeof userClubAccessStatuses)[number];

/** One club in a user's list of clubs, maintained by the server. */
export interface UserClubAccess {
  readonly clubId: string;
  readonly userId: string;
  readonly role: ClubMemberRole;
  readonly status: UserClubAccessStatus;
  readonly clubName: string;
  readonly clubSlug: string;
  /** The owner of the club, as the person to contact. Only set if the account is disabled. */
  readonly ownerName?: string;
  readonly updatedAt?: string;
}

export const mapClubAccount = (id: string, stored: StoredFields): ClubAccount => ({
  id,
  name: text(stored['name'], id),
  slug: text(stored['slug'], id),
  logoUrl: firstText(stored, ['logoUrl', 'clubLogoUrl', 'accountLogoUrl', 'organizationLogoUrl']),
  logoStoragePath: firstText(stored, [
    'logoStoragePath',
    'clubLogoStoragePath',
    'accountLogoStoragePath',
    'organizationLogoStoragePath',
  ]),
  ownerUserId: filledText(stored['ownerUserId']),
  status: oneOf(clubAccountStatuses, stored['status']),
  active: flag(stored['active'], true),
  suspendedAt: optionalText(stored['suspendedAt']),
  suspendedByUserId: optionalText(stored['suspendedByUserId']),
  createdAt: optionalText(stored['createdAt']) ?? nowText(),
  createdByPlatformUserId: optionalText(stored['createdByPlatformUserId']),
  updatedAt: optionalText(stored['updatedAt']),
});

export const mapClubAccountMember = (clubId: string, id: string, stored: StoredFields): ClubAccountMember => ({
  clubId,
  userId: text(stored['userId'], id),
  role: oneOf(clubMemberRoles, stored['role'], 'member'),
  status: oneOf(clubAccountMemberStatuses, stored['status'], 'disabled'),
  invitedEmail: optionalText(stored['invitedEmail']),
  invitedAt: optionalText(stored['invitedAt']),
  joinedAt: optionalText(stored['joinedAt']),
  updatedAt: optionalText(stored['updatedAt']),
});

export const mapUserClubAccess = (id: string, userId: string, stored: StoredFields): UserClubAccess => ({
  clubId: filledText(stored['clubId']) ?? id,
  userId: filledText(stored['userId']) ?? userId,
  role: oneOf(clubMemberRoles, stored['role'], 'member'),
  status: oneOf(userClubAccessStatuses, stored['status'], 'active'),
  clubName: filledText(stored['clubName']) ?? id,
  clubSlug: filledText(stored['clubSlug']) ?? id,
  ownerName: filledText(stored['ownerName']),
  updatedAt: optionalText(stored['updatedAt']),
});
