import { isKept, type EmptiedFolder } from '../removals/removals';

export interface FileDetails {
  readonly path: string;
  readonly contentType: string;
  readonly cacheControl: string;
  readonly metadata: Readonly<Record<string, string>>;
}

export interface StoredFile extends FileDetails {
  readonly bytes: Uint8Array;
  /** Part of the download URL, which works without a sign-in. */
  readonly downloadToken: string;
  readonly storedAt: Date;
}

export interface Upload {
  readonly details: FileDetails;
  readonly size: number;
  readonly pieces: Uint8Array[];
  received: number;
  isStored: boolean;
  /** The last request of this upload. The client has given up the earlier ones. */
  request?: unknown;
}

export class Files {
  readonly uploads = new Map<string, Upload>();
  private readonly stored = new Map<string, StoredFile>();

  get(path: string): StoredFile | undefined {
    return this.stored.get(path);
  }

  all(): StoredFile[] {
    return [...this.stored.values()];
  }

  put(file: StoredFile): void {
    this.stored.set(file.path, file);
  }

  remove(path: string): boolean {
    return this.stored.delete(path);
  }

  removeFolder(emptied: EmptiedFolder): void {
    for (const path of this.stored.keys()) {
      const isInside = path === emptied.folder || path.startsWith(`${emptied.folder}/`);
      if (isInside && !isKept(path, emptied)) this.stored.delete(path);
    }
  }
}
