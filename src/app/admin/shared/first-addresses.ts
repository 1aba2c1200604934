import { injectDataService } from '../../core/data/lazy-data-service';
import { firstAddressOf, type MeaningLine } from '../../core/data/people/known-people.rules';
import { inParts } from '../../core/tools/lists';

/** As many as the access rules look up for one write. */
const cardsAtOnce = 10;

/** Gives those people the address that the list has of them. Answers how many got one. */
export function injectFirstAddresses() {
  const dataService = injectDataService();
  return async (lines: readonly MeaningLine[]): Promise<number> => {
    const addresses = lines.flatMap((line) => firstAddressOf(line) ?? []);
    let count = 0;
    for (const some of inParts(addresses, cardsAtOnce)) {
      const data = await dataService();
      count += await data.changeRecords(async (records) => {
        const cards = await Promise.all(some.map(({ cardId }) => records.card(cardId)));
        return some.filter(({ email }, index) => {
          const card = cards[index];
          if (!card || card.email || card.userId || card.accountStatus === 'disabled') return false;
          records.changeCard(card, { email, normalizedEmail: email });
          return true;
        }).length;
      });
    }
    return count;
  };
}
