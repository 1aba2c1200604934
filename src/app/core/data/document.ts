/** The fields of a document as stored, without validation. Mappers such as `mapMatch` turn them into records. */
export type StoredFields = Readonly<Record<string, unknown>>;

/** Whether a value is a nested map, and not a list or an object of the SDK. */
export const isMap = (value: unknown): value is StoredFields =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;

export interface StoredDocument {
  readonly id: string;
  readonly fields: StoredFields;
}

/** Placeholder for a field value: the server stores its own time. */
export const serverTime = Symbol('server time');
/** Placeholder for a field value: the field is deleted. */
export const fieldDeletion = Symbol('field deletion');

export type Filter = readonly [field: string, operator: '==' | 'in' | 'array-contains' | '>' | '<=', value: unknown];
type Order = readonly [field: string, direction: 'asc' | 'desc'];

/** Field name for filters on the document id. */
export const documentId = '__name__';

export interface DocumentQuery {
  readonly collection: string;
  readonly where?: readonly Filter[];
  readonly orderBy?: readonly Order[];
  readonly limit?: number;
  /** Path of the last document of the previous page. If that document no longer exists, the result is empty. */
  readonly after?: string;
}

/** The name by which the app remembers the answers and refusals of a query. */
export const nameOf = (query: DocumentQuery): string => JSON.stringify(query);

/** A change of one document. Fields that are `undefined` are not stored, also in nested maps. */
export type DocumentWrite =
  | { readonly kind: 'merge' | 'replace' | 'update'; readonly path: string; readonly fields: StoredFields }
  | { readonly kind: 'remove'; readonly path: string };

export interface DocumentTransaction {
  /** All reads must come before the first write. */
  read(path: string): Promise<StoredDocument | undefined>;
  /** Runs a query outside the transaction: if its result changes before the commit, there is no retry. */
  find(query: DocumentQuery): Promise<readonly StoredDocument[]>;
  apply(write: DocumentWrite): void;
}

export type Unsubscribe = () => void;
