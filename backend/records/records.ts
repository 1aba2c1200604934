import type { Draft } from '../documents/documents';
import type { RecordWorld } from './record-world';
import { keepChannelAccess } from './channel-access';
import { keepClubAccess } from './club-access';
import { keepInvitedCards } from './invited-cards';
import { keepLeaguePlaces } from './league-places';
import { keepMatchPlayers } from './match-players';
import { keepMessages } from './messages';
import { keepNotifications } from './notifications';
import { keepRights } from './rights';

/**
 * Adds to the draft what the server keeps itself, so that no listener sees the one without the other: the rows that
 * open clubs, leagues and channels to people and tell the access rules what they are there, the accounts in a match, the
 * keys of mentions, and inbox items with their pushes.
 */
export function keepRecords(draft: Draft, world: RecordWorld): void {
  const changes = draft.changes();
  keepClubAccess(draft, changes);
  keepLeaguePlaces(draft, changes);
  keepInvitedCards(draft, changes);
  keepMatchPlayers(draft, changes);
  // Club access and places bring rows that say more about people, and open channels in turn.
  keepRights(draft, draft.changes());
  keepChannelAccess(draft, draft.changes(), (userId) => world.accounts.get(userId) !== undefined);
  keepMessages(world, draft, changes);
  keepNotifications(world, draft, changes);
}
