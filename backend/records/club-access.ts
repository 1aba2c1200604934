import type { DocumentChange, Draft } from '../documents/documents';
import { text } from '../documents/values';
import { clubRole } from '../rules/roles';
import { keep, kindOf, touches, versionsOf } from './changes';

/** Keeps the list of clubs that each user may open, with the highest role that the user has there. */
export function keepClubAccess(draft: Draft, changes: readonly DocumentChange[]): void {
  const touched = new Map<string, Set<string>>();
  const touch = (clubId: string, userId: string) => touched.set(clubId, (touched.get(clubId) ?? new Set()).add(userId));

  for (const change of changes) {
    const [, clubId = '', , userId = ''] = change.path.split('/');
    const kind = kindOf(change.path);
    if (kind === 'clubAccounts/members') {
      touch(clubId, userId);
    } else if (kind === 'clubPlayers' && touches(change, 'clubId', 'userId', 'accountStatus')) {
      for (const card of versionsOf(change)) touch(text(card['clubId']), text(card['userId']));
    } else if (kind === 'clubAccounts' && touches(change, 'name', 'slug', 'status', 'ownerUserId')) {
      for (const club of versionsOf(change)) touch(clubId, text(club['ownerUserId']));
      for (const { id } of draft.list(`clubAccounts/${clubId}/members`)) touch(clubId, id);
      for (const { fields } of draft.find('clubPlayers', { clubId })) touch(clubId, text(fields['userId']));
    }
  }
  if (touched.size === 0) return;

  const holders = cardHolders(draft, new Set([...touched.values()].flatMap((users) => [...users])));
  for (const [clubId, users] of touched) {
    for (const userId of users) if (userId) keepRow(draft, holders, clubId, userId);
  }
}

/** Writes all rows of one user anew. */
export function refreshClubAccess(draft: Draft, userId: string): void {
  const holders = cardHolders(draft, new Set([userId]));
  const clubs = [
    ...draft.find('clubAccounts', { ownerUserId: userId }),
    ...draft.list(`userClubAccess/${userId}/clubs`),
  ];
  const ids = [...clubs.map(({ id }) => id), ...[...holders].map((holder) => holder.split('/')[0]!)];
  for (const clubId of new Set(ids)) keepRow(draft, holders, clubId, userId);
}

const cardHolders = (draft: Draft, userId: ReadonlySet<string>): ReadonlySet<string> =>
  new Set(
    draft
      .find('clubPlayers', { userId, accountStatus: 'active' })
      .map(({ fields }) => `${text(fields['clubId'])}/${text(fields['userId'])}`),
  );

function keepRow(draft: Draft, holders: ReadonlySet<string>, clubId: string, userId: string): void {
  const path = `userClubAccess/${userId}/clubs/${clubId}`;
  const club = draft.get(`clubAccounts/${clubId}`)?.fields;
  const role = clubRole(draft, clubId, userId) || (holders.has(`${clubId}/${userId}`) ? 'member' : '');
  if (!club || !role) {
    if (draft.get(path)) draft.remove(path);
    return;
  }
  keep(draft, path, {
    clubId,
    userId,
    role,
    status: club['status'] === 'suspended' ? 'suspended' : 'active',
    clubName: text(club['name']),
    clubSlug: text(club['slug']),
  });
}
