import { inject, type Signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import type { AppLanguage } from '../../core/language/app-language';
import { AppLanguageService } from '../../core/language/app-language.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { showsLastVisit } from '../../core/start/last-visit';
import type { AdminDashboardContext } from '../shared/admin-dashboard-context';
import { injectSectionLanguage } from '../shared/section-language';

/** What every topic of the section works with: the dashboard, the language, and one place for how things went. */
export interface PlayersHost {
  readonly context: Signal<AdminDashboardContext>;
  /** Of the section's own words. */
  readonly language: Signal<AppLanguage>;
  /** Of the captions around them, as in the rest of the dashboard. */
  readonly appLanguage: Signal<AppLanguage>;
  /** Without a backend there is nothing to read or to write. */
  readonly isConfigured: boolean;
  /** One operation at a time, whichever topic runs it. */
  readonly isSaving: () => boolean;
  /** Also until it is known how things stand now. Moves don't wait for it: what is stored judges them. */
  readonly mustWait: () => boolean;
  /** Rows of the lists have just moved: a tap may have been meant for another one. */
  readonly areRowsMoving: () => boolean;
  readonly setMessage: (message: string) => void;
  readonly setError: (error: string) => void;
  readonly clearMessages: () => void;
  /** Answers whether the user may go on; if not, says so. */
  readonly allows: (isAllowed: boolean) => boolean;
  /** Runs `work` and tells its answer, or why it failed. Answers whether it succeeded. */
  readonly save: (work: () => Promise<string>, tell: (failure: unknown) => string) => Promise<boolean>;
}

/** Why something failed, in words for people; `fallback` where nothing is known about it. */
export const failureWords =
  (fallback: () => string) =>
  (failure: unknown): string =>
    failureText(failure, fallback());

export function playersHost(context: Signal<AdminDashboardContext>): PlayersHost {
  const tell = (message: string | null, error: string | null) => {
    context().playerMoveMessageSignal.set(message);
    context().playerMoveErrorSignal.set(error);
  };
  const isSaving = () => context().playerMoveSaving();

  return {
    context,
    language: injectSectionLanguage(),
    appLanguage: inject(AppLanguageService).language,
    isConfigured: inject(FirebaseAuthService).isConfigured(),
    isSaving,
    mustWait: () => isSaving() || showsLastVisit(),
    areRowsMoving: () => false,
    setMessage: (message) => tell(message, null),
    setError: (error) => context().playerMoveErrorSignal.set(error),
    clearMessages: () => tell(null, null),

    allows(isAllowed) {
      if (!isAllowed) context().playerMoveErrorSignal.set(context().getAdminSectionAccessDeniedMessage());
      return isAllowed;
    },

    async save(work, tellFailure) {
      if (isSaving()) return false;
      context().playerMoveSavingSignal.set(true);
      tell(null, null);
      try {
        tell(await work(), null);
        return true;
      } catch (failure) {
        tell(null, tellFailure(failure));
        return false;
      } finally {
        context().playerMoveSavingSignal.set(false);
      }
    },
  };
}
