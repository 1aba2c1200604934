/*
 * Compares one stored document with a table of writes, each with the answer that `isAsSent` should
 * give, then checks removals and missing documents separately.
 */
import { fieldDeletion, serverTime, type DocumentWrite, type StoredFields } from './document';
import { isAsSent } from './sent-writes.rules';

const stored = { level: 'all', meta: { by: 'ana', steps: { first: 1 } }, tags: ['a', 'b'], at: '2026-01-01T10:00:00Z' };
/**
 * Without `at`, a replacement has three fields against the four stored, so it doesn't match.
 * Adding `at` as a server time makes it match, since any stored value satisfies that marker.
 */
const { at: _, ...timeless } = stored;

it.each<[DocumentWrite['kind'], StoredFields, boolean]>([
  ['merge', { level: 'all', at: serverTime, gone: fieldDeletion, left: undefined }, true],
  ['merge', { meta: { steps: { first: 1 } } }, true],
  ['merge', { meta: { by: 'rui' } }, false],
  ['merge', { meta: {} }, false],
  ['merge', { level: fieldDeletion }, false],
  ['merge', { tags: ['a', undefined, 'b'] }, true],
  ['merge', { tags: ['a'] }, false],
  ['merge', { seen: serverTime }, false],
  ['update', { meta: { by: 'ana' } }, false],
  ['update', { meta: stored.meta }, true],
  ['replace', { ...timeless, at: serverTime }, true],
  ['replace', timeless, false],
])('detects whether a %s of %o has been stored', (kind, fields, isStored) => {
  // The cast is needed because the table types `kind` and `fields` independently of each other.
  expect(isAsSent(stored, { kind, path: 'a/b', fields } as DocumentWrite)).toBe(isStored);
});

it('detects deleted and missing documents', () => {
  expect(isAsSent(undefined, { kind: 'remove', path: 'a/b' })).toBe(true);
  expect(isAsSent(stored, { kind: 'remove', path: 'a/b' })).toBe(false);
  // Even a merge without fields would create the document, so a missing one doesn't count as sent.
  expect(isAsSent(undefined, { kind: 'merge', path: 'a/b', fields: {} })).toBe(false);
});
