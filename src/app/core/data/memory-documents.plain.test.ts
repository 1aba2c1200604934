import { fieldDeletion, serverTime, type StoredFields } from './document';
import { memoryDocuments } from './memory-documents';
import { merge, remove, replace, update } from './write-values';

const original = new Map<string, StoredFields>([
  ['matches/a', { status: 'final', day: '2026-05-01', team: { first: 'Ana', second: 'Bruno' }, players: ['ana'] }],
  ['matches/b', { status: 'scheduled', day: '2026-05-03', players: ['ana', 'eva'] }],
  ['matches/c', { status: 'scheduled', players: [] }],
  ['rounds/a', { status: 'final' }],
]);
const open = () => memoryDocuments(() => original);
const unwanted = (error: Error) => expect.unreachable(error.message);

describe('the database in memory', () => {
  it('stores writes like Firestore', async () => {
    const documents = open();
    await documents.commit([
      merge('matches/a', { team: { second: fieldDeletion }, day: undefined, updatedAt: serverTime }),
      update('matches/b', { team: { first: 'Eva' }, players: fieldDeletion }),
      replace('matches/c', { day: '2026-05-02' }),
      remove('rounds/a'),
    ]);
    const { updatedAt, ...changed } = (await documents.read('matches/a'))!.fields;
    expect(changed).toEqual({ status: 'final', day: '2026-05-01', team: { first: 'Ana' }, players: ['ana'] });
    expect(Date.parse(String(updatedAt))).toBeGreaterThan(0);
    expect((await documents.read('matches/b'))?.fields).toEqual({
      status: 'scheduled',
      day: '2026-05-03',
      team: { first: 'Eva' },
    });
    expect((await documents.read('matches/c'))?.fields).toEqual({ day: '2026-05-02' });
    expect(await documents.read('rounds/a')).toBeUndefined();
  });

  it.each([
    [{ where: [['status', 'in', ['scheduled']]] }, 'b c'],
    [{ where: [['players', 'array-contains', 'ana']] }, 'a b'],
    [{ where: [['day', '>', '2026-05-01']] }, 'b'],
    [{ where: [['day', '<=', '2026-05-03']] }, 'a b'],
    // Stored times are texts here.
    [{ where: [['day', '>', new Date('2026-05-01')]] }, 'b'],
    [{ where: [['team.first', '==', 'Ana']] }, 'a'],
    [{ where: [['__name__', 'in', ['c', 'z']]] }, 'c'],
    // Documents without the field are left out.
    [{ orderBy: [['day', 'desc']] }, 'b a'],
    [{ orderBy: [['day', 'desc']], after: 'matches/b', limit: 1 }, 'a'],
    [{ after: 'matches/gone' }, ''],
  ] as const)('are found by %j', async (query, ids) => {
    const found = await open().find({ collection: 'matches', ...query });
    expect(found.map(({ id }) => id).join(' ')).toBe(ids);
  });

  it('notifies listeners only of changes to their results', async () => {
    const documents = open();
    const heard: number[] = [];
    const query = { collection: 'matches', where: [['status', '==', 'final']] } as const;
    const stop = documents.listen(query, (found) => heard.push(found.length), unwanted);
    await documents.commit([merge('matches/b', { status: 'final' })]);
    await documents.commit([merge('rounds/b', { status: 'final' })]);
    documents.forget((path) => path === 'matches/b');
    stop();
    await documents.commit([remove('matches/a')]);
    expect(heard).toEqual([1, 2, 1]);
  });

  it('runs transactions one at a time and stores all or nothing', async () => {
    const documents = open();
    await expect(documents.commit([remove('matches/a'), update('matches/gone', {})])).rejects.toThrow('not-found');
    expect(await documents.read('matches/a')).toBeDefined();

    const count = () =>
      documents.transaction(async ({ read, apply }) => {
        const seen = Number((await read('counts/a'))?.fields['seen'] ?? 0);
        apply(merge('counts/a', { seen: seen + 1 }));
      });
    await Promise.all([count(), count(), count()]);
    expect((await documents.read('counts/a'))?.fields).toEqual({ seen: 3 });
  });
});
