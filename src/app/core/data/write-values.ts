import { fieldDeletion, type DocumentWrite, type StoredFields } from './document';

/** A record to store. The write fills in the named fields if they are missing. */
export type Draft<T, Derived extends keyof T> = Omit<T, Derived> & Partial<Pick<T, Derived>>;

export const merge = (path: string, fields: StoredFields): DocumentWrite => ({ kind: 'merge', path, fields });
export const replace = (path: string, fields: StoredFields): DocumentWrite => ({ kind: 'replace', path, fields });
export const update = (path: string, fields: StoredFields): DocumentWrite => ({ kind: 'update', path, fields });
export const remove = (path: string): DocumentWrite => ({ kind: 'remove', path });

type NamesOf<T> = readonly (keyof T & string)[];
const pick = <T extends object>(record: T, names: NamesOf<T>, read: (value: unknown) => unknown): StoredFields =>
  Object.fromEntries(names.map((name) => [name, read(record[name])]));

/** Only the named fields of the record. */
export const only = <T extends object>(record: T, ...names: NamesOf<T>): StoredFields =>
  pick(record, names, (value) => value);

/** The named fields as true or false. Missing fields are false, also if the whole record is missing. */
export const flags = <T extends object>(record: T | undefined, ...names: NamesOf<T>): StoredFields =>
  pick<Partial<T>>(record ?? {}, names, (value) => value === true);

/** The named fields without falsy values ("", false, 0), so that the stored ones stay. */
export const filled = <T extends object>(record: T, ...names: NamesOf<T>): StoredFields =>
  pick(record, names, (value) => value || undefined);

/** The named fields. Stored fields for which the record has no value are deleted. */
export const givenOrDeleted = <T extends object>(record: T, ...names: NamesOf<T>): StoredFields =>
  pick(record, names, (value) => value ?? fieldDeletion);

/** As `givenOrDeleted`, but also deletes falsy values. */
export const filledOrDeleted = <T extends object>(record: T, ...names: NamesOf<T>): StoredFields =>
  pick(record, names, (value) => value || fieldDeletion);

export const lowerCased = (text: string): string => text.trim().toLowerCase();

/** The texts without duplicates and empty ones. */
export const distinct = (texts: readonly string[]): string[] => [...new Set(texts)].filter((text) => text !== '');
