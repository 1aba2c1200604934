import { describe, expect, it } from 'vitest';

import { fieldDeletion, type DocumentQuery, type DocumentWrite, type StoredDocument } from './document';
import { lateWrites } from './late-writes';

const ofFirst: DocumentQuery = { collection: 'places', where: [['division', '==', 'first']] };
const reported: StoredDocument[] = [
  { id: 'ana', fields: { division: 'first', points: 1, note: 'x' } },
  { id: 'eva', fields: { division: 'first', points: 2 } },
];

function open(query = ofFirst) {
  const late = lateWrites();
  const shown: string[] = [];
  const listener = late.follow(query, (documents) =>
    shown.push(documents.map(({ id, fields }) => `${id} ${JSON.stringify(fields['points'])}`).join()),
  );
  listener.report(reported);
  return { late, shown, listener };
}

describe('a live query without the latest writes', () => {
  it.each<[string, DocumentWrite[], string]>([
    ['shows a changed field', [{ kind: 'merge', path: 'places/ana', fields: { points: 5 } }], 'ana 5,eva 2'],
    [
      'leaves out a deleted field',
      [{ kind: 'update', path: 'places/ana', fields: { points: fieldDeletion } }],
      'ana undefined,eva 2',
    ],
    [
      'shows a new document',
      [{ kind: 'merge', path: 'places/rui', fields: { division: 'first', points: 3 } }],
      'ana 1,eva 2,rui 3',
    ],
    ['leaves out a deleted document', [{ kind: 'remove', path: 'places/ana' }], 'eva 2'],
    [
      'leaves out a document that no longer matches',
      [{ kind: 'merge', path: 'places/ana', fields: { division: 'second' } }],
      'eva 2',
    ],
    [
      'shows a document that matches now',
      [
        { kind: 'replace', path: 'places/rui', fields: { division: 'second', points: 3 } },
        { kind: 'update', path: 'places/rui', fields: { division: 'first' } },
      ],
      'ana 1,eva 2,rui 3',
    ],
    [
      'ignores a change of an unknown document',
      [{ kind: 'update', path: 'places/rui', fields: { division: 'first' } }],
      'ana 1,eva 2',
    ],
  ])('%s', (_, writes, expected) => {
    const { late, shown } = open();
    const remove = late.add(writes);
    expect(shown.at(-1)).toBe(expected);
    remove();
    expect(shown.at(-1)).toBe('ana 1,eva 2');
  });

  it('keeps them through later reports, and does not repeat its answer for other collections', () => {
    const { late, shown, listener } = open();
    late.add([{ kind: 'merge', path: 'places/ana', fields: { points: 5 } }]);
    listener.report([...reported, { id: 'rui', fields: { division: 'first', points: 3 } }]);
    late.add([{ kind: 'merge', path: 'matches/ana', fields: { points: 9 } }]);
    expect(shown).toEqual(['ana 1,eva 2', 'ana 5,eva 2', 'ana 5,eva 2,rui 3']);
  });

  it('keeps its order and limit', () => {
    const { late, shown } = open({ ...ofFirst, orderBy: [['points', 'desc']], limit: 2 });
    late.add([{ kind: 'merge', path: 'places/rui', fields: { division: 'first', points: 3 } }]);
    expect(shown.at(-1)).toBe('rui 3,eva 2');
  });
});
