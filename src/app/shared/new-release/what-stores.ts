import { ignoreFailures } from '../../core/tools/fetch-later';

/** After a release nothing loads any more. Whoever is in the middle of something can still store it. */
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
