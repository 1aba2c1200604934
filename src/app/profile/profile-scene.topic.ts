import { computed, effect, inject, linkedSignal, untracked } from '@angular/core';

import { CurrentUserService } from '../core/session/current-user.service';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { GlobalAdminAccessService } from '../core/rights/global-admin-access.service';
import { initialsOf } from '../core/names/initials';
import { withoutAtSigns } from '../core/names/text-keys';
import { LeagueContextService } from '../core/selection/league-context.service';
import { SeasonContextService } from '../domain/seasons/season-context.service';
import { exactLanguage } from '../i18n/page-language';
import { PlayerUiTextService } from '../i18n/player-ui-text.service';
import { shortAccountId } from './profile.rules';

export type ProfileSceneTopic = ReturnType<typeof profileSceneTopic>;

/** The user, their league and the texts of the page. */
export function profileSceneTopic() {
  const users = inject(CurrentUserService);
  const { currentUser } = users;
  const { availableLeagues, selectedLeague } = inject(LeagueContextService);
  const seasons = inject(SeasonContextService);
  const access = inject(GlobalAdminAccessService);
  const uiTexts = inject(PlayerUiTextService);
  const isConfigured = inject(FirebaseAuthService).isConfigured();

  // Each change replaces the profile object, so compare users by id.
  const userId = computed(() => currentUser()?.id);
  /** Returns a signal that resets when the user changes, because Ionic can keep the page alive. */
  const perUser = <T>(start: () => T) => linkedSignal({ source: userId, computation: () => untracked(start) });
  effect(() => {
    if (userId()) void untracked(() => users.refreshCurrentUserProfileFromFirestore());
  });

  const texts = computed(() => uiTexts.getProfileTexts(currentUser()?.language || selectedLeague()?.defaultLanguage));
  const activeSeason = computed(() => {
    const league = selectedLeague();
    return (league && seasons.getActiveSeasonForLeague(league.id)) || null;
  });

  const playerNameLabel = computed(() => currentUser()?.name.trim() || texts().fallbackPlayerName);

  return {
    isConfigured,
    currentUser,
    userId,
    perUser,
    availableLeagues,
    selectedLeague,
    activeSeason,
    texts,
    editableLanguage: computed(() => exactLanguage(currentUser()?.language)),
    canOpenAdmin: access.isLeagueAdmin,
    playerNameLabel,
    playerInitials: computed(() => initialsOf(playerNameLabel(), 'P')),
    playerNicknameBadgeLabel: computed(() => withoutAtSigns(currentUser()?.nickname.trim() ?? '')),
    accountIdLabel: computed(() => shortAccountId(userId() ?? '')),
    accountStatusLabel: computed(() => (isConfigured ? texts().accountReadyLabel : texts().accountLocalLabel)),
  };
}
