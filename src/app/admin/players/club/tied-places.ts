import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { RecordChanges } from '../../../core/data/record-changes';

/** Places follow their card. Those from before there were cards are tied to it first. */
export function tiePlaces(
  people: Pick<RecordChanges, 'changePlace'>,
  places: readonly (DivisionMember | undefined)[],
  cardId: string,
): void {
  const ofCard = { clubPlayerId: cardId, playerId: cardId };
  for (const place of places) if (place && !place.clubPlayerId) people.changePlace(place, ofCard);
}
