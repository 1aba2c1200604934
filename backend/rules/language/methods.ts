import { Timestamp } from '../../documents/values';
import { bag, Difference, Duration, holds, Holding, isBag, isSame, listOf, unknown, type Bag } from './rule-values';

type Method<T> = (of: T, ...given: any[]) => unknown; // eslint-disable-line @typescript-eslint/no-explicit-any -- rules have no types
type Methods<T> = Readonly<Record<string, Method<T>>>;

const asText = (value: unknown): string =>
  value === null || ['string', 'number', 'boolean'].includes(typeof value) ? String(value) : unknown('not a text');

/** Patterns are made of what people write, too: some are none, or too long for one. */
function by<T>(pattern: string, flags: string, use: (pattern: RegExp) => T): T {
  try {
    return use(new RegExp(pattern.replaceAll('\\x{', '\\u{'), flags));
  } catch {
    return unknown('not a pattern');
  }
}

const ofTexts: Methods<string> = {
  size: (text) => [...text].length,
  lower: (text) => text.toLowerCase(),
  trim: (text) => text.trim(),
  split: (text, pattern: string) => by(pattern, 'u', (between) => text.split(between)),
  matches: (text, pattern: string) => by(`^(?:${pattern})$`, 'u', (whole) => whole.test(text)),
  replace: (text, pattern: string, other: string) => by(pattern, 'gu', (part) => text.replace(part, other)),
};

const ofLists: Methods<readonly unknown[] | ReadonlySet<unknown>> = {
  size: (list) => listOf(list).length,
  concat: (list, more) => [...listOf(list), ...listOf(more)],
  join: (list, by: string) => listOf(list).map(asText).join(by),
  removeAll: (list, others) => listOf(list).filter((one) => !holds(others, one)),
  toSet: (list) => new Set(listOf(list)),
  hasAll: (list, wanted) => listOf(wanted).every((one) => holds(list, one)),
  hasAny: (list, wanted) => listOf(wanted).some((one) => holds(list, one)),
  hasOnly: (list, allowed) => listOf(list).every((one) => holds(allowed, one)),
  difference: (set, others) => new Set(listOf(set).filter((one) => !holds(others, one))),
};

const ofMaps: Methods<Bag> = {
  size: (map) => Object.keys(map).length,
  keys: (map) => Object.keys(map),
  values: (map) => Object.values(map),
  get: (map, name: string, otherwise) => (Object.hasOwn(map, name) ? map[name] : otherwise),
  diff: (map, before) => new Difference(map, bag(before)),
};

const ofDifferences: Methods<Difference> = {
  affectedKeys: ({ now, before }) =>
    new Set([...Object.keys(now), ...Object.keys(before)].filter((name) => !isSame(now[name], before[name]))),
};

/** A list of which one item is known can only tell that it holds that item. */
const ofHoldings: Methods<Holding> = {
  hasAny: ({ value }, wanted) => holds(wanted, value) || unknown('what else the list holds'),
};

const modules: Readonly<Record<string, Methods<undefined>>> = {
  timestamp: {
    value: (_, milliseconds: number) => Timestamp.at(new Date(milliseconds)),
    date: (_, year: number, month: number, day: number) => Timestamp.at(new Date(Date.UTC(year, month - 1, day))),
  },
  duration: {
    time: (_, hours: number, minutes: number, seconds: number) =>
      new Duration(((hours * 60 + minutes) * 60 + seconds) * 1000),
  },
};

export const isModule = (name: string): boolean => Object.hasOwn(modules, name);

export const callModule = (module: string, name: string, given: readonly unknown[]): unknown =>
  call(modules[module]!, undefined, name, given);

export function callMethod(of: unknown, name: string, given: readonly unknown[]): unknown {
  if (typeof of === 'string') return call(ofTexts, of, name, given);
  if (Array.isArray(of) || of instanceof Set) return call(ofLists, of, name, given);
  if (of instanceof Difference) return call(ofDifferences, of, name, given);
  if (of instanceof Holding) return call(ofHoldings, of, name, given);
  return isBag(of) ? call(ofMaps, of, name, given) : unknown(`"${name}" of nothing`);
}

const call = <T>(methods: Methods<T>, of: T, name: string, given: readonly unknown[]): unknown =>
  (Object.hasOwn(methods, name) ? methods[name]! : unknown(`no method "${name}"`))(of, ...given);
