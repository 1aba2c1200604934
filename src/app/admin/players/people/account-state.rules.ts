import {
  getEffectiveClubInviteStatus,
  type ClubInvite,
  type InviteStatus,
} from '../../../core/data/clubs/club-invite.record';
import type { DivisionMemberAccountStatus } from '../../../core/data/competition/division-member.record';
import type { ClubPlayer, ClubPlayerAccountStatus } from '../../../core/data/people/club-player.record';
import { timeOf } from '../../../core/language/text-order';
import { emailKey } from '../../../core/names/text-keys';
import { groupedBy, uniqueById } from '../../../core/tools/lists';
import { clubPlayerIdOf, emailOf, type Person } from './person.rules';

/** Whether a person has an account, an invite on its way, or nothing yet. */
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
  return invite === 'pending' || stored === 'invited' ? 'invited' : 'local';
}

export interface Accounts {
  readonly cards: readonly ClubPlayer[];
  readonly invites: readonly ClubInvite[];
  /** The signed-in user, whose own card counts as linked without any stored link. */
  readonly viewer: { readonly id: string; readonly email: string } | undefined;
}

/** Answers what the club knows of people's accounts; it looks through cards and invites once. */
export function accountFinder({ cards, invites, viewer }: Accounts) {
  const cardOfId = new Map(cards.map((card) => [card.id, card]));
  const invitesOfCard = groupedBy(invites, ({ playerId }) => playerId);
  const invitesOfEmail = groupedBy(invites, emailOf);

  const getAuthenticatedUserIdForEmail = (email: string | undefined): string =>
    emailKey(email) !== '' && emailKey(email) === emailKey(viewer?.email) ? (viewer?.id.trim() ?? '') : '';

  /** The newest of those that went to the person, whatever became of it. */
  function findClubInviteForPlayerIdentity(person: AccountHolder): ClubInvite | undefined {
    const { invite } = person;
    const cardId = clubPlayerIdOf(person) || invite?.playerId || '';
    const email = emailOf(person) || (invite ? emailOf(invite) : '');
    const found = [
      ...(invite ? [invite] : []),
      ...((cardId && invitesOfCard.get(cardId)) || []),
      ...((email && invitesOfEmail.get(email)) || []),
    ];
    const age = ({ updatedAt, createdAt }: ClubInvite) => -timeOf(updatedAt || createdAt);
    return uniqueById(found).sort((a, b) => age(a) - age(b))[0];
  }

  function getAutomaticMembershipAccountStatus(holder: AccountHolder): DivisionMemberAccountStatus {
    if (holder.leagueStatus === 'disabled') return 'inactive';
    const card = cardOfId.get(clubPlayerIdOf(holder));
    if (card?.accountStatus === 'disabled') return 'inactive';
    const invite = findClubInviteForPlayerIdentity(holder);
    const inviteStatus = invite && getEffectiveClubInviteStatus(invite);
    const hasAccount =
      holder.accountUserId ||
      card?.userId ||
      getAuthenticatedUserIdForEmail(emailOf(holder) || (card && emailOf(card))) ||
      holder.acceptedClubInviteId ||
      (inviteStatus === 'accepted' && invite?.acceptedByUserId);
    if (hasAccount) return 'active';
    return inviteStatus === 'pending' ? 'invited' : 'local';
  }

  function resolvePlayerAccountState(holder: AccountHolder): PlayerAccountState {
    if (holder.leagueStatus === 'disabled') return 'disabled';
    if (getAutomaticMembershipAccountStatus(holder) === 'active') return 'active';
    const invite = findClubInviteForPlayerIdentity(holder);
    if (invite) return `${getEffectiveClubInviteStatus(invite)}_invite`;
    return holder.email?.trim() ? 'ready_to_invite' : 'missing_email';
  }

  return {
    findClubInviteForPlayerIdentity,
    resolvePlayerAccountState,
  };
}
