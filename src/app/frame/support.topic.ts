import { effect, inject, signal, untracked, type Signal } from '@angular/core';

import type { AppLanguage } from '../core/language/app-language';
import { discardCache, localBackend } from '../core/connection/backend-connection';
import { codeOf } from '../core/connection/failure.rules';
import { oneAtATime } from '../core/connection/one-at-a-time';
import { lastAnswers } from '../core/data/last-answers';
import { ClubContextService } from '../core/selection/club-context.service';
import { LeagueContextService } from '../core/selection/league-context.service';
import { PlatformAdminService } from '../core/rights/platform-admin.service';
import { SupportSessionService } from '../core/session/support-session.service';
import { platformAddress } from '../core/start/platform-context';
import { supportBannerTexts } from './support-banner.texts';

const platformClubsPath = '/platform/clubs';

/** The local backend serves the app and the platform on one host. */
const platformClubsAddress = localBackend ? platformClubsPath : platformAddress(platformClubsPath);

/** How often to check whether the support session was ended in another window. */
const checkEveryMs = 30_000;

const isOver = (error: unknown): boolean => /deadline-exceeded|failed-precondition/.test(codeOf(error));

export type SupportTopic = ReturnType<typeof supportTopic>;

export function supportTopic(language: Signal<AppLanguage>, loadPage: (address: string) => void) {
  const support = inject(SupportSessionService);
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const platform = inject(PlatformAdminService);
  const supportError = signal<string | null>(null);
  const ending = oneAtATime(supportError);

  function clearSupportContext(): void {
    support.clear();
    clubs.clear();
    leagues.clearSelectedLeague();
    // The supported club's data must not stay on this device.
    lastAnswers.forget();
    discardCache();
  }

  function leaveEndedSession(): void {
    clearSupportContext();
    loadPage(`${platformClubsAddress}?support=ended`);
  }

  // A session can expire, or end in another window.
  effect((onCleanup) => {
    const session = support.session();
    if (!session) return;
    if (!support.active()) return untracked(leaveEndedSession);
    const check = (): void => {
      if (document.visibilityState !== 'visible') return;
      platform.getSupportSession(session.id).catch((error: unknown) => {
        if (isOver(error) && support.session() === session && !ending.busy()) leaveEndedSession();
      });
    };
    const checks = setInterval(check, checkEveryMs);
    document.addEventListener('visibilitychange', check);
    onCleanup(() => {
      clearInterval(checks);
      document.removeEventListener('visibilitychange', check);
    });
  });

  async function endSupportSession(): Promise<void> {
    const session = support.session();
    if (!session) return;
    await ending.run(
      async () => {
        await platform.endSupportSession(session.id).catch((error: unknown) => {
          if (!isOver(error)) throw error;
        });
        clearSupportContext();
        loadPage(platformClubsAddress);
      },
      () => supportBannerTexts[language()].failed,
    );
  }

  return {
    supportSession: support.session,
    endingSupport: ending.busy,
    supportError: supportError.asReadonly(),
    endSupportSession,
  };
}
