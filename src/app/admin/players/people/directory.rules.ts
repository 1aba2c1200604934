import type {
  DivisionMember,
  DivisionMemberAccountStatus,
} from '../../../core/data/competition/division-member.record';
import {
  isCardInUse,
  type ClubPlayer,
  type ClubPlayerAccountStatus,
  type ClubPlayerLeagueMembership,
} from '../../../core/data/people/club-player.record';
import {
  mapUserGender,
  type UserGender,
  type KnownProfile,
  type UserProfile,
} from '../../../core/data/people/user-profile.record';
import { naturalOrder } from '../../../core/language/text-order';
import { listedName, toldApart } from '../../../core/names/alike-names.rules';
import { emailKey } from '../../../core/names/text-keys';
import { groupedBy } from '../../../core/tools/lists';
import {
  currentPlaces,
  getEffectivePlayerMemberships,
  getGlobalPlayerDirectoryLeagueStatus,
  getPlayerMembershipPlacements,
  getRelevantPlayerMemberships,
  type Competition,
} from './memberships.rules';
import { clubPlayerIdOf, emailOf, identityFinder, type ListedPerson } from './person.rules';

/** A place in the active season of the selected league, with its division. */
export interface CurrentSeasonPlayerItem extends DivisionMember {
  readonly divisionName: string;
  readonly divisionOrder: number;
}

/** A person of the club, combined from all of their records. */
export interface PlayerDirectoryItem extends ListedPerson {
  readonly id: string;
  /** The name in lists, with a mark if others have the same name: "João Silva (2)". */
  readonly called: string;
  readonly userId: string;
  /** "" without an account. */
  readonly accountUserId: string;
  readonly normalizedEmail: string;
  readonly gender: UserGender;
  readonly avatarUrl: string;
  readonly accountStatus: DivisionMemberAccountStatus | ClubPlayerAccountStatus;
  readonly accountRole: DivisionMember['accountRole'];
  readonly role: DivisionMember['role'];
  /** In the directory: the status over all leagues. In the details: the status in the selected league. */
  readonly leagueStatus: DivisionMember['leagueStatus'];
  readonly isGloballyDisabled: boolean;
  /** False for the owner of the club, and for admins who are not players: they have no card. */
  readonly canBeDisabled: boolean;
  readonly currentLeagueMemberId?: string;
  readonly sourceMemberId?: string;
  readonly acceptedClubInviteId?: string;
  readonly divisionId: string;
  readonly divisionName: string;
  readonly divisionOrder: number;
  readonly memberships: readonly DivisionMember[];
  readonly seasonPlaceholder?: DivisionMember['seasonPlaceholder'];
  readonly createdAt?: string;
  readonly updatedAt?: string;
}

/** The order of players without a division, which sorts them last. */
export const noDivisionOrder = 999;

export interface DirectorySources {
  /** Places in the active season of the selected league. */
  readonly current: readonly CurrentSeasonPlayerItem[];
  /** All places in all seasons of the club's leagues. */
  readonly places: readonly DivisionMember[];
  /** Also the merged ones. */
  readonly cards: readonly ClubPlayer[];
  readonly leagueMemberships: readonly ClubPlayerLeagueMembership[];
  readonly profiles: readonly KnownProfile[];
  readonly viewer: UserProfile | undefined;
  readonly ownerUserId: string | undefined;
  readonly competition: Competition;
  readonly noDivisionLabel: string;
}

const isPerson = ({ seasonPlaceholder }: DivisionMember): boolean => !seasonPlaceholder;
const firstFilled = (...texts: readonly (string | undefined)[]): string =>
  texts.find((text) => text?.trim())?.trim() ?? '';

