import { Draft, type Documents, type StoredDocument } from '../documents/documents';
import { keepChannelAccess } from './channel-access';
import { changedPeople, writeClubPeople } from './club-people';
import { keepClubAccess, refreshClubAccess } from './club-access';
import { archiveFormerChannels } from './former-channels';
import { keepInvitedCards } from './invited-cards';
import { refreshLeaguePlaces } from './league-places';
import { keepMatchPlayers } from './match-players';
import { keepEarlierWords, keepPlacePlayers } from './place-players';
import type { RecordWorld } from './record-world';
import { writeRights } from './rights';
import { removals } from '../removals/removals';

interface Pass {
  readonly collection: string;
  /** As many as fit into one commit with all that follows from them. */
  readonly size: number;
  readonly keep: (draft: Draft, documents: readonly StoredDocument[], world: RecordWorld) => void;
}

/** In this order, since some rows follow from others. */
const passes: readonly Pass[] = [
  {
    collection: 'clubAccounts',
    size: 1,
    keep: (draft, clubs) => keepClubAccess(draft, clubs.map(asNew)),
  },
  {
    collection: 'clubPlayers',
    // Each with its places in ten seasons of two leagues.
    size: 20,
    keep(draft, cards) {
      keepInvitedCards(draft, cards.map(asNew));
      keepEarlierWords(draft, cards);
      keepPlacePlayers(draft, cards.map(asNew));
    },
  },
  {
    collection: 'users',
    size: 10,
    keep(draft, people, { accounts }) {
      const ids = new Set(people.map(({ id }) => id));
      refreshClubAccess(draft, ids, accounts);
      for (const id of ids) refreshLeaguePlaces(draft, id);
      writeRights(draft, ids);
      for (const [path, some] of changedPeople(draft, people.map(asNew))) writeClubPeople(draft, path, some);
    },
  },
  {
    collection: 'matches',
    size: 100,
    // Who has once been found in a match stays in it.
    keep: (draft, matches) =>
      keepMatchPlayers(
        draft,
        matches.map((match) => ({ path: match.path, before: match, after: match })),
      ),
  },
  {
    collection: 'chats',
    size: 20,
    keep(draft, channels, { accounts }) {
      archiveFormerChannels(draft, channels.map(asNew));
      keepChannelAccess(
        draft,
        [...channels.map(asNew), ...draft.changes()],
        (userId) => accounts.get(userId) !== undefined,
      );
    },
  },
  {
    collection: removals,
    size: 100,
    // Any change begins the work again, where it was given up after a day of failures.
    keep(draft, stopped) {
      for (const { path } of stopped) draft.update(path, { continuedAt: draft.now.toISOString() });
    },
  },
];

const asNew = (after: StoredDocument) => ({ path: after.path, before: undefined, after });

/** Where the work stands: the pass, and the last document of its collection that is done. */
export interface Progress {
  readonly pass: number;
  readonly after: string;
}
export const beginning: Progress = { pass: 0, after: '' };

export interface HostedRows {
  /** The ids that follow in a collection. */
  idsAfter(collection: string, id: string, count: number): Promise<readonly string[]>;
  serve(work: (world: RecordWorld, draft: Draft) => void): Promise<void>;
}

/** Writes a piece of all kept rows anew, and answers where to go on; undefined once everything is done. */
export async function keepNextAnew(rows: HostedRows, { pass, after }: Progress): Promise<Progress | undefined> {
  const current = passes[pass];
  if (!current) return undefined;
  const { collection, size, keep } = current;
  const ids = await rows.idsAfter(collection, after, size);
  const last = ids.at(-1);
  if (last === undefined) return { pass: pass + 1, after: '' };
  await rows.serve((world, draft) => {
    const documents = ids.flatMap((id) => draft.get(`${collection}/${id}`) ?? []);
    // On half of the knowledge it would ask for much that nobody needs.
    if (draft.isSettled) keep(draft, documents, world);
  });
  return { pass, after: last };
}

/** The same at one go, where all documents are at hand. */
export function keepAllAnew(world: RecordWorld & { readonly documents: Documents }): void {
  for (const { collection, keep } of passes) {
    const draft = new Draft(world.documents);
    keep(draft, world.documents.list(collection), world);
    world.documents.apply(draft);
  }
}
