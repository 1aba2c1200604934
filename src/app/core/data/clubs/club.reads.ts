import { byField } from '../../language/text-order';
import { collectionNames, documentIds } from '../collections';
import { mapLeagueAdminDashboardSettings } from '../leagues/league-admin-dashboard-settings.record';
import type { LiveSource } from '../live-records';
import { forId, type RecordReader } from '../record-reader';
import {
  mapClubAccount,
  mapClubAccountMember,
  type AccessibleClubAccount,
  type ClubAccount,
  type ClubAccountMember,
  type UserClubAccess,
} from './club-account.record';
import { mapClubPeople, type ClubPeople } from './club-person.record';

const { clubAccounts, clubPeople } = collectionNames;

export const clubReads = (reader: RecordReader) => ({
  /** No page calls this. */
  getClubAccountById: (clubId: string) => reader.one(clubAccounts, clubId.trim(), mapClubAccount),

  getClubAccountMembers: forId((clubId) =>
    reader.all(
      { collection: `${clubAccounts}/${clubId}/members` },
      (id, stored) => mapClubAccountMember(clubId, id, stored),
      byField('userId'),
    ),
  ),

  getClubPeople: async (clubId: string): Promise<ClubPeople> =>
    (await reader.one(clubPeople, clubId.trim(), (_, stored) => mapClubPeople(stored))) ?? new Map(),

  followClubPeople: (clubId: string): LiveSource<ClubPeople | undefined, Error> =>
    reader.followOne(clubPeople, clubId, (_, stored) => mapClubPeople(stored)),

  followClubAccountMembers: (clubId: string): LiveSource<ClubAccountMember[], Error> =>
    reader.followAll({
      queries: [{ collection: `${clubAccounts}/${clubId}/members` }],
      map: (id, stored) => mapClubAccountMember(clubId, id, stored),
      shape: (members) => members.sort(byField('userId')),
    }),

  getClubAdminDashboardSettings: async (clubId: string) =>
    clubId.trim()
      ? reader.one(`${clubAccounts}/${clubId.trim()}/settings`, documentIds.globalAdminSettings(), (_, stored) =>
          mapLeagueAdminDashboardSettings(stored),
        )
      : undefined,
});

/** A club that is suspended, or has disabled the user. */
export function closedClub({ status, ...access }: UserClubAccess): AccessibleClubAccount {
  const { clubId, clubName: name, clubSlug: slug, role, ownerName = '', updatedAt: since = '' } = access;
  const reason = status === 'suspended' ? status : 'disabled';
  return {
    ...mapClubAccount(clubId, { name, slug, active: false, ...(reason === 'suspended' && { status }) }),
    currentUserRole: role,
    closed: { reason, since, ownerName },
  };
}

export const clubAsSeenWith = (access: UserClubAccess, club: ClubAccount): AccessibleClubAccount => ({
  ...club,
  currentUserRole: access.role,
  status: club.status ?? 'active',
});
