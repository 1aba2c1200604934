import type { DocumentReader, StoredDocument } from '../../documents/documents';
import { text } from '../../documents/values';
import { refreshClubAccess } from '../../records/club-access';
import { refreshLeaguePlaces } from '../../records/league-places';
import { refreshRights } from '../../records/rights';
import type { Callable } from '../call';
import { cardsOfClub, emailOfCard, isFree, isPending, linkCard } from './club-cards';
import { requireCaller } from '../rights';

export const clubAccess = {
  refreshMyClubAccess(call) {
    const { uid } = requireCaller(call);
    call.world.serve((draft) => {
      refreshClubAccess(draft, uid);
      refreshRights(draft, uid);
    });
  },

  /** Links the cards that clubs made for the caller's address before there was an account. */
  claimExistingClubProfiles(call) {
    const caller = requireCaller(call);
    return call.world.serve((draft) => {
      const conflicts: { clubId: string; playerId: string }[] = [];
      for (const clubId of caller.emailVerified ? clubsWithCard(draft, caller.email) : []) {
        const cards = cardsOfClub(draft, clubId).filter(
          (card) => emailOfCard(card) === caller.email || card.fields['userId'] === caller.uid,
        );
        const free = cards.filter((card) => isFree(card) && !isInvited(draft, card, draft.now));
        if (cards.length === 1) for (const card of free) linkCard(draft, card, caller);
        // Two cards may be two people at one address: an admin has to tell.
        else if (free.length > 0) conflicts.push(...cards.map(({ id }) => ({ clubId, playerId: id })));
      }
      refreshLeaguePlaces(draft, caller.uid);
      return { conflicts };
    });
  },
} satisfies Readonly<Record<string, Callable>>;

const clubsWithCard = (reader: DocumentReader, email: string): ReadonlySet<string> =>
  new Set(
    reader.list('clubPlayers').flatMap((card) => (emailOfCard(card) === email ? text(card.fields['clubId']) : [])),
  );

/** An invited player finds the invitation in the list of clubs, and accepts it there. */
const isInvited = (reader: DocumentReader, card: StoredDocument, now: Date): boolean =>
  reader.find('clubInvites', { playerId: card.id }).some(({ fields }) => isPending(fields, now));
