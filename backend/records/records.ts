import type { Draft } from '../documents/documents';
import type { World } from '../world';
import { keepChannelAccess } from './channel-access';
import { keepClubAccess } from './club-access';
import { keepLeaguePlaces } from './league-places';

/** Adds to the draft what the server keeps itself, so that no listener sees the one without the other. */
export function keepRecords(draft: Draft, world: World): void {
  const changes = draft.changes();
  keepClubAccess(draft, changes);
  keepLeaguePlaces(draft, changes);
  // Places bring rows of league members, which open channels in turn.
  keepChannelAccess(draft, draft.changes(), (userId) => world.accounts.get(userId) !== undefined);
}
