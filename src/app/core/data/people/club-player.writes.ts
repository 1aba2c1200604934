import { nowText } from '../../tools/time';
import { buildClubPlayerLeagueMembershipId, collectionNames, documentIds } from '../collections';
import { seasonPath } from '../competition/competition.writes';
import { mapDivisionMember, type DivisionMember } from '../competition/division-member.record';
import { divisionMemberFields, divisionMemberPath, rosterMark } from '../competition/division-member.writes';
import type { LeagueMemberStatus } from '../competition/league-member.record';
import {
  leagueMemberAccessPath,
  leagueMemberId,
  leagueMemberPath,
  writeLeagueMember,
} from '../competition/league-member.writes';
import { mapSeason, type Season } from '../competition/season.record';
import { fieldDeletion, serverTime, type DocumentWrite, type StoredDocument } from '../document';
import type { DocumentStore } from '../document-store';
import { mapLeague, type League } from '../leagues/league.record';
import { text, texts } from '../stored-values';
import {
  distinct,
  filled,
  filledOrDeleted,
  merge,
  only,
  remove,
  type WithDefaults,
  type Payload,
} from '../write-values';
import { mapClubPlayer, newClubPlayer, type ClubPlayer, type ClubPlayerLeagueMembership } from './club-player.record';

type MembershipToStore = WithDefaults<ClubPlayerLeagueMembership, 'id' | 'joinedAt' | 'createdAt' | 'updatedAt'>;

/** The stored documents that a placement depends on. */
export interface PlacementScene {
  readonly card?: ClubPlayer;
  readonly season?: Season;
  readonly place?: DivisionMember;
  /** Only read if the player gets a place. */
  readonly league?: League;
}

export interface LeaguePlacementWrite {
  readonly membership: MembershipToStore;
  /** The card as the page shows it. Its leagues and account are used only if no card is stored yet. */
  readonly clubPlayer: ClubPlayer;
  readonly place?: DivisionMember;
  readonly leftPlaceIds?: readonly string[];
  /** Throws if the placement is no longer possible. */
  readonly judge?: (scene: PlacementScene) => void;
}

