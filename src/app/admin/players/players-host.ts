import { computed, inject, type Signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import type { AppLanguage } from '../../core/language/app-language';
import { AppLanguageService } from '../../core/language/app-language.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { showsLastVisit } from '../../core/start/last-visit';
import type { AdminDashboardContext } from '../shared/admin-dashboard-context';
import { injectSectionLanguage } from '../shared/section-language';

/** Shared by all topics of the section: the dashboard, the languages, and the messages. */
export interface PlayersHost {
  readonly context: Signal<AdminDashboardContext>;
  /** The language of the section's texts. */
  readonly language: Signal<AppLanguage>;
  /** The language of the app, for captions that the whole dashboard shares. */
  readonly appLanguage: Signal<AppLanguage>;
  readonly isConfigured: boolean;
  /** The name of the selected league, or "" if the club has only one. Phones show it nowhere else. */
  readonly leagueName: Signal<string>;
  /** Whether a topic of the section is saving. Only one can save at a time. */
  readonly isSaving: () => boolean;
  /**
   * True while saving, and while only cached data is shown. Players can be moved even then, because a move checks the
   * stored data.
   */
  readonly mustWait: () => boolean;
  /** True just after rows have moved. Buttons are disabled then, because a tap may be meant for another row. */
  readonly areRowsMoving: () => boolean;
  readonly setMessage: (message: string) => void;
  readonly setError: (error: string) => void;
  readonly clearMessages: () => void;
  /** Returns `isAllowed`. Shows an error if it is false. */
  readonly allows: (isAllowed: boolean) => boolean;
  /** Runs `work` and shows the message that it returns, or the error. Returns whether it succeeded. */
  readonly save: (work: () => Promise<string>, errorText: (failure: unknown) => string) => Promise<boolean>;
}

/** Returns a function that describes a failure to the user. It returns `fallback` if the cause is unknown. */
export const failureWords =
  (fallback: () => string) =>
  (failure: unknown): string =>
    failureText(failure, fallback());

export function playersHost(context: Signal<AdminDashboardContext>): PlayersHost {
  const show = (message: string | null, error: string | null) => {
    context().playerMoveMessageSignal.set(message);
    context().playerMoveErrorSignal.set(error);
  };
  const isSaving = () => context().playerMoveSaving();

  return {
    context,
    language: injectSectionLanguage(),
    appLanguage: inject(AppLanguageService).language,
    leagueName: computed(() => {
      const { availableLeagues, selectedLeague } = context();
      return availableLeagues().length > 1 ? (selectedLeague()?.name ?? '') : '';
    }),
    isConfigured: inject(FirebaseAuthService).isConfigured(),
    isSaving,
    mustWait: () => isSaving() || showsLastVisit(),
    areRowsMoving: () => false,
    setMessage: (message) => show(message, null),
    setError: (error) => context().playerMoveErrorSignal.set(error),
    clearMessages: () => show(null, null),

    allows(isAllowed) {
      if (!isAllowed) context().playerMoveErrorSignal.set(context().getAdminSectionAccessDeniedMessage());
      return isAllowed;
    },

    async save(work, errorText) {
      if (isSaving()) return false;
      context().playerMoveSavingSignal.set(true);
      show(null, null);
      try {
        show(await work(), null);
        return true;
      } catch (failure) {
        show(null, errorText(failure));
        return false;
      } finally {
        context().playerMoveSavingSignal.set(false);
      }
    },
  };
}
