import { safeLocalStorage } from '../tools/storage';

/** Stores the id of the selected club or league for the next start. */
export class StoredChoice {
  /** The user's own choice while it is closed, and the one that the app has selected instead. */
  private closed: { readonly id: string | undefined; readonly instead: string | undefined } | undefined;

  constructor(private readonly key: string) {}

  readonly read = (): string | undefined => safeLocalStorage.read(this.key)?.trim();

  store(id: string | undefined): void {
    if (id !== this.closed?.instead) this.closed = undefined;
    safeLocalStorage.write(this.key, this.closed ? this.closed.id : id);
  }

  /** Stores a closed choice. The next start opens it, unless the user has chosen another by then. */
  storeClosed(id: string | undefined, instead: string | undefined): void {
    this.closed = { id, instead };
    safeLocalStorage.write(this.key, id);
  }
}
