import type { FirebaseOptions } from 'firebase/app';

export interface ProjectConnection {
  readonly options: FirebaseOptions;
  /** Set when the project is served by the local backend instead of the hosted one. */
  readonly localBackend?: { readonly host: string; readonly port: number };
}
