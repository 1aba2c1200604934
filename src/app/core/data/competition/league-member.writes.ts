import { collectionNames, documentIds } from '../collections';
import { serverTime, type DocumentWrite, type StoredFields } from '../document';
import type { DocumentStore } from '../document-store';
import { filled, merge, type Payload } from '../write-values';
import type { LeagueMember } from './league-member.record';

export const leagueMemberPath = (memberId: string): string => `${collectionNames.leagueMembers}/${memberId}`;
export const leagueMemberId = (leagueId: string, userId: string): string =>
  documentIds.leagueMember(`${leagueId}__${userId}`);

/** Path at which the access rules read a user's role in a league. */
export const leagueMemberAccessPath = (leagueId: string, userId: string): string =>
  `${collectionNames.leagueMemberAccess}/${leagueId}/members/${userId}`;

interface Membership extends StoredFields {
  readonly leagueId: string;
  readonly userId: string;
}

/** The fields that the copy for the access rules doesn't have. */
type OwnField = 'id' | 'invitedAt' | 'joinedAt';

/** Returns the writes for a membership and its copy for the access rules. Only the membership gets `ownFields`. */
export const writeLeagueMember = (
  { leagueId, userId, ...shared }: Membership,
  { id = leagueMemberId(leagueId, userId), ...ownFields }: StoredFields & { readonly id?: string },
): DocumentWrite[] => {
  const fields = { leagueId, userId, ...shared, updatedAt: serverTime };
  return [
    merge(leagueMemberPath(id), { id, ...fields, ...ownFields }),
    merge(leagueMemberAccessPath(leagueId, userId), fields),
  ];
};

export const leagueMemberWrites = (store: DocumentStore) => ({
  upsertLeagueMember: (member: LeagueMember): Promise<void> => {
    const { id, leagueId, userId, role, status, globalAdminManaged } = member;
    const previous = filled(member, 'globalAdminPreviousRole', 'globalAdminPreviousStatus');
    return store.commit(
      writeLeagueMember(
        { leagueId, userId, role, status, globalAdminManaged, ...previous } satisfies Payload<LeagueMember, OwnField>,
        { id, ...filled(member, 'invitedAt', 'joinedAt') } satisfies Payload<Pick<LeagueMember, OwnField>>,
      ),
    );
  },
});
