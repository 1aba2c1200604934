import { fieldDeletion, type DocumentWrite, type StoredFields } from './document';

/** A record to store. The write fills in the named fields if they are missing. */
export type WithDefaults<T, Derived extends keyof T> = Omit<T, Derived> & Partial<Pick<T, Derived>>;

/** The fields to write for a whole record. A field that is neither written nor named in `LeftOut` doesn't compile. */
export type Payload<T, LeftOut extends keyof T = never> = StoredFields &
  Readonly<Record<Exclude<keyof T, LeftOut>, unknown>> &
  Partial<Record<LeftOut, never>>;

export const merge = (path: string, fields: StoredFields): DocumentWrite => ({ kind: 'merge', path, fields });
export const replace = (path: string, fields: StoredFields): DocumentWrite => ({ kind: 'replace', path, fields });
export const update = (path: string, fields: StoredFields): DocumentWrite => ({ kind: 'update', path, fields });
export const remove = (path: string): DocumentWrite => ({ kind: 'remove', path });

type Named<Name extends string> = Readonly<Record<Name, unknown>>;
type NameIn<T> = keyof T & string;
const pick = <T extends object, Name extends NameIn<T>>(
  record: T,
  names: readonly Name[],
  read: (value: unknown) => unknown,
): Named<Name> => Object.fromEntries(names.map((name) => [name, read(record[name])])) as Named<Name>;

/** Only the named fields of the record. */
export const only = <T extends object, Name extends NameIn<T>>(record: T, ...names: Name[]): Named<Name> =>
  pick(record, names, (value) => value);

/** The named fields as true or false. Missing fields are false, also if the whole record is missing. */
export const flags = <T extends object, Name extends NameIn<T>>(record: T | undefined, ...names: Name[]): Named<Name> =>
  pick<Partial<T>, Name>(record ?? {}, names, (value) => value === true);

/** The named fields without falsy values ("", false, 0), so that the stored ones stay. */
export const filled = <T extends object, Name extends NameIn<T>>(record: T, ...names: Name[]): Named<Name> =>
  pick(record, names, (value) => value || undefined);

/** The named fields. Stored fields for which the record has no value are deleted. */
export const givenOrDeleted = <T extends object, Name extends NameIn<T>>(record: T, ...names: Name[]): Named<Name> =>
  pick(record, names, (value) => value ?? fieldDeletion);

/** As `givenOrDeleted`, but also deletes falsy values. */
export const filledOrDeleted = <T extends object, Name extends NameIn<T>>(record: T, ...names: Name[]): Named<Name> =>
  pick(record, names, (value) => value || fieldDeletion);

/** The changes of a record. Stored fields whose new value is `undefined` are deleted. */
export const allGivenOrDeleted = (changes: object): StoredFields =>
  Object.fromEntries(Object.entries(changes).map(([name, value]) => [name, value ?? fieldDeletion]));

/** The texts without duplicates and empty ones. */
export const distinct = (texts: readonly string[]): string[] => [...new Set(texts)].filter((text) => text !== '');
