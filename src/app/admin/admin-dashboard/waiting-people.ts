import { computed, effect, inject, untracked, type Signal } from '@angular/core';

import { ClubJoinRequestService } from '../../core/joining/club-join-request.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { firstScreenStands } from '../../core/tools/first-screen';

/** How many people ask to come into the club, for those who may let them in; asked anew with each section. */
export function waitingPeople(
  clubId: Signal<string>,
  mayDecide: Signal<boolean>,
  section: Signal<string>,
): Signal<number> {
  const joining = inject(ClubJoinRequestService);
  const isConfigured = inject(FirebaseAuthService).isConfigured();
  const pageStands = firstScreenStands();

  effect(() => {
    section();
    const id = clubId();
    if (!id || !mayDecide() || !isConfigured || !pageStands()) return;
    // The section says what went wrong, when somebody opens it.
    untracked(() => joining.listClubJoinRequests(id)).catch(() => undefined);
  });
  return computed(() => (mayDecide() ? (joining.waitingByClub().get(clubId()) ?? 0) : 0));
}
