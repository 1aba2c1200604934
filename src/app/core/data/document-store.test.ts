import { TestBed } from '@angular/core/testing';
import { signInWithEmailAndPassword, signOut } from 'firebase/auth';
import { disableNetwork, enableNetwork, terminate } from 'firebase/firestore';
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { requireAuth } from '../connection/accounts';
import { getDatabaseOrNull } from '../connection/database-connection';
import { pause } from '../tools/time';
import {
  documentId,
  fieldDeletion,
  serverTime,
  type DocumentQuery,
  type DocumentWrite,
  type StoredFields,
} from './document';
import { DocumentStore } from './document-store';
import { hasRememberedAnswers, rememberedAnswers } from './remembered-answers';

openWorld({ keepsCopies: true });

const own = 'users/ana/chatChannelPreferences';
const stored = async (id: string) => (await hook<{ data: StoredFields }>('GET', `documents/${own}/${id}`)).data;
const put = (path: string, fields: StoredFields) => hook('PUT', `documents/${path}`, fields);

let store: DocumentStore;

beforeAll(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await hook('POST', 'playground', { collection: own });
  await signInWithEmailAndPassword(requireAuth(), 'ana@clube.test', 'Padel2026');
});

beforeEach(() => {
  store = TestBed.inject(DocumentStore);
});

describe('writing', () => {
  const before = { level: 'all', meta: { by: 'ana', steps: { first: 1 } }, tags: ['a', 'b'] };

  it.each<[string, DocumentWrite['kind'], StoredFields, StoredFields]>([
    [
      'adds fields and merges maps key by key',
      'merge',
      { meta: { at: 2 } },
      { ...before, meta: { ...before.meta, at: 2 } },
    ],
    ['replaces lists whole', 'merge', { tags: ['c'] }, { ...before, tags: ['c'] }],
    ['lets an empty map replace a full one', 'merge', { meta: {} }, { ...before, meta: {} }],
    [
      'deletes a field inside a map',
      'merge',
      { level: fieldDeletion, meta: { steps: { first: fieldDeletion } } },
      { meta: { by: 'ana', steps: {} }, tags: ['a', 'b'] },
    ],
    [
      'leaves out what is undefined',
      'merge',
      { level: undefined, meta: { by: undefined, at: 2 } },
      { ...before, meta: { ...before.meta, at: 2 } },
    ],
    ['replaces the whole document', 'replace', { level: 'muted' }, { level: 'muted' }],
    ['replaces a map in an update', 'update', { meta: { at: 2 } }, { ...before, meta: { at: 2 } }],
  ])('%s', async (_what, kind, fields, after) => {
    await put(`${own}/written`, before);
    await store.commit([{ kind, path: `${own}/written`, fields } as DocumentWrite]);
    expect(await stored('written')).toEqual(after);
  });

  it('lets the server fill in its time, also inside a map', async () => {
    const start = Date.now();
    await store.write(`${own}/timed`, { at: serverTime, meta: { at: serverTime } });
    const { at, meta } = (await stored('timed')) as { at: string; meta: { at: string } };
    expect(Date.parse(at)).toBeGreaterThanOrEqual(start - 1);
    expect(meta.at).toBe(at);
  });

  it('stores nothing of a batch that fails in part', async () => {
    const writes: DocumentWrite[] = [
      { kind: 'merge', path: `${own}/half`, fields: { level: 'all' } },
      { kind: 'update', path: `${own}/missing`, fields: { level: 'all' } },
    ];
    await expect(store.commit(writes)).rejects.toMatchObject({ code: 'not-found' });
    expect(await store.read(`${own}/half`)).toBeUndefined();
  });

  it('refuses a document that is too large, and goes on with the next', async () => {
    await expect(store.write(`${own}/large`, { text: 'á'.repeat(600_000) })).rejects.toMatchObject({
      code: 'invalid-argument',
    });
    await store.write(`${own}/next`, { level: 'all' });
    expect(await stored('next')).toEqual({ level: 'all' });
  });
});

