import { inject } from '@angular/core';

import type { Penalty } from '../../core/data/competition/penalty.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { RecordsByKey } from '../../core/data/loaded/records-by-key';
import { penaltyEdits } from './penalty-edits';

/** Loads the points that admins add or deduct by hand. `edits` has the changes that are not saved yet. */
export function divisionPenalties() {
  const backend = inject(FirebaseReadService);
  const stored = new RecordsByKey<Penalty>('ajustes', ({ divisionId }) => divisionId, backend.followPenalties);
  const edits = penaltyEdits(stored);

  return {
    edits,
    getPenaltyForPlayer: (divisionId: string, playerId: string): number => edits.penaltyOf(divisionId, playerId).value,
    answerForDivision: stored.answerOf,
    getSourceForDivision: stored.sourceOf,
    getErrorForDivision: stored.errorOf,
    async refreshDivisionPenalties(divisionId: string): Promise<void> {
      await stored.load(divisionId);
    },
    clearDivisionPenaltyState(divisionId: string): void {
      edits.forget(divisionId);
    },
  };
}
