import { afterAll, beforeAll, beforeEach, expect, vi } from 'vitest';

import {
  getDefaultLeagueAdminActionPermissions,
  getDefaultLeagueAdminPermissions,
} from '../../src/app/core/rights/admin-permissions.rules';
import type { Caller } from '../accounts/account-world';
import { Draft } from '../documents/documents';
import { readQuery } from '../documents/query';
import { Timestamp, type Fields } from '../documents/values';
import { Names, writtenValue, type Json } from '../documents/wire';
import { isSource, keepRecords } from '../records/records';
import { seeds } from '../seeds/seeds';
import { HostedDocuments, hostedProject } from '../testing/hosted-documents';
import { World } from '../world';
import { judgeGet, judgeQuery, judgeWrites, mostExpressions, mostReads, mostReadsAtOnce, type Verdict } from './rules';
import { rulesText } from './rules-file';

/** All but the first are signed in. "plataforma" has a support session for Clube Marlume. */
export const people = ['nobody', 'ana', 'eva', 'rita', 'olga', 'sofia', 'nuno', 'plataforma'] as const;
export type Person = (typeof people)[number] | 'bruno' | 'carla' | 'duarte';

export type Work = (draft: Draft, uid: string) => void;
export type Question =
  { readonly get: string } | { readonly find: string; readonly where: Json } | { readonly write: Work };

interface Answer {
  readonly uid: Person;
  readonly isAllowed: boolean;
  readonly there: () => Promise<boolean> | undefined;
  readonly changes?: true;
}

const league = 'liga-de-verao';
const names = new Names('rules');

