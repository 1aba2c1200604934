import { injectDataService } from '../../core/data/lazy-data-service';
import { firstAddressOf, type MeaningLine } from '../../core/data/people/known-people.rules';
import { inParts } from '../../core/tools/lists';

/** The number of cards in one write. The access rules can't look up more. */
const cardsAtOnce = 10;

/**
 * Returns a function that adds the email addresses of a pasted list to cards without one, and counts the changed cards.
 */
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
