import { Draft, type Documents, type StoredDocument } from '../documents/documents';
import { removals } from '../removals/removals';
import { keepOlderAddresses } from './card-addresses';
import { keepChannelAccess } from './channel-access';
import { changedPeople, writeClubPeople } from './club-people';
import { keepClubAccess, refreshClubAccess } from './club-access';
import { keepDevices } from './devices';
import { archiveFormerChannels } from './former-channels';
import { keepInvitedCards } from './invited-cards';
import { refreshLeaguePlaces, refreshLocalPlaces } from './league-places';
import { keepMatchPlayers } from './match-players';
import { forgetFriendlyMatches } from './notifications';
import { addToldApproval } from './older-messages';
import {
  addMissingCard,
  addMissingClub,
  addMissingName,
  completeCards,
  completeRecords,
  keepAddress,
  keepAdminSettings,
  movePenalty,
  shareGeneralChannel,
} from './older-records';
import { hidePrivateFields } from './open-places';
import { keepNamesFromPlaces, keepPlacePlayers } from './place-players';
import type { RecordWorld } from './record-world';
import type { Step } from './records';
import { writeRights } from './rights';

/** Gets the documents as the earlier steps have left them. */
type PassStep = (draft: Draft, documents: readonly StoredDocument[], world: RecordWorld) => void;

interface Pass {
  readonly collection: string;
  /** Documents per commit, chosen so that the rows derived from them fit too. */
  readonly size: number;
  readonly steps: readonly PassStep[];
}

const asNew = (after: StoredDocument) => ({ path: after.path, before: undefined, after });

/** Derives the rows as after the creation of the documents. */
const derive =
  (keep: Step): PassStep =>
  (draft, documents, world) =>
    keep(draft, documents.map(asNew), world);

const forEach =
  (work: (draft: Draft, document: StoredDocument) => void): PassStep =>
  (draft, documents) =>
    documents.forEach((document) => work(draft, document));

const complete = derive(completeRecords);

/**
 * The steps that bring records of earlier releases up to date, and rebuild all derived rows. The order matters, because
 * some rows are derived from others.
 */
const passes: readonly Pass[] = [
  { collection: 'leagues', size: 100, steps: [complete, forEach(addMissingClub)] },
  ...['leagueMembers', 'clubInviteCodes', 'clubInvites', 'playerInvites'].map((collection) => ({
    collection,
    size: 100,
    steps: [complete],
  })),
  {
    collection: 'divisionMembers',
    size: 50,
    steps: [complete, forEach(addMissingCard), forEach(keepAddress), derive(hidePrivateFields)],
  },
  {
    collection: 'clubAccounts',
    size: 1,
    steps: [complete, forEach(keepAdminSettings), forEach(shareGeneralChannel), derive(keepClubAccess)],
  },
  {
    collection: 'clubPlayers',
    // A small number, because a card can have places in ten seasons of two leagues.
    size: 20,
    steps: [
      // Comes first, because it reads which cards have no valid status.
      completeCards,
      complete,
      keepOlderAddresses,
      derive(keepInvitedCards),
      keepNamesFromPlaces,
      derive(keepPlacePlayers),
      refreshLocalPlaces,
    ],
  },
  { collection: 'penalties', size: 50, steps: [forEach(movePenalty)] },
  {
    collection: 'users',
    size: 10,
    steps: [
      forEach(addMissingName),
      (draft, people, { accounts }) => {
        const ids = new Set(people.map(({ id }) => id));
        refreshClubAccess(draft, ids, accounts);
        for (const id of ids) refreshLeaguePlaces(draft, id);
        writeRights(draft, ids);
        for (const [path, some] of changedPeople(draft, people.map(asNew))) writeClubPeople(draft, path, some);
        keepDevices(draft, people.flatMap(({ path }) => draft.list(`${path}/pushTokens`)).map(asNew));
      },
    ],
  },
  // A small number, because an inbox can have hundreds of items.
  { collection: 'users', size: 3, steps: [forEach(forgetFriendlyMatches)] },
  {
    collection: 'matches',
    size: 100,
    // With `before` equal to `after`, players who were already identified keep their seats. Those who had no card at that
    // time are identified again.
    steps: [
      (draft, matches) =>
        keepMatchPlayers(
          draft,
          matches.map((match) => ({ path: match.path, before: match, after: match })),
        ),
    ],
  },
  {
    collection: 'chats',
    size: 20,
    steps: [
      complete,
      derive(archiveFormerChannels),
      // Also for the channels that have just been archived.
      derive((draft, channels, world) => keepChannelAccess(draft, [...channels, ...draft.changes()], world)),
    ],
  },
  {
    collection: 'messages',
    size: 200,
    steps: [complete, forEach((draft, { fields }) => addToldApproval(draft, fields))],
  },
  {
    collection: removals,
    size: 100,
    // Any write restarts a removal that had stopped after a day of failures.
    steps: [forEach((draft, { path }) => draft.update(path, { continuedAt: draft.now.toISOString() }))],
  },
];

function run({ steps }: Pass, draft: Draft, documents: readonly StoredDocument[], world: RecordWorld): void {
  for (const step of steps) {
    const current = documents.flatMap(({ path }) => draft.get(path) ?? []);
    // While reads are pending, a step would request documents that it doesn't need.
    if (draft.isSettled) step(draft, current, world);
  }
}

/** The day of the newest pass. The next deploy rebuilds the rows of projects that had their last rebuild before it. */
export const newestPass = '2026-12-30';

/** How far the rebuild has come: the current pass, and the last document that this pass has finished. */
export interface Progress {
  readonly pass: number;
  readonly after: string;
}
export const beginning: Progress = { pass: 0, after: '' };

export interface HostedRows {
  idsAfter(collection: string, id: string, count: number): Promise<readonly string[]>;
  serve(work: (world: RecordWorld, draft: Draft) => void): Promise<void>;
  /** Called with the path of each document that can't be brought up to date. */
  setAside(path: string, error: unknown): void;
}

/** Rebuilds the rows of the next batch of documents. Returns where to continue, or undefined after the last batch. */
export async function rebuildNextRows(rows: HostedRows, { pass, after }: Progress): Promise<Progress | undefined> {
  const current = passes[pass];
  if (!current) return undefined;
  const { collection, size } = current;
  const ids = await rows.idsAfter(collection, after, size);
  const last = ids.at(-1);
  if (last === undefined) return { pass: pass + 1, after: '' };
  const rebuild = (some: readonly string[]) =>
    rows.serve((world, draft) => {
      const documents = some.flatMap((id) => draft.get(`${collection}/${id}`) ?? []);
      if (draft.isSettled) run(current, draft, documents, world);
    });
  try {
    await rebuild(ids);
  } catch (error) {
    if (isPassing(error)) throw error;
    for (const id of ids) {
      await rebuild([id]).catch((reason: unknown) => {
        if (isPassing(reason)) throw reason;
        rows.setAside(`${collection}/${id}`, reason);
      });
    }
  }
  return { pass, after: last };
}

/** Whether the database failed, and not the work. Only an invalid argument (3), such as a too large document, stays. */
const isPassing = (error: unknown): boolean => {
  const { code } = Object(error) as { readonly code?: unknown };
  return typeof code === 'number' && code !== 3;
};

/** Rebuilds all rows at once, from documents in memory. */
export function rebuildAllRows(world: RecordWorld & { readonly documents: Documents }): void {
  for (const pass of passes) {
    const draft = new Draft(world.documents);
    run(pass, draft, world.documents.list(pass.collection), world);
    world.documents.apply(draft);
  }
}
