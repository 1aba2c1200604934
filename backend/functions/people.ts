import type { DocumentReader } from '../documents/documents';
import { text } from '../documents/values';
import type { Caller } from '../accounts/account-world';

/** The public data from a user's profile. */
export function personOf(reader: DocumentReader, { uid }: Pick<Caller, 'uid'>) {
  const profile = reader.get(`users/${uid}`)?.fields;
  const avatarUrl = text(profile?.['avatarUrl']);
  return {
    userId: uid,
    displayName: text(profile?.['name']).trim() || text(profile?.['nickname']).trim() || 'Jogador',
    ...(avatarUrl && { avatarUrl }),
  };
}
