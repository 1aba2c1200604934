import { fieldDeletion, serverTime, type DocumentWrite, type StoredFields } from './document';
import { withWrite } from './laid-writes.rules';

const stored = { status: 'scheduled', meta: { by: 'ana', note: 'x' }, updatedAt: 'then' };
const path = 'matches/a';

it.each<[what: string, write: DocumentWrite, fields: StoredFields | undefined]>([
  [
    'lays maps over each other',
    { kind: 'merge', path, fields: { meta: { by: 'rui', note: fieldDeletion }, updatedAt: serverTime } },
    { status: 'scheduled', meta: { by: 'rui' }, updatedAt: 'then' },
  ],
  [
    'changes whole fields',
    { kind: 'update', path, fields: { meta: { by: 'rui' } } },
    { ...stored, meta: { by: 'rui' } },
  ],
  ['replaces all', { kind: 'replace', path, fields: { status: 'final', sets: [1] } }, { status: 'final', sets: [1] }],
  ['removes', { kind: 'remove', path }, undefined],
])('%s', (_, write, fields) => {
  const other = { id: 'b', fields: stored };
  expect(withWrite([{ id: 'a', fields: stored }, other], write)).toEqual([
    ...(fields ? [{ id: 'a', fields }] : []),
    other,
  ]);
});

it.each([
  ['one', ['a', 'b']],
  ['two', ['b']],
])('finds in division one who is still there after a move to division %s', (divisionId, ids) => {
  const found = ['a', 'b'].map((id) => ({ id, fields: { divisionId: 'one' } }));
  const write: DocumentWrite = { kind: 'update', path: 'divisionMembers/a', fields: { divisionId } };
  expect(withWrite(found, write, [['divisionId', '==', 'one']]).map(({ id }) => id)).toEqual(ids);
});

it('takes a document along to where it has moved, and nowhere else', () => {
  const known = { id: 'a', fields: { divisionId: 'one', name: 'Ana' } };
  const write: DocumentWrite = { kind: 'update', path: 'divisionMembers/a', fields: { divisionId: 'two' } };
  const found = (...divisions: string[]) => withWrite([], write, [['divisionId', 'in', divisions]], known);
  expect(found('two', 'three')).toEqual([{ id: 'a', fields: { divisionId: 'two', name: 'Ana' } }]);
  expect(found('three')).toEqual([]);
  expect(withWrite([], write, [['userId', '==', 'ana']], known)).toEqual([]);
});
