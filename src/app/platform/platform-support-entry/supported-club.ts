import { inject } from '@angular/core';

import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { AppLanguageService } from '../../core/language/app-language.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { clubIsGone, type SupportEntryStage } from './support-entry.texts';

/** Makes the club of a support session the only one of the app, without storing it on the device. */
export function supportedClub() {
  const read = inject(FirebaseReadService);
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const { translate } = inject(AppLanguageService);

  async function open(clubId: string, reach: (stage: SupportEntryStage) => void): Promise<void> {
    reach('load-club');
    const club = await read.getClubAccountById(clubId);
    if (!club) throw new Error(clubIsGone(translate));
    reach('load-leagues');
    const found = await read.getLeaguesForClub(clubId);
    leagues.context.take({
      clubs: [{ ...club, active: true, status: 'active', currentUserRole: 'club_owner' }],
      leagues: found,
    });
  }

  function clearPersistedAppContext(): void {
    clubs.clear();
    leagues.clearSelectedLeague();
  }

  return { open, clearPersistedAppContext };
}
