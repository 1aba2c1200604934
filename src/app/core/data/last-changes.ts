import { anew, type ChangeMark } from '../names/change-marks.rules';
import type { StoredDocument, StoredFields, Unsubscribe } from './document';
import { rememberedAnswers } from './remembered-answers';

type Follow = (
  path: string,
  found: (document: StoredDocument | undefined, fromCache: boolean) => void,
  failed: () => void,
) => Unsubscribe;

/** Nobody waits longer for what only spares questions. */
const patience = 3000;

/** What the backend last said of one league or club; nothing for whoever may not know. */
class Row {
  private fields: StoredFields | undefined;
  private isConfirmed = false;
  private settle = (): void => undefined;
  readonly whenSettled = new Promise<void>((resolve) => (this.settle = resolve));
  readonly followers = new Set<() => void>();

  constructor() {
    void rememberedAnswers.whenClosed().then(() => setTimeout(this.settle, patience));
  }

  hear(fields: StoredFields, fromCache: boolean): void {
    const isNews = !fromCache && (!this.isConfirmed || JSON.stringify(fields) !== JSON.stringify(this.fields));
    this.isConfirmed = !fromCache;
    if (!fromCache) this.fields = fields;
    if (!fromCache || !navigator.onLine) this.settle();
    if (isNews) for (const tell of this.followers) tell();
  }

  close(): void {
    this.fields = undefined;
    this.settle();
    for (const tell of this.followers) tell();
  }

  mark(name: string): string | undefined {
    return this.fields && `${this.fields[anew] ?? ''} ${this.fields[name] ?? ''}`;
  }
}

function textIn(rows: readonly Row[], marks: readonly ChangeMark[]): string | undefined {
  const texts = marks.map(({ name }, index) => rows[index]?.mark(name));
  return texts.length === 0 || texts.includes(undefined) ? undefined : texts.join();
}

/** Knows when something has last changed in the leagues and clubs that are asked for. */
export class LastChanges {
  private readonly rows = new Map<string, Row>();

  constructor(private readonly followDocument: Follow) {}

  /** Undefined where one of them is not known, or not yet. */
  async textOf(marks: readonly ChangeMark[], isWorthWaiting: boolean): Promise<string | undefined> {
    const rows = marks.map(({ home }) => this.rowOf(home));
    if (isWorthWaiting) await Promise.all(rows.map(({ whenSettled }) => whenSettled));
    return textIn(rows, marks);
  }

  /**
   * Calls `changed` as soon as all of them are known, and whenever one of them is another than before. Where that fails
   * it is called again once the backend can be heard.
   */
  watch(marks: readonly ChangeMark[], changed: () => Promise<void>): Unsubscribe {
    const rows = marks.map(({ home }) => this.rowOf(home));
    let last: string | undefined;
    const look = () => {
      const text = textIn(rows, marks);
      if (text === undefined || text === last) return;
      last = text;
      changed().catch(() => (last = undefined));
    };
    for (const { followers } of rows) followers.add(look);
    look();
    return () => rows.forEach(({ followers }) => followers.delete(look));
  }

  /** Calls `changed` once, as soon as they are no longer as `textOf` has told. */
  after(text: string, marks: readonly ChangeMark[], changed: () => void): Unsubscribe {
    const rows = marks.map(({ home }) => this.rowOf(home));
    const stop = () => rows.forEach(({ followers }) => followers.delete(look));
    const look = () => {
      const now = textIn(rows, marks);
      if (now === undefined || now === text) return;
      stop();
      changed();
    };
    for (const { followers } of rows) followers.add(look);
    look();
    return stop;
  }

  /** Tells that there may be news; `unknown` ends it, where nobody can tell. */
  follow({ home, name }: ChangeMark, changed: () => void, unknown: () => void): Unsubscribe {
    const row = this.rowOf(home);
    const stop = () => row.followers.delete(tell);
    const tell = () => {
      if (row.mark(name) !== undefined) return changed();
      stop();
      unknown();
    };
    let isWanted = true;
    void row.whenSettled.then(() => {
      if (!isWanted) return;
      row.followers.add(tell);
      tell();
    });
    return () => {
      isWanted = false;
      stop();
    };
  }

  private rowOf(home: string): Row {
    const known = this.rows.get(home);
    if (known) return known;
    const row = new Row();
    this.rows.set(home, row);
    this.followDocument(
      `lastChanges/${home}`,
      (document, fromCache) => row.hear(document?.fields ?? {}, fromCache),
      () => {
        this.rows.delete(home);
        row.close();
      },
    );
    return row;
  }
}
