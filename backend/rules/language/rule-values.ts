import { isDeepStrictEqual } from 'node:util';

import { Timestamp } from '../../documents/values';

// What documents hold is here what it is elsewhere. These are the values that only rules know.

/** The place of a document. */
export class Place {
  constructor(readonly parts: readonly string[]) {}
}

/** What a query says of a list that it has yet to find: it holds this. */
export class Holding {
  constructor(readonly value: unknown) {}
}

/** How a map differs from an earlier one. */
export class Difference {
  constructor(
    readonly now: Bag,
    readonly before: Bag,
  ) {}
}

export type Bag = Readonly<Record<string, unknown>>;

/** Something that rules can't tell: a missing field, a missing document, a value of the wrong kind. */
export class Unknown extends Error {}

export const unknown = (what: string): never => {
  throw new Unknown(what);
};

export const isBag = (value: unknown): value is Bag =>
  typeof value === 'object' && value !== null && [Object.prototype, null].includes(Object.getPrototypeOf(value));

export const bag = (value: unknown): Bag => (isBag(value) ? value : unknown('not a map'));
export const truth = (value: unknown): boolean => (typeof value === 'boolean' ? value : unknown('not true or false'));

export const listOf = (value: unknown): readonly unknown[] =>
  Array.isArray(value) ? value : value instanceof Set ? [...value] : unknown('not a list');

export const isSame = (a: unknown, b: unknown): boolean => a === b || isDeepStrictEqual(a, b);
export const holds = (list: unknown, value: unknown): boolean => listOf(list).some((one) => isSame(one, value));

export function fieldOf(value: unknown, name: string): unknown {
  return isBag(value) && Object.hasOwn(value, name) ? value[name] : unknown(`no field "${name}"`);
}

export function itemOf(value: unknown, at: unknown): unknown {
  if (!Array.isArray(value)) return fieldOf(value, String(at));
  return Number(at) in value ? value[Number(at)] : unknown('outside the list');
}

const isNumber = (value: unknown) => typeof value === 'number';

const types: Readonly<Record<string, (value: unknown) => boolean>> = {
  bool: (value) => typeof value === 'boolean',
  string: (value) => typeof value === 'string',
  number: isNumber,
  int: Number.isInteger,
  float: (value) => isNumber(value) && !Number.isInteger(value),
  list: Array.isArray,
  map: isBag,
  timestamp: (value) => value instanceof Timestamp,
};

export const isOfType = (value: unknown, type: string): boolean => types[type]?.(value) ?? unknown(`the type ${type}`);