/** Lists each person of the club once, sorted by name. */
export function buildPlayerDirectory(sources: DirectorySources): PlayerDirectoryItem[] {
  const { current, places, cards, leagueMemberships, profiles, viewer, ownerUserId, competition, noDivisionLabel } =
    sources;
  const identityOf = identityFinder(cards);
  const currentOf = new Map(current.filter(isPerson).map((item) => [identityOf(item), item]));
  const placesOf = groupedBy(places.filter(isPerson), identityOf);
  const cardOf = new Map(cards.filter(isCardInUse).map((card) => [card.id, card]));
  const membershipsOf = groupedBy(leagueMemberships, ({ clubPlayerId }) => clubPlayerId);
  const profileOf = new Map(profiles.map((profile) => [identityOf({ userId: profile.id }), profile]));

  const identities = new Set([currentOf, placesOf, cardOf, profileOf].flatMap((found) => [...found.keys()]));
  identities.delete('');
  const people = [...identities].map(describe).sort((a, b) => naturalOrder(a.displayName, b.displayName));
  const names = toldApart(people.map((person) => ({ ...listedName(person, whereOf(person)), id: person.identityKey })));
  return people.map((person, index) => ({ ...person, called: names[index]! }));

  /** The league and division that distinguish people with the same name. Prefers the selected league, as matches do. */
  function whereOf({ identityKey, memberships }: Pick<PlayerDirectoryItem, 'identityKey' | 'memberships'>): string {
    const player = currentOf.get(identityKey);
    const [first] = [player ? [player] : [], memberships].flatMap((known) =>
      getPlayerMembershipPlacements(known, competition),
    );
    return first ? `${first.leagueName} · ${first.divisionName}` : '';
  }

  function describe(identityKey: string): Omit<PlayerDirectoryItem, 'called'> {
    const player = currentOf.get(identityKey);
    const card = cardOf.get(identityKey);
    const profile = profileOf.get(identityKey);
    const running = currentPlaces(placesOf.get(identityKey) ?? [], competition);
    const clubPlayerId =
      card?.id || (player && clubPlayerIdOf(player)) || running.map(clubPlayerIdOf).find(Boolean) || undefined;
    const stored = membershipsOf.get(clubPlayerId ?? '') ?? [];
    const memberships = getEffectivePlayerMemberships(running, stored, card, competition);
    const place = player ?? memberships[0];
    // If the card has no address, an admin may have removed the address, so don't take it from other records.
    const email = card ? emailOf(card) : player?.email || memberships[0]?.email || profile?.email;
    const isDisabled = card?.accountStatus === 'disabled';
    const accountUserId = profile?.id || card?.userId || '';
    const userId = player?.userId || memberships[0]?.userId || card?.userId || profile?.id || '';
    const ownAvatar = viewer && userId === viewer.id ? viewer.avatarUrl : undefined;
    return {
      id: player?.id ?? identityKey,
      identityKey,
      clubPlayerId,
      playerId: clubPlayerId,
      userId,
      accountUserId,
      displayName: firstFilled(card?.displayName, place?.displayName, profile?.name) || 'Player',
      nickname: card?.nickname ?? place?.nickname ?? profile?.nickname,
      email,
      normalizedEmail: emailKey(email),
      gender: mapUserGender(card?.gender ?? profile?.gender ?? 'unspecified'),
      avatarUrl: firstFilled(ownAvatar, player?.avatarUrl, memberships[0]?.avatarUrl, profile?.avatarUrl),
      accountStatus: accountUserId ? 'active' : (place?.accountStatus ?? card?.accountStatus ?? 'local'),
      accountRole: place?.accountRole ?? 'user',
      role: place?.role ?? 'player',
      leagueStatus: isDisabled ? 'disabled' : getGlobalPlayerDirectoryLeagueStatus(memberships),
      isGloballyDisabled: isDisabled,
      canBeDisabled: !!card && identityKey !== identityOf({ userId: ownerUserId }),
      currentLeagueMemberId: player?.id,
      sourceMemberId: memberships[0]?.id ?? player?.id,
      acceptedClubInviteId: player?.acceptedClubInviteId ?? memberships[0]?.acceptedClubInviteId,
      divisionId: player?.divisionId ?? '',
      divisionName: player?.divisionName ?? noDivisionLabel,
      divisionOrder: player?.divisionOrder ?? noDivisionOrder,
      memberships,
      createdAt: place?.createdAt ?? card?.createdAt ?? profile?.createdAt,
      updatedAt: place?.updatedAt ?? card?.updatedAt ?? profile?.updatedAt,
    };
  }
}

