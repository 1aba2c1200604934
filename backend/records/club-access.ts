import { idOf, type DocumentChange, type Draft, type StoredDocument } from '../documents/documents';
import { joined } from '../documents/search';
import { text } from '../documents/values';
import { clubRole, holderFields, holderOf, isDisabledCard, opensClub } from '../rules/roles';
import { keep, collectionNameOf, touches, versionsOf } from './changes';
import { linkDisabledCards } from './disabled-cards';
import type { KnownAccounts } from './record-world';

/**
 * Updates the rows that list each user's clubs, with the user's highest role there. When a club changes, this commit
 * only updates the rows of its admins. Later commits update those of the other members (`keepRights`).
 */
export function keepClubAccess(draft: Draft, changes: readonly DocumentChange[]): void {
  const touched = new Map<string, Set<string>>();
  const touch = (clubId: string, userId: string) => touched.set(clubId, (touched.get(clubId) ?? new Set()).add(userId));

  for (const change of changes) {
    const [, clubId = '', , userId = ''] = change.path.split('/');
    const kind = collectionNameOf(change.path);
    if (kind === 'clubAccounts/members') {
      touch(clubId, userId);
    } else if (kind === 'clubPlayers' && touches(change, 'clubId', 'userId', 'accountStatus', 'disabledUserId')) {
      for (const card of versionsOf(change)) touch(text(card['clubId']), holderOf(card));
    } else if (kind === 'clubAccounts' && touches(change, 'name', 'slug', 'status', 'ownerUserId')) {
      for (const club of versionsOf(change)) touch(clubId, text(club['ownerUserId']));
      for (const { id } of draft.list(`clubAccounts/${clubId}/members`)) touch(clubId, id);
    } else if (kind === 'users' && change.before && touches(change, 'name')) {
      // The rows of disabled people name the owner as their contact.
      for (const { id } of draft.find('clubAccounts', { ownerUserId: idOf(change.path) })) {
        const disabled = draft.find('clubPlayers', { clubId: id, accountStatus: 'disabled' });
        for (const { fields } of disabled) touch(id, holderOf(fields));
      }
    }
  }
  if (touched.size === 0) return;

  const cards = cardsOf(draft, new Set([...touched.values()].flatMap((users) => [...users])));
  for (const [clubId, users] of touched) {
    for (const userId of users) if (userId) keepRow(draft, cards, clubId, userId);
  }
}

export function keepAccessTo(draft: Draft, clubIds: readonly string[], people: ReadonlySet<string>): void {
  const cards = cardsOf(draft, people);
  for (const clubId of clubIds) for (const userId of people) keepRow(draft, cards, clubId, userId);
}

export function refreshClubAccess(draft: Draft, people: ReadonlySet<string>, accounts: KnownAccounts): void {
  for (const userId of people) linkDisabledCards(draft, userId, accounts);
  const cards = cardsOf(draft, people);
  const owned = draft.find('clubAccounts', { ownerUserId: people });
  for (const userId of people) {
    const ids = [
      ...owned.filter(({ fields }) => fields['ownerUserId'] === userId).map(({ id }) => id),
      ...draft.list(`userClubAccess/${userId}/clubs`).map(({ id }) => id),
      ...cards.filter(({ fields }) => holderOf(fields) === userId).map(({ fields }) => text(fields['clubId'])),
    ];
    for (const clubId of new Set(ids)) keepRow(draft, cards, clubId, userId);
  }
}

const cardsOf = (draft: Draft, people: ReadonlySet<string>): readonly StoredDocument[] =>
  joined(...holderFields.map((name) => draft.find('clubPlayers', { [name]: people })));

function keepRow(draft: Draft, cards: readonly StoredDocument[], clubId: string, userId: string): void {
  const path = `userClubAccess/${userId}/clubs/${clubId}`;
  const club = draft.get(`clubAccounts/${clubId}`)?.fields;
  const own = cards.filter(({ fields }) => fields['clubId'] === clubId && holderOf(fields) === userId);
  const isOwner = club?.['ownerUserId'] === userId;
  // One disabled card is enough to lock a user out: a second card must not restore access.
  const isOut = !isOwner && own.some(isDisabledCard);
  const hasCard = own.some(({ fields }) => fields['accountStatus'] === 'active');
  const role = isOut ? 'member' : clubRole(draft, clubId, userId) || (hasCard ? 'member' : '');
  const row = draft.get(path)?.fields;
  if (row && isOut === opensClub(row)) markRequests(draft, clubId, userId, isOut);
  if (!club || !role) {
    if (row) draft.remove(path);
    return;
  }
  keep(draft, path, {
    clubId,
    userId,
    role,
    status: isOut ? 'disabled' : club['status'] === 'suspended' ? 'suspended' : 'active',
    ...(isOut && { ownerName: text(draft.get(`users/${text(club['ownerUserId'])}`)?.fields['name']) }),
    clubName: text(club['name']),
    clubSlug: text(club['slug']),
  });
}

/** Marks the user's pending requests to join a class, so that admins see why they can't accept them. */
function markRequests(draft: Draft, clubId: string, userId: string, accountDisabled: boolean): void {
  for (const { path } of draft.find(`clubAccounts/${clubId}/trainingJoinRequests`, { userId, status: 'pending' })) {
    draft.update(path, { accountDisabled });
  }
}
