import { inject } from '@angular/core';

import { MatchRequestsService } from '../../../domain/match-workflow/requests/match-requests.service';

export interface Approvals {
  readonly approvals: number;
  readonly required: number;
}

/** How many of the other players have approved a submitted result in the match's channel. */
export function injectResultApprovals() {
  const requests = inject(MatchRequestsService);
  return ({ matchId: id, divisionId }: { matchId: string; divisionId: string }): Approvals | undefined => {
    const { result } = requests.of({ id, divisionId });
    return result && { approvals: result.approvers.length, required: result.required };
  };
}
