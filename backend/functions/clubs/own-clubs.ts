import type { Caller } from '../../accounts/account-world';
import type { DocumentReader, StoredDocument } from '../../documents/documents';
import { joined } from '../../documents/search';
import { text } from '../../documents/values';
import { refreshClubAccess } from '../../records/club-access';
import { refreshLeaguePlaces } from '../../records/league-places';
import { writeRights } from '../../records/rights';
import { holderFields, holderOf } from '../../rules/roles';
import type { Callable } from '../call';
import { emailOfCard, isFree, isPending, linkCard } from './club-cards';
import { claimAwaitedClubs } from '../platform/platform-clubs';
import { requireCaller } from '../permissions';

export const ownClubs = {
  refreshMyClubAccess(call) {
    const { uid } = requireCaller(call);
    const own = new Set([uid]);
    call.world.serve((draft) => {
      refreshClubAccess(draft, own, call.world.accounts);
      writeRights(draft, own);
    });
  },

  /** Links the cards and clubs that were created for the caller's address before the account existed. */
  claimExistingClubProfiles(call) {
    const caller = requireCaller(call);
    return call.world.serve((draft) => {
      claimAwaitedClubs(draft, caller);
      const conflicts: { clubId: string; playerId: string }[] = [];
      const own = caller.emailVerified ? ownCards(draft, caller) : [];
      const offered = own.filter((card) => emailOfCard(card) === caller.email);
      for (const clubId of new Set(offered.map(({ fields }) => text(fields['clubId'])))) {
        const cards = own.filter(({ fields }) => fields['clubId'] === clubId && fields['accountStatus'] !== 'merged');
        const free = cards.filter((card) => isFree(card) && !isInvited(draft, card, draft.now));
        if (cards.length === 1) for (const card of free) linkCard(draft, card, caller);
        // Two cards may be two people with one address: an admin has to decide.
        else if (free.length > 0) conflicts.push(...cards.map(({ id }) => ({ clubId, playerId: id })));
      }
      refreshLeaguePlaces(draft, caller.uid);
      return { conflicts };
    });
  },
} satisfies Readonly<Record<string, Callable>>;

const ownCards = (reader: DocumentReader, { uid, email }: Caller): StoredDocument[] =>
  joined(
    reader.find('clubPlayers', { normalizedEmail: email }),
    reader.find('clubPlayers', { email }),
    ...holderFields.map((name) => reader.find('clubPlayers', { [name]: uid })),
  ).filter((card) => emailOfCard(card) === email || holderOf(card.fields) === uid);

/** Whether there is a pending invite for the card. Invited players accept it in the list of clubs instead. */
const isInvited = (reader: DocumentReader, card: StoredDocument, now: Date): boolean =>
  reader.find('clubInvites', { playerId: card.id }).some(({ fields }) => isPending(fields, now));
