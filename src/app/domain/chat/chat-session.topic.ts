import { inject } from '@angular/core';

import { ClubContextService } from '../../core/selection/club-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { DocumentStore } from '../../core/data/document-store';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { SupportSessionService } from '../../core/session/support-session.service';

export type ChatSessionTopic = ReturnType<typeof chatSessionTopic>;

/** For whom the chat is loaded, and in which of its modes. */
export function chatSessionTopic() {
  const currentUser = inject(CurrentUserService).currentUser;
  const selectedClub = inject(ClubContextService).selectedClub;
  const support = inject(SupportSessionService);
  const auth = inject(FirebaseAuthService);
  const { visitorId } = inject(DocumentStore);
  let turn = 0;

  return {
    currentUser,
    userId: (): string => currentUser()?.id.trim() ?? visitorId ?? '',
    /** The account may have left while its profile still shows. */
    isStillHere: (userId: string | undefined): boolean =>
      visitorId !== undefined || auth.getCurrentFirebaseUser()?.uid === userId,
    /** A platform admin reads along in the selected club. */
    isSupport(): boolean {
      const clubId = selectedClub()?.id;
      return !!clubId && support.isActiveForClub(clubId);
    },
    /** Whoever runs the selected club runs every channel of its leagues. */
    runsClub: (): boolean => ['club_owner', 'club_admin'].includes(selectedClub()?.currentUserRole ?? ''),
    /** Tells later whether the same user is still there: an answer for an earlier one is dropped. */
    watch(): () => boolean {
      const begun = turn;
      return () => turn === begun;
    },
    reset(): void {
      turn++;
    },
  };
}
