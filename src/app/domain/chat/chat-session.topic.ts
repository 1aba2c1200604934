import { inject } from '@angular/core';

import { ClubContextService } from '../../core/selection/club-context.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { DocumentStore } from '../../core/data/document-store';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { SupportSessionService } from '../../core/session/support-session.service';

export type ChatSessionTopic = ReturnType<typeof chatSessionTopic>;

/** The user of the chat, and roles that apply to all channels. */
export function chatSessionTopic() {
  const currentUser = inject(CurrentUserService).currentUser;
  const selectedClub = inject(ClubContextService).selectedClub;
  const selectedLeague = inject(LeagueContextService).selectedLeague;
  const isLeagueAdmin = inject(GlobalAdminAccessService).isLeagueAdmin;
  const support = inject(SupportSessionService);
  const { visitorId } = inject(DocumentStore);

  return {
    currentUser,
    userId: (): string => currentUser()?.id.trim() ?? visitorId ?? '',
    /** Whether the user is a platform admin with a support session for the selected club. */
    isSupport(): boolean {
      const clubId = selectedClub()?.id;
      return !!clubId && support.isActiveForClub(clubId);
    },
    /** Whether the user is an admin of the selected league, and this is one of its own channels. */
    runsChannel: (channelId: string): boolean =>
      isLeagueAdmin() && channelId.startsWith(`${selectedLeague()?.id ?? ''}__`),
    /** Whether the user is an admin of the selected club, and so may manage all channels of its leagues. */
    runsClub: (): boolean => ['club_owner', 'club_admin'].includes(selectedClub()?.currentUserRole ?? ''),
  };
}
