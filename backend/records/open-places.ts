import { idOf, type DocumentChange, type Draft, type StoredDocument } from '../documents/documents';
import { isFields, text, withField, withoutFields, type Fields } from '../documents/values';
import { changesOf } from './changes';

export const exitReasons = 'seasonExitReasons';

/** Fields with the ids of invites. Each id is derived from an email address, so it could reveal the address. */
const invites = ['acceptedClubInviteId', 'acceptedInviteId'];
const addresses = ['email', 'normalizedEmail', ...invites];
const reasonIn = ({ seasonRosterExit: exit }: Fields): string => (isFields(exit) ? text(exit['reason']).trim() : '');

/**
 * Removes private data from places, which all members of the league can read: email addresses, invite ids and the
 * reason for leaving, which moves to a document for admins.
 */
export function hidePrivateFields(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { after } of changesOf(changes, 'leagueMembers')) if (after) hideInviteIds(draft, after);
  for (const { path, before, after } of changesOf(changes, 'divisionMembers')) {
    const reasonPath = `${exitReasons}/${idOf(path)}`;
    const isBack = isFields(before?.fields['seasonRosterExit']) && !isFields(after?.fields['seasonRosterExit']);
    if (isBack && draft.get(reasonPath)) draft.remove(reasonPath);
    if (!after || !(reasonIn(after.fields) || addresses.some((name) => after.fields[name]))) continue;
    const fields = draft.get(path)?.fields;
    if (!fields) continue;
    const { seasonRosterExit: exit, divisionId = '' } = fields;
    const reason = reasonIn(fields);
    if (reason) draft.set(reasonPath, { divisionId, reason });
    const open = withoutFields(fields, ...addresses);
    draft.set(path, isFields(exit) ? withField(open, ['seasonRosterExit', 'reason'], undefined) : open);
  }
}

/** Removes invite ids from a `leagueMembers` row and its copy in `leagueMemberAccess`. */
function hideInviteIds(draft: Draft, { path, fields: { leagueId, userId, ...fields } }: StoredDocument): void {
  if (!invites.some((name) => fields[name])) return;
  for (const place of [path, `leagueMemberAccess/${text(leagueId)}/members/${text(userId)}`]) {
    const stored = draft.get(place)?.fields;
    if (stored) draft.set(place, withoutFields(stored, ...invites));
  }
}
