import { mayBeOne } from '../../src/app/core/names/one-person.rules';
import type { DocumentChange, DocumentReader, Draft, StoredDocument } from '../documents/documents';
import { text, withField } from '../documents/values';
import { emailOn, isDisabledCard } from '../rules/roles';
import { changesOf, touches } from './changes';
import type { KnownAccounts, RecordWorld } from './record-world';

/**
 * If a disabled card has no account, stores the account with the same verified email address in `disabledUserId`. So
 * the account stays locked out when its address changes.
 */
export function keepDisabledCards(draft: Draft, changes: readonly DocumentChange[], { accounts }: RecordWorld): void {
  for (const change of changesOf(changes, 'clubPlayers', 'accountStatus', 'userId', ...addressFields)) {
    const card = draft.get(change.path);
    if (card) keepHolder(draft, card, accounts, change.before !== undefined && touches(change, ...addressFields));
  }
}

/**
 * Does the same for one account, which may have been created, or have confirmed its address, after its card was disabled.
 */
export function linkDisabledCards(draft: Draft, userId: string, accounts: KnownAccounts): void {
  const email = accounts.get(userId)?.email;
  if (!email) return;
  const cards = draft.find('clubPlayers', { normalizedEmail: email, accountStatus: 'disabled' });
  for (const card of cards) keepHolder(draft, card, accounts);
}

const addressFields = ['email', 'normalizedEmail'];

/**
 * Whether the address belongs to another card of the club: one with an account, an older one, or one of another person,
 * such as a child. A newer card of a disabled person doesn't count: it must not let them back in.
 */
export function isAddressOfOtherCard(reader: DocumentReader, card: StoredDocument): boolean {
  const address = emailOn(card.fields);
  const cards = address
    ? reader.find('clubPlayers', { clubId: text(card.fields['clubId']), normalizedEmail: address })
    : [];
  const age = ({ id, fields }: StoredDocument) => `${text(fields['createdAt']) || '9'} ${id}`;
  const name = text(card.fields['displayName']);
  return cards.some(
    (other) =>
      other.id !== card.id &&
      !['disabled', 'merged'].includes(text(other.fields['accountStatus'])) &&
      (text(other.fields['userId']) !== '' ||
        age(other) < age(card) ||
        !mayBeOne(text(other.fields['displayName']), { name })),
  );
}

function keepHolder(draft: Draft, card: StoredDocument, accounts: KnownAccounts, hasNewAddress = false): void {
  const { disabledUserId: stored } = card.fields;
  const isOpen = !isDisabledCard(card) || text(card.fields['userId']) !== '' || isAddressOfOtherCard(draft, card);
  const account = isOpen ? undefined : accounts.findByEmail(emailOn(card.fields));
  const known = isOpen || hasNewAddress ? undefined : stored;
  const wanted = account?.emailVerified ? account.uid : known;
  if (wanted !== stored) draft.set(card.path, withField(card.fields, ['disabledUserId'], wanted));
}