it('finds the same in a long list of which the device keeps no copy, and refuses the same', async () => {
  const membersOf = async (number: number, uncached?: true) => {
    const where = [['divisionId', '==', `liga-de-verao-season-1-division-${number}`]] as const;
    const found = await store.find({ collection: 'divisionMembers', where, uncached });
    return found.map(({ id, fields }) => [id, fields['displayName'], fields['seasonPoints']]).sort();
  };
  const [first, second] = await Promise.all([membersOf(1, true), membersOf(2, true)]);
  expect(first).toHaveLength(4);
  expect([first, second]).toEqual([await membersOf(1), await membersOf(2)]);
  const within = { collection: 'userClubAccess/ana/clubs' };
  const ids = async (uncached?: true) => (await store.find({ ...within, uncached })).map(({ id }) => id);
  expect(await ids(true)).toEqual(['clube-marlume']);
  const today = new Date().toISOString().slice(0, 10);
  const where = [['divisionId', '==', 'liga-de-verao-season-1-division-1'] as const];
  const toCome = await store.find({ collection: 'matches', where: [...where, ['scheduledDate', '>', today]] });
  expect(toCome.map(({ id }) => id)).toEqual(['liga-de-verao-season-1-division-1-round-3-match-1']);
  expect(await ids()).toEqual(['clube-marlume']);
  const secret = {
    collection: 'adminAuditLogs',
    where: [['leagueId', '==', 'liga-de-verao']],
    uncached: true,
  } as const;
  await expect(store.find(secret)).rejects.toMatchObject({ code: 'permission-denied' });
});

it.each<[string, 'read' | 'find', (path: string) => Promise<unknown>]>([
  ['document', 'read', async (path) => (await store.read(path))?.fields['level']],
  [
    'list',
    'find',
    async () => (await store.find({ collection: own, where: [['kind', '==', 'raced']] }))[0]?.fields['level'],
  ],
])('never answers with a %s as it was before an own change', async (_what, name, levelOf) => {
  const path = `${own}/raced`;
  await put(path, { level: 'all', kind: 'raced' });
  const gateway = await store['open']();
  const ask = gateway[name] as (wanted: unknown) => Promise<never>;
  let hasRead = false;
  let arrive = (): void => undefined;
  const late = new Promise<void>((resolve) => (arrive = resolve));
  vi.spyOn(gateway, name).mockImplementationOnce(async (wanted: unknown) => {
    const found = await ask(wanted);
    hasRead = true;
    await late;
    return found;
  });
  const level = levelOf(path);
  await vi.waitFor(() => expect(hasRead).toBe(true));
  await store.write(path, { level: 'muted' });
  arrive();
  expect(await level).toBe('muted');
});

it('runs a transaction again when a document that it read has changed', async () => {
  await put(`${own}/counted`, { count: 1 });
  let runs = 0;
  await store.transaction(async (transaction) => {
    runs += 1;
    const count = Number((await transaction.read(`${own}/counted`))?.fields['count']);
    if (runs === 1) await put(`${own}/counted`, { count: 10 });
    transaction.apply({ kind: 'merge', path: `${own}/sum`, fields: { count: count + 1 } });
  });
  expect(runs).toBe(2);
  expect(await stored('sum')).toEqual({ count: 11 });
});

it('runs it again, too, when what came too late is forbidden by then', async () => {
  const match = 'matches/liga-de-verao-season-1-division-1-round-2-match-1';
  const seen: unknown[] = [];
  await store.transaction(async (transaction) => {
    const stored = await transaction.read(match);
    seen.push(stored?.fields['status']);
    if (seen.length > 1) return;
    await put(match, { ...stored?.fields, status: 'final' });
    transaction.apply({
      kind: 'merge',
      path: match,
      fields: { status: 'submitted', workflowMeta: { submittedByUserId: 'ana' } },
    });
  });
  expect(seen).toEqual(['scheduled', 'final']);
});

