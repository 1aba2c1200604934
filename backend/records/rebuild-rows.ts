import { inParts } from '../../src/app/core/tools/lists';
import { Draft, type Documents, type StoredDocument } from '../documents/documents';
import { removals } from '../removals/removals';
import { keepOlderAddresses } from './card-addresses';
import { keepChannelAccess } from './channel-access';
import { rebuildClubPeople } from './club-people';
import { keepClubAccess, refreshClubAccess } from './club-access';
import { keepDevices } from './devices';
import { archiveFormerChannels } from './former-channels';
import { keepInvitedCards } from './invited-cards';
import { refreshLeaguePlaces, refreshLocalPlaces } from './league-places';
import { keepMatchPlayers } from './match-players';
import { correctQuote } from './messages';
import { forgetFriendlyMatches } from './notifications';
import { addToldApproval } from './older/older-messages';
import {
  addMissingCard,
  addMissingClub,
  addMissingName,
  completeCards,
  completeRecords,
  removeDeletedLeaguesFromChannel,
  keepAddress,
  keepAdminSettings,
  movePenalty,
  shareGeneralChannel,
} from './older/older-records';
import { hidePrivateFields } from './open-places';
import { keepNamesFromPlaces, keepPlacePlayers } from './place-players';
import type { RecordWorld } from './record-world';
import type { Step } from './records';
import { writeRights } from './rights';

/** Gets the documents as the earlier steps have left them. */
type PassStep = (draft: Draft, documents: readonly StoredDocument[], world: RecordWorld) => void;

interface Pass {
  /** The server remembers it when the pass is done. To run a pass again in all projects, change its name. */
  readonly name: string;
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
 * some rows are derived from others: so after a new pass, all later ones run again.
 */
const passes: readonly Pass[] = [
  { name: 'leagues', collection: 'leagues', size: 100, steps: [complete, forEach(addMissingClub)] },
  ...['seasons', 'leagueMembers', 'clubInviteCodes', 'clubInvites', 'playerInvites'].map((collection) => ({
    name: collection,
    collection,
    size: 100,
    steps: [complete],
  })),
  {
    name: 'divisionMembers',
    collection: 'divisionMembers',
    size: 50,
    steps: [complete, forEach(addMissingCard), forEach(keepAddress), derive(hidePrivateFields)],
  },
  {
    name: 'clubAccounts',
    collection: 'clubAccounts',
    size: 1,
    steps: [complete, forEach(keepAdminSettings), forEach(shareGeneralChannel), derive(keepClubAccess)],
  },
  {
    name: 'clubPlayers',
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
  { name: 'penalties', collection: 'penalties', size: 50, steps: [forEach(movePenalty)] },
  {
    name: 'users',
    collection: 'users',
    size: 10,
    steps: [
      forEach(addMissingName),
      (draft, people, { accounts }) => {
        const ids = new Set(people.map(({ id }) => id));
        refreshClubAccess(draft, ids, accounts);
        for (const id of ids) refreshLeaguePlaces(draft, id);
        writeRights(draft, ids);
        keepDevices(draft, people.flatMap(({ path }) => draft.list(`${path}/pushTokens`)).map(asNew));
      },
    ],
  },
  // A small number, because an inbox can have hundreds of items.
  { name: 'userNotifications', collection: 'users', size: 3, steps: [forEach(forgetFriendlyMatches)] },
  {
    name: 'matches',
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
    name: 'chats',
    collection: 'chats',
    size: 20,
    steps: [complete, forEach(removeDeletedLeaguesFromChannel), derive(archiveFormerChannels)],
  },
  {
    name: 'messages',
    collection: 'messages',
    size: 200,
    steps: [complete, forEach((draft, { fields }) => addToldApproval(draft, fields))],
  },
  { name: 'quotes of removed messages', collection: 'messages', size: 200, steps: [forEach(correctQuote)] },
  // Also deletes the rows that admins had in archived channels up to build 54.
  { name: 'chatChannelMemberships', collection: 'chats', size: 20, steps: [derive(keepChannelAccess)] },
  {
    name: 'clubPeople with cards',
    collection: 'clubAccounts',
    // One write for each club, because the batches of a pass run side by side.
    size: 1,
    steps: [forEach((draft, { id }) => rebuildClubPeople(draft, id))],
  },
  { name: 'clubYouTubeChannels', collection: 'clubYouTubeChannels', size: 100, steps: [complete] },
  {
    name: 'removals',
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

/** How far the rebuild has come. */
export interface Progress {
  /** The names of the passes that are done. */
  readonly ran: readonly string[];
  /** The current pass, the last document that it has finished, and how many of how many these are. */
  readonly pass: string;
  readonly after: string;
  readonly done: number;
  readonly total: number;
}
export const beginning: Progress = { ran: [], pass: '', after: '', done: 0, total: 0 };

/** The names of all passes, in their order. */
export const passNames: readonly string[] = passes.map(({ name }) => name);

export const isRebuilt = ({ ran }: Progress): boolean => passNames.every((name) => ran.includes(name));

export interface HostedRows {
  idsAfter(collection: string, id: string, count: number): Promise<readonly string[]>;
  count(collection: string): Promise<number>;
  serve(work: (world: RecordWorld, draft: Draft) => void): Promise<void>;
  /** Called with the path of each document that can't be brought up to date. */
  setAside(path: string, error: unknown): void;
}

/** Batches that run side by side. Together, their documents must fit into the memory of a function. */
const batchesAtOnce = 8;

/** Rebuilds the rows of the next batches of documents, in the first pass that is not done. */
export async function rebuildNextRows(rows: HostedRows, progress: Progress): Promise<Progress> {
  const place = passNames.findIndex((name) => !progress.ran.includes(name));
  const current = passes[place];
  if (!current) return progress;
  const { name, collection, size } = current;
  const ran = passNames.slice(0, place);
  const { after, done, total } =
    progress.pass === name ? progress : { after: '', done: 0, total: await rows.count(collection) };
  const ids = await rows.idsAfter(collection, after, size * batchesAtOnce);
  const last = ids.at(-1);
  if (last === undefined) return { ran: [...ran, name], pass: name, after: '', done, total };
  const batches = inParts(ids, size);
  const ends = await Promise.allSettled(batches.map((batch) => rebuildBatch(rows, current, batch)));
  // Batches that were in each other's way get a second try, one after the other.
  for (const [index, { status }] of ends.entries()) {
    if (status === 'rejected') await rebuildBatch(rows, current, batches[index]!);
  }
  return { ran, pass: name, after: last, done: done + ids.length, total };
}

async function rebuildBatch(rows: HostedRows, pass: Pass, ids: readonly string[]): Promise<void> {
  const rebuild = (some: readonly string[]) =>
    rows.serve((world, draft) => {
      const documents = some.flatMap((id) => draft.get(`${pass.collection}/${id}`) ?? []);
      if (draft.isSettled) run(pass, draft, documents, world);
    });
  try {
    await rebuild(ids);
  } catch (error) {
    if (isPassing(error)) throw error;
    for (const id of ids) {
      await rebuild([id]).catch((reason: unknown) => {
        if (isPassing(reason)) throw reason;
        rows.setAside(`${pass.collection}/${id}`, reason);
      });
    }
  }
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
