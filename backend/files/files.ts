export interface StoredFile {
  readonly path: string;
  readonly bytes: Uint8Array;
  readonly contentType: string;
  readonly cacheControl: string;
  readonly metadata: Readonly<Record<string, string>>;
  /** Part of the download address: who has the address may read the file without signing in. */
  readonly downloadToken: string;
}

export class Files {
  private readonly stored = new Map<string, StoredFile>();

  get(path: string): StoredFile | undefined {
    return this.stored.get(path);
  }

  put(file: StoredFile): void {
    this.stored.set(file.path, file);
  }

  remove(path: string): boolean {
    return this.stored.delete(path);
  }
}