describe('listening', () => {
  const follow = (query: DocumentQuery) => {
    const answers: string[][] = [];
    const failures: Error[] = [];
    const stop = store.listen(
      query,
      (found) => answers.push(found.map(({ id }) => id)),
      (error) => failures.push(error),
    );
    return { answers, failures, stop, newest: () => answers.at(-1) };
  };

  it('keeps a limited answer full while documents come, change and go', async () => {
    const collection = 'users/ana/pushTokens';
    const query: DocumentQuery = {
      collection,
      where: [['kind', '==', 'limited']],
      orderBy: [['rank', 'desc']],
      limit: 2,
    };
    for (const rank of [1, 2, 3]) await put(`${collection}/r${rank}`, { kind: 'limited', rank });
    const { newest, stop } = follow(query);
    await vi.waitFor(() => expect(newest()).toEqual(['r3', 'r2']));
    await put(`${collection}/r4`, { kind: 'limited', rank: 4 });
    await vi.waitFor(() => expect(newest()).toEqual(['r4', 'r3']));
    await store.remove(`${collection}/r4`);
    await vi.waitFor(() => expect(newest()).toEqual(['r3', 'r2']));
    await put(`${collection}/r3`, { kind: 'other', rank: 3 });
    await vi.waitFor(() => expect(newest()).toEqual(['r2', 'r1']));
    stop();
    expect((await store.find({ ...query, after: `${collection}/r2` })).map(({ id }) => id)).toEqual(['r1']);
  });

  it('shows an own write when the backend has it, and never one that was refused', async () => {
    const times: unknown[] = [];
    const stop = store.listenToDocument(
      `${own}/mine`,
      (document) => document && times.push(document.fields['at']),
      () => undefined,
    );
    await hook('POST', 'fail', { call: 'commit', code: 'permission-denied' });
    await expect(store.write(`${own}/mine`, { at: 'refused' })).rejects.toMatchObject({ code: 'permission-denied' });
    await store.write(`${own}/mine`, { at: serverTime });
    await vi.waitFor(() => expect(times).toEqual([expect.objectContaining({ seconds: expect.any(Number) })]));
    stop();
  });

  it('tells a missing document from one that is still on its way', async () => {
    const answers: [boolean, boolean][] = [];
    const stop = store.listenToDocument(
      `${own}/never`,
      (document, fromCache) => answers.push([document !== undefined, fromCache]),
      () => undefined,
    );
    await vi.waitFor(() => expect(answers.at(-1)).toEqual([false, false]));
    stop();
  });

  it('calls nothing empty that the server has not called so', async () => {
    const asked: DocumentQuery = { collection: own, where: [['level', '==', 'asked']] };
    const neverAsked: DocumentQuery = { collection: own, where: [['level', '==', 'never asked']] };
    expect(await store.find(asked)).toEqual([]);
    await disableNetwork(getDatabaseOrNull()!);
    expect(await store.find(asked)).toEqual([]);
    await expect(store.find(neverAsked)).rejects.toMatchObject({ code: 'unavailable' });
    const { answers, failures, stop } = follow(neverAsked);
    await vi.waitFor(() => expect(failures).toMatchObject([{ code: 'unavailable' }]));
    expect(answers).toEqual([]);
    await enableNetwork(getDatabaseOrNull()!);
    await vi.waitFor(() => expect(answers).toEqual([[]]));
    stop();
  });

  it('remembers without a connection what became empty while somebody listened', async () => {
    const emptied: DocumentQuery = { collection: own, where: [['level', '==', 'emptied']] };
    await put(`${own}/leaving`, { level: 'emptied' });
    const before = follow(emptied);
    await vi.waitFor(() => expect(before.answers.at(-1)).toHaveLength(1));
    await store.remove(`${own}/leaving`);
    await vi.waitFor(() => expect(before.answers.at(-1)).toEqual([]));
    before.stop();
    await disableNetwork(getDatabaseOrNull()!);
    const { answers, failures, stop } = follow(emptied);
    await vi.waitFor(() => expect([...answers, ...failures]).toEqual([[]]));
    await enableNetwork(getDatabaseOrNull()!);
    stop();
  });

  it('ends with the refusal', async () => {
    const { failures } = follow({ collection: 'userNotifications/bruno/items' });
    await vi.waitFor(() => expect(failures).toHaveLength(1));
    expect(failures[0]).toMatchObject({
      code: 'permission-denied',
      message: 'Missing or insufficient permissions.',
    });
  });

  it('goes on for all others when one of them is refused in mid-stream', async () => {
    const id = 'clube-marlume__custom__circle';
    const { data: general } = await hook<{ data: StoredFields }>('GET', 'documents/chats/clube-marlume__global');
    const openFor = (userId: string) =>
      put(`chats/${id}`, { ...general, id, type: 'custom', accessMode: 'players', allowedUserIds: [userId] });
    await openFor('ana');
    const channels = follow({ collection: 'chats', where: [[documentId, 'in', [id]]] });
    const rows = follow({
      collection: 'chatChannelMemberships',
      where: [
        ['userId', '==', 'ana'],
        ['canRead', '==', true],
      ],
    });
    await vi.waitFor(() =>
      expect([channels.newest(), rows.newest()]).toEqual([[id], expect.arrayContaining([`${id}__ana`])]),
    );
    await openFor('bruno');
    await vi.waitFor(() => expect(channels.failures).toHaveLength(1));
    await vi.waitFor(() => expect(rows.newest()).not.toContain(`${id}__ana`));
    rows.stop();
  });

  it('is judged anew when the user changes', async () => {
    const { failures, newest } = follow({ collection: own });
    await vi.waitFor(() => expect(newest()).toBeDefined());
    await signOut(requireAuth());
    await vi.waitFor(() => expect(failures[0]).toMatchObject({ code: 'permission-denied' }));
  });
});

