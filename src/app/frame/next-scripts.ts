import { inject } from '@angular/core';
import { Router } from '@angular/router';

import { whenOpen } from '../core/start/when-open';
import { fetchLater } from '../core/tools/fetch-later';
import { pages } from './pages';

/**
 * Loads the scripts that the user is likely to need next. The pages and dialogs then open faster. They also open without a
 * connection, and after a new release has removed the scripts from the server.
 */
export async function fetchNextScripts(canAccessAdmin: () => boolean): Promise<void> {
  await whenOpen(inject(Router));
  await fetchLater(
    () => import('./refusals'),
    pages.home,
    () => import('../league/home/match-details-dialog.component'),
    () => import('../domain/match-workflow/messages/match-workflow'),
    pages.league,
    () => import('../league/match-detail/match-detail.page'),
    pages.chats,
    () => import('../chat/chats/match-actions/match-dialogs.component'),
    () => import('../chat/chats/friendly/friendly-match-dialogs.component'),
    pages.profile,
    pages.aulas,
    () => import('../auth/login/login.page'),
    () => import('../auth/login/post-login'),
    () => import('./inbox/notification-panel.component'),
    () => import('../league/home/open-games/open-games-modal.component'),
    () => import('../shared/friendly-match/friendly-match-create-modal.component'),
    async () =>
      canAccessAdmin() &&
      Promise.all([
        pages.admin(),
        import('../admin/overview/admin-overview-section.component'),
        import('../admin/admin-dashboard/club-details-dialog.component'),
      ]),
  );
}
