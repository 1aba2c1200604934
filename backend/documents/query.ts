import { BackendError } from '../errors';
import { collectionOf, type StoredDocument } from './documents';
import type { QueryKind } from './indexes';
import { compareValues, fieldAt, typeRankOf, type FieldValue } from './values';
import { invalid, isJson, listIn, partOf, readFieldPath, readValue, type Json, type Names } from './wire';

/** What a filter guarantees for each result: the field equals the value, is in it, or is a list that contains it. */
export interface KnownField {
  readonly name: string;
  readonly by: 'equal' | 'in' | 'has';
  readonly value: FieldValue;
}

export interface Query {
  /** The same for identical queries, so that they can share a result. */
  readonly key: string;
  readonly collection: string;
  /** The path of the document, if the query is for a single one. The document may be missing. */
  readonly path?: string;
  readonly limit?: number;
  readonly known: readonly KnownField[];
  /** Undefined for a single document. */
  readonly kind?: QueryKind;
  readonly matches: (document: StoredDocument) => boolean;
  readonly compare: (a: StoredDocument, b: StoredDocument) => number;
}

/** Reads the value that a filter or an order compares: a field, or the path of the document. */
type Read = (document: StoredDocument) => FieldValue | undefined;
type Filter = (document: StoredDocument) => boolean;

/** The field name for the id of a document. */
export const documentName = '__name__';
const mostChoices = 30;

export function documentQuery(path: string): Query {
  return {
    key: path,
    collection: collectionOf(path),
    path,
    known: [],
    matches: (document) => document.path === path,
    compare: () => 0,
  };
}

/** `parent` is the path of the parent document; empty for root collections. */
export function readQuery(names: Names, parent: string, query: Json): Query {
  const [from, ...others] = listIn(query, 'from');
  const collectionId = isJson(from) ? from['collectionId'] : undefined;
  if (typeof collectionId !== 'string' || others.length > 0 || (isJson(from) && from['allDescendants'])) {
    throw new BackendError('unimplemented', 'The local backend does not support collection groups.');
  }
  const collection = parent ? `${parent}/${collectionId}` : collectionId;

  const known: KnownField[] = [];
  const ranges: string[] = [];
  const filters = query['where'] === undefined ? [] : readFilters(names, partOf(query, 'where'), known, ranges);
  const orders = readOrders(query);
  const compare = (a: StoredDocument, b: StoredDocument): number => {
    for (const { read, sign } of orders) {
      const order = compareValues(read(a) ?? null, read(b) ?? null);
      if (order !== 0) return order * sign;
    }
    return 0;
  };
  const start = query['startAt'] === undefined ? [] : [readStart(names, partOf(query, 'startAt'), orders)];
  if (query['endAt'] !== undefined)
    throw new BackendError('unimplemented', 'The local backend does not support "endAt".');
  // Documents without a field in "orderBy" are not in the result.
  const needed = orders.map(
    ({ read }): Filter =>
      (document) =>
        read(document) !== undefined,
  );
  const tests = [...filters, ...needed, ...start];
  return {
    key: JSON.stringify([collection, query]),
    collection,
    ...(typeof query['limit'] === 'number' && { limit: query['limit'] }),
    known,
    kind: kindOf(collectionId, known, ranges, orders),
    matches: (document) => tests.every((test) => test(document)),
    compare,
  };
}

function kindOf(
  collection: string,
  known: readonly KnownField[],
  ranges: readonly string[],
  orders: readonly Order[],
): QueryKind {
  const unordered = ranges.filter((name) => orders.every((order) => order.name !== name));
  const sorted = [...unordered.map((name) => ({ name, sign: 1 })), ...orders].filter(
    ({ name }) => name !== documentName,
  );
  const namesBy = (isList: boolean) => known.filter(({ by }) => (by === 'has') === isList).map(({ name }) => name);
  return {
    collection,
    equal: [...new Set(namesBy(false))].sort(),
    contains: namesBy(true),
    order: [...new Set(sorted.map(({ name, sign }) => `${name} ${sign > 0 ? 'ASCENDING' : 'DESCENDING'}`))],
  };
}

