export const clubMemberRoles = ['club_owner', 'club_admin', 'member'] as const;
export type ClubMemberRole = (typeof clubMemberRoles)[number];

export const clubAccountStatuses = ['provisioning', 'active', 'suspended', 'pending_deletion'] as const;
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

/** A club as one of its people sees it. */
export interface AccessibleClubAccount extends ClubAccount {
  readonly currentUserRole: ClubMemberRole;
}

export const clubAccountMemberStatuses = ['invited', 'active', 'disabled'] as const;
export type ClubAccountMemberStatus = (typeof clubAccountMemberStatuses)[number];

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

export const userClubAccessStatuses = ['active', 'suspended'] as const;
export type UserClubAccessStatus = (typeof userClubAccessStatuses)[number];

/** One club in a user's list of clubs, kept by the server. */
export interface UserClubAccess {
  readonly clubId: string;
  readonly userId: string;
  readonly role: ClubMemberRole;
  readonly status: UserClubAccessStatus;
  readonly clubName: string;
  readonly clubSlug: string;
  readonly updatedAt?: string;
}
