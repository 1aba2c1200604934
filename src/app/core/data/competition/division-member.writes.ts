import { parentsOf } from '../../names/competition-id.rules';
import { nowText } from '../../tools/time';
import { collectionNames } from '../collections';
import { serverTime, type DocumentWrite } from '../document';
import type { DocumentStore } from '../document-store';
import { distinct, filled, only, update, type WithDefaults, type Payload } from '../write-values';
import { seasonPath } from './competition.writes';
import type { DivisionMember, MemberProfile, SeasonPlaceholder, SeasonRosterExit } from './division-member.record';

/** Add this write to every roster change: it updates the season, so that transactions based on it are retried. */
export const rosterMark = (seasonId: string): DocumentWrite => update(seasonPath(seasonId), { updatedAt: serverTime });
export const rosterMarks = (divisionIds: readonly string[]): DocumentWrite[] =>
  distinct(divisionIds.map((id) => parentsOf(id)?.seasonId ?? '')).map(rosterMark);

export const divisionMemberPath = (memberId: string): string => `${collectionNames.divisionMembers}/${memberId}`;

type MemberToStore = WithDefaults<DivisionMember, 'accountStatus' | 'accountRole' | 'role' | 'leagueStatus'>;

export const divisionMemberWrites = (store: DocumentStore) => ({
  /** Returns the number of places that show the profile. The server updates them. No page calls this. */
  async syncDivisionMemberProfileForUser({ userId }: MemberProfile): Promise<number> {
    const where = [['userId', '==', userId.trim()]] as const;
    return userId.trim() ? (await store.find({ collection: collectionNames.divisionMembers, where })).length : 0;
  },
});

/** All stored fields of a place. Places don't store email addresses. */
export function divisionMemberFields(member: MemberToStore): Payload<DivisionMember, 'email' | 'normalizedEmail'> {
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
    seasonPlaceholder: placeholder && placeholderFields(placeholder),
    placedBy: member.placedBy,
    createdAt: member.createdAt || nowText(),
    updatedAt: serverTime,
  };
}

const placeholderFields = (placeholder: SeasonPlaceholder): Payload<SeasonPlaceholder> =>
  only(placeholder, 'kind', 'replacedMemberId', 'replacedUserId', 'createdAt');

/** The fields to write for an exit. Empty ones overwrite those of an earlier exit. */
export const rosterExitFields = (exit: SeasonRosterExit): Payload<SeasonRosterExit> => ({
  ...only(exit, 'status', 'destination', 'effectiveAt', 'preserveHistoricalPoints'),
  annulHistoricalPoints: exit.annulHistoricalPoints === true,
  reason: exit.reason ?? '',
  performedByUserId: exit.performedByUserId ?? '',
  performedByName: exit.performedByName ?? '',
  placeholderMemberId: exit.placeholderMemberId ?? '',
});
