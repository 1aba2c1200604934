import { nowText } from '../../tools/time';
import { buildClubPlayerLeagueMembershipId, collectionNames, documentIds } from '../collections';
import type { LeagueMemberStatus } from '../competition/league-member.record';
import { leagueMemberAccessPath, leagueMemberPath, writeLeagueMember } from '../competition/league-member.writes';
import { fieldDeletion, serverTime, type DocumentWrite, type StoredDocument } from '../document';
import type { DocumentStore } from '../document-store';
import { text } from '../stored-values';
import { distinct, filled, filledOrDeleted, lowerCased, merge, remove, type Draft } from '../write-values';
import type { ClubPlayer, ClubPlayerLeagueMembership } from './club-player.record';

type MembershipDraft = Draft<ClubPlayerLeagueMembership, 'id' | 'joinedAt' | 'createdAt' | 'updatedAt'>;

interface Placement {
  readonly membership: MembershipDraft;
  readonly clubPlayer: ClubPlayer;
}

export const clubPlayerWrites = (store: DocumentStore) => ({
  upsertClubPlayer(
    player: Draft<ClubPlayer, 'activeLeagueIds' | 'legacyUserIds' | 'createdAt' | 'updatedAt'>,
  ): Promise<void> {
    const now = nowText();
    const email = lowerCased(player.email ?? '');
    return store.write(clubPlayerPath(player), {
      id: player.id,
      clubId: player.clubId,
      displayName: player.displayName,
      nickname: player.nickname?.trim() || fieldDeletion,
      email: email || undefined,
      normalizedEmail: lowerCased(player.normalizedEmail ?? '') || email || undefined,
      gender: player.gender ?? 'male',
      accountStatus: player.accountStatus,
      ...filled(player, 'clubName', 'emailHash', 'userId', 'mergedIntoPlayerId', 'source'),
      activeLeagueIds: player.activeLeagueIds ?? [],
      legacyUserIds: player.legacyUserIds ?? [],
      createdAt: player.createdAt || now,
      updatedAt: now,
      firestoreUpdatedAt: serverTime,
    });
  },

  async saveClubPlayerLeagueMembership({ membership, clubPlayer }: Placement): Promise<void> {
    const now = nowText();
    const { leagueId, userId, status } = membership;
    const isActive = status === 'active';
    const others = clubPlayer.activeLeagueIds.filter((id) => id !== leagueId);
    const mirror = userId && isActive ? await store.read(leagueMemberAccessPath(leagueId, userId)) : undefined;
    await store.commit([
      writeMembership(membership, now, {
        status,
        ...filledOrDeleted(membership, 'placement', 'divisionId'),
        ...filled(membership, 'seasonId', 'removedAt'),
      }),
      writeActiveLeagues(clubPlayer, isActive ? [...others, leagueId] : others, now),
      ...(userId && isActive && isPlayer(mirror)
        ? writePlayerMember(membership, { userId, role: 'player', status: 'active' }, now)
        : []),
    ]);
  },

  /** Admins of the league stay what they are. */
  async removeClubPlayerLeagueMembership({ membership, clubPlayer }: Placement): Promise<void> {
    const now = nowText();
    const { leagueId, userId } = membership;
    const [members, mirror] = userId
      ? await Promise.all([
          store.find({
            collection: collectionNames.leagueMembers,
            where: [
              ['leagueId', '==', leagueId],
              ['userId', '==', userId],
            ],
          }),
          store.read(leagueMemberAccessPath(leagueId, userId)),
        ])
      : [[], undefined];
    await store.commit([
      writeMembership(membership, now, {
        status: 'removed',
        placement: fieldDeletion,
        divisionId: fieldDeletion,
        removedAt: now,
      }),
      writeActiveLeagues(
        clubPlayer,
        clubPlayer.activeLeagueIds.filter((id) => id !== leagueId),
        now,
      ),
      ...members.filter(isPlayer).map(({ id }) => remove(leagueMemberPath(id))),
      ...(userId && mirror && isPlayer(mirror) ? [remove(leagueMemberAccessPath(leagueId, userId))] : []),
    ]);
  },

  async setClubPlayerAccountEnabled({
    clubPlayer,
    memberships,
    enabled,
  }: {
    readonly clubPlayer: ClubPlayer;
    readonly memberships: readonly ClubPlayerLeagueMembership[];
    readonly enabled: boolean;
  }): Promise<void> {
    const now = nowText();
    const userId = clubPlayer.userId?.trim() ?? '';
    const places = memberships.filter(
      ({ clubPlayerId, status }) => clubPlayerId === clubPlayer.id && status === 'active',
    );
    const leagueIds = distinct(places.map(({ leagueId }) => leagueId.trim()));
    const rows = userId
      ? await store.find({ collection: collectionNames.leagueMembers, where: [['userId', '==', userId]] })
      : [];
    const status = enabled ? 'active' : 'disabled';
    const enabledStatus = userId ? 'active' : clubPlayer.email ? 'invited' : 'local';
    const leagueOf = ({ fields }: StoredDocument) => text(fields['leagueId']).trim();

    await store.commit([
      merge(clubPlayerPath(clubPlayer), {
        accountStatus: enabled ? enabledStatus : status,
        activeLeagueIds: leagueIds,
        updatedAt: now,
        firestoreUpdatedAt: serverTime,
      }),
      ...rows
        .filter((row) => leagueIds.includes(leagueOf(row)))
        .map(({ id }) => merge(leagueMemberPath(id), { status, updatedAt: serverTime })),
      ...(userId
        ? places.flatMap((place) => {
            const isAdmin = rows.some((row) => leagueOf(row) === place.leagueId.trim() && !isPlayer(row));
            return writePlayerMember(place, { userId, role: isAdmin ? undefined : 'player', status }, now);
          })
        : []),
    ]);
  },
});

const clubPlayerPath = ({ id }: { readonly id: string }): string => `${collectionNames.clubPlayers}/${id}`;

/** Also true where nothing is stored. */
const isPlayer = (member: StoredDocument | undefined): boolean => (member?.fields['role'] ?? 'player') === 'player';

function writeMembership(membership: MembershipDraft, now: string, fields: object): DocumentWrite {
  const { clubId, clubPlayerId, leagueId } = membership;
  const documentId = documentIds.clubPlayerLeagueMembership(clubPlayerId, leagueId);
  return merge(`${collectionNames.clubPlayerLeagueMemberships}/${documentId}`, {
    id: membership.id || buildClubPlayerLeagueMembershipId(clubPlayerId, leagueId),
    clubId,
    clubPlayerId,
    leagueId,
    ...filled(membership, 'userId'),
    joinedAt: membership.joinedAt || now,
    createdAt: membership.createdAt || now,
    updatedAt: now,
    firestoreUpdatedAt: serverTime,
    ...fields,
  });
}

const writeActiveLeagues = (clubPlayer: ClubPlayer, leagueIds: readonly string[], now: string): DocumentWrite =>
  merge(clubPlayerPath(clubPlayer), {
    activeLeagueIds: [...new Set(leagueIds)],
    updatedAt: now,
    firestoreUpdatedAt: serverTime,
  });

/** Without a role, the stored one stays. */
const writePlayerMember = (
  { leagueId, clubId, clubPlayerId, joinedAt }: MembershipDraft,
  member: { readonly userId: string; readonly role: 'player' | undefined; readonly status: LeagueMemberStatus },
  now: string,
): DocumentWrite[] =>
  writeLeagueMember(
    { leagueId, clubId, clubPlayerId, playerId: clubPlayerId, ...member },
    { joinedAt: joinedAt || now },
  );
