import { fieldDeletion, type DocumentWrite, type StoredFields } from './document';

/** A record before it is stored: the named fields may be left to the write. */
export type Draft<T, Derived extends keyof T> = Omit<T, Derived> & Partial<Pick<T, Derived>>;

export const merge = (path: string, fields: StoredFields): DocumentWrite => ({ kind: 'merge', path, fields });
export const replace = (path: string, fields: StoredFields): DocumentWrite => ({ kind: 'replace', path, fields });
export const update = (path: string, fields: StoredFields): DocumentWrite => ({ kind: 'update', path, fields });
export const remove = (path: string): DocumentWrite => ({ kind: 'remove', path });

type NamesOf<T> = readonly (keyof T & string)[];
const pick = <T extends object>(record: T, names: NamesOf<T>, read: (value: unknown) => unknown): StoredFields =>
  Object.fromEntries(names.map((name) => [name, read(record[name])]));

/** The named fields as they are, whatever else the record carries. */
export const only = <T extends object>(record: T, ...names: NamesOf<T>): StoredFields =>
  pick(record, names, (value) => value);

/** Anything but true counts as false, also where there is no record. */
export const flags = <T extends object>(record: T | undefined, ...names: NamesOf<T>): StoredFields =>
  pick<Partial<T>>(record ?? {}, names, (value) => value === true);

/** The fields that hold something: a stored value stays where the record has "", false, 0 or nothing. */
export const filled = <T extends object>(record: T, ...names: NamesOf<T>): StoredFields =>
  pick(record, names, (value) => value || undefined);

/** The fields as they are; a stored value goes where the record has none. */
export const givenOrDeleted = <T extends object>(record: T, ...names: NamesOf<T>): StoredFields =>
  pick(record, names, (value) => value ?? fieldDeletion);

/** As `givenOrDeleted`, but empty values are deleted too. */
export const filledOrDeleted = <T extends object>(record: T, ...names: NamesOf<T>): StoredFields =>
  pick(record, names, (value) => value || fieldDeletion);

export const lowerCased = (text: string): string => text.trim().toLowerCase();

/** Without empty texts and repetitions. */
export const distinct = (texts: readonly string[]): string[] => [...new Set(texts)].filter((text) => text !== '');
