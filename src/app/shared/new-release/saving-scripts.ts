import { ignoreFailures } from '../../core/tools/fetch-later';

/** Loads in advance the scripts that saving needs. After a release, the server no longer has them. */
export function fetchSavingScripts(): void {
  // Some browsers never request a failed script again.
  if (!navigator.onLine) return;
  ignoreFailures([
    import('../../core/data/firebase-data.service'),
    import('firebase/functions'),
    import('../../core/files/firebase-storage.service'),
    import('../../core/files/stored-files'),
    import('../../core/files/redraw-in-background'),
    import('../layers/question.component'),
  ]);
}
