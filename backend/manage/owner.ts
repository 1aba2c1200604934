import type { KnownAccount } from '../accounts/account-world';
import type { Draft } from '../documents/documents';
import { text, withoutFields } from '../documents/values';
import { addOwner, requireClub } from '../functions/platform/platform-clubs';
import { leagueClubId } from '../rules/roles';

/** Gives a club to another account. The former owner loses the dashboard. */
export function changeOwner(draft: Draft, clubId: string, { uid, displayName }: KnownAccount): void {
  const { path, fields } = requireClub(draft, clubId);
  const former = text(fields['ownerUserId']);
  const ownerDisplayName = text(draft.get(`users/${uid}`)?.fields['name']) || displayName;
  draft.set(path, { ...withoutFields(fields, 'awaitedOwnerEmail'), ownerUserId: uid, ownerDisplayName });
  if (former && former !== uid) {
    makePlayer(draft, clubId, former);
    draft.remove(`${path}/members/${former}`);
  }
  addOwner(draft, clubId, uid);
}

/** An owner is also an admin of each league that they have created. */
function makePlayer(draft: Draft, clubId: string, userId: string): void {
  for (const { path, fields } of draft.find('leagueMembers', { userId })) {
    const leagueId = text(fields['leagueId']);
    if (leagueClubId(draft, leagueId) !== clubId) continue;
    draft.merge(path, { role: 'player' });
    draft.merge(`leagueMemberAccess/${leagueId}/members/${userId}`, { role: 'player' });
  }
}
