import { expect, test } from 'vitest';

import { World } from '../world';
import { Draft } from './documents';
import { queryDocuments } from './live-queries';
import { readQuery } from './query';
import { Timestamp, type Fields, type FieldValue } from './values';
import { Names, writtenValue, type Json } from './wire';

const names = new Names('club');
const at = (seconds: number) => new Timestamp(seconds, 0);

const messages: Readonly<Record<string, Fields>> = {
  m1: { channelId: 'a', sequence: 1, countsTowardUnread: true, createdAt: at(1), mentions: ['l__ana'] },
  m2: { channelId: 'a', sequence: 2, countsTowardUnread: false, createdAt: at(2), mentions: ['l__rui', 'l__ana'] },
  m3: { channelId: 'a', sequence: 3, countsTowardUnread: true, createdAt: at(4) },
  m4: { channelId: 'a', sequence: 3, countsTowardUnread: true, createdAt: at(3) },
  m6: { channelId: 'a', createdAt: 'yesterday' },
  m5: { channelId: 'b', countsTowardUnread: true, createdAt: at(9), replyTo: null, mentions: ['l__ana'] },
};

const world = new World('club');
// Not `serve`, which would complete the messages.
const draft = new Draft(world.documents);
for (const [id, fields] of Object.entries(messages)) draft.set(`messages/${id}`, fields);
world.documents.apply(draft);

const filter = (fieldPath: string, op: string, value: FieldValue | Json) => ({
  fieldFilter: { field: { fieldPath }, op, value: isReference(value) ? value : writtenValue(value as FieldValue) },
});
const isReference = (value: unknown) => typeof value === 'object' && value !== null && 'arrayValue' in value;
const documentNames = (...ids: string[]) => ({
  arrayValue: { values: ids.map((id) => ({ referenceValue: names.nameOf(`messages/${id}`) })) },
});
const all = (...filters: Json[]) => ({ where: { compositeFilter: { op: 'AND', filters } } });
const by = (...fields: string[]) => ({
  orderBy: fields.map((field) => ({
    field: { fieldPath: field.replace('-', '') },
    direction: field.startsWith('-') ? 'DESCENDING' : 'ASCENDING',
  })),
});
const after = (...values: Json[]) => ({ startAt: { values, before: false } });

test.each<[string, Json, string[]]>([
  ['one equality', all(filter('channelId', 'EQUAL', 'b')), ['m5']],
  [
    'a null field, which is not the same as a missing one',
    { where: { unaryFilter: { op: 'IS_NULL', field: { fieldPath: 'replyTo' } } } },
    ['m5'],
  ],
  [
    'two equalities, two orders and a limit',
    {
      ...all(filter('channelId', 'EQUAL', 'a'), filter('countsTowardUnread', 'EQUAL', true)),
      ...by('-sequence', '-createdAt'),
      limit: 2,
    },
    ['m3', 'm4'],
  ],
  [
    'the next page after a document',
    {
      ...all(filter('channelId', 'EQUAL', 'a'), filter('countsTowardUnread', 'EQUAL', true)),
      ...by('-sequence', '-createdAt', '-__name__'),
      ...after(
        { integerValue: '3' },
        { timestampValue: '1970-01-01T00:00:04Z' },
        { referenceValue: names.nameOf('messages/m3') },
      ),
    },
    ['m4', 'm1'],
  ],
  [
    'a list that contains a text, in one of several channels, newest first',
    {
      ...all(filter('mentions', 'ARRAY_CONTAINS', 'l__ana'), filter('channelId', 'IN', ['a', 'b'])),
      ...by('-createdAt'),
    },
    ['m5', 'm2', 'm1'],
  ],
  [
    'times after another one, ignoring values of other types',
    all(filter('channelId', 'EQUAL', 'a'), filter('createdAt', 'GREATER_THAN', at(2))),
    ['m3', 'm4'],
  ],
  [
    'times up to another one',
    all(filter('channelId', 'EQUAL', 'a'), filter('createdAt', 'LESS_THAN_OR_EQUAL', at(2))),
    ['m1', 'm2'],
  ],
  ['only documents with the "orderBy" field', by('sequence'), ['m1', 'm2', 'm3', 'm4']],
  ['documents by their ids', all(filter('__name__', 'IN', documentNames('m4', 'm2', 'none'))), ['m2', 'm4']],
])('finds %s', (_what, query, ids) => {
  const wanted = readQuery(names, '', { from: [{ collectionId: 'messages' }], ...query });
  const found = queryDocuments(world.documents, wanted).sort(wanted.compare).slice(0, wanted.limit);
  expect(found.map(({ id }) => id)).toEqual(ids);
});
