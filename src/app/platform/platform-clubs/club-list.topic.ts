import { computed, inject, signal } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { PlatformAdminService, type PlatformClubSummary } from '../../core/rights/platform-admin.service';
import { getErrorMessage } from '../shared/platform-failure.rules';
import { clubTexts } from './clubs.texts';

export type ClubListTopic = ReturnType<typeof clubListTopic>;

/** The clubs as the server last returned them, with the page's success and error messages. */
export function clubListTopic() {
  const platform = inject(PlatformAdminService);
  const { translate } = inject(AppLanguageService);
  const texts = clubTexts(translate);
  const clubs = signal<readonly PlatformClubSummary[]>([]);
  const loading = signal(true);
  const saving = signal(false);
  const error = signal<string | null>(null);
  const feedback = signal<string | null>(null);
  let asked = 0;

  const countOf = (status: PlatformClubSummary['status']) =>
    computed(() => clubs().filter((club) => club.status === status).length);

  function clearNotices(): void {
    error.set(null);
    feedback.set(null);
  }

  const fail = (failure: unknown, fallback: string): void => error.set(getErrorMessage(failure, fallback, translate));

  async function loadClubs(): Promise<void> {
    const question = ++asked;
    loading.set(true);
    error.set(null);
    try {
      const found = await platform.listClubs();
      if (question === asked) clubs.set(found);
    } catch (failure) {
      if (question === asked) fail(failure, texts.loadFailed());
    } finally {
      if (question === asked) loading.set(false);
    }
  }

  /** Runs one change at a time. Its dialog keeps the typed text until the server has accepted the change. */
  async function save(change: () => Promise<void>, fallback: string): Promise<void> {
    if (saving()) return;
    saving.set(true);
    error.set(null);
    try {
      await change();
      await loadClubs();
    } catch (failure) {
      fail(failure, fallback);
    } finally {
      saving.set(false);
    }
  }

  return {
    clubs: clubs.asReadonly(),
    loading: loading.asReadonly(),
    saving: saving.asReadonly(),
    error: error.asReadonly(),
    feedback: feedback.asReadonly(),
    activeClubCount: countOf('active'),
    suspendedClubCount: countOf('suspended'),
    texts,
    clearNotices,
    clearError: () => error.set(null),
    tell: (text: string) => feedback.set(text),
    fail,
    loadClubs,
    save,
  };
}
