import { holderAmong } from '../../src/app/core/names/one-person.rules';
import { groupedBy } from '../../src/app/core/tools/lists';
import type { DocumentReader, StoredDocument } from '../documents/documents';
import { text, type Fields } from '../documents/values';

export const namesOf = ({ name, nickname }: Fields = {}) => ({ name: text(name), nickname: text(nickname) });

export const isMerged = (card: StoredDocument | undefined): boolean => card?.fields['accountStatus'] === 'merged';

/** Relatives can share an account. So of its cards or places, this returns the one with the name, or else the first. */
export const cardNamed = (found: readonly StoredDocument[], name: unknown): StoredDocument | undefined =>
  found.find(({ fields }) => fields['displayName'] === name) ?? found[0];

/**
 * Returns the cards of the people whom the accounts' profiles describe: for each account, at most one per club.
 * Relatives can share an account, but have their own cards. `profilesOf` returns the profiles to compare with the names
 * on the cards, the likeliest first.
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