/**
 * The data for the details dialog: with the status in the selected league instead of the one over all leagues, and
 * without places in player pools.
 */
export function buildPlayerDetailItem(
  item: PlayerDirectoryItem,
  { current, competition, noDivisionLabel }: Pick<DirectorySources, 'current' | 'competition' | 'noDivisionLabel'>,
): PlayerDirectoryItem {
  const player = current.find(({ id }) => id === item.currentLeagueMemberId);
  return {
    ...item,
    id: player?.id ?? item.id,
    leagueStatus: player?.leagueStatus ?? 'inactive',
    divisionId: player?.divisionId ?? '',
    divisionName: player?.divisionName ?? noDivisionLabel,
    divisionOrder: player?.divisionOrder ?? noDivisionOrder,
    memberships: getRelevantPlayerMemberships(item.memberships, competition),
    seasonPlaceholder: player?.seasonPlaceholder,
  };
}

/** The data for the details of a "Sub", a placeholder for a player who has left the season. */
export const vacantPlaceItem = (
  place: DivisionMember,
  division: { readonly name: string; readonly order: number },
): PlayerDirectoryItem => ({
  ...place,
  identityKey: place.id,
  called: place.displayName,
  accountUserId: '',
  normalizedEmail: '',
  gender: 'male',
  avatarUrl: '',
  isGloballyDisabled: false,
  canBeDisabled: false,
  currentLeagueMemberId: place.id,
  divisionName: division.name,
  divisionOrder: division.order,
  memberships: [],
});

type Disablable = Pick<PlayerDirectoryItem, 'isGloballyDisabled' | 'leagueStatus' | 'accountStatus'>;

export const isPlayerGloballyDisabled = ({ isGloballyDisabled, leagueStatus, accountStatus }: Disablable): boolean =>
  isGloballyDisabled || accountStatus === 'disabled' || leagueStatus === 'disabled';

/** The first disabled player in `found` with this address. The address is blocked until the player is reactivated. */
export const disabledOwner = (
  email: string,
  ...found: readonly (PlayerDirectoryItem | undefined)[]
): PlayerDirectoryItem | undefined =>
  found.find(
    (person) =>
      person &&
      isPlayerGloballyDisabled(person) &&
      emailKey(email) !== '' &&
      person.normalizedEmail === emailKey(email),
  );

export const playerDirectoryFilters = [
  'all',
  'active',
  'substitute',
  'inactive',
  'review',
  'disabled',
  'no_division',
] as const;
export type PlayerDirectoryFilter = (typeof playerDirectoryFilters)[number];

/**
 * Whether a player matches a filter of the directory. Disabled players only match the filter "disabled". The filter
 * "no_division" is about the selected league, the others about all leagues.
 */
export function matchesPlayerDirectoryFilter(
  { isGloballyDisabled, leagueStatus, divisionOrder }: PlayerDirectoryItem,
  filter: PlayerDirectoryFilter,
  hasRisks: boolean,
): boolean {
  const isDisabled = isGloballyDisabled || leagueStatus === 'disabled';
  if (filter === 'disabled' || isDisabled) return filter === 'disabled' && isDisabled;
  return {
    all: true,
    active: leagueStatus === 'active',
    substitute: leagueStatus === 'substitute',
    inactive: leagueStatus === 'inactive',
    review: hasRisks,
    no_division: divisionOrder === noDivisionOrder,
  }[filter];
}
