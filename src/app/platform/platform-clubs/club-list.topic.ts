import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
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
  const error = signal<string | null>(null);
  const feedback = signal<string | null>(null);
  let asked = 0;

  const countOf = (status: PlatformClubSummary['status']) =>
    computed(() => clubs().filter((club) => club.status === status).length);

  function clearNotices(): void {
    error.set(null);
    feedback.set(null);
  }

  const explained = (fallback: string) => (failure: unknown) => getErrorMessage(failure, fallback, translate);

  async function loadClubs(): Promise<void> {
    const question = ++asked;
    loading.set(true);
    error.set(null);
    try {
      const found = await platform.listClubs();
      if (question === asked) clubs.set(found);
    } catch (failure) {
      if (question === asked) error.set(explained(texts.loadFailed())(failure));
    } finally {
      if (question === asked) loading.set(false);
    }
  }

  const { busy: saving, run } = oneAtATime(error);
  /** Runs one change at a time. Its dialog keeps the typed text until the server has accepted the change. */
  const save = (change: () => Promise<void>, failed: string): Promise<boolean> =>
    run(async () => {
      await change();
      await loadClubs();
    }, explained(failed));

  return {
    clubs: clubs.asReadonly(),
    loading: loading.asReadonly(),
    saving,
    feedback: feedback.asReadonly(),
    activeClubCount: countOf('active'),
    suspendedClubCount: countOf('suspended'),
    texts,
    clearNotices,
    clearError: () => error.set(null),
    tell: (text: string) => feedback.set(text),
    error,
    explained,
    loadClubs,
    save,
  };
}
