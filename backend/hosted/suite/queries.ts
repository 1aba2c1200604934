import { isServed, type QueryKind } from '../../testing/indexes';
import type { Asked } from './proxy';

type Json = any; // eslint-disable-line @typescript-eslint/no-explicit-any -- the SDK's own words

const unserved = new Set<string>();

/** Queries of the app for which the hosted project has no index. */
export const queriesWithoutIndex = (): string[] => [...unserved];

/**
 * Records the queries in a request for which the hosted project has no index. Listeners send form data, other queries
 * JSON.
 */
export function noteQueries({ method, path, body }: Asked): void {
  if (method !== 'POST' || !/Listen\/channel|:run\w*Query/.test(path)) return;
  const text = body.toString();
  const messages = text.startsWith('{')
    ? [text]
    : [...new URLSearchParams(text)].flatMap(([name, value]) => (name.endsWith('___data__') ? value : []));
  for (const message of messages) {
    const asked: Json = JSON.parse(message);
    const query = (asked.addTarget?.query ?? asked.structuredAggregationQuery ?? asked).structuredQuery;
    if (query && !isServed(queryKindOf(query))) unserved.add(JSON.stringify(queryKindOf(query)));
  }
}

function queryKindOf({ from, where, orderBy = [] }: Json): QueryKind {
  const filters: Json[] = where?.compositeFilter?.filters ?? (where ? [where] : []);
  const fields = (...operators: string[]): string[] =>
    filters.flatMap(({ fieldFilter, unaryFilter }) => {
      const { field, op } = fieldFilter ?? { ...unaryFilter, op: 'EQUAL' };
      return operators.includes(op) ? field.fieldPath : [];
    });
  const sorted: string[] = orderBy.map(({ field, direction = 'ASCENDING' }: Json) => `${field.fieldPath} ${direction}`);
  const compared = fields('LESS_THAN', 'LESS_THAN_OR_EQUAL', 'GREATER_THAN', 'GREATER_THAN_OR_EQUAL', 'NOT_EQUAL');
  const unsorted = compared.filter((name) => !sorted.some((one) => one.startsWith(`${name} `)));
  return {
    collection: from[0].collectionId,
    equal: [...new Set(fields('EQUAL', 'IN'))].sort(),
    contains: fields('ARRAY_CONTAINS', 'ARRAY_CONTAINS_ANY'),
    order: [...new Set(unsorted.map((name) => `${name} ASCENDING`)), ...sorted].filter(
      (one) => !one.startsWith('__name__ '),
    ),
  };
}
