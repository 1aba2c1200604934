import { Timestamp } from '../../documents/values';
import { toMap, MapDiff, contains, PartialList, isMap, isSame, listOf, fail, type RuleMap } from './rule-values';

// The methods that the vendor's reference documents, with a table for each of its pages (rules.String, rules.List and
// so on). `parse.ts` rejects all others: the emulator accepts some of them, but the hosted service may not.

type Method<T> = (of: T, ...given: any[]) => unknown; // eslint-disable-line @typescript-eslint/no-explicit-any -- rules have no types
type Methods<T> = Readonly<Record<string, Method<T>>>;

/** The reference only documents joining texts. Rules must not depend on how other values are joined. */
const asText = (value: unknown): string =>
  value === null || ['string', 'number', 'boolean'].includes(typeof value) ? String(value) : fail('not a text');

/** Matches the patterns that mean the same in RE2, which the hosted service uses, and in JavaScript. */
const pattern =
  /^(?:[^\\()[\]{}*+?]|\((?!\?)|\)|\[\^?(?:[^\\[\]]|\\(?:[sv]|p\{\w+\}|x\{\w+\}))+\]|\\p\{\w+\}|[*+?](?![*+?])|\{\d+\}(?![*+?]))*$/u;
/** In a replacement text, some libraries treat these characters as references to a group of the pattern. */
const signsOfGroups = /[\\$]/;

/** Names a pattern or replacement whose meaning is not documented. Returns undefined if there is none. */
export const problemOf = (method: string, [wanted, other]: readonly unknown[]): string | undefined => {
  if (!['matches', 'replace', 'split'].includes(method)) return undefined;
  if (typeof wanted === 'string' && !pattern.test(wanted)) return `the pattern "${wanted}"`;
  return typeof other === 'string' && signsOfGroups.test(other) ? `"${other}" in the place of a pattern` : undefined;
};

/** Calls `use` with the compiled pattern. Patterns can contain user input, so they can be invalid or too long. */
function by<T>(wanted: string, flags: string, use: (pattern: RegExp) => T, isWhole = false): T {
  if (!pattern.test(wanted)) return fail('not a pattern');
  const source = wanted.replaceAll('\\x{', '\\u{');
  try {
    return use(new RegExp(isWhole ? `^(?:${source})$` : source, flags));
  } catch {
    return fail('not a pattern');
  }
}

const ofTexts: Methods<string> = {
  size: (text) => [...text].length,
  lower: (text) => text.toLowerCase(),
  trim: (text) => text.trim(),
  split: (text, pattern: string) => by(pattern, 'u', (between) => text.split(between)),
  matches: (text, pattern: string) => by(pattern, 'u', (whole) => whole.test(text), true),
  replace: (text, pattern: string, other: string) => by(pattern, 'gu', (part) => text.replace(part, other)),
};

const ofBoth: Methods<readonly unknown[] | ReadonlySet<unknown>> = {
  size: (list) => listOf(list).length,
  hasAll: (list, wanted) => listOf(wanted).every((one) => contains(list, one)),
  hasAny: (list, wanted) => listOf(wanted).some((one) => contains(list, one)),
  hasOnly: (list, allowed) => listOf(list).every((one) => contains(allowed, one)),
};

const ofLists: Methods<readonly unknown[]> = {
  ...ofBoth,
  concat: (list, more) => [...list, ...listOf(more)],
  join: (list, by: string) => list.map(asText).join(by),
  removeAll: (list, others) => list.filter((one) => !contains(others, one)),
  toSet: (list) => new Set(list),
};

const ofSets: Methods<ReadonlySet<unknown>> = {
  ...ofBoth,
  difference: (set, others) => new Set(listOf(set).filter((one) => !contains(others, one))),
};

const ofMaps: Methods<RuleMap> = {
  size: (map) => Object.keys(map).length,
  keys: (map) => Object.keys(map),
  values: (map) => Object.values(map),
  get: (map, name: string, otherwise) => (Object.hasOwn(map, name) ? map[name] : otherwise),
  diff: (map, before) => new MapDiff(map, toMap(before)),
};

const ofDifferences: Methods<MapDiff> = {
  affectedKeys: ({ now, before }) =>
    new Set([...Object.keys(now), ...Object.keys(before)].filter((name) => !isSame(now[name], before[name]))),
};

/** Methods of a list of which only one item is known. `hasAny` is never false: other items may match. */
const ofHoldings: Methods<PartialList> = {
  hasAny: ({ value }, wanted) => contains(wanted, value) || fail('what else the list holds'),
};

const ofTimes: Methods<Timestamp> = { toMillis: (time) => time.toDate().getTime() };

const modules: Readonly<Record<string, Methods<undefined>>> = {
  timestamp: {
    value: (_, milliseconds: number) => Timestamp.at(new Date(milliseconds)),
    date: (_, year: number, month: number, day: number) => Timestamp.at(new Date(Date.UTC(year, month - 1, day))),
  },
};

const tables = [ofTexts, ofLists, ofSets, ofMaps, ofDifferences, ofTimes, ...Object.values(modules)];
export const isMethod = (name: string): boolean => tables.some((table) => Object.hasOwn(table, name));

export const isModule = (name: string): boolean => Object.hasOwn(modules, name);

export const callModule = (module: string, name: string, given: readonly unknown[]): unknown =>
  call(modules[module]!, undefined, name, given);

export function callMethod(of: unknown, name: string, given: readonly unknown[]): unknown {
  if (typeof of === 'string') return call(ofTexts, of, name, given);
  if (Array.isArray(of)) return call(ofLists, of, name, given);
  if (of instanceof Set) return call(ofSets, of, name, given);
  if (of instanceof Timestamp) return call(ofTimes, of, name, given);
  if (of instanceof MapDiff) return call(ofDifferences, of, name, given);
  if (of instanceof PartialList) return call(ofHoldings, of, name, given);
  return isMap(of) ? call(ofMaps, of, name, given) : fail(`"${name}" of nothing`);
}

const call = <T>(methods: Methods<T>, of: T, name: string, given: readonly unknown[]): unknown =>
  (Object.hasOwn(methods, name) ? methods[name]! : fail(`no method "${name}"`))(of, ...given);
