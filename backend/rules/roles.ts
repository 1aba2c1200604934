import type { DocumentReader, StoredDocument } from '../documents/documents';
import { joined } from '../documents/search';
import { text, type Fields } from '../documents/values';

/** Who runs the club: its owner, its admins, and whoever of the platform has a support session in it. */
export function isClubAdmin(reader: DocumentReader, clubId: string, uid: string): boolean {
  const role = clubRole(reader, clubId, uid);
  return runsClubAs(role) || hasSupportSession(reader, clubId, uid);
}

/** Whoever has this role in a club runs it. */
export const runsClubAs = (role: string): boolean => role === 'club_owner' || role === 'club_admin';

export function clubRole(reader: DocumentReader, clubId: string, uid: string): string {
  if (text(reader.get(`clubAccounts/${clubId}`)?.fields['ownerUserId']) === uid) return 'club_owner';
  const member = reader.get(`clubAccounts/${clubId}/members/${uid}`)?.fields;
  return member?.['status'] === 'active' && !isDisabled(reader, clubId, uid) ? text(member['role']) : '';
}

/** Whose account the club has disabled: an admin's roles wait until it is enabled again. The owner stays. */
export function isDisabled(reader: DocumentReader, clubId: string, userId: string): boolean {
  const cards = holderFields.flatMap((name) => reader.find('clubPlayers', { [name]: userId, clubId }));
  return cards.some(isDisabledCard) && reader.get(`clubAccounts/${clubId}`)?.fields['ownerUserId'] !== userId;
}

/** Where a card names its account. A disabled one may have been known by its address alone. */
export const holderFields = ['userId', 'disabledUserId'] as const;

/** Whom a card keeps out while it is disabled. */
export const holderOf = ({ userId, disabledUserId }: Fields): string => text(userId) || text(disabledUserId);

/** One is enough: nobody comes back by a second card. */
export const isDisabledCard = ({ fields }: StoredDocument): boolean => fields['accountStatus'] === 'disabled';

/** The club's own people who run it. */
export function clubAdmins(reader: DocumentReader, clubId: string): string[] {
  const owner = text(reader.get(`clubAccounts/${clubId}`)?.fields['ownerUserId']);
  const members = reader.list(`clubAccounts/${clubId}/members`).map(({ id }) => id);
  const admins = members.filter((uid) => runsClubAs(clubRole(reader, clubId, uid)));
  return [...new Set(owner ? [owner, ...admins] : admins)];
}

export function isLeagueAdmin(reader: DocumentReader, leagueId: string, uid: string): boolean {
  const clubId = leagueClubId(reader, leagueId);
  if (isClubAdmin(reader, clubId, uid)) return true;
  const member = reader.get(`leagueMembers/${leagueId}__${uid}`)?.fields;
  const isAdmin = member?.['status'] === 'active' && ['super_admin', 'league_admin'].includes(text(member['role']));
  return isAdmin && !isDisabled(reader, clubId, uid);
}

export const leagueClubId = (reader: DocumentReader, leagueId: string): string =>
  clubIdOf(reader.get(`leagues/${leagueId}`)?.fields ?? {});

/** Older leagues name their club in another field. */
export const clubIdOf = ({ clubAccountId, clubId, accountId }: Fields): string =>
  text(clubAccountId) || text(clubId) || text(accountId);

export const supportSessions = 'platformSupportSessions';

export const hasSupportSession = (reader: DocumentReader, clubId: string, uid: string): boolean =>
  reader
    .find(supportSessions, { clubId, actorUserId: uid, status: 'active' })
    .some(({ fields }) => text(fields['expiresAt']) > new Date().toISOString());

/** Older leagues name their club in another field. */
export const leaguesOfClubs = (reader: DocumentReader, clubs: ReadonlySet<string>): StoredDocument[] =>
  joined(...['clubAccountId', 'clubId', 'accountId'].map((name) => reader.find('leagues', { [name]: clubs }))).filter(
    ({ fields }) => clubs.has(clubIdOf(fields)),
  );

/** Everybody who belongs to the club. The rows follow its members and player cards. */
export const isClubMember = (reader: DocumentReader, clubId: string, uid: string): boolean =>
  opensClub(reader.get(`userClubAccess/${uid}/clubs/${clubId}`)?.fields) || isClubAdmin(reader, clubId, uid);

/** By the rows that the server keeps of it. Older players are in a league alone. */
export function isOfClub(reader: DocumentReader, clubId: string, userId: string): boolean {
  // A league may be gone, and its club with it.
  if (!clubId || !userId) return false;
  const access = reader.get(`userClubAccess/${userId}/clubs/${clubId}`)?.fields;
  if (access) return opensClub(access);
  return reader
    .find('leagueMembers', { userId })
    .some(
      ({ fields }) =>
        (fields['status'] ?? 'active') === 'active' && leagueClubId(reader, text(fields['leagueId'])) === clubId,
    );
}

/** Whose account is disabled there keeps a row, which tells them so and opens nothing. */
export const opensClub = (row: Fields | undefined): boolean => row !== undefined && row['status'] !== 'disabled';
