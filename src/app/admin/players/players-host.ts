import { computed, inject } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import { oneAtATime, type Explanation } from '../../core/connection/one-at-a-time';
import { countSubstitutes } from '../../core/data/competition/taken-places.rules';
import { injectClubLeagues, injectLeagueName } from '../../core/selection/club-leagues';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { showsLastVisit } from '../../core/start/last-visit';
import { DivisionService } from '../../domain/divisions/division.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import { ActionMessagesService } from '../shared/action-messages.service';
import { DashboardRightsService } from '../shared/dashboard-rights.service';
import { injectSectionLanguage } from '../shared/section-language';
import type { ClubDataTopic } from './club/club-data.topic';
import { playerLabels } from './player-labels.texts';

/** Returns a function that describes a failure to the user. It returns `fallback` if the cause is unknown. */
export const failureWords =
  (fallback: () => string) =>
  (failure: unknown): string =>
    failureText(failure, fallback());

export type PlayersHost = ReturnType<typeof playersHost>;

/** Shared by all topics of the section: the league and its season, the user's rights, the language, the messages. */
export function playersHost(club: ClubDataTopic) {
  const { selectedLeague } = inject(LeagueContextService);
  const availableLeagues = injectClubLeagues();
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const language = injectSectionLanguage();
  const messages = inject(ActionMessagesService);
  const { saving, message, error, showResult, showAccessDenied } = messages;
  const { run } = oneAtATime(messages.showError);
  const activeSeason = computed(() => seasons.getActiveSeasonForLeague(selectedLeague()?.id ?? ''));

  return {
    selectedLeague,
    availableLeagues,
    /** Phones show this name nowhere else. */
    leagueName: injectLeagueName(),
    activeSeason,
    /** How many substitutes can play in the active season. Undefined until they are loaded. */
    substituteCount: computed(() =>
      club.status() === 'ready' ? countSubstitutes(club.places(), activeSeason()?.id ?? '') : undefined,
    ),
    seasonDivisions: computed(() => divisions.getDivisionsForSeason(activeSeason()?.id ?? '')),
    rights: inject(DashboardRightsService),
    language,
    labels: computed(() => playerLabels[language()]),
    isConfigured: inject(FirebaseAuthService).isConfigured(),

    /** Whether a topic of the section is saving. Only one can save at a time. */
    isSaving: saving.asReadonly(),
    /**
     * True while saving, while only cached data is shown, and until the places of all players are loaded. Players can be
     * moved even then, because a move checks the stored data.
     */
    mustWait: (): boolean => saving() || showsLastVisit() || club.status() === 'loading',
    areRowsMoving: club.areRowsMoving,

    message: message.asReadonly(),
    error: error.asReadonly(),
    setMessage: (text: string): void => showResult({ message: text }),
    setError: (text: string): void => error.set(text),
    clearMessages: (): void => showResult(),

    /** Returns `isAllowed`. Shows an error if it is false. */
    allows(isAllowed: boolean): boolean {
      if (!isAllowed) showAccessDenied();
      return isAllowed;
    },

    /** Runs `work` and shows the message that it returns, or the error. Returns whether it succeeded. */
    async save(work: () => Promise<string>, failed: Explanation): Promise<boolean> {
      if (saving()) return false;
      saving.set(true);
      const isDone = await run(async () => showResult({ message: await work() }), failed);
      saving.set(false);
      return isDone;
    },
  };
}
