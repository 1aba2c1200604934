import { uniqueById } from '../../tools/lists';
import { formerNamesAfter } from '../../names/player-names.rules';
import { nowText } from '../../tools/time';
import { collectionNames } from '../collections';
import { fieldDeletion, serverTime, type StoredDocument, type StoredFields } from '../document';
import type { DocumentStore } from '../document-store';
import { filledText, texts } from '../stored-values';
import { distinct, filled, lowerCased, merge, only, type Draft } from '../write-values';
import type { DivisionMember, MemberProfile } from './division-member.record';

const mostAtOnce = 450;

export const divisionMemberPath = (memberId: string): string => `${collectionNames.divisionMembers}/${memberId}`;

type MemberDraft = Draft<DivisionMember, 'accountStatus' | 'accountRole' | 'role' | 'leagueStatus'>;

export const divisionMemberWrites = (store: DocumentStore) => ({
  /** A stored roster exit stays, unless the player comes back. Nothing is read for a place that `isNew`. */
  async upsertDivisionMember(
    member: MemberDraft,
    { deleteSeasonRosterExit = false, isNew = false } = {},
  ): Promise<void> {
    const stored = isNew ? undefined : await store.read(divisionMemberPath(member.id));
    await store.write(divisionMemberPath(member.id), {
      ...divisionMemberFields(member),
      formerNames: formerNamesIn(stored, member.displayName, member.formerNames),
      ...(deleteSeasonRosterExit && !member.seasonRosterExit && { seasonRosterExit: fieldDeletion }),
    });
  },

  deleteDivisionMember: (memberId: string): Promise<void> => store.remove(divisionMemberPath(memberId)),

  /** Copies the profile to every place of the user, and answers how many there are. */
  async syncDivisionMemberProfileForUser(profile: MemberProfile): Promise<number> {
    const userId = profile.userId.trim();
    if (!userId) return 0;
    const email = profile.email?.trim() ?? '';
    const places = await findDivisionMembers(store, [
      ['userId', userId],
      ...distinct([email, email.toLowerCase()]).map((address) => ['email', address] as const),
    ]);
    const displayName = profile.displayName.trim() || 'Player';
    const fields: StoredFields = {
      displayName,
      nickname: profile.nickname?.trim() ?? '',
      email: email.toLowerCase(),
      avatarUrl: profile.avatarUrl?.trim() ?? '',
      updatedAt: serverTime,
    };
    for (let first = 0; first < places.length; first += mostAtOnce) {
      await store.commit(
        places
          .slice(first, first + mostAtOnce)
          .map((place) =>
            merge(divisionMemberPath(place.id), { ...fields, formerNames: formerNamesIn(place, displayName) }),
          ),
      );
    }
    return places.length;
  },
});

/** A whole place as it is stored, but for the names that its player had before. */
export function divisionMemberFields(member: MemberDraft): StoredFields {
  const { seasonRosterExit: exit, seasonPlaceholder: placeholder } = member;
  return {
    ...only(member, 'id', 'divisionId', 'userId', 'displayName'),
    ...filled(member, 'clubPlayerId', 'playerId', 'acceptedClubInviteId'),
    normalizedEmail: lowerCased(member.normalizedEmail ?? '') || undefined,
    nickname: member.nickname ?? '',
    email: member.email ?? '',
    avatarUrl: member.avatarUrl ?? '',
    accountStatus: member.accountStatus ?? 'local',
    accountRole: member.accountRole ?? 'user',
    role: member.role ?? 'player',
    leagueStatus: member.leagueStatus ?? 'active',
    seasonRosterExit: exit && {
      ...only(exit, 'status', 'destination', 'effectiveAt', 'preserveHistoricalPoints'),
      annulHistoricalPoints: exit.annulHistoricalPoints === true,
      reason: exit.reason ?? '',
      performedByUserId: exit.performedByUserId ?? '',
      performedByName: exit.performedByName ?? '',
      placeholderMemberId: exit.placeholderMemberId ?? '',
    },
    seasonPlaceholder: placeholder && only(placeholder, 'kind', 'replacedMemberId', 'replacedUserId', 'createdAt'),
    createdAt: member.createdAt || nowText(),
    updatedAt: serverTime,
  };
}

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
  store: DocumentStore,
  identities: readonly (readonly [field: string, value: string])[],
): Promise<StoredDocument[]> {
  const collection = collectionNames.divisionMembers;
  const found = await Promise.all(
    identities.map(([field, value]) => store.find({ collection, where: [[field, '==', value]] })),
  );
  return uniqueById(found.flat());
}
