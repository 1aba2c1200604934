import { emailKey } from '../../src/app/core/names/text-keys';
import { getLeagueIdFromDivisionId } from '../../src/app/core/names/competition-id.rules';
import type { DocumentReader, StoredDocument } from '../documents/documents';
import { isFields, text, texts, type Fields } from '../documents/values';

/** Whether a user is the owner or an admin of the club, or has a support session for it. */
export function isClubAdmin(reader: DocumentReader, clubId: string, uid: string): boolean {
  const role = clubRole(reader, clubId, uid);
  return runsClubAs(role) || hasSupportSession(reader, clubId, uid);
}

/** The dashboard sections and actions that the user may use as an admin of the club. */
export function permissionsOf(reader: DocumentReader, uid: string, clubId: string): string[] {
  const may = reader.get(`rights/${uid}`)?.fields['may'];
  return isFields(may) ? texts(may[clubId]) : [];
}

export const runsClubAs = (role: string): boolean => role === 'club_owner' || role === 'club_admin';

export function clubRole(reader: DocumentReader, clubId: string, uid: string): string {
  if (text(reader.get(`clubAccounts/${clubId}`)?.fields['ownerUserId']) === uid) return 'club_owner';
  const member = reader.get(`clubAccounts/${clubId}/members/${uid}`)?.fields;
  return member?.['status'] === 'active' && !isDisabled(reader, clubId, uid) ? text(member['role']) : '';
}

/** Whether the club has disabled this account. A disabled admin has no rights. The owner can't be disabled. */
export function isDisabled(reader: DocumentReader, clubId: string, userId: string): boolean {
  const cards = holderFields.flatMap((name) => reader.find('clubPlayers', { [name]: userId, clubId }));
  return cards.some(isDisabledCard) && reader.get(`clubAccounts/${clubId}`)?.fields['ownerUserId'] !== userId;
}

/** The fields in which a card names its account. `disabledUserId` is for disabled cards with only an email address. */
export const holderFields = ['userId', 'disabledUserId'] as const;

/** The account that a disabled card locks out. */
export const holderOf = ({ userId, disabledUserId }: Fields): string => text(userId) || text(disabledUserId);

/** The email address of a card or an invite. */
export const emailOn = ({ normalizedEmail, email }: Fields): string => emailKey(text(normalizedEmail) || text(email));

/** Whether a card is disabled. One disabled card is enough to lock its account out, even if the person has others. */
export const isDisabledCard = ({ fields }: StoredDocument): boolean => fields['accountStatus'] === 'disabled';

/** The owner and the admins of the club, without support staff. */
export function clubAdmins(reader: DocumentReader, clubId: string): string[] {
  const owner = text(reader.get(`clubAccounts/${clubId}`)?.fields['ownerUserId']);
  const members = reader.list(`clubAccounts/${clubId}/members`).map(({ id }) => id);
  const admins = members.filter((uid) => runsClubAs(clubRole(reader, clubId, uid)));
  return [...new Set(owner ? [owner, ...admins] : admins)];
}

export const leagueAdminRoles: ReadonlySet<string> = new Set(['league_admin', 'super_admin']);

export function isLeagueAdmin(reader: DocumentReader, leagueId: string, uid: string): boolean {
  const clubId = leagueClubId(reader, leagueId);
  if (isClubAdmin(reader, clubId, uid)) return true;
  const member = reader.get(`leagueMembers/${leagueId}__${uid}`)?.fields;
  const isAdmin = member?.['status'] === 'active' && leagueAdminRoles.has(text(member['role']));
  return isAdmin && !isDisabled(reader, clubId, uid);
}

export const leagueClubId = (reader: DocumentReader, leagueId: string): string =>
  text(reader.get(`leagues/${leagueId}`)?.fields['clubAccountId']);

/** The league of a place or a match. */
export const leagueIdOf = ({ divisionId }: Fields): string => getLeagueIdFromDivisionId(text(divisionId));

/** The club of a place or a match. */
export const clubIdOf = (reader: DocumentReader, fields: Fields): string => leagueClubId(reader, leagueIdOf(fields));

export const supportSessions = 'platformSupportSessions';

export const hasSupportSession = (reader: DocumentReader, clubId: string, uid: string): boolean =>
  reader
    .find(supportSessions, { clubId, actorUserId: uid, status: 'active' })
    .some(({ fields }) => text(fields['expiresAt']) > new Date().toISOString());

export const leaguesOfClubs = (reader: DocumentReader, clubs: ReadonlySet<string>): readonly StoredDocument[] =>
  reader.find('leagues', { clubAccountId: clubs });

/** The leagues in which a channel appears, first its own. */
export const leaguesOfChannel = ({ leagueId, sharedLeagueIds }: Fields): string[] => [
  ...new Set([text(leagueId), ...texts(sharedLeagueIds)].map((id) => id.trim()).filter(Boolean)),
];

/** Whether the user can read a channel. Decides like the access rules: by the rights of an admin, not by their row. */
export function readsChannel(reader: DocumentReader, channelId: string, userId: string): boolean {
  const row = reader.get(`chatChannelMemberships/${channelId}__${userId}`)?.fields;
  if (row?.['canRead'] === true && row['canManage'] !== true) return true;
  const runs = texts(reader.get(`rights/${userId}`)?.fields['runsLeagueIds']);
  return leaguesOfChannel(reader.get(`chats/${channelId}`)?.fields ?? {}).some((id) => runs.includes(id));
}

/** Whether the user can open the club. The server maintains a row for each club that a user can open. */
export const isClubMember = (reader: DocumentReader, clubId: string, uid: string): boolean =>
  opensClub(reader.get(`userClubAccess/${uid}/clubs/${clubId}`)?.fields) || isClubAdmin(reader, clubId, uid);

/** Whether the user belongs to the club. This includes members of its leagues who have no card, as in older data. */
export function isOfClub(reader: DocumentReader, clubId: string, userId: string): boolean {
  // The league or club may have been deleted.
  if (!clubId || !userId) return false;
  const access = reader.get(`userClubAccess/${userId}/clubs/${clubId}`)?.fields;
  if (access) return opensClub(access);
  return reader
    .find('leagueMembers', { userId })
    .some(({ fields }) => fields['status'] === 'active' && leagueClubId(reader, text(fields['leagueId'])) === clubId);
}

/** Whether a row of `userClubAccess` gives access to its club. The row of a disabled account doesn't. */
export const opensClub = (row: Fields | undefined): boolean => row !== undefined && row['status'] !== 'disabled';
