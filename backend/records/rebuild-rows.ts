import { Draft, type Documents, type StoredDocument } from '../documents/documents';
import { keepChannelAccess } from './channel-access';
import { changedPeople, writeClubPeople } from './club-people';
import { keepClubAccess, refreshClubAccess } from './club-access';
import { archiveFormerChannels } from './former-channels';
import { keepInvitedCards } from './invited-cards';
import { refreshLeaguePlaces } from './league-places';
import { keepMatchPlayers } from './match-players';
import { keepNamesFromPlaces, keepPlacePlayers } from './place-players';
import type { RecordWorld } from './record-world';
import { writeRights } from './rights';
import { removals } from '../removals/removals';

interface Pass {
  readonly collection: string;
  /** Documents per commit, chosen so that the rows derived from them fit too. */
  readonly size: number;
  readonly keep: (draft: Draft, documents: readonly StoredDocument[], world: RecordWorld) => void;
}

/** The steps that rebuild all derived rows. The order matters, because some rows are derived from others. */
const passes: readonly Pass[] = [
  {
    collection: 'clubAccounts',
    size: 1,
    keep: (draft, clubs) => keepClubAccess(draft, clubs.map(asNew)),
  },
  {
    collection: 'clubPlayers',
    // A small number, because a card can have places in ten seasons of two leagues.
    size: 20,
    keep(draft, cards) {
      keepInvitedCards(draft, cards.map(asNew));
      keepNamesFromPlaces(draft, cards);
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
    // With `before` equal to `after`, players who were already identified keep their seats.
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
    // Any write restarts a removal that had stopped after a day of failures.
    keep(draft, stopped) {
      for (const { path } of stopped) draft.update(path, { continuedAt: draft.now.toISOString() });
    },
  },
];

const asNew = (after: StoredDocument) => ({ path: after.path, before: undefined, after });

/** How far the rebuild has come: the current pass, and the last document that this pass has finished. */
export interface Progress {
  readonly pass: number;
  readonly after: string;
}
export const beginning: Progress = { pass: 0, after: '' };

export interface HostedRows {
  idsAfter(collection: string, id: string, count: number): Promise<readonly string[]>;
  serve(work: (world: RecordWorld, draft: Draft) => void): Promise<void>;
}

/** Rebuilds the rows of the next batch of documents. Returns where to continue, or undefined after the last batch. */
export async function rebuildNextRows(rows: HostedRows, { pass, after }: Progress): Promise<Progress | undefined> {
  const current = passes[pass];
  if (!current) return undefined;
  const { collection, size, keep } = current;
  const ids = await rows.idsAfter(collection, after, size);
  const last = ids.at(-1);
  if (last === undefined) return { pass: pass + 1, after: '' };
  await rows.serve((world, draft) => {
    const documents = ids.flatMap((id) => draft.get(`${collection}/${id}`) ?? []);
    // While reads are pending, `keep` would request documents that it doesn't need.
    if (draft.isSettled) keep(draft, documents, world);
  });
  return { pass, after: last };
}

/** Rebuilds all rows at once, from documents in memory. */
export function rebuildAllRows(world: RecordWorld & { readonly documents: Documents }): void {
  for (const { collection, keep } of passes) {
    const draft = new Draft(world.documents);
    keep(draft, world.documents.list(collection), world);
    world.documents.apply(draft);
  }
}
