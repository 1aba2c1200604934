import { TestBed } from '@angular/core/testing';
import { signInWithEmailAndPassword, signOut } from 'firebase/auth';
import { disableNetwork, enableNetwork, terminate } from 'firebase/firestore';
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';

import { hook } from '../../../testing/backend-hooks';
import { delayNews } from '../../../testing/late-news';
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
import { hasLastAnswers, lastAnswers } from './last-answers';
import { showsLastAnswers } from './until-answered';

delayNews();
openWorld();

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
      'ignores undefined fields',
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

  it('stores the server time, also inside a map', async () => {
    const start = Date.now();
    await store.write(`${own}/timed`, { at: serverTime, meta: { at: serverTime } });
    const { at, meta } = (await stored('timed')) as { at: string; meta: { at: string } };
    expect(Date.parse(at)).toBeGreaterThanOrEqual(start - 1);
    expect(meta.at).toBe(at);
  });

  it('stores nothing when one write of a batch fails', async () => {
    const writes: DocumentWrite[] = [
      { kind: 'merge', path: `${own}/half`, fields: { level: 'all' } },
      { kind: 'update', path: `${own}/missing`, fields: { level: 'all' } },
    ];
    await expect(store.commit(writes)).rejects.toMatchObject({ code: 'not-found' });
    expect(await store.read(`${own}/half`)).toBeUndefined();
  });

  it('rejects a document that is too large, and stores the next one', async () => {
    await expect(store.write(`${own}/large`, { text: 'á'.repeat(600_000) })).rejects.toMatchObject({
      code: 'invalid-argument',
    });
    await store.write(`${own}/next`, { level: 'all' });
    expect(await stored('next')).toEqual({ level: 'all' });
  });
});

