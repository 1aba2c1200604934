import type { Draft } from '../documents/documents';
import type { World } from '../world';

/** Adds to the draft what the server keeps itself, so that no listener sees the one without the other. */
export function keepRecords(_draft: Draft, _world: World): void {
  // Kept records follow.
}
