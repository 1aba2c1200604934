import { computed, inject, signal, type Signal } from '@angular/core';
import { Router } from '@angular/router';

import { writtenStartOf } from '../../../core/data/matches/friendly-match.record';
import { clock } from '../../../core/tools/clock';
import { isOpenGameInPeriod, type HomeOpenGameEntry, type OpenGamesPeriod } from './open-games.rules';

export type OpenGamesTopic = ReturnType<typeof openGamesTopic>;

export function openGamesTopic(accessibleOpenGames: Signal<readonly HomeOpenGameEntry[]>) {
  const router = inject(Router);
  const openGamesModalOpen = signal(false);
  const openGamesPeriod = signal<OpenGamesPeriod>('today');

  const closeOpenGamesModal = (): void => openGamesModalOpen.set(false);

  return {
    openGamesModalOpen: openGamesModalOpen.asReadonly(),
    openGamesPeriod: openGamesPeriod.asReadonly(),
    filteredOpenGames: computed(() =>
      accessibleOpenGames().filter(({ match }) =>
        isOpenGameInPeriod(writtenStartOf(match), openGamesPeriod(), clock.now()),
      ),
    ),
    openOpenGamesModal(): void {
      openGamesPeriod.set('today');
      openGamesModalOpen.set(true);
    },
    selectOpenGamesPeriod: (period: OpenGamesPeriod): void => openGamesPeriod.set(period),
    closeOpenGamesModal,
    handleOpenGamesModalDismissed: closeOpenGamesModal,
    async openOpenGameChat({ channelId, messageId }: HomeOpenGameEntry): Promise<void> {
      closeOpenGamesModal();
      await router.navigate(['/app/chats'], { queryParams: { channelId, messageId } });
    },
    reset(): void {
      closeOpenGamesModal();
      openGamesPeriod.set('today');
    },
  };
}
