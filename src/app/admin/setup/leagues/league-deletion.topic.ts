import { computed, inject, signal } from '@angular/core';

import { judgeFailure } from '../../../core/connection/failure.rules';
import { oneAtATime } from '../../../core/connection/one-at-a-time';
import { injectDataService } from '../../../core/data/lazy-data-service';
import type { League } from '../../../core/data/leagues/league.record';
import type { LeagueDeletion } from '../../../core/data/leagues/league-functions';
import { AppLanguageService } from '../../../core/language/app-language.service';
import { FirebaseAuthService } from '../../../core/session/firebase-auth.service';
import { ChatService } from '../../../domain/chat/chat.service';
import { LeagueDataSyncService } from '../../../domain/league-sync/league-data-sync.service';
import { KeptInputService } from '../../../core/session/kept-input';
import { refusalText } from '../../shared/refusal-text';
import { AppDataCleanupService } from './app-data-cleanup.service';
import type { LeagueRowsTopic } from './league-rows.topic';
import { leaguesTexts } from './leagues.texts';
import { isConfirmedBy } from '../season/season-reset.topic';
import { deletionRefusals, leagueDeleted, onlyLeagueGoes } from '../setup.texts';

export function leagueDeletionTopic(rows: LeagueRowsTopic, lastLeagueGone: () => void) {
  const chat = inject(ChatService);
  const leagueData = inject(LeagueDataSyncService);
  const cleanup = inject(AppDataCleanupService);
  const keptInputs = inject(KeptInputService);
  const isConfigured = inject(FirebaseAuthService).isConfigured();
  const data = injectDataService();
  const { language } = inject(AppLanguageService);
  const texts = () => leaguesTexts[language()];

  const pendingDeleteLeague = signal<League | null>(null);
  const isLast = (leagueId: string): boolean => rows.availableLeagues().every(({ id }) => id === leagueId);
  const typed = signal('');
  const isConfirmed = computed(() => isConfirmedBy('APAGAR', typed()));
  const deleting = signal<ReadonlySet<string>>(new Set());
  const isDeletingLeague = (leagueId: string): boolean => deleting().has(leagueId);

  function close(): void {
    pendingDeleteLeague.set(null);
    typed.set('');
  }

  /** Deletes the league. Returns the counts, or undefined if it was already deleted or still is being deleted. */
  async function remove(leagueId: string): Promise<LeagueDeletion | undefined> {
    try {
      const deleted = await (await data()).deleteLeagueCascade(leagueId);
      return deleted.isClearing ? undefined : deleted;
    } catch (failure) {
      // An earlier attempt has succeeded although its response got lost, or another admin has deleted the league.
      if (judgeFailure(failure).kind !== 'gone') throw failure;
      return undefined;
    }
  }

  async function confirmDeleteSetupLeague(): Promise<void> {
    const league = pendingDeleteLeague();
    if (!league || isDeletingLeague(league.id)) return;
    if (!isConfirmed()) {
      return rows.showResult({ message: rows.message() ?? undefined, error: texts().deletionOpen });
    }
    deleting.update((ids) => new Set([...ids, league.id]));
    const message = await oneAtATime(rows.showError).run(
      async () => {
        chat.stopRealtimeChatForLeague(league.id);
        const deleted = await remove(league.id);
        const { removedLocalStorageKeys } = cleanup.clearLocalDevelopmentState(league.id);
        keptInputs.forget(league.id);
        leagueData.markLeagueStale(league.id);
        const summary = isConfigured
          ? deleted && texts().deleted(deleted, removedLocalStorageKeys)
          : texts().removedHere(removedLocalStorageKeys);
        return summary ?? leagueDeleted[language()];
      },
      (failure) => refusalText(failure, { ...deletionRefusals[language()], other: texts().notDeleted }),
    );
    deleting.update((ids) => new Set([...ids].filter((id) => id !== league.id)));
    if (!message) return;
    rows.showResult({ message });
    close();
    if (isLast(league.id)) lastLeagueGone();
  }

  return {
    pendingDeleteLeague: pendingDeleteLeague.asReadonly(),
    typed,
    isConfirmed,
    consequences: computed(() => {
      const league = pendingDeleteLeague();
      return league && isLast(league.id) ? onlyLeagueGoes[language()] : '';
    }),
    isDeletingLeague,
    requestDeleteSetupLeague: (league: League) => {
      if (isDeletingLeague(league.id)) return;
      typed.set('');
      rows.showResult();
      pendingDeleteLeague.set(league);
    },
    cancelDeleteSetupLeague: () => {
      if (!isDeletingLeague(pendingDeleteLeague()?.id ?? '')) close();
    },
    confirmDeleteSetupLeague,
  };
}
