import type { KnownAccount } from '../../accounts/account-world';
import type { DocumentReader, Draft, StoredDocument } from '../../documents/documents';
import { joined } from '../../documents/search';
import { text, withoutFields, type Fields } from '../../documents/values';
import { isAddressOfOtherCard } from '../../records/disabled-cards';
import { emailOn, holderFields, isDisabledCard } from '../../rules/roles';
import { stampOf } from '../document-tools';

export const cardsOfClub = (reader: DocumentReader, clubId: string): StoredDocument[] =>
  reader.find('clubPlayers', { clubId }).filter(({ fields }) => fields['accountStatus'] !== 'merged');

export const emailOfCard = ({ fields }: StoredDocument): string => emailOn(fields);

/**
 * Returns the clubs that have disabled this account. The account must not get back in through another card, an invite
 * or a join request.
 */
export const clubsThatDisabled = (reader: DocumentReader, { uid, email, emailVerified }: Owner): ReadonlySet<string> =>
  new Set(
    joined(
      ...holderFields.map((name) => reader.find('clubPlayers', { [name]: uid })),
      emailVerified
        ? reader.find('clubPlayers', { normalizedEmail: email }).filter((card) => !isAddressOfOtherCard(reader, card))
        : [],
    )
      .filter(isDisabledCard)
      .map(({ fields }) => text(fields['clubId'])),
  );

export const isFree = ({ fields }: StoredDocument): boolean =>
  text(fields['userId']) === '' && fields['accountStatus'] !== 'disabled';

export const isPending = ({ status, expiresAt }: Fields, now: Date): boolean =>
  (status ?? 'pending') === 'pending' && (text(expiresAt) === '' || text(expiresAt) > now.toISOString());

type Owner = Pick<KnownAccount, 'uid' | 'email' | 'emailVerified'>;

export const joinRequests = 'clubJoinRequests';

/** Links a card to an account. `records/place-players.ts` then updates the player's places. */
export function linkCard(
  draft: Draft,
  card: StoredDocument,
  { uid, email }: Pick<Owner, 'uid' | 'email'>,
  inviteId = '',
): void {
  const owner = {
    userId: uid,
    email,
    normalizedEmail: email,
    accountStatus: 'active',
    ...(inviteId && { acceptedClubInviteId: inviteId }),
  };
  const earlierEmail = emailOfCard(card);
  draft.merge(card.path, { ...owner, ...(earlierEmail !== email && { earlierEmail }), ...stampOf(draft) });

  // Close what is still pending: the join request and the card's invites.
  const request = draft.get(`${joinRequests}/${text(card.fields['clubId'])}__${uid}`);
  if (request?.fields['status'] === 'pending') {
    draft.update(request.path, { status: 'accepted', resolvedAt: draft.now.toISOString() });
  }
  for (const { path, fields } of draft.find('clubInvites', { playerId: card.id })) {
    if (!isPending(fields, draft.now)) continue;
    const accepted = { status: 'accepted', acceptedByUserId: uid, acceptedAt: draft.now.toISOString() };
    draft.merge(path, { ...accepted, ...stampOf(draft) });
  }
}

/** Unlinks a card from an account that it was linked to by mistake. The matches stay with the card. */
export function unlinkCard(draft: Draft, card: StoredDocument, { uid, email }: Pick<Owner, 'uid' | 'email'>): void {
  // Remove the account's own address: with it, the account would claim the card again.
  const address = [text(card.fields['earlierEmail']), emailOfCard(card)].find((one) => one !== '' && one !== email);
  const invites = draft.find('clubInvites', { playerId: card.id });
  for (const { path, fields } of invites.filter((invite) => invite.fields['acceptedByUserId'] === uid)) {
    // An invite to a former address of the account must not open again.
    const isForOther = emailOn(fields) === address;
    const open = withoutFields(fields, 'acceptedByUserId', 'acceptedAt');
    draft.set(path, { ...open, status: isForOther ? 'pending' : 'revoked', ...stampOf(draft) });
  }
  const isInvited = draft.find('clubInvites', { playerId: card.id }).some(({ fields }) => isPending(fields, draft.now));
  const accountStatus = isInvited ? 'invited' : 'local';
  draft.set(card.path, {
    ...withoutFields(card.fields, 'userId', 'email', 'normalizedEmail', 'acceptedClubInviteId', 'earlierEmail'),
    ...(address && { email: address, normalizedEmail: address }),
    accountStatus,
    ...stampOf(draft),
  });
  for (const { path, fields } of draft.find('clubPlayerLeagueMemberships', { clubPlayerId: card.id })) {
    draft.set(path, { ...withoutFields(fields, 'userId'), updatedAt: draft.now.toISOString() });
  }
  for (const { path, fields } of draft.find('leagueMembers', { clubPlayerId: card.id })) {
    // Admins keep their role without a card.
    if (fields['userId'] !== uid || fields['role'] !== 'player') continue;
    draft.remove(path);
    draft.remove(`leagueMemberAccess/${text(fields['leagueId'])}/members/${uid}`);
  }
}