/** Adds what the filters guarantee to `known`, and the names of fields with a range to `ranges`. */
function readFilters(names: Names, filter: Json, known: KnownField[], ranges: string[]): readonly Filter[] {
  if ('compositeFilter' in filter) {
    const composite = partOf(filter, 'compositeFilter');
    if (composite['op'] !== 'AND')
      throw new BackendError('unimplemented', 'The local backend only supports "AND" filters.');
    return listIn(composite, 'filters').flatMap((part) => readFilters(names, isJson(part) ? part : {}, known, ranges));
  }
  if ('unaryFilter' in filter) {
    const { op, field } = partOf(filter, 'unaryFilter');
    if (op !== 'IS_NULL') throw new BackendError('unimplemented', `The local backend has no filter ${String(op)}.`);
    const { read, name } = readField(field);
    known.push({ name, by: 'equal', value: null });
    return [(document) => read(document) === null];
  }

  const { field, op, value } = partOf(filter, 'fieldFilter');
  const { read, name } = readField(field);
  const wanted = readOperand(names, value);
  const isWanted = (found: FieldValue | undefined) => found !== undefined && compareValues(found, wanted) === 0;
  switch (op) {
    case 'EQUAL':
      known.push({ name, by: 'equal', value: wanted });
      return [(document) => isWanted(read(document))];
    case 'GREATER_THAN':
    case 'LESS_THAN_OR_EQUAL':
      ranges.push(name);
      return [
        (document) => {
          const found = read(document);
          if (found === undefined || typeRankOf(found) !== typeRankOf(wanted)) return false;
          return compareValues(found, wanted) > 0 === (op === 'GREATER_THAN');
        },
      ];
    case 'ARRAY_CONTAINS':
      known.push({ name, by: 'has', value: wanted });
      return [
        (document) => {
          const list = read(document);
          return Array.isArray(list) && list.some(isWanted);
        },
      ];
    case 'IN': {
      if (!Array.isArray(wanted) || wanted.length === 0) throw invalid("'IN' requires a non-empty list.");
      if (wanted.length > mostChoices) throw invalid(`'IN' supports up to ${mostChoices} comparison values.`);
      known.push({ name, by: 'in', value: wanted });
      return [
        (document) => {
          const found = read(document);
          return found !== undefined && wanted.some((choice: FieldValue) => compareValues(found, choice) === 0);
        },
      ];
    }
    default:
      throw new BackendError('unimplemented', `The local backend has no filter ${String(op)}.`);
  }
}

interface Order {
  readonly name: string;
  readonly read: Read;
  readonly sign: 1 | -1;
}

function readOrders(query: Json): readonly Order[] {
  const orders = listIn(query, 'orderBy').map((order) => {
    const { field, direction } = isJson(order) ? order : {};
    return { ...readField(field), sign: direction === 'DESCENDING' ? (-1 as const) : (1 as const) };
  });
  if (orders.some(({ name }) => name === documentName)) return orders;
  return [...orders, { name: documentName, read: ({ path }) => path, sign: orders.at(-1)?.sign ?? 1 }];
}

/**
 * Returns a filter for the documents from the cursor on. "before" means that the result includes the document at the
 * cursor.
 */
function readStart(names: Names, start: Json, orders: readonly Order[]): Filter {
  const place = listIn(start, 'values').map((value) => readOperand(names, value));
  return (document) => {
    for (const [index, value] of place.entries()) {
      const { read, sign } = orders[index] ?? {};
      const order = compareValues(read?.(document) ?? null, value) * (sign ?? 1);
      if (order !== 0) return order > 0;
    }
    return start['before'] === true;
  };
}

function readField(field: unknown): { name: string; read: Read } {
  const name = isJson(field) ? field['fieldPath'] : undefined;
  if (name === documentName) return { name, read: ({ path }) => path };
  const parts = readFieldPath(name);
  return { name: parts.join('.'), read: ({ fields }) => fieldAt(fields, parts) };
}

/** Reads a value to compare with. References are only supported here, for the path of a document. */
function readOperand(names: Names, value: unknown): FieldValue {
  if (isJson(value) && 'referenceValue' in value) return names.pathOf(value['referenceValue']);
  const list = isJson(value) && isJson(value['arrayValue']) ? listIn(value['arrayValue'], 'values') : undefined;
  return list ? list.map((item) => readOperand(names, item)) : readValue(value);
}
