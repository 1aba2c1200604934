import type { FirebaseOptions } from 'firebase/app';
import type { FirestoreSettings } from 'firebase/firestore';

export interface ProjectConnection {
  readonly options: FirebaseOptions;
  /** Set when the project is served by the local backend instead of the hosted one. */
  readonly localBackend?: {
    readonly host: string;
    readonly port: number;
    /** Where copies of documents are kept, when not on the device. */
    readonly copies?: FirestoreSettings['localCache'];
    /** For how many milliseconds a refusal may come from rows that the server still has to add, when not for as long as usual. */
    readonly rowsTake?: number;
  };
}
