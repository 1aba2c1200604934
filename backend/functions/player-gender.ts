import { text } from '../documents/values';
import { refuse } from '../errors';
import { cardsOfHolders } from '../records/account-holders';
import type { Call, Callable } from './call';
import { stampOf } from './document-tools';
import { optionalId, requireId, requireOneOf } from './payload';
import { refused, requireCaller, requirePermission } from './permissions';

interface GenderChange {
  readonly gender: 'female' | 'male' | 'unspecified';
  readonly targetUserId?: string;
  /** Set if the change is for a card of this club. `clubPlayerId` is then the card's id. */
  readonly clubId?: string;
  readonly clubPlayerId?: string;
}

export const playerGender = {
  /** Stores a player's gender. Players set it in their profile, admins on the player's card. */
  syncPlayerGender(call: Call<GenderChange>) {
    const caller = requireCaller(call);
    const gender = requireOneOf(['female', 'male', 'unspecified'], call.data['gender'], 'gender');
    const clubId = optionalId(call.data, 'clubId');
    call.world.serve((draft) => {
      let userId = optionalId(call.data, 'targetUserId') || caller.uid;
      if (clubId) {
        requirePermission(call, draft, clubId, 'editPlayers');
        const card = draft.get(`clubPlayers/${requireId(call.data, 'clubPlayerId')}`);
        if (card?.fields['clubId'] !== clubId) throw refuse('not-found', 'playerGone');
        draft.merge(card.path, { gender, ...stampOf(draft) });
        userId = text(card.fields['userId']);
        // A relative can share the account, but its profile describes the holder.
        const isHolder = cardsOfHolders(draft, new Set([userId].filter(Boolean))).some(({ id }) => id === card.id);
        if (!isHolder) return;
      } else if (userId !== caller.uid) throw refused();

      // `records/place-players.ts` then copies the gender from the profile to the cards of the account's holder.
      if (draft.get(`users/${userId}`)) draft.merge(`users/${userId}`, { gender });
    });
  },
} satisfies Readonly<Record<string, Callable>>;
