import type { FirebaseOptions } from 'firebase/app';

export interface ProjectConnection {
  readonly options: FirebaseOptions;
  /** Set when the project is served by the local backend instead of the hosted one. */
  readonly localBackend?: {
    readonly host: string;
    readonly port: number;
    /** For how many milliseconds a refusal may come from rows that the server still has to add, when not for as long as usual. */
    readonly rowsTake?: number;
  };
}
