import { holderAmong } from '../../names/one-person.rules';

interface ClassPlayer {
  /** The id of the card. Missing in classes and requests of earlier releases, which have the name of the account. */
  readonly playerId?: string;
  readonly displayName: string;
}

/** Finds the card of a player in a class among the cards of their account, which relatives can share. */
export const cardOfClassPlayer = <Card extends { readonly id: string; readonly displayName: string }>(
  { playerId, displayName }: ClassPlayer,
  cards: readonly Card[],
): Card | undefined =>
  cards.find(({ id }) => id === playerId) ??
  (cards.length === 1 ? cards[0] : holderAmong(cards, (card) => card.displayName, { name: displayName }));
