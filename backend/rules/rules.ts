import type { DocumentReader, Draft, StoredDocument } from '../documents/documents';
import type { Fields } from '../documents/values';
import type { Caller } from '../world';

/** Refuses the whole draft when any of its writes is not allowed. */
export function checkWrites(_caller: Caller | undefined, _draft: Draft): void {
  // Rules follow.
}

/** One document asked for by its path; it may be missing. */
export function mayGet(_caller: Caller | undefined, _reader: DocumentReader, _path: string): boolean {
  return true;
}

/** One document found by a query: a query with a single refused document is refused as a whole. */
export function mayList(_caller: Caller | undefined, _reader: DocumentReader, _document: StoredDocument): boolean {
  return true;
}

/** A query that finds nothing is judged by what its filters say of every document that it could find. */
export function mayFindNone(
  _caller: Caller | undefined,
  _reader: DocumentReader,
  _collection: string,
  _known: Fields,
): boolean {
  return true;
}
