/** What a document holds, exactly as stored: only the record mappers look inside. */
export type StoredFields = Readonly<Record<string, unknown>>;

export interface StoredDocument {
  readonly id: string;
  readonly fields: StoredFields;
}

/** Written in place of a value, the database puts its own time there. */
export const serverTime = Symbol('server time');
/** Written in place of a value, the field disappears. */
export const fieldDeletion = Symbol('field deletion');

export type Filter = readonly [field: string, operator: '==' | 'in' | 'array-contains' | '>' | '<=', value: unknown];
type Order = readonly [field: string, direction: 'asc' | 'desc'];

/** The field name under which a filter compares the document's own id. */
export const documentId = '__name__';

export interface DocumentQuery {
  readonly collection: string;
  readonly where?: readonly Filter[];
  readonly orderBy?: readonly Order[];
  readonly limit?: number;
  /** Path of the document after which the answer goes on; nothing is found once it is gone. */
  readonly after?: string;
}

/** Fields that are `undefined`, at any depth, are left out of what is stored. */
export type DocumentWrite =
  | { readonly kind: 'merge' | 'replace' | 'update'; readonly path: string; readonly fields: StoredFields }
  | { readonly kind: 'remove'; readonly path: string };

export interface DocumentTransaction {
  /** All reads come before the first write. */
  read(path: string): Promise<StoredDocument | undefined>;
  /**
   * As the server has it now. Later changes of what was found go unnoticed, unless they also change a document that was
   * read before.
   */
  find(query: DocumentQuery): Promise<readonly StoredDocument[]>;
  apply(write: DocumentWrite): void;
}

export type Unsubscribe = () => void;
