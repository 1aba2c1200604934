import { inject } from '@angular/core';

import { mapUserClubAccess } from '../core/data/clubs/club-account.record';
import { collectionNames } from '../core/data/collections';
import { FirebaseReadService } from '../core/data/firebase-read.service';
import { followDocument } from '../core/data/follow-document';
import { rememberedAnswers } from '../core/data/remembered-answers';
import { ClubContextService } from '../core/selection/club-context.service';
import { LeagueContextService } from '../core/selection/league-context.service';
import { SupportSessionService } from '../core/session/support-session.service';
import type { PlayerTopic } from '../shared/player/player.topic';

/**
 * When the platform suspends the open club, or the club disables the person, its pages close at once: the app begins anew
 * with what is left to its user.
 */
export function leaveClosedClub(player: PlayerTopic, loadPage: (address: string) => void): void {
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const support = inject(SupportSessionService);
  const isConfigured = inject(FirebaseReadService).isConfigured();

  followDocument(
    () => {
      const [userId, clubId] = [player.userId(), player.clubId()];
      if (!isConfigured || !userId || !clubId || support.active() || player.isLeagueOnItsWay()) return '';
      return `${collectionNames.userClubAccess}/${userId}/clubs/${clubId}`;
    },
    (stored) => {
      if (!stored || mapUserClubAccess('', '', stored).status === 'active') return;
      rememberedAnswers.forget();
      leagues.clearSelectedLeague();
      clubs.clear();
      loadPage('/app/home');
    },
    'Failed to follow whether the club is open:',
  );
}