describe('a device that comes back', () => {
  const division = 'liga-de-verao-season-1-division-1';
  const matches: DocumentQuery = { collection: 'matches', where: [['divisionId', '==', division]] };
  const classes: DocumentQuery = { collection: 'trainingGroups', where: [['clubId', '==', 'clube-marlume']] };
  const read = async () => (await hook<{ read: number }>('GET', 'usage')).read;
  /** Only what was kept on the device is left of the last time. */
  const comeBack = async () => {
    await pause(1200);
    rememberedAnswers.open('ana');
    rememberedAnswers.close();
    await hook('POST', 'usage/reset');
  };

  beforeEach(async () => {
    await signInWithEmailAndPassword(requireAuth(), 'ana@clube.test', 'Padel2026');
    rememberedAnswers.keepFor('ana');
    // Nothing is known of the first answer but that it was there.
    for (const _ of ['first', 'second']) {
      await store.find(matches);
      await comeBack();
    }
  });
  afterEach(() => rememberedAnswers.forget());

  it('asks for nothing that it still knows, but does when asked to look again', async () => {
    expect(await store.find(matches)).toHaveLength(3);
    expect(await read()).toBe(0);
    await store.find(matches);
    expect(await read()).toBe(3);
  });

  it('shows what it has changed itself already while it opens', async () => {
    const id = `${division}-round-3-match-1`;
    const rescheduleMeta = { status: 'requested', requestedByUserId: 'ana', requestedByName: 'Ana Reis' };
    await store.write(`matches/${id}`, { rescheduleMeta, updatedAt: serverTime });
    await pause(1200);
    rememberedAnswers.open('ana');
    const found = await store.find(matches);
    expect(found.find((match) => match.id === id)?.fields).toMatchObject({
      rescheduleMeta,
      updatedAt: expect.any(String),
    });
  });

  it('finds whom it has moved where they are now already while it opens', async () => {
    const other = division.replace(/1$/, '2');
    const ana = `${division}-ana`;
    const findIn = async (id: string) =>
      (await store.find({ collection: 'divisionMembers', where: [['divisionId', '==', id]] })).map((place) => place.id);
    const before = [await findIn(division), await findIn(other)];
    expect(before.map((ids) => ids.includes(ana))).toEqual([true, false]);
    rememberedAnswers.change([{ kind: 'update', path: `divisionMembers/${ana}`, fields: { divisionId: other } }]);
    await pause(1200);
    rememberedAnswers.open('ana');
    const after = [await findIn(division), await findIn(other)];
    expect(after.map((ids) => ids.includes(ana))).toEqual([false, true]);
  });

  it('keeps also what it heard just before the app closes', async () => {
    rememberedAnswers.forget();
    rememberedAnswers.keepFor('ana');
    await store.find(matches);
    window.dispatchEvent(new Event('pagehide'));
    expect(hasRememberedAnswers()).toBe(true);
  });

  it('keeps nothing that arrives after its user has left', async () => {
    const asked = store.find({ collection: 'divisions', where: [['seasonId', '==', 'liga-de-verao-season-1']] });
    rememberedAnswers.forget();
    expect(await asked).not.toHaveLength(0);
    await pause(1200);
    expect(hasRememberedAnswers()).toBe(false);
  });

  it('asks for what has changed meanwhile', async () => {
    await put(`matches/${division}-round-9-match-1`, { divisionId: division, status: 'scheduled' });
    await comeBack();
    expect(await store.find(matches)).toHaveLength(4);
  });

  it('tells when something changes that it has answered without asking', async () => {
    await comeBack();
    const before = await store.find(matches);
    const tell = vi.fn();
    const stop = rememberedAnswers.whenOutdated(tell);
    await put(`matches/${division}-round-8-match-1`, { divisionId: division, status: 'scheduled' });
    await expect.poll(() => tell.mock.calls).toEqual([[[division]]]);
    expect(await store.find(matches)).toHaveLength(before.length + 1);
    stop();
  });

  it('still has without a connection what it has asked for once, and hears the news with one', async () => {
    const rounds: DocumentQuery = { collection: 'rounds', where: [['divisionId', '==', division]] };
    const ids = async () => (await store.find(rounds)).map(({ id }) => id).sort();
    const first = await ids();
    expect(first).toHaveLength(3);
    await comeBack();
    await disableNetwork(getDatabaseOrNull()!);
    await put(`rounds/${division}-round-9`, { divisionId: division });
    expect(await ids()).toEqual(first);
    await enableNetwork(getDatabaseOrNull()!);
    expect(await ids()).toEqual([...first, `${division}-round-9`]);
  });

  it('leaves to the SDK what has no room among the remembered answers', async () => {
    const [league, text] = ['liga-noturna', 'x'.repeat(900_000)];
    const seasons: DocumentQuery = { collection: 'seasons', where: [['leagueId', '==', league]] };
    for (const id of ['long-1', 'long-2']) await put(`seasons/${id}`, { leagueId: league, text });
    const found = async () => (await store.find(seasons)).length;
    expect(await found()).toBe(3);
    await comeBack();
    expect(await found()).toBe(3);
    await comeBack();
    await disableNetwork(getDatabaseOrNull()!);
    vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
    expect(await found()).toBe(3);
    vi.restoreAllMocks();
    await enableNetwork(getDatabaseOrNull()!);
  });

  it('hears at once what the server changes in a club', async () => {
    const heard: string[][] = [];
    const stop = store.listen(classes, (found) => heard.push(found.map(({ id }) => id)), console.error);
    await expect.poll(() => heard.length).toBe(1);
    await put('trainingGroups/new', { clubId: 'clube-marlume' });
    await expect.poll(() => heard.at(-1)).toContain('new');
    stop();
  });
});