/** Each test starts with the seed. Every access is checked by our evaluator, and by the emulator if it is installed. */
export function openRules() {
  const now = new Date();
  const heaviest = new Map<string, Verdict>();
  let mostAtOnce = 0;
  let hosted: HostedDocuments | undefined;
  let world: World;
  /** The version of the seeded documents. If a test has changed nothing, the next one uses the same world. */
  let untouched = -1;
  let asked = 0;

  // The emulator is slow on a busy machine.
  vi.setConfig({ testTimeout: 60_000 });
  beforeAll(async () => {
    hosted = await HostedDocuments.open(rulesText('firestore.rules'));
  }, 90_000);
  beforeEach(() => {
    if (world?.documents.version === untouched) return;
    world = new World('rules');
    seeds.clube(world, now);
    prepare('platformSupportSessions/s', {
      clubId: 'clube-marlume',
      actorUserId: 'plataforma',
      status: 'active',
      expiresAt: new Date(Date.now() + 3_600_000).toISOString(),
    });
    untouched = world.documents.version;
  });
  afterAll(() => {
    // Rules may only use half of what the hosted service allows.
    for (const [what, { expressions, reads }] of heaviest) {
      expect(expressions, what).toBeLessThanOrEqual(mostExpressions / 2);
      if (what !== 'query') expect(reads, what).toBeLessThanOrEqual(mostReads / 2);
    }
    expect(mostAtOnce, 'documents for a batch').toBeLessThanOrEqual(mostReadsAtOnce / 2);
    const lines = [...heaviest].map(
      ([what, { reads, expressions }]) => `${what}: ${reads} reads, ${expressions} expressions`,
    );
    console.log(
      [
        'The maximum for one access (the hosted service allows 10 reads and 1,000 expressions):',
        ...lines.sort(),
        `a batch: ${mostAtOnce} reads (limit: 20)`,
        hosted
          ? `The emulator has checked ${asked} of them, too.`
          : 'The emulator is not installed, so it was skipped.',
      ].join('\n'),
    );
  });

  /** Writes without checking the rules. */
  function prepare(path: string, fields: Fields): void {
    world.serve((draft) => draft.merge(path, fields));
  }

  function callerOf(uid: Person): Caller | undefined {
    const account = world.accounts.get(uid);
    const claims = { ...account?.claims, aud: hostedProject };
    return account && { uid, email: account.email, emailVerified: account.emailVerified, claims };
  }

  function count(kind: string, verdict: Verdict): boolean {
    if (!verdict.isAllowed) return false;
    const known = heaviest.get(kind);
    heaviest.set(kind, {
      ...verdict,
      reads: Math.max(known?.reads ?? 0, verdict.reads),
      expressions: Math.max(known?.expressions ?? 0, verdict.expressions),
    });
    return true;
  }

  /** The result of our evaluator, and the function `there` that gets the emulator's result. */
  function ask(uid: Person, question: Question): Answer {
    const caller = callerOf(uid);
    const { documents } = world;
    if ('get' in question) {
      const isAllowed = count('get', judgeGet(caller, documents, question.get));
      return { uid, isAllowed, there: () => hosted?.get(caller, question.get) };
    }
    if ('find' in question) {
      const [parent, query] = queryOf(question);
      const isAllowed = count('query', judgeQuery(caller, documents, readQuery(names, parent, query)));
      return { uid, isAllowed, there: () => hosted?.find(caller, parent, toHosted(query)) };
    }
    const draft = new Draft(documents);
    question.write(draft, caller?.uid ?? 'ana');
    const verdicts = judgeWrites(caller, draft);
    const isAllowed = verdicts.map(({ what, ...verdict }) => count(what.replace(/\/.*/, ''), verdict)).every(Boolean);
    if (isAllowed) mostAtOnce = Math.max(mostAtOnce, new Set(verdicts.flatMap(({ needs }) => [...needs])).size);
    const there = () => hosted?.write(caller, draft.asked(), documents);
    return { uid, isAllowed, there, changes: true };
  }

  async function compare({ uid, isAllowed, there }: Answer): Promise<void> {
    if (!hosted) return;
    asked += 1;
    const answers = { uid, hosted: await there() };
    expect(answers, 'the emulator has another result').toEqual({ uid, hosted: isAllowed });
  }

  async function may(uid: Person, question: Question): Promise<boolean> {
    await hosted?.keepUp(world.documents);
    const answer = ask(uid, question);
    await compare(answer);
    return answer.isAllowed;
  }

  return {
    prepare,
    may,
    documents: () => world.documents,
    draft: () => new Draft(world.documents),
    /** Returns the allowed writes without storing them. Of the others, the emulator checks every `every`th. */
    async allowedOf<Write extends { readonly write: Work }>(
      uid: Person,
      writes: Iterable<Write>,
      every: number,
    ): Promise<Write[]> {
      await hosted?.keepUp(world.documents);
      const allowed: Write[] = [];
      let refused: Answer[] = [];
      let number = 0;
      for (const write of writes) {
        const answer = ask(uid, write);
        if (answer.isAllowed) allowed.push(write);
        else if (number++ % every === 0) refused.push(answer);
        if (refused.length < 20) continue;
        await Promise.all(refused.map(compare));
        refused = [];
      }
      await Promise.all(refused.map(compare));
      return allowed;
    },
    /** The state of a document after a write and its triggers, without storing it. */
    afterTriggers(write: Work, path: string): Fields | undefined {
      const draft = new Draft(world.documents);
      write(draft, '');
      keepRecords(draft, world, draft.changes().filter(isSource));
      return draft.get(path)?.fields;
    },
    /** Stores a write with its rows, as if the later commits of the server had failed. */
    applyFirstCommit(write: Work): void {
      const draft = new Draft(world.documents);
      write(draft, '');
      keepRecords(draft, world);
      world.documents.apply(draft);
    },
    removeWithoutTriggers(path: string): void {
      const draft = new Draft(world.documents);
      draft.remove(path);
      world.documents.apply(draft);
    },
    setWithoutTriggers(path: string, fields: Fields): void {
      const draft = new Draft(world.documents);
      draft.set(path, fields);
      world.documents.apply(draft);
    },
    accounts() {
      untouched = -1;
      return world.accounts;
    },
    /** All people for whom an access is allowed. */
    async whoMay(question: Question): Promise<string> {
      await hosted?.keepUp(world.documents);
      const answers = people.map((uid) => ask(uid, question));
      // The emulator briefly stores an allowed write, which could affect other checks. Only checks without such a write
      // run in parallel.
      const isQuiet = ({ isAllowed, changes }: Answer) => !isAllowed || !changes;
      await Promise.all(answers.filter(isQuiet).map(compare));
      for (const answer of answers) if (!isQuiet(answer)) await compare(answer);
      return answers.flatMap(({ uid, isAllowed }) => (isAllowed ? uid : [])).join(' ');
    },
    /** The number of documents that the rules read for a query. */
    readsFor(uid: Person, { find, where }: { readonly find: string; readonly where: Json }): number {
      const [parent, query] = queryOf({ find, where });
      return judgeQuery(callerOf(uid), world.documents, readQuery(names, parent, query)).reads;
    },
    /** The average time for checking a query, in milliseconds. */
    timeOf({ find, where }: { readonly find: string; readonly where: Json }): number {
      const [parent, query] = queryOf({ find, where });
      const asked = readQuery(names, parent, query);
      const begun = performance.now();
      for (let time = 0; time < 200; time += 1) judgeQuery(callerOf('ana'), world.documents, asked);
      return (performance.now() - begun) / 200;
    },
    /** Checks a write, and stores it if it is allowed. */
    async does(uid: Person, write: Work): Promise<boolean> {
      const isAllowed = await may(uid, { write });
      if (isAllowed) world.write(callerOf(uid), (draft) => write(draft, uid));
      return isAllowed;
    },
  };
}

/** Placeholders for the id and name of the user, in paths and fields. */
export const me = '(me)';
export const myName = '(my name)';
const asOwn = (fields: Fields, uid: string, name: string): Fields =>
  JSON.parse(JSON.stringify(fields).replaceAll(me, uid).replaceAll(myName, name)) as Fields;