export const clubPlayerWrites = (store: DocumentStore) => ({
  /** No page calls this. */
  upsertClubPlayer: (player: CardToStore): Promise<void> =>
    store.write(clubPlayerPath(player), clubPlayerFields(player)),

  /** Changes the leagues on the card, the league membership and the place in the season together. */
  saveClubPlayerLeagueMembership: ({
    membership,
    clubPlayer,
    place,
    leftPlaceIds = [],
    judge,
  }: LeaguePlacementWrite): Promise<void> =>
    store.transaction(async (transaction) => {
      const now = nowText();
      const { leagueId, seasonId, status } = membership;
      const isActive = status === 'active';
      const [season, card, storedPlace, league] = await Promise.all([
        seasonId ? transaction.read(seasonPath(seasonId)) : undefined,
        transaction.read(clubPlayerPath(clubPlayer)),
        place && transaction.read(divisionMemberPath(place.id)),
        place && transaction.read(`${collectionNames.leagues}/${leagueId}`),
      ]);
      const userId = accountOn(card, clubPlayer);
      const mirror = userId && isActive ? await transaction.read(leagueMemberAccessPath(leagueId, userId)) : undefined;
      judge?.({ ...sceneOf(season, card, storedPlace), league: league && mapLeague(league.id, league.fields) });
      const others = leaguesOf(card, clubPlayer).filter((id) => id !== leagueId);
      [
        writeMembership({ ...membership, userId }, now, {
          status,
          ...filledOrDeleted(membership, 'placement', 'divisionId', 'removedAt'),
          ...filled(membership, 'seasonId'),
        }),
        writeActiveLeagues(clubPlayer, isActive ? [...others, leagueId] : others, now),
        ...(userId && isActive && isPlayer(mirror)
          ? writePlayerMember(membership, { userId, role: 'player', status: 'active' }, now)
          : []),
        ...(place ? [writePlace(place, storedPlace)] : []),
        ...leftPlaceIds.map((id) => remove(divisionMemberPath(id))),
        ...(season ? [rosterMark(season.id)] : []),
      ].forEach(transaction.apply);
    }),

  /** Removes a player from a league. An admin of the league keeps that role. */
  removeClubPlayerLeagueMembership: ({
    membership,
    clubPlayer,
    leftPlaceIds = [],
    judge,
  }: LeaguePlacementWrite): Promise<void> =>
    store.transaction(async (transaction) => {
      const now = nowText();
      const { leagueId, seasonId } = membership;
      const [season, card, storedPlace] = await Promise.all([
        seasonId ? transaction.read(seasonPath(seasonId)) : undefined,
        transaction.read(clubPlayerPath(clubPlayer)),
        leftPlaceIds[0] ? transaction.read(divisionMemberPath(leftPlaceIds[0])) : undefined,
      ]);
      judge?.(sceneOf(season, card, storedPlace));
      // If the player accepts an invite now, the card changes. The retry then also removes the new membership.
      const userId = accountOn(card, clubPlayer);
      const where = [
        ['leagueId', '==', leagueId],
        ['userId', '==', userId],
      ] as const;
      const [mirror, members] = userId
        ? await Promise.all([
            transaction.read(leagueMemberAccessPath(leagueId, userId)),
            transaction.find({ collection: collectionNames.leagueMembers, where }),
          ])
        : [undefined, []];
      [
        writeMembership({ ...membership, userId }, now, {
          status: 'removed',
          placement: fieldDeletion,
          divisionId: fieldDeletion,
          removedAt: now,
        }),
        writeActiveLeagues(
          clubPlayer,
          leaguesOf(card, clubPlayer).filter((id) => id !== leagueId),
          now,
        ),
        ...members.filter(isPlayer).map(({ id }) => remove(leagueMemberPath(id))),
        ...(userId && mirror && isPlayer(mirror) ? [remove(leagueMemberAccessPath(leagueId, userId))] : []),
        ...leftPlaceIds.map((id) => remove(divisionMemberPath(id))),
        ...(season ? [rosterMark(season.id)] : []),
      ].forEach(transaction.apply);
    }),

  setClubPlayerAccountEnabled({
    clubPlayer,
    memberships,
    enabled,
  }: {
    readonly clubPlayer: ClubPlayer;
    readonly memberships: readonly ClubPlayerLeagueMembership[];
    readonly enabled: boolean;
  }): Promise<ClubPlayer> {
    const shown = memberships.filter(
      ({ clubPlayerId, status }) => clubPlayerId === clubPlayer.id && status === 'active',
    );
    const status = enabled ? 'active' : 'disabled';
    const leagueOf = ({ fields }: StoredDocument) => text(fields['leagueId']).trim();

    return store.transaction(async (transaction) => {
      const now = nowText();
      const readAll = (paths: readonly string[]) => Promise.all(paths.map((path) => transaction.read(path)));
      const [[card], storedMemberships] = await Promise.all([
        readAll([clubPlayerPath(clubPlayer)]),
        readAll(shown.map(({ leagueId }) => membershipPath(clubPlayer.id, leagueId.trim()))),
      ]);
      const userId = accountOn(card, clubPlayer);
      const email = card ? text(card.fields['email']) : clubPlayer.email;
      // Another admin may have removed the player from a league that the page still shows.
      const known = shown.filter((_, index) => storedMemberships[index]?.fields['status'] !== 'removed');
      const knownIds = known.map(({ leagueId }) => leagueId.trim());
      const places: MembershipToStore[] = [
        ...known,
        ...texts(card?.fields['activeLeagueIds'])
          .filter((leagueId) => !knownIds.includes(leagueId))
          .map(
            (leagueId) =>
              ({ clubId: clubPlayer.clubId, clubPlayerId: clubPlayer.id, leagueId, status: 'active' }) as const,
          ),
      ];
      const leagueIds = distinct(places.map(({ leagueId }) => leagueId.trim()));
      // If an admin places the player in a league now, the card changes. The retry then includes the new membership.
      const rows = (
        await readAll(userId ? leagueIds.map((id) => leagueMemberPath(leagueMemberId(id, userId))) : [])
      ).filter((row) => row !== undefined);
      const accountStatus = !enabled ? status : userId ? 'active' : email ? 'invited' : 'local';
      const activeLeagueIds = distinct([...leaguesOf(card, clubPlayer), ...leagueIds]);
      [
        merge(clubPlayerPath(clubPlayer), {
          accountStatus,
          activeLeagueIds,
          updatedAt: now,
          firestoreUpdatedAt: serverTime,
        }),
        ...rows.map(({ id }) => merge(leagueMemberPath(id), { status, updatedAt: serverTime })),
        ...(userId
          ? places.flatMap((place) => {
              const isAdmin = rows.some((row) => leagueOf(row) === place.leagueId.trim() && !isPlayer(row));
              return writePlayerMember(place, { userId, role: isAdmin ? undefined : 'player', status }, now);
            })
          : []),
      ].forEach(transaction.apply);
      const stored = card ? mapClubPlayer(card.id, card.fields) : clubPlayer;
      return { ...stored, accountStatus, activeLeagueIds };
    });
  },
});

