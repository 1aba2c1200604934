import {
  getEffectiveClubInviteStatus,
  type ClubInvite,
  type InviteStatus,
} from '../../../core/data/clubs/club-invite.record';
import { clock } from '../../../core/tools/clock';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import {
  isCardInUse,
  type ClubPlayer,
  type ClubPlayerAccountStatus,
} from '../../../core/data/people/club-player.record';
import type { KnownProfile, UserProfile } from '../../../core/data/people/user-profile.record';
import { byField, naturalOrder } from '../../../core/language/text-order';
import { emailKey } from '../../../core/names/text-keys';
import { groupedBy } from '../../../core/tools/lists';
import { addressOwners, resolveClubAccountStatus } from '../people/account-state.rules';
import { clubPlayerIdOf, emailOf, identityFinder } from '../people/person.rules';

/** A person of the club, with their account and latest invite. */
export interface ClubAccountSummaryItem {
  readonly id: string;
  /** "" for people without a card. */
  readonly clubPlayerId: string;
  readonly displayName: string;
  readonly nickname?: string;
  readonly email: string;
  readonly userId: string;
  readonly avatarUrl: string;
  readonly accountStatus: ClubPlayerAccountStatus;
  readonly invite?: ClubInvite;
  readonly inviteStatus?: InviteStatus;
  /** The id of another card that the email address belongs to, if any. This person can't be invited then. */
  readonly addressOwner?: string;
  /** Places in the active seasons. */
  readonly memberships: readonly DivisionMember[];
}

interface AccountSources {
  /** Also the merged ones. */
  readonly cards: readonly ClubPlayer[];
  readonly places: readonly DivisionMember[];
  readonly invites: readonly ClubInvite[];
  readonly profiles: readonly KnownProfile[];
  readonly viewer: UserProfile | undefined;
}

/** Lists all people with a card, a place or an invite. People who only have an account are left out. */
export function buildClubAccounts({
  cards,
  places,
  invites,
  profiles,
  viewer,
}: AccountSources): ClubAccountSummaryItem[] {
  const identityOf = identityFinder(cards);
  const cardOf = new Map(cards.filter(isCardInUse).map((card) => [card.id, card]));
  const owners = addressOwners({ cards, invites });
  const placesOf = groupedBy(places, identityOf);
  const inviteOf = new Map(
    [...invites].sort(byField('createdAt')).map((invite) => [identityOf({ clubPlayerId: invite.playerId }), invite]),
  );
  const profileOf = new Map(profiles.map((profile) => [identityOf({ userId: profile.id }), profile]));
  const identities = new Set([cardOf, placesOf, inviteOf].flatMap((found) => [...found.keys()]));
  identities.delete('');

  return [...identities]
    .map((identity): ClubAccountSummaryItem => {
      const card = cardOf.get(identity);
      const memberships = placesOf.get(identity) ?? [];
      const [place] = memberships;
      const invite = inviteOf.get(identity);
      const profile = profileOf.get(identity);
      const email = card
        ? emailOf(card)
        : emailKey(place?.email) || (invite && emailOf(invite)) || emailKey(profile?.email);
      const userId = card?.userId || profile?.id || '';
      const owner = owners.get(email);
      const inviteStatus = invite && getEffectiveClubInviteStatus(invite, clock.now());
      const clubPlayerId = card?.id ?? invite?.playerId ?? (place ? clubPlayerIdOf(place) : '');
      const ownAvatar = userId !== '' && userId === viewer?.id ? viewer.avatarUrl : '';
      return {
        id: clubPlayerId || identity,
        clubPlayerId,
        displayName: card?.displayName || place?.displayName || profile?.name || invite?.email || 'Jogador',
        nickname: card?.nickname ?? place?.nickname ?? profile?.nickname,
        email,
        userId,
        avatarUrl: [ownAvatar, place?.avatarUrl, profile?.avatarUrl].find((url) => url?.trim())?.trim() ?? '',
        accountStatus: resolveClubAccountStatus(card?.accountStatus, userId !== '', inviteStatus),
        invite,
        inviteStatus,
        addressOwner: owner && owner !== card ? owner.id : undefined,
        memberships,
      };
    })
    .sort((a, b) => naturalOrder(a.displayName, b.displayName) || naturalOrder(a.email, b.email));
}

/** Disabled players must be enabled before they can be invited. */
const isUninvited = ({ accountStatus, inviteStatus }: ClubAccountSummaryItem): boolean =>
  !['active', 'disabled'].includes(accountStatus) && inviteStatus !== 'pending' && inviteStatus !== 'accepted';

export const canBeInvited = (item: ClubAccountSummaryItem): boolean =>
  isUninvited(item) && item.email !== '' && item.addressOwner === undefined;

/** Whether only the missing email address prevents an invite. */
export const isMissingAddress = (item: ClubAccountSummaryItem): boolean => isUninvited(item) && item.email === '';

/**
 * Lists people who can be invited first, then those with a pending invite, then all others. People in
 * `justInvited` and `hadPendingInvite` keep their position, so that no row moves while the list is open.
 */
export function inviteOrder(
  items: readonly ClubAccountSummaryItem[],
  justInvited: ReadonlySet<string>,
  hadPendingInvite: ReadonlySet<string>,
): ClubAccountSummaryItem[] {
  const rankOf = (item: ClubAccountSummaryItem): number => {
    if (canBeInvited(item) || justInvited.has(item.id)) return 0;
    return item.inviteStatus === 'pending' || hadPendingInvite.has(item.id) ? 1 : 2;
  };
  return items
    .map((item) => ({ item, rank: rankOf(item) }))
    .sort((a, b) => a.rank - b.rank)
    .map(({ item }) => item);
}
