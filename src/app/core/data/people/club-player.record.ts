import { emailKey } from '../../names/text-keys';
import { nowText } from '../../tools/time';
import type { StoredFields } from '../document';
import { filledText, oneOf, optionalInstant, optionalText, someTexts, text, texts } from '../stored-values';
import { userGenders, type UserGender } from './user-profile.record';

export const clubPlayerAccountStatuses = ['local', 'invited', 'active', 'disabled', 'merged'] as const;
export type ClubPlayerAccountStatus = (typeof clubPlayerAccountStatuses)[number];

/** The card of a person in a club, with or without an account: one card for all leagues. */
export interface ClubPlayer {
  readonly id: string;
  readonly clubId: string;
  readonly clubName?: string;
  readonly displayName: string;
  /** Earlier names, which older lists may still use. Maintained by the server. */
  readonly formerNames?: readonly string[];
  readonly nickname?: string;
  readonly gender?: UserGender;
  readonly email?: string;
  readonly normalizedEmail?: string;
  readonly emailHash?: string;
  /** The address that the club entered, if the linked account has another one. Maintained by the server. */
  readonly earlierEmail?: string;
  readonly userId?: string;
  /**
   * The account that this disabled card blocks if it has no `userId`: the one with the same email address. Maintained
   * by the server.
   */
  readonly disabledUserId?: string;
  readonly accountStatus: ClubPlayerAccountStatus;
  readonly activeLeagueIds: readonly string[];
  readonly legacyUserIds: readonly string[];
  readonly mergedIntoPlayerId?: string;
  readonly source?: string;
  readonly createdAt: string;
  readonly updatedAt: string;
}

/** Whether the card stands for a person. A merged one doesn't: the person has another card. */
export const isCardInUse = ({ accountStatus }: Pick<ClubPlayer, 'accountStatus'>): boolean =>
  accountStatus !== 'merged';

/** The required fields of a new card, and any optional ones. */
export type NewClubPlayer = Pick<ClubPlayer, 'id' | 'clubId' | 'displayName'> & Partial<ClubPlayer>;

/** Adds the defaults to a new card. All new cards are created with this function. */
export function newClubPlayer(known: NewClubPlayer): ClubPlayer {
  const createdAt = known.createdAt || nowText();
  const email = emailKey(known.email) || undefined;
  return {
    ...known,
    nickname: known.nickname?.trim() || undefined,
    email,
    normalizedEmail: emailKey(known.normalizedEmail) || email,
    gender: known.gender ?? 'unspecified',
    accountStatus: known.accountStatus ?? 'local',
    activeLeagueIds: known.activeLeagueIds ?? [],
    legacyUserIds: known.legacyUserIds ?? [],
    createdAt,
    updatedAt: known.updatedAt ?? createdAt,
  };
}

const clubPlayerPlacements = ['division', 'substitute'] as const;
type ClubPlayerPlacement = (typeof clubPlayerPlacements)[number];

const clubPlayerLeagueMembershipStatuses = ['active', 'removed'] as const;
type ClubPlayerLeagueMembershipStatus = (typeof clubPlayerLeagueMembershipStatuses)[number];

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

export function mapClubPlayer(id: string, stored: StoredFields): ClubPlayer {
  const now = nowText();
  const email = optionalText(stored['email']);
  return {
    id: filledText(stored['id']) ?? id,
    clubId: text(stored['clubId']),
    clubName: optionalText(stored['clubName']),
    displayName: filledText(stored['displayName']) ?? 'Jogador',
    formerNames: someTexts(stored['formerNames']),
    nickname: optionalText(stored['nickname']),
    gender: oneOf(userGenders, stored['gender']),
    email,
    normalizedEmail: optionalText(stored['normalizedEmail']) ?? (emailKey(email) || undefined),
    emailHash: optionalText(stored['emailHash']),
    earlierEmail: optionalText(stored['earlierEmail']),
    userId: optionalText(stored['userId']),
    disabledUserId: optionalText(stored['disabledUserId']),
    accountStatus: oneOf(clubPlayerAccountStatuses, stored['accountStatus'], 'local'),
    activeLeagueIds: texts(stored['activeLeagueIds']),
    legacyUserIds: texts(stored['legacyUserIds']),
    mergedIntoPlayerId: optionalText(stored['mergedIntoPlayerId']),
    source: optionalText(stored['source']),
    createdAt: optionalInstant(stored['createdAt']) ?? now,
    updatedAt: optionalInstant(stored['updatedAt']) ?? now,
  } satisfies Record<keyof ClubPlayer, unknown>;
}

export function mapClubPlayerLeagueMembership(id: string, stored: StoredFields): ClubPlayerLeagueMembership {
  const now = nowText();
  return {
    id: filledText(stored['id']) ?? id,
    clubId: text(stored['clubId']),
    clubPlayerId: text(stored['clubPlayerId']),
    leagueId: text(stored['leagueId']),
    userId: filledText(stored['userId']),
    status: oneOf(clubPlayerLeagueMembershipStatuses, stored['status'], 'active'),
    placement:
      oneOf(clubPlayerPlacements, stored['placement']) ?? (text(stored['divisionId']) ? 'division' : undefined),
    seasonId: filledText(stored['seasonId']),
    divisionId: filledText(stored['divisionId']),
    joinedAt: optionalInstant(stored['joinedAt']) ?? now,
    removedAt: optionalInstant(stored['removedAt']),
    createdAt: optionalInstant(stored['createdAt']) ?? now,
    updatedAt: optionalInstant(stored['updatedAt']) ?? now,
  };
}