it('retries a transaction when a document that it read has changed', async () => {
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

it('retries a transaction that is denied because a document that it read has changed', async () => {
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

  it('keeps a limited result complete while documents are added, changed and deleted', async () => {
    const collection = 'users/ana/pushTokens';
    const query: DocumentQuery = {
      collection,
      where: [['rank', '>', 0]],
      orderBy: [['rank', 'desc']],
      limit: 2,
    };
    for (const rank of [1, 2, 3]) await put(`${collection}/r${rank}`, { rank });
    const { newest, stop } = follow(query);
    await vi.waitFor(() => expect(newest()).toEqual(['r3', 'r2']));
    await put(`${collection}/r4`, { rank: 4 });
    await vi.waitFor(() => expect(newest()).toEqual(['r4', 'r3']));
    await store.remove(`${collection}/r4`);
    await vi.waitFor(() => expect(newest()).toEqual(['r3', 'r2']));
    await put(`${collection}/r3`, { rank: 0 });
    await vi.waitFor(() => expect(newest()).toEqual(['r2', 'r1']));
    stop();
    expect((await store.find({ ...query, after: `${collection}/r2` })).map(({ id }) => id)).toEqual(['r1']);
  });

  it('shows a write once the server has stored it, and never a rejected one', async () => {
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

  it('distinguishes a missing document from one that is still loading', async () => {
    const answers: [boolean, boolean][] = [];
    const stop = store.listenToDocument(
      `${own}/never`,
      (document, fromCache) => answers.push([document !== undefined, fromCache]),
      () => undefined,
    );
    await vi.waitFor(() => expect(answers.at(-1)).toEqual([false, false]));
    stop();
  });

  it('reports a lost connection instead of an empty list, and answers once it is back', async () => {
    const query: DocumentQuery = { collection: own, where: [['level', '==', 'never asked']] };
    await disableNetwork(getDatabaseOrNull()!);
    const { answers, failures, stop } = follow(query);
    await vi.waitFor(() => expect(failures).toMatchObject([{ code: 'unavailable' }]));
    expect(answers).toEqual([]);
    await enableNetwork(getDatabaseOrNull()!);
    await vi.waitFor(() => expect(answers).toEqual([[]]));
    stop();
  });

  it.each<[string, (query: DocumentQuery) => Promise<readonly unknown[]>]>([
    ['a read', (query) => store.find(query)],
    ['a transaction', (query) => store.transaction(({ find }) => find(query))],
  ])('does not give %s the stale answer of an open listener', async (level, find) => {
    const query: DocumentQuery = { collection: own, where: [['level', '==', level]] };
    const { answers, stop } = follow(query);
    await vi.waitFor(() => expect(answers).toEqual([[]]));
    sessionStorage['newsDelay'] = 1000;
    await put(`${own}/${level}`, { level });
    const found = await find(query);
    delete sessionStorage['newsDelay'];
    expect(found).toHaveLength(1);
    stop();
  });

  it('ends when access is denied', async () => {
    const { failures } = follow({ collection: 'userNotifications/bruno/items' });
    await vi.waitFor(() => expect(failures).toHaveLength(1));
    expect(failures[0]).toMatchObject({
      code: 'permission-denied',
      message: 'Missing or insufficient permissions.',
    });
  });

  it('keeps other listeners up to date when one of them loses access', async () => {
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

  it('ends when the user signs out', async () => {
    const { failures, newest } = follow({ collection: own });
    await vi.waitFor(() => expect(newest()).toBeDefined());
    await signOut(requireAuth());
    await vi.waitFor(() => expect(failures[0]).toMatchObject({ code: 'user-mismatch' }));
  });
});

it('does not start a live query that was stopped before the connection was open', async () => {
  await signInWithEmailAndPassword(requireAuth(), 'ana@clube.test', 'Padel2026');
  const documents = new DocumentStore();
  const [stopped, open] = [vi.fn(), vi.fn()];
  documents.listen({ collection: own }, stopped, console.error)();
  const stop = documents.listen({ collection: own }, open, console.error);
  await vi.waitFor(() => expect(open).toHaveBeenCalled());
  expect(stopped).not.toHaveBeenCalled();
  stop();
});

describe('answers kept on the device', () => {
  const division = 'liga-de-verao-season-1-division-1';
  const matches: DocumentQuery = { collection: 'matches', where: [['divisionId', '==', division]] };
  const restart = () => {
    window.dispatchEvent(new Event('pagehide'));
    return lastAnswers.open('ana');
  };

  beforeEach(async () => {
    await signInWithEmailAndPassword(requireAuth(), 'ana@clube.test', 'Padel2026');
    lastAnswers.cacheFor('ana');
  });
  afterEach(() => lastAnswers.forget());

  it('are shown first after a restart, until the live answer replaces them', async () => {
    const counts: number[] = [];
    const follow = (documents: DocumentStore) =>
      documents.listen(matches, (found) => counts.push(found.length), console.error);
    const stop = follow(store);
    await expect.poll(() => counts).toEqual([3]);
    stop();
    restart();
    const stopAgain = follow(new DocumentStore());
    expect(counts).toEqual([3, 3]);
    await put(`matches/${division}-round-9-match-1`, { divisionId: division, status: 'scheduled' });
    lastAnswers.close();
    // The live answer can arrive before the new match.
    await expect.poll(() => counts.at(-1)).toBe(4);
    stopAgain();
  });

  it('include the list of chats, but the first page opens as fast without it', () => {
    const chatsOf = (leagueId: string): DocumentQuery => ({
      collection: 'chats',
      where: [['leagueId', '==', leagueId]],
    });
    lastAnswers.write(JSON.stringify(chatsOf('known')), [{ id: 'geral', fields: {} }]);
    restart();
    const found = vi.fn();
    const stops = ['known', 'new'].map((league) => store.listen(chatsOf(league), found, console.error));
    expect(found.mock.calls).toEqual([[[{ id: 'geral', fields: {} }]]]);
    // Requests to the server still wait for the first page.
    expect(lastAnswers.isOpen()).toBe(true);
    stops.forEach((stop) => stop());
  });

  it('are shown while the server does not answer, instead of an error', async () => {
    const events: unknown[] = [];
    const follow = (query: DocumentQuery) =>
      new DocumentStore().listen(
        query,
        (found) => events.push(found.map(({ id }) => id)),
        (error) => events.push((error as { code?: string }).code),
      );
    const known: DocumentQuery = { collection: own, where: [['level', '==', 'known']] };
    await put(`${own}/first`, { level: 'known' });
    const stop = follow(known);
    await vi.waitFor(() => expect(events).toEqual([['first']]));
    stop();
    await disableNetwork(getDatabaseOrNull()!);
    const stopAgain = follow(known);
    await vi.waitFor(() => expect(events).toEqual([['first'], ['first']]));
    await vi.waitFor(() => expect(showsLastAnswers()).toBe(true));
    const stopUnknown = follow({ collection: own });
    await vi.waitFor(() => expect(events.at(-1)).toBe('unavailable'), { timeout: 15_000 });
    expect(events).toHaveLength(3);
    await put(`${own}/second`, { level: 'known' });
    await enableNetwork(getDatabaseOrNull()!);
    await vi.waitFor(() => expect(events).toContainEqual(['first', 'second']));
    expect(showsLastAnswers()).toBe(false);
    for (const end of [stopAgain, stopUnknown]) end();
  });

  it('are deleted when the user may no longer read them', async () => {
    const query: DocumentQuery = { collection: 'userNotifications/bruno/items' };
    lastAnswers.write(JSON.stringify(query), []);
    await new Promise<unknown>((failed) => store.listen(query, () => undefined, failed));
    expect(lastAnswers.latest(JSON.stringify(query))).toBeUndefined();
  });

  it('leave room for unsent text', async () => {
    const sizeOf = () => Object.entries(localStorage).join('').length;
    for (let id = 0; id < 4; id++) {
      const text = 'x'.repeat(500_000 + id);
      lastAnswers.write(`matches/${id}`, [{ id: 'a', fields: { text } }]);
      restart();
    }
    expect(sizeOf()).toBeLessThan(1_600_000);
    expect(lastAnswers.latest('matches/3')).toBeDefined();
  });

  it('exclude an answer that arrives after the sign-out', async () => {
    const asked = store.find(matches);
    lastAnswers.forget();
    expect(await asked).not.toHaveLength(0);
    window.dispatchEvent(new Event('pagehide'));
    expect(hasLastAnswers()).toBe(false);
  });
});

describe('another user on the same device', () => {
  const signIn = (userId: string) => signInWithEmailAndPassword(requireAuth(), `${userId}@clube.test`, 'Padel2026');
  const follow = (path: string) => {
    const events: unknown[] = [];
    const stop = store.listenToDocument(
      path,
      (document) => events.push(document?.id),
      () => events.push('refused'),
    );
    return { events, stop };
  };

  it('sees no cached data of the first one, and gets no late answer', async () => {
    await signIn('ana');
    await put(`${own}/secret`, { level: 'muted' });
    const first = follow(`${own}/secret`);
    await vi.waitFor(() => expect(first.events).toContain('secret'));

    await signIn('nuno');
    const second = follow(`${own}/secret`);
    await vi.waitFor(() => expect(second.events).toContain('refused'));
    expect(second.events).toEqual(['refused']);
    await vi.waitFor(() => expect(first.events.at(-1)).toBe('refused'));
  });

  it('does not interrupt the last write of the first one', async () => {
    await signIn('ana');
    expect(await store.read(`${own}/secret`)).toBeDefined();
    void store.write(`${own}/last`, { level: 'all' }).catch(() => undefined);
    await pause(1);
    await signOut(requireAuth());
    await signIn('nuno');
    expect(await store.read('users/nuno')).toBeDefined();
    expect(await stored('last')).toEqual({ level: 'all' });
  });

  it('can sign in while a listener of the first one is being denied', async () => {
    await signIn('nuno');
    // An error thrown here is unhandled and fails the test run.
    await new Promise<void>((resolve) => {
      const close = () => resolve(terminate(getDatabaseOrNull()!));
      store.listenToDocument(`${own}/secret`, () => undefined, close);
    });
  });
});
