import { inject } from '@angular/core';

import { MatchRequestsService } from '../../../domain/match-workflow/requests/match-requests.service';

export interface Approvals {
  readonly approvals: number;
  readonly required: number;
}

/**
 * Returns a function that counts the other players' approvals of a submitted result. Undefined without such a result.
 */
export function injectResultApprovals() {
  const requests = inject(MatchRequestsService);
  return ({ matchId: id, divisionId }: { matchId: string; divisionId: string }): Approvals | undefined => {
    const { result } = requests.of({ id, divisionId });
    return result && { approvals: result.approvers.length, required: result.required };
  };
}