type CardToStore = WithDefaults<ClubPlayer, 'activeLeagueIds' | 'legacyUserIds' | 'createdAt' | 'updatedAt'>;

/** The fields of a card to write. Without an e-mail address, the stored one stays. */
export function clubPlayerFields(
  player: CardToStore,
): Payload<ClubPlayer, 'formerNames' | 'earlierEmail' | 'disabledUserId'> {
  const card = newClubPlayer(player);
  return {
    ...only(card, 'id', 'clubId', 'displayName', 'email', 'normalizedEmail', 'gender', 'accountStatus'),
    ...only(card, 'activeLeagueIds', 'legacyUserIds', 'createdAt'),
    ...filled(card, 'clubName', 'emailHash', 'userId', 'mergedIntoPlayerId', 'source'),
    nickname: card.nickname ?? fieldDeletion,
    updatedAt: nowText(),
    firestoreUpdatedAt: serverTime,
  };
}

export const clubPlayerPath = ({ id }: { readonly id: string }): string => `${collectionNames.clubPlayers}/${id}`;

/** Whether the user has no role above "player" in the league. Also true if no membership is stored. */
const isPlayer = (member: StoredDocument | undefined): boolean => (member?.fields['role'] ?? 'player') === 'player';

/** The account on the stored card, because the person may have accepted an invite since the page was loaded. */
const accountOn = (card: StoredDocument | undefined, known: ClubPlayer): string =>
  (card ? text(card.fields['userId']) : (known.userId ?? '')).trim();

const leaguesOf = (card: StoredDocument | undefined, known: ClubPlayer): readonly string[] =>
  card ? texts(card.fields['activeLeagueIds']) : known.activeLeagueIds;

const sceneOf = (
  season: StoredDocument | undefined,
  card: StoredDocument | undefined,
  place: StoredDocument | undefined,
): PlacementScene => ({
  season: season && mapSeason(season.id, season.fields),
  card: card && mapClubPlayer(card.id, card.fields),
  place: place && mapDivisionMember(place.id, place.fields),
});

/** Returns the write for a place. If the place exists, only its division, status and card change. */
function writePlace(place: DivisionMember, stored: StoredDocument | undefined): DocumentWrite {
  const { divisionId, leagueStatus, clubPlayerId, placedBy } = place;
  const moved = { divisionId, leagueStatus, clubPlayerId, playerId: clubPlayerId, placedBy, updatedAt: serverTime };
  return merge(divisionMemberPath(place.id), stored ? moved : divisionMemberFields(place));
}

const membershipPath = (clubPlayerId: string, leagueId: string): string =>
  `${collectionNames.clubPlayerLeagueMemberships}/${documentIds.clubPlayerLeagueMembership(clubPlayerId, leagueId)}`;

/** Without a season, the stored one stays. */
type PlacementFields = Payload<Pick<ClubPlayerLeagueMembership, 'status' | 'placement' | 'divisionId' | 'removedAt'>>;

function writeMembership(membership: MembershipToStore, now: string, fields: PlacementFields): DocumentWrite {
  const { clubId, clubPlayerId, leagueId } = membership;
  return merge(membershipPath(clubPlayerId, leagueId), {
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
  } satisfies Payload<ClubPlayerLeagueMembership, 'seasonId'>);
}

const writeActiveLeagues = (clubPlayer: ClubPlayer, leagueIds: readonly string[], now: string): DocumentWrite =>
  merge(clubPlayerPath(clubPlayer), {
    activeLeagueIds: [...new Set(leagueIds)],
    updatedAt: now,
    firestoreUpdatedAt: serverTime,
  });

/** Returns the writes for a user's league membership. Without a role, the stored one stays. */
const writePlayerMember = (
  { leagueId, clubId, clubPlayerId, joinedAt }: MembershipToStore,
  member: { readonly userId: string; readonly role: 'player' | undefined; readonly status: LeagueMemberStatus },
  now: string,
): DocumentWrite[] =>
  writeLeagueMember(
    { leagueId, clubId, clubPlayerId, playerId: clubPlayerId, ...member },
    { joinedAt: joinedAt || now },
  );
