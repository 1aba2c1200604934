import { inject } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { LiveContextService } from '../../core/start/live-context';
import { clubIsGone } from './support-entry.texts';

/** The club of a support session, as the only one of the app. It is not stored on the device. */
export function supportedClub() {
  const live = inject(LiveContextService);
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const { translate } = inject(AppLanguageService);

  async function open(): Promise<void> {
    const access = await live.whenRead();
    if (access.clubs.length === 0) throw new Error(clubIsGone(translate));
  }

  function clearPersistedAppContext(): void {
    clubs.clear();
    leagues.clearSelectedLeague();
  }

  return { open, clearPersistedAppContext };
}
