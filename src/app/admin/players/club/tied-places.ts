import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { RecordChanges } from '../../../core/data/record-changes';

/**
 * Adds the id of the card to places that were created before cards existed. The server needs it to copy changes of the
 * card to its places.
 */
export function tiePlaces(
  people: Pick<RecordChanges, 'changePlace'>,
  places: readonly (DivisionMember | undefined)[],
  cardId: string,
): void {
  const ofCard = { clubPlayerId: cardId, playerId: cardId };
  for (const place of places) if (place && !place.clubPlayerId) people.changePlace(place, ofCard);
}