const text = 'x';
const players = { player1Name: text, player2Name: text };
const stored = { id: text, createdAt: text, updatedAt: text };
/** Default fields of new documents. */
const usual: Readonly<Record<string, Fields>> = {
  appNotificationStates: { ...stored, leagueId: text, notificationId: text, status: 'read' },
  chatReadStates: { schemaVersion: 2, leagueId: text, counterEpoch: text, readCount: 1, updatedAt: text },
  clubAccounts: { clubId: 'clube-marlume', userId: me, status: 'active', updatedAt: text },
  clubPlayers: { ...stored, displayName: text, accountStatus: 'local', activeLeagueIds: [] },
  clubPlayerLeagueMemberships: { ...stored, status: 'active', joinedAt: text },
  clubInvites: { ...stored, email: text, status: 'pending' },
  leagues: {
    ...stored,
    name: text,
    slug: text,
    setupStatus: 'active',
    dataMode: 'real',
    colors: {},
    defaultLanguage: 'pt-PT',
    active: true,
    structureSettings: {},
    createdBy: me,
  },
  seasons: { ...stored, name: text, status: 'active', startDate: text },
  divisions: { id: text, name: text, order: 1, maxPlayers: 8, preferredDaysOfWeek: [], updatedAt: text },
  penalties: { id: text, adjustments: [], value: 0, updatedAt: text },
  playerAvailabilities: { id: text, slots: [], updatedAt: text },
  adminAuditLogs: { actorName: myName, action: text, entityType: text, entityId: text, createdAt: text },
  leagueMembers: { id: text, updatedAt: text },
  leagueMemberAccess: { updatedAt: text },
  divisionMembers: {
    id: text,
    userId: text,
    displayName: text,
    accountStatus: 'local',
    leagueStatus: 'active',
    updatedAt: text,
  },
  matches: { id: text, roundId: text, courtName: text, status: 'scheduled', teamA: players, teamB: players },
  chatMessageReports: { ...stored, reason: text },
  chats: { ...stored, status: 'active', title: text, chatSchemaVersion: 2, counterEpoch: 'a', messageCount: 0 },
};

/** Writes like the app: with all fields of a new document, and with the server's time if necessary. */
export function store(draft: Draft, path: string, fields: Fields, uid = ''): void {
  const [collection = ''] = path.split('/');
  const name = String(draft.get(`users/${uid}`)?.fields['name']);
  const begun = draft.get(path) ? {} : (usual[collection] ?? {});
  const isTimed = collection === 'matches';
  draft.merge(path, {
    ...asOwn({ ...begun, ...fields }, uid, name),
    ...(isTimed && { updatedAt: Timestamp.at(draft.now) }),
  });
}

export const get = (path: string): Question => ({ get: path });
export const find = (collection: string, where: Readonly<Record<string, unknown>> = {}): Question => ({
  find: collection,
  where,
});
export const merge = (path: string, fields: Fields): Question => ({
  write: (draft, uid) => store(draft, path.replace(me, uid), fields, uid),
});
export const remove = (path: string): Question => ({ write: (draft) => draft.remove(path) });

const operators: Readonly<Record<string, string>> = { in: 'IN', has: 'ARRAY_CONTAINS' };

/** Converts conditions such as `{ clubId: 'a', 'channelId in': ['b'], 'leagueIds has': 'c' }` to the SDK's format. */
function queryOf({ find, where }: { readonly find: string; readonly where: Json }): [parent: string, query: Json] {
  const parts = find.split('/');
  const collectionId = parts.pop()!;
  const filters = Object.entries(where).map(([key, value]) => {
    const [fieldPath, sign = ''] = key.split(' ');
    const given =
      fieldPath === '__name__'
        ? {
            arrayValue: {
              values: (value as string[]).map((id) => ({ referenceValue: names.nameOf(`${find}/${id}`) })),
            },
          }
        : writtenValue(value as string);
    return { fieldFilter: { field: { fieldPath }, op: operators[sign] ?? 'EQUAL', value: given } };
  });
  const query = {
    from: [{ collectionId }],
    ...(filters.length && { where: { compositeFilter: { op: 'AND', filters } } }),
  };
  return [parts.join('/'), query];
}

const toHosted = (query: Json): Json =>
  JSON.parse(JSON.stringify(query).replaceAll('projects/rules/', `projects/${hostedProject}/`));

const season = `${league}-season-1`;
const division = `${season}-division-1`;

export const ids = {
  club: 'clube-marlume',
  league,
  season,
  division,
  channel: `${league}__division__${division}`,
  card: 'clube-marlume__player__ana',
  /** A match with a final result, and one without. */
  played: `${division}-round-1-match-1`,
  waiting: `${division}-round-2-match-1`,
} as const;

/** What a club stores to give its admins every right but these, with blanks between them. */
export function everyRightBut(missing: string): Fields {
  const rights = Object.keys({ ...getDefaultLeagueAdminPermissions(), ...getDefaultLeagueAdminActionPermissions() });
  const given = Object.fromEntries(rights.map((name) => [name, !missing.split(' ').includes(name)]));
  return { sections: given, actions: given };
}

/** People with the same rights, in the format of `whoMay`. */
export const groups = {
  everybody: 'nobody ana eva rita olga sofia nuno plataforma',
  signedIn: 'ana eva rita olga sofia nuno plataforma',
  members: 'ana eva rita olga plataforma',
  admins: 'rita olga plataforma',
  /** The owner and support staff, who have permissions that other admins don't have. */
  owners: 'olga plataforma',
} as const;
