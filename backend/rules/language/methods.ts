import { Timestamp } from '../../documents/values';
import { bag, Difference, holds, Holding, isBag, isSame, listOf, unknown, type Bag } from './rule-values';

// What the vendor's reference of the rules' language names, and nothing else: its emulator takes more than that, and the
// service need not. Each table is a page there: rules.String, rules.List and so on. `parse.ts` refuses all other names.

type Method<T> = (of: T, ...given: any[]) => unknown; // eslint-disable-line @typescript-eslint/no-explicit-any -- rules have no types
type Methods<T> = Readonly<Record<string, Method<T>>>;

/** Only of texts is it said how they are joined: no rule may need more than that for what people honestly write. */
const asText = (value: unknown): string =>
  value === null || ['string', 'number', 'boolean'].includes(typeof value) ? String(value) : unknown('not a text');

/** Of the syntax of RE2, what means the same everywhere. Named and numbered groups do not. */
const pattern =
  /^(?:[^\\()[\]{}*+?]|\((?!\?)|\)|\[\^?(?:[^\\[\]]|\\(?:[sv]|p\{\w+\}|x\{\w+\}))+\]|\\p\{\w+\}|[*+?](?![*+?])|\{\d+\}(?![*+?]))*$/u;
/** In some libraries they stand for a group, in others for themselves. */
const signsOfGroups = /[\\$]/;

/** What the reference doesn't say of a pattern, or of the text that takes its place. */
export const problemOf = (method: string, [wanted, other]: readonly unknown[]): string | undefined => {
  if (!['matches', 'replace', 'split'].includes(method)) return undefined;
  if (typeof wanted === 'string' && !pattern.test(wanted)) return `the pattern "${wanted}"`;
  return typeof other === 'string' && signsOfGroups.test(other) ? `"${other}" in the place of a pattern` : undefined;
};

/** Patterns are made of what people write, too: some are none, or too long for one. */
function by<T>(wanted: string, flags: string, use: (pattern: RegExp) => T, isWhole = false): T {
  if (!pattern.test(wanted)) return unknown('not a pattern');
  const source = wanted.replaceAll('\\x{', '\\u{');
  try {
    return use(new RegExp(isWhole ? `^(?:${source})$` : source, flags));
  } catch {
    return unknown('not a pattern');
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
  hasAll: (list, wanted) => listOf(wanted).every((one) => holds(list, one)),
  hasAny: (list, wanted) => listOf(wanted).some((one) => holds(list, one)),
  hasOnly: (list, allowed) => listOf(list).every((one) => holds(allowed, one)),
};

const ofLists: Methods<readonly unknown[]> = {
  ...ofBoth,
  concat: (list, more) => [...list, ...listOf(more)],
  join: (list, by: string) => list.map(asText).join(by),
  removeAll: (list, others) => list.filter((one) => !holds(others, one)),
  toSet: (list) => new Set(list),
};

const ofSets: Methods<ReadonlySet<unknown>> = {
  ...ofBoth,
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
  if (of instanceof Difference) return call(ofDifferences, of, name, given);
  if (of instanceof Holding) return call(ofHoldings, of, name, given);
  return isBag(of) ? call(ofMaps, of, name, given) : unknown(`"${name}" of nothing`);
}

const call = <T>(methods: Methods<T>, of: T, name: string, given: readonly unknown[]): unknown =>
  (Object.hasOwn(methods, name) ? methods[name]! : unknown(`no method "${name}"`))(of, ...given);
