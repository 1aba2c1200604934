import type { KnownAccount } from '../accounts/account-world';
import type { Draft } from '../documents/documents';
import { text, withoutFields } from '../documents/values';
import { addOwner, requireClub } from '../functions/platform/platform-clubs';

/** Gives a club to another account. The former owner loses the dashboard. */
export function changeOwner(draft: Draft, clubId: string, { uid, displayName }: KnownAccount): void {
  const { path, fields } = requireClub(draft, clubId);
  const former = text(fields['ownerUserId']);
  const ownerDisplayName = text(draft.get(`users/${uid}`)?.fields['name']) || displayName;
  draft.set(path, { ...withoutFields(fields, 'awaitedOwnerEmail'), ownerUserId: uid, ownerDisplayName });
  if (former && former !== uid) draft.remove(`${path}/members/${former}`);
  addOwner(draft, clubId, uid);
}
