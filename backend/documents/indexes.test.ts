import { expect, it } from 'vitest';

import { World } from '../world';
import { requireIndex } from './indexes';
import { readQuery } from './query';
import { Having, type Wanted } from './search';
import { Names } from './wire';

const where = (...filters: [field: string, op: string][]) => ({
  where: {
    compositeFilter: {
      op: 'AND',
      filters: filters.map(([fieldPath, op]) => ({
        fieldFilter: {
          field: { fieldPath },
          op,
          value: op === 'IN' ? { arrayValue: { values: [{ stringValue: 'a' }] } } : { stringValue: 'a' },
        },
      })),
    },
  },
});
const by = (...names: string[]) => ({
  orderBy: names.map((name) => ({
    field: { fieldPath: name.replace('-', '') },
    direction: name.startsWith('-') ? 'DESCENDING' : 'ASCENDING',
  })),
});

it.each([
  ['fields with exact values', true, 'matches', where(['divisionId', 'IN'], ['courtName', 'EQUAL'])],
  ['a field whose index is switched off', false, 'matches', where(['divisionId', 'IN'], ['roundId', 'EQUAL'])],
  ['a field below one whose index is switched off', false, 'matches', where(['workflowMeta.status', 'EQUAL'])],
  ['the newest of all', true, 'mails', by('-failedAt')],
  ['an order whose index is switched off', false, 'chats', by('-lastMessageAt')],
  ['a value and a range', true, 'matches', where(['divisionId', 'EQUAL'], ['scheduledDate', 'GREATER_THAN'])],
  ['a value and a range of another field', false, 'matches', where(['status', 'EQUAL'], ['courtName', 'GREATER_THAN'])],
  ['a list and a value', true, 'chats', where(['sharedLeagueIds', 'ARRAY_CONTAINS'], ['status', 'EQUAL'])],
  ['a list and another value', false, 'chats', where(['sharedLeagueIds', 'ARRAY_CONTAINS'], ['type', 'EQUAL'])],
])('knows if the hosted database can answer a query for %s: %s', (_what, isServed, collectionId, query) => {
  const { kind } = readQuery(new Names('club'), '', { from: [{ collectionId }], ...query });
  const ask = () => requireIndex(kind!);
  if (isServed) expect(ask).not.toThrow();
  else expect(ask).toThrow('firestore.indexes.json');
});

it.each<[string, Wanted]>([
  ['matches', { roundId: 'round' }],
  ['userNotifications/ana/items', { channelId: 'geral' }],
  ['chats', { sharedLeagueIds: new Having(['liga']), type: 'global' }],
])('refuses a search of a server function in %s without an index', (collection, wanted) => {
  expect(() => new World('club').serve((draft) => draft.find(collection, wanted))).toThrow('firestore.indexes.json');
});
