import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { text } from '../documents/values';
import { emailOn } from '../rules/roles';
import { changesOf } from './changes';
import type { KnownAccounts, RecordWorld } from './record-world';

/**
 * Copies an account's new email address to its cards, including those of relatives. A card with another address than
 * the account had keeps it, because an admin has entered it.
 */
export function keepCardAddresses(draft: Draft, changes: readonly DocumentChange[], { accounts }: RecordWorld): void {
  for (const { before, after } of changesOf(changes, 'users', 'email')) {
    if (before && after) replaceAddress(draft, after.id, emailOn(before.fields), accounts);
  }
}

/** Does the same for earlier changes. The former address is that of the invite which the account has accepted. */
export function keepOlderAddresses(draft: Draft, cards: readonly StoredDocument[], { accounts }: RecordWorld): void {
  for (const { fields } of cards) {
    const [userId, inviteId] = [text(fields['userId']), text(fields['acceptedClubInviteId'])];
    const invite = userId && inviteId ? draft.get(`clubInvites/${inviteId}`) : undefined;
    if (invite) replaceAddress(draft, userId, emailOn(invite.fields), accounts);
  }
}

function replaceAddress(draft: Draft, userId: string, former: string, accounts: KnownAccounts): void {
  const { email, emailVerified } = (former && accounts.get(userId)) || {};
  if (!email || !emailVerified || email === former) return;
  for (const { path } of draft.find('clubPlayers', { userId, normalizedEmail: former })) {
    draft.update(path, { email, normalizedEmail: email });
  }
}
