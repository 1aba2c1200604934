import { CodedError } from '../../connection/failure.rules';
import { nowText } from '../../tools/time';
import { collectionNames, documentIds } from '../collections';
import { fieldDeletion, serverTime } from '../document';
import type { DocumentStore } from '../document-store';
import { leagueMemberId, leagueMemberPath, writeLeagueMember } from '../competition/league-member.writes';
import type { LeagueAdminDashboardSettings } from '../leagues/league-admin-dashboard-settings.record';
import type { League } from '../leagues/league.record';
import { withClubCopies } from '../leagues/league.writes';
import { mapClubPlayer } from '../people/club-player.record';
import { clubPlayerPath } from '../people/club-player.writes';
import { auditWrite, type AdminAuditEntry } from '../people/user.writes';
import { filled, merge, remove, update, type Payload } from '../write-values';
import type { ClubAccountMember } from './club-account.record';
import { leagueRefusals } from '../leagues/league-refusals.texts';
import { Refusal } from '../../connection/refusal';

/** The most leagues in one transaction: it takes 500 writes, and one of them is for the club. */
const mostLeagues = 499;

const clubPath = (clubId: string): string => `${collectionNames.clubAccounts}/${clubId}`;

interface ClubIdentity {
  readonly clubId: string;
  readonly name: string;
  readonly logoUrl?: string;
  readonly logoStoragePath?: string;
  readonly leagues: readonly Pick<League, 'id'>[];
}

export const clubAccountWrites = (store: DocumentStore) => ({
  /** Changes the name and logo of a club, and their copies in the club's leagues. */
  async updateClubIdentity({ leagues, ...identity }: ClubIdentity): Promise<void> {
    const clubId = identity.clubId.trim();
    const name = identity.name.trim();
    if (!clubId || !name) throw new Refusal(leagueRefusals, 'clubWithoutName');
    const leagueIds = new Set(leagues.map(({ id }) => id));
    if (leagueIds.size > mostLeagues) {
      throw new Refusal(leagueRefusals, 'tooManyLeagues');
    }
    const now = nowText();
    const logoUrl = identity.logoUrl?.trim() || fieldDeletion;
    const logoStoragePath = identity.logoStoragePath?.trim() || fieldDeletion;
    const paths = [...leagueIds].map((leagueId) => `${collectionNames.leagues}/${leagueId}`);
    await store.transaction(async ({ read, apply }) => {
      // A league may have been deleted since the page was loaded.
      const stored = await Promise.all(paths.map(read));
      apply(update(clubPath(clubId), { name, logoUrl, logoStoragePath, updatedAt: serverTime }));
      for (const path of paths.filter((_, index) => stored[index])) {
        apply(
          merge(path, {
            ...withClubCopies({ clubName: name, clubLogoUrl: logoUrl, clubLogoStoragePath: logoStoragePath }),
            setupUpdatedAt: now,
            updatedAt: serverTime,
          }),
        );
      }
    });
  },

  /** Stores the settings and their audit log entry together. */
  async updateClubAdminDashboardSettings(
    clubId: string,
    settings: LeagueAdminDashboardSettings,
    entry?: AdminAuditEntry,
  ): Promise<void> {
    if (!clubId.trim()) throw new Refusal(leagueRefusals, 'clubWithoutRights');
    const { sections, actions, updatedAt, updatedByUserId } = settings;
    const path = `${clubPath(clubId.trim())}/settings/${documentIds.globalAdminSettings()}`;
    const fields: Payload<LeagueAdminDashboardSettings> = { sections, actions, updatedAt, updatedByUserId };
    const logWrite = entry && auditWrite(entry);
    await store.transaction(async ({ read, apply }) => {
      const stored = (await read(path))?.fields;
      // The same change is stored already: the response to an earlier attempt was lost.
      if (stored?.['updatedAt'] === updatedAt && stored?.['updatedByUserId'] === updatedByUserId) return;
      apply(merge(path, { ...fields, firestoreUpdatedAt: serverTime }));
      if (logWrite) apply(logWrite);
    });
  },

  /**
   * Also stores the audit log entry, unless role and status stay the same. Fails unless the person's card is active and
   * linked to this account.
   */
  upsertClubAccountMember: (member: ClubAccountMember, cardId: string, entry?: AdminAuditEntry): Promise<void> => {
    const { clubId, userId, role, status } = member;
    const path = `${clubPath(clubId)}/members/${userId}`;
    return store.transaction(async ({ read, apply }) => {
      const [card, account] = await Promise.all([read(clubPlayerPath({ id: cardId })), read(path)]);
      const known = card && mapClubPlayer(card.id, card.fields);
      if (known?.accountStatus === 'disabled') throw new Refusal(leagueRefusals, 'disabledThere');
      if (known?.accountStatus !== 'active' || known.userId !== userId) throw new CodedError('failed-precondition');
      const stored = account?.fields;
      const details = filled(member, 'invitedEmail', 'invitedAt', 'joinedAt');
      const fields: Payload<ClubAccountMember> = { clubId, userId, role, status, ...details, updatedAt: serverTime };
      apply(merge(path, fields));
      if (entry && (stored?.['role'] !== role || stored?.['status'] !== status)) apply(auditWrite(entry));
    });
  },

  /** Removes a user from the club's accounts. In the given leagues, an admin becomes a player. */
  deleteClubAccountMember: (
    clubId: string,
    userId: string,
    entry?: AdminAuditEntry,
    leagueIds: readonly string[] = [],
  ): Promise<void> => {
    const path = `${clubPath(clubId)}/members/${userId}`;
    return store.transaction(async ({ read, apply }) => {
      const [account, ...rows] = await Promise.all([
        read(path),
        ...leagueIds.map((leagueId) => read(leagueMemberPath(leagueMemberId(leagueId, userId)))),
      ]);
      if (!account) return;
      apply(remove(path));
      for (const [index, row] of rows.entries()) {
        const leagueId = leagueIds[index]!;
        if (row && row.fields['role'] !== 'player')
          for (const write of writeLeagueMember({ leagueId, userId, role: 'player' }, {})) apply(write);
      }
      if (entry) apply(auditWrite(entry));
    });
  },
});
