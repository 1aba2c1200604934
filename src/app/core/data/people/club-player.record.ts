import type { UserGender } from './user-profile.record';

export const clubPlayerAccountStatuses = ['local', 'invited', 'active', 'disabled', 'merged'] as const;
export type ClubPlayerAccountStatus = (typeof clubPlayerAccountStatuses)[number];

/** The club's card of a person, one for each person whatever their leagues. */
export interface ClubPlayer {
  readonly id: string;
  readonly clubId: string;
  readonly clubName?: string;
  readonly displayName: string;
  readonly nickname?: string;
  readonly gender?: UserGender;
  readonly email?: string;
  readonly normalizedEmail?: string;
  readonly emailHash?: string;
  readonly userId?: string;
  readonly accountStatus: ClubPlayerAccountStatus;
  readonly activeLeagueIds: readonly string[];
  readonly legacyUserIds: readonly string[];
  readonly mergedIntoPlayerId?: string;
  readonly source?: string;
  readonly createdAt: string;
  readonly updatedAt: string;
}

export const clubPlayerPlacements = ['division', 'substitute'] as const;
export type ClubPlayerPlacement = (typeof clubPlayerPlacements)[number];

export const clubPlayerLeagueMembershipStatuses = ['active', 'removed'] as const;
export type ClubPlayerLeagueMembershipStatus = (typeof clubPlayerLeagueMembershipStatuses)[number];

export interface ClubPlayerLeagueMembership {
  readonly id: string;
  readonly clubId: string;
  readonly clubPlayerId: string;
  readonly leagueId: string;
  readonly userId?: string;
  readonly status: ClubPlayerLeagueMembershipStatus;
  readonly placement?: ClubPlayerPlacement;
  readonly seasonId?: string;
  readonly divisionId?: string;
  readonly joinedAt: string;
  readonly removedAt?: string;
  readonly createdAt: string;
  readonly updatedAt: string;
}
