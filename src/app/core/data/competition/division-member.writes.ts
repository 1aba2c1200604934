import { inParts, uniqueById } from '../../tools/lists';
import { placeOf } from '../../names/competition-id.rules';
import { formerNamesAfter } from '../../names/player-names.rules';
import { nowText } from '../../tools/time';
import { collectionNames } from '../collections';
import { serverTime, type DocumentWrite, type StoredDocument, type StoredFields } from '../document';
import type { DocumentStore } from '../document-store';
import { filledText, texts } from '../stored-values';
import { distinct, filled, merge, only, update, type Draft } from '../write-values';
import { seasonPath } from './competition.writes';
import type { DivisionMember, MemberProfile, SeasonRosterExit } from './division-member.record';

const mostAtOnce = 450;

/** Who decides on a roster reads its season first: this lets them notice whoever comes, goes or moves at that moment. */
export const rosterMark = (seasonId: string): DocumentWrite => update(seasonPath(seasonId), { updatedAt: serverTime });
export const rosterMarks = (divisionIds: readonly string[]): DocumentWrite[] =>
  distinct(divisionIds.map((id) => placeOf(id)?.seasonId ?? '')).map(rosterMark);

export const divisionMemberPath = (memberId: string): string => `${collectionNames.divisionMembers}/${memberId}`;

type MemberDraft = Draft<DivisionMember, 'accountStatus' | 'accountRole' | 'role' | 'leagueStatus'>;

export const divisionMemberWrites = (store: DocumentStore) => ({
  /** Copies what is given of the profile to every place of the account, and answers how many there are. */
  async syncDivisionMemberProfileForUser(profile: MemberProfile): Promise<number> {
    const userId = profile.userId.trim();
    if (!userId) return 0;
    const places = await findDivisionMembers(store, [['userId', userId]]);
    const displayName = profile.displayName === undefined ? undefined : profile.displayName.trim() || 'Player';
    const fields: StoredFields = {
      displayName,
      nickname: profile.nickname?.trim(),
      avatarUrl: profile.avatarUrl?.trim(),
      updatedAt: serverTime,
    };
    const writes = places.map((place) =>
      merge(divisionMemberPath(place.id), {
        ...fields,
        formerNames: displayName === undefined ? undefined : formerNamesIn(place, displayName),
      }),
    );
    for (const part of inParts(writes, mostAtOnce)) {
      await store.commit(part).catch(async (error: unknown) => {
        if ((error as { code?: unknown }).code !== 'permission-denied') throw error;
        // A suspended club keeps its places as they are: the others hear of it all the same.
        const each = await Promise.allSettled(part.map((write) => store.commit([write])));
        if (each.every(({ status }) => status === 'rejected')) throw error;
      });
    }
    return places.length;
  },
});

/** A whole place as it is stored, but for the names that its player had before. Its address stands on the card alone. */
export function divisionMemberFields(member: MemberDraft): StoredFields {
  const { seasonRosterExit: exit, seasonPlaceholder: placeholder } = member;
  return {
    ...only(member, 'id', 'divisionId', 'userId', 'displayName'),
    ...filled(member, 'clubPlayerId', 'playerId', 'acceptedClubInviteId'),
    nickname: member.nickname ?? '',
    avatarUrl: member.avatarUrl ?? '',
    accountStatus: member.accountStatus ?? 'local',
    accountRole: member.accountRole ?? 'user',
    role: member.role ?? 'player',
    leagueStatus: member.leagueStatus ?? 'active',
    seasonRosterExit: exit && rosterExitFields(exit),
    seasonPlaceholder: placeholder && only(placeholder, 'kind', 'replacedMemberId', 'replacedUserId', 'createdAt'),
    placedBy: member.placedBy,
    createdAt: member.createdAt || nowText(),
    updatedAt: serverTime,
  };
}

/** Whole, so that nothing of an earlier exit stays in it. */
export const rosterExitFields = (exit: SeasonRosterExit): StoredFields => ({
  ...only(exit, 'status', 'destination', 'effectiveAt', 'preserveHistoricalPoints'),
  annulHistoricalPoints: exit.annulHistoricalPoints === true,
  reason: exit.reason ?? '',
  performedByUserId: exit.performedByUserId ?? '',
  performedByName: exit.performedByName ?? '',
  placeholderMemberId: exit.placeholderMemberId ?? '',
});

/** Matches know players by name: whoever gets a new one keeps those under which they have played. */
export function formerNamesIn(
  stored: StoredDocument | undefined,
  displayName: string,
  known: readonly string[] = [],
): readonly string[] | undefined {
  const before = {
    displayName: filledText(stored?.fields['displayName']) ?? displayName,
    formerNames: distinct([...texts(stored?.fields['formerNames']), ...known]),
  };
  const names = formerNamesAfter(before, displayName) ?? [];
  return names.length > 0 ? names : undefined;
}

/** The places for which any of the fields holds the value beside it, each once. */
export async function findDivisionMembers(
  store: Pick<DocumentStore, 'find'>,
  identities: readonly (readonly [field: string, value: string])[],
): Promise<StoredDocument[]> {
  const collection = collectionNames.divisionMembers;
  const found = await Promise.all(
    identities.map(([field, value]) => store.find({ collection, where: [[field, '==', value]] })),
  );
  return uniqueById(found.flat());
}
