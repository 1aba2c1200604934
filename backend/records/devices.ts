import { createHash } from 'node:crypto';

import type { DocumentChange, Draft } from '../documents/documents';
import { text } from '../documents/values';
import { changesOf } from './changes';

/**
 * Removes the push token of a device from its earlier users, who may have signed out without a connection. Otherwise the
 * device would show their pushes to its next user.
 */
export function keepDevices(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const change of changesOf(changes, 'users/pushTokens', 'token')) {
    const registered = draft.get(change.path);
    const token = text(registered?.fields['token']);
    if (!registered || !token) continue;
    const path = `pushDevices/${createHash('sha256').update(token).digest('hex')}`;
    const known = text(draft.get(path)?.fields['registeredAs']);
    const other = known && known !== registered.path ? draft.get(known) : undefined;
    const isOther = other?.fields['token'] === token;
    // Events can arrive in any order, so the time of the registration decides.
    const [latest, earlier] =
      isOther && other.updatedAt > registered.updatedAt ? [other, registered] : [registered, other];
    if (isOther && earlier) draft.remove(earlier.path);
    if (latest.path !== known) draft.set(path, { registeredAs: latest.path });
  }
}
