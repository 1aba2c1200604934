import { holderAmong } from '../../src/app/core/names/one-person.rules';
import { groupedBy } from '../../src/app/core/tools/lists';
import type { DocumentReader, StoredDocument } from '../documents/documents';
import { text, type Fields } from '../documents/values';

export const namesOf = ({ name, nickname }: Fields = {}) => ({ name: text(name), nickname: text(nickname) });

export const isMerged = (card: StoredDocument | undefined): boolean => card?.fields['accountStatus'] === 'merged';

/**
 * The cards of these accounts' holders, one in each club: relatives play with the same account, and what it says of itself
 * is not about them. `profilesOf` answers the profile by which the club may know the holder, or several, the likelier first.
 */
export function cardsOfHolders(
  reader: DocumentReader,
  accounts: ReadonlySet<string>,
  profilesOf = (userId: string): readonly (Fields | undefined)[] => [reader.get(`users/${userId}`)?.fields],
): StoredDocument[] {
  const cards = reader.find('clubPlayers', { userId: accounts }).filter((card) => !isMerged(card));
  const shared = groupedBy(cards, ({ fields }) => `${text(fields['clubId'])}/${text(fields['userId'])}`);
  return [...shared.values()].flatMap((people) => {
    const profiles = profilesOf(text(people[0]!.fields['userId'])).filter((profile) => profile !== undefined);
    const found = profiles.map((profile) =>
      holderAmong(people, ({ fields }) => text(fields['displayName']), namesOf(profile)),
    );
    return found.find((card) => card !== undefined) ?? [];
  });
}
