import type { Draft } from '../documents/documents';
import type { RecordWorld } from './record-world';
import { keepChannelAccess } from './channel-access';
import { keepClubAccess } from './club-access';
import { keepLeaguePlaces } from './league-places';
import { keepMessages } from './messages';
import { keepNotifications } from './notifications';

/**
 * Adds to the draft what the server keeps itself, so that no listener sees the one without the other: the rows that
 * open clubs, leagues and channels to people, the keys of mentions, and inbox items with their pushes.
 */
export function keepRecords(draft: Draft, world: RecordWorld): void {
  const changes = draft.changes();
  keepClubAccess(draft, changes);
  keepLeaguePlaces(draft, changes);
  // Places bring rows of league members, which open channels in turn.
  keepChannelAccess(draft, draft.changes(), (userId) => world.accounts.get(userId) !== undefined);
  keepMessages(world, draft, changes);
  keepNotifications(world, draft, changes);
}
