import type { StoredFields } from './document';

// Stored documents are not validated: a value of an unexpected type reads as the fallback.

export const text = (value: unknown, fallback = ''): string => (typeof value === 'string' ? value : fallback);

export const optionalText = (value: unknown): string | undefined => (typeof value === 'string' ? value : undefined);

/** The text as stored; undefined if it is blank. */
export const filledText = (value: unknown): string | undefined =>
  typeof value === 'string' && value.trim() ? value : undefined;

export const trimmedText = (value: unknown): string | undefined => filledText(value)?.trim();

/** The first of the named fields that is not blank, trimmed. */
export const firstText = (stored: StoredFields, names: readonly string[]): string | undefined =>
  names.map((name) => trimmedText(stored[name])).find((found) => found !== undefined);

/** As `trimmedText`, but returns "" for a missing text. */
export const trimmed = (value: unknown): string => trimmedText(value) ?? '';

export const number = (value: unknown, fallback = 0): number => (typeof value === 'number' ? value : fallback);

export const optionalNumber = (value: unknown): number | undefined => (typeof value === 'number' ? value : undefined);

export const flag = (value: unknown, fallback: boolean): boolean => (typeof value === 'boolean' ? value : fallback);

export const optionalFlag = (value: unknown): boolean | undefined => (typeof value === 'boolean' ? value : undefined);

export const finiteNumber = (value: unknown): number =>
  typeof value === 'number' && Number.isFinite(value) ? value : 0;

/** A number, also if it is stored as text. NaN for anything else. */
export const numeric = (value: unknown): number =>
  typeof value === 'number' ? value : Number(trimmedText(value) ?? Number.NaN);

/** A number as a count: rounded down, and at least 0. */
export const optionalCount = (value: unknown): number | undefined =>
  typeof value === 'number' && Number.isFinite(value) ? Math.max(0, Math.floor(value)) : undefined;

export function oneOf<T extends string | number>(allowed: readonly T[], value: unknown): T | undefined;
export function oneOf<T extends string | number>(allowed: readonly T[], value: unknown, fallback: T): T;
export function oneOf<T>(allowed: readonly T[], value: unknown, fallback?: T): T | undefined {
  return allowed.includes(value as T) ? (value as T) : fallback;
}

export const fieldsOf = (value: unknown): StoredFields | undefined =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as StoredFields) : undefined;

export const optionalList = (value: unknown): readonly unknown[] | undefined =>
  Array.isArray(value) ? value : undefined;

export const list = (value: unknown): readonly unknown[] => optionalList(value) ?? [];

export const texts = (value: unknown): string[] => list(value).filter((item) => typeof item === 'string');

/** As `texts`, but a missing list stays missing. */
export const optionalTexts = (value: unknown): string[] | undefined => optionalList(value) && texts(value);

/** The texts in a list; undefined if there are none. */
export const someTexts = (value: unknown): string[] | undefined => {
  const found = texts(value);
  return found.length > 0 ? found : undefined;
};

export const trimmedTexts = (value: unknown): string[] => texts(value).map(trimmed).filter(Boolean);

export const numbers = (value: unknown): number[] => list(value).filter((item) => typeof item === 'number');

/** Maps the elements, and drops those for which `map` returns undefined. */
export const mapped = <T>(value: unknown, map: (stored: StoredFields) => T | undefined): T[] =>
  list(value)
    .map((item) => {
      const stored = fieldsOf(item);
      return stored && map(stored);
    })
    .filter((item) => item !== undefined);

export type OptionalTexts<Names extends readonly string[]> = Readonly<Partial<Record<Names[number], string>>>;

/** The named fields that hold a text. */
export function pickTexts<Name extends string>(
  stored: StoredFields,
  names: readonly Name[],
  read = optionalText,
): OptionalTexts<Name[]> {
  const found: Partial<Record<Name, string>> = {};
  for (const name of names) {
    const value = read(stored[name]);
    if (value !== undefined) found[name] = value;
  }
  return found;
}

/** A date such as "2030-05-04". Checks only the format: February 31 passes. */
export const calendarDate = (value: unknown): string | undefined =>
  typeof value === 'string' && /^\d{4}-\d{2}-\d{2}$/.test(value) ? value : undefined;

/** Reads a time in any stored form, without checking texts; "" if there is none. */
export function mapFirestoreDateString(value: unknown): string {
  if (typeof value === 'string') return value;
  return instantText(typeof value === 'number' ? new Date(value) : convertedDate(value));
}

/** As `mapFirestoreDateString`, but ignores numbers, and reads plain maps with seconds. */
export function mapOptionalDateString(value: unknown): string | null {
  if (typeof value === 'string') return value || null;
  return instantText(convertedDate(value) ?? dateOfSeconds(value)) || null;
}

/** The default time of records that have never changed. */
export const longAgo = new Date(0).toISOString();

export const instant = (value: unknown): string | undefined => mapFirestoreDateString(value) || undefined;
export const optionalInstant = (value: unknown): string | undefined => mapOptionalDateString(value) ?? undefined;

const instantText = (date: unknown): string =>
  date instanceof Date && !Number.isNaN(date.getTime()) ? date.toISOString() : '';

/** Firestore returns its timestamps as objects with a `toDate` method. */
function convertedDate(value: unknown): unknown {
  if (value instanceof Date) return value;
  const stored = fieldsOf(value);
  if (typeof stored?.['toDate'] !== 'function') return undefined;
  try {
    return stored['toDate']();
  } catch {
    return new Date(Number.NaN);
  }
}

function dateOfSeconds(value: unknown): Date | undefined {
  const { seconds, nanoseconds } = fieldsOf(value) ?? {};
  if (typeof seconds !== 'number') return undefined;
  return new Date(seconds * 1000 + Math.floor(number(nanoseconds) / 1_000_000));
}

/** Returns a copy with texts instead of Firestore timestamps. The mappers read both. */
export function plain(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(plain);
  if (typeof value !== 'object' || value === null) return value;
  if ('toDate' in value && typeof value.toDate === 'function') return (value.toDate() as Date).toISOString();
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, plain(field)]));
}