describe('another user on the same device', () => {
  const signIn = (userId: string) => signInWithEmailAndPassword(requireAuth(), `${userId}@clube.test`, 'Padel2026');
  const follow = (path: string) => {
    const told: unknown[] = [];
    const stop = store.listenToDocument(
      path,
      (document) => told.push(document?.id),
      () => told.push('refused'),
    );
    return { told, stop };
  };

  it('sees nothing of what the first one has read, and gets no late answer', async () => {
    await signIn('ana');
    await put(`${own}/secret`, { level: 'muted' });
    const first = follow(`${own}/secret`);
    await vi.waitFor(() => expect(first.told).toContain('secret'));

    await signIn('nuno');
    const second = follow(`${own}/secret`);
    await vi.waitFor(() => expect(second.told).toContain('refused'));
    expect(second.told).toEqual(['refused']);
    await vi.waitFor(() => expect(first.told.at(-1)).toBe('refused'));
  });

  it('does not keep back the last changes of the first one', async () => {
    await signIn('ana');
    expect(await store.read(`${own}/secret`)).toBeDefined();
    void store.write(`${own}/last`, { level: 'all' }).catch(() => undefined);
    await pause(1);
    await signOut(requireAuth());
    await signIn('nuno');
    expect(await store.read('users/nuno')).toBeDefined();
    expect(await stored('last')).toEqual({ level: 'all' });
  });

  it('may come while the first one is being refused something', async () => {
    await signIn('nuno');
    // What is thrown here reaches nobody, and ends the tests.
    await new Promise<void>((resolve) => {
      const close = () => resolve(terminate(getDatabaseOrNull()!));
      store.listenToDocument(`${own}/secret`, () => undefined, close);
    });
  });
});
