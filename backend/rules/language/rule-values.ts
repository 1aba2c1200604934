import { isDeepStrictEqual } from 'node:util';

// Rules use the same types of values as documents, and the additional types in this file.

export class DocumentPath {
  constructor(readonly parts: readonly string[]) {}
}

/** A list in the results of a query. The query's filter guarantees only that the list contains `value`. */
export class PartialList {
  constructor(readonly value: unknown) {}
}

/** The result of the method `diff`, with which rules compare two maps. */
export class MapDiff {
  constructor(
    readonly now: RuleMap,
    readonly before: RuleMap,
  ) {}
}

export type RuleMap = Readonly<Record<string, unknown>>;

/** An evaluation error, such as a missing field or a value of the wrong type. */
export class EvaluationError extends Error {}

export const fail = (what: string): never => {
  throw new EvaluationError(what);
};

export const isMap = (value: unknown): value is RuleMap =>
  typeof value === 'object' && value !== null && [Object.prototype, null].includes(Object.getPrototypeOf(value));

export const toMap = (value: unknown): RuleMap => (isMap(value) ? value : fail('not a map'));
export const toBoolean = (value: unknown): boolean => (typeof value === 'boolean' ? value : fail('not true or false'));

export const listOf = (value: unknown): readonly unknown[] =>
  Array.isArray(value) ? value : value instanceof Set ? [...value] : fail('not a list');

export const isSame = (a: unknown, b: unknown): boolean => a === b || isDeepStrictEqual(a, b);
export const contains = (list: unknown, value: unknown): boolean => listOf(list).some((one) => isSame(one, value));

export function requireField(value: unknown, name: string): unknown {
  return isMap(value) && Object.hasOwn(value, name) ? value[name] : fail(`no field "${name}"`);
}

export function itemOf(value: unknown, at: unknown): unknown {
  if (!Array.isArray(value)) return requireField(value, String(at));
  return Number(at) in value ? value[Number(at)] : fail('outside the list');
}
