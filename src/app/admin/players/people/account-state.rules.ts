import {
  getEffectiveClubInviteStatus,
  type ClubInvite,
  type InviteStatus,
} from '../../../core/data/clubs/club-invite.record';
import { clock } from '../../../core/tools/clock';
import {
  isCardInUse,
  type ClubPlayer,
  type ClubPlayerAccountStatus,
} from '../../../core/data/people/club-player.record';
import { byField, timeOf } from '../../../core/language/text-order';
import { groupedBy, uniqueById } from '../../../core/tools/lists';
import { clubPlayerIdOf, emailOf, type Person } from './person.rules';

export type PlayerAccountState =
  | 'disabled'
  | 'active'
  | 'pending_invite'
  | 'accepted_invite'
  | 'revoked_invite'
  | 'expired_invite'
  | 'ready_to_invite'
  | 'missing_email';

export interface AccountHolder extends Person {
  readonly accountUserId?: string;
  readonly acceptedClubInviteId?: string;
  readonly leagueStatus?: string;
  readonly invite?: ClubInvite | null;
}

export function resolveClubAccountStatus(
  stored: ClubPlayerAccountStatus | undefined,
  hasUser: boolean,
  invite: InviteStatus | undefined,
): ClubPlayerAccountStatus {
  if (stored === 'disabled' || stored === 'merged') return stored;
  if (hasUser) return 'active';
  // People who came with an email address are stored as "invited" before there is an invite.
  return invite === 'pending' || (invite && stored === 'invited') ? 'invited' : 'local';
}

interface Accounts {
  readonly cards: readonly ClubPlayer[];
  readonly invites: readonly ClubInvite[];
}

/**
 * Maps each email address to the card that it belongs to: the card with an account, or else with a pending invite, or
 * else the oldest. Other cards with the same address can't be invited until they have their own address.
 */
export function addressOwners({ cards, invites }: Accounts): ReadonlyMap<string, ClubPlayer> {
  const invited = new Set(
    invites
      .filter((invite) => getEffectiveClubInviteStatus(invite, clock.now()) === 'pending')
      .map(({ playerId }) => playerId),
  );
  const rank = ({ id, userId }: ClubPlayer) => (userId ? 0 : invited.has(id) ? 1 : 2);
  const lastFirst = cards.filter(isCardInUse).sort((a, b) => rank(b) - rank(a) || byField('createdAt', 'id')(b, a));
  const owners = new Map(lastFirst.map((card) => [emailOf(card), card]));
  owners.delete('');
  return owners;
}

/** Returns functions that find the invite and the account state of a person. */
export function accountFinder({ cards, invites }: Accounts) {
  const cardOfId = new Map(cards.map((card) => [card.id, card]));
  const invitesOfCard = groupedBy(invites, ({ playerId }) => playerId);
  const owners = addressOwners({ cards, invites });

  /** The latest invite of the person, also if it has expired or was revoked. */
  function findClubInviteForPlayerIdentity(person: AccountHolder): ClubInvite | undefined {
    const found = [...(person.invite ? [person.invite] : []), ...(invitesOfCard.get(clubPlayerIdOf(person)) ?? [])];
    const age = ({ updatedAt, createdAt }: ClubInvite) => -timeOf(updatedAt || createdAt);
    return uniqueById(found).sort((a, b) => age(a) - age(b))[0];
  }

  function resolvePlayerAccountState(holder: AccountHolder): PlayerAccountState {
    const card = cardOfId.get(clubPlayerIdOf(holder));
    if (holder.leagueStatus === 'disabled') return 'disabled';
    const invite = findClubInviteForPlayerIdentity(holder);
    const status = invite && getEffectiveClubInviteStatus(invite, clock.now());
    const acceptedBy = status === 'accepted' && invite?.acceptedByUserId;
    const hasAccount = holder.accountUserId || card?.userId || holder.acceptedClubInviteId || acceptedBy;
    if (hasAccount && card?.accountStatus !== 'disabled') return 'active';
    if (status) return `${status}_invite`;
    const owner = owners.get(emailOf({ email: holder.email }));
    return holder.email?.trim() && (!owner || owner === card) ? 'ready_to_invite' : 'missing_email';
  }

  return {
    findClubInviteForPlayerIdentity,
    resolvePlayerAccountState,
  };
}
