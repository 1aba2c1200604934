import type {
  DivisionMember,
  DivisionMemberAccountStatus,
} from '../../../core/data/competition/division-member.record';
import type {
  ClubPlayer,
  ClubPlayerAccountStatus,
  ClubPlayerLeagueMembership,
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

/** Somebody in the selected league's running season, with their division. */
export interface CurrentSeasonPlayerItem extends DivisionMember {
  readonly divisionName: string;
  readonly divisionOrder: number;
}

/** One person of the club, however many records describe them. */
export interface PlayerDirectoryItem extends ListedPerson {
  readonly id: string;
  /** With what tells namesakes apart, for whatever lists them: "João Silva (2)". */
  readonly called: string;
  readonly userId: string;
  /** The account behind the person, "" without one. */
  readonly accountUserId: string;
  readonly normalizedEmail: string;
  readonly gender: UserGender;
  readonly avatarUrl: string;
  readonly accountStatus: DivisionMemberAccountStatus | ClubPlayerAccountStatus;
  readonly accountRole: DivisionMember['accountRole'];
  readonly role: DivisionMember['role'];
  /** On the list: over all leagues. In the details: in the selected one. */
  readonly leagueStatus: DivisionMember['leagueStatus'];
  readonly isGloballyDisabled: boolean;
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

/** Nobody's division, after all others. */
export const noDivisionOrder = 999;

export interface DirectorySources {
  /** The selected league's running season. */
  readonly current: readonly CurrentSeasonPlayerItem[];
  /** Every place in every season of the club's leagues. */
  readonly places: readonly DivisionMember[];
  readonly cards: readonly ClubPlayer[];
  readonly leagueMemberships: readonly ClubPlayerLeagueMembership[];
  readonly profiles: readonly KnownProfile[];
  readonly viewer: UserProfile | undefined;
  readonly competition: Competition;
  readonly noDivisionLabel: string;
}

const isPerson = ({ seasonPlaceholder }: DivisionMember): boolean => !seasonPlaceholder;
const firstFilled = (...texts: readonly (string | undefined)[]): string =>
  texts.find((text) => text?.trim())?.trim() ?? '';

/** Everybody whom the club knows, each once, by name. */
export function buildPlayerDirectory(sources: DirectorySources): PlayerDirectoryItem[] {
  const { current, places, cards, leagueMemberships, profiles, viewer, competition, noDivisionLabel } = sources;
  const identityOf = identityFinder(cards);
  const currentOf = new Map(current.filter(isPerson).map((item) => [identityOf(item), item]));
  const placesOf = groupedBy(places.filter(isPerson), identityOf);
  const cardOf = new Map(cards.map((card) => [card.id, card]));
  const membershipsOf = groupedBy(leagueMemberships, ({ clubPlayerId }) => clubPlayerId);
  const profileOf = new Map(profiles.map((profile) => [identityOf({ userId: profile.id }), profile]));

  const identities = new Set([currentOf, placesOf, cardOf, profileOf].flatMap((found) => [...found.keys()]));
  identities.delete('');
  const people = [...identities].map(describe).sort((a, b) => naturalOrder(a.displayName, b.displayName));
  const names = toldApart(people.map((person) => ({ ...listedName(person, whereOf(person)), id: person.identityKey })));
  return people.map((person, index) => ({ ...person, called: names[index]! }));

  /** In the selected league first: its matches tell them apart by the same. */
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
    // What a card doesn't say, nobody has, or an admin has taken it out.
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
      gender: mapUserGender(card?.gender ?? profile?.gender ?? 'male'),
      avatarUrl: firstFilled(ownAvatar, player?.avatarUrl, memberships[0]?.avatarUrl, profile?.avatarUrl),
      accountStatus: accountUserId ? 'active' : (place?.accountStatus ?? card?.accountStatus ?? 'local'),
      accountRole: place?.accountRole ?? 'user',
      role: place?.role ?? 'player',
      leagueStatus: isDisabled ? 'disabled' : getGlobalPlayerDirectoryLeagueStatus(memberships),
      isGloballyDisabled: isDisabled,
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

/** The same person as the details show them: with their place in the selected league, and in the running seasons only. */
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

/** The technical place of a season, as its details show it. */
export const placeholderItem = (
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
  currentLeagueMemberId: place.id,
  divisionName: division.name,
  divisionOrder: division.order,
  memberships: [],
});

type Disablable = Pick<PlayerDirectoryItem, 'isGloballyDisabled' | 'leagueStatus' | 'accountStatus'>;

export const isPlayerGloballyDisabled = ({ isGloballyDisabled, leagueStatus, accountStatus }: Disablable): boolean =>
  isGloballyDisabled || accountStatus === 'disabled' || leagueStatus === 'disabled';

/** Whom of those found the club has disabled with this address: it opens nothing until they are back. */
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

export const playerDirectoryFilters = ['all', 'active', 'substitute', 'inactive', 'review', 'disabled'] as const;
export type PlayerDirectoryFilter = (typeof playerDirectoryFilters)[number];

/** Disabled people are found under "disabled" alone. */
export function matchesPlayerDirectoryFilter(
  { isGloballyDisabled, leagueStatus }: PlayerDirectoryItem,
  filter: PlayerDirectoryFilter,
  hasRisks: boolean,
): boolean {
  const isDisabled = isGloballyDisabled || leagueStatus === 'disabled';
  if (filter === 'disabled' || isDisabled) return filter === 'disabled' && isDisabled;
  return filter === 'all' || (filter === 'review' ? hasRisks : leagueStatus === filter);
}
