import { injectDataService } from '../../core/data/lazy-data-service';
import { inParts } from '../../core/tools/lists';

export interface FirstAddress {
  readonly cardId: string;
  readonly email: string;
}

/** As many as the access rules look up for one write. */
const cardsAtOnce = 10;

/** Gives people the address that a list has of them, and their card has not. Answers how many got one. */
export function injectFirstAddresses() {
  const dataService = injectDataService();
  return async (addresses: readonly FirstAddress[]): Promise<number> => {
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
