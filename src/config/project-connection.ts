import type { FirebaseOptions } from 'firebase/app';

export interface ProjectConnection {
  readonly options: FirebaseOptions;
  /** Set if a backend on this machine serves the project. */
  readonly localBackend?: {
    readonly host: string;
    /** The local backend has one port for everything, the Firebase emulators have one each. */
    readonly ports: Readonly<Record<'auth' | 'firestore' | 'functions' | 'storage', number>>;
    /** How long (in ms) a refusal may be caused by rows that the server still has to write. Replaces the default. */
    readonly rowsTake?: number;
  };
}
