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
