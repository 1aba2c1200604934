import { computed, inject, type Signal } from '@angular/core';

import type { AppLanguage } from '../../core/language/app-language';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { pageLanguage } from '../../i18n/page-language';

/**
 * Language of the players, matches and chat sections: the user's, else the league's. The frame and most other sections
 * use the app's language.
 */
export function injectSectionLanguage(): Signal<AppLanguage> {
  const { currentUser } = inject(CurrentUserService);
  const { selectedLeague } = inject(LeagueContextService);
  return computed(() => pageLanguage(currentUser()?.language, selectedLeague()?.defaultLanguage));
}
