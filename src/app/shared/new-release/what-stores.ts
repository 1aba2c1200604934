import { ignoreFailures } from '../../core/tools/fetch-later';

/** Loads the scripts for saving in advance: after a release, they can't be loaded any more. */
export function fetchWhatStores(): void {
  ignoreFailures([
    import('../../core/data/firebase-data.service'),
    import('firebase/functions'),
    import('../../core/files/firebase-storage.service'),
    import('../../core/files/stored-files'),
    import('../../core/files/redraw-in-background'),
    import('../layers/question.component'),
  ]);
}
