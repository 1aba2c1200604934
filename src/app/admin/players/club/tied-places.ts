import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { RecordChanges } from '../../../core/data/record-changes';

/** The server copies changes of a card to its places. Places that are older than cards get the id of the card first. */
export function tiePlaces(
  people: Pick<RecordChanges, 'changePlace'>,
  places: readonly (DivisionMember | undefined)[],
  cardId: string,
): void {
  const ofCard = { clubPlayerId: cardId, playerId: cardId };
  for (const place of places) if (place && !place.clubPlayerId) people.changePlace(place, ofCard);
}
