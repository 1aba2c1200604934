import type { FirebaseOptions } from 'firebase/app';

export interface ProjectConnection {
  readonly options: FirebaseOptions;
  /** Set if the local backend serves the project. */
  readonly localBackend?: {
    readonly host: string;
    readonly port: number;
    /** How long (in ms) a refusal may be caused by rows that the server still has to write. Replaces the default. */
    readonly rowsTake?: number;
  };
}
