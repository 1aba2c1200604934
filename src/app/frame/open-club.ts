import { computed, effect, inject, untracked } from '@angular/core';
import { Router } from '@angular/router';

import { judgeFailure } from '../core/connection/failure.rules';
import { untilConnected } from '../core/connection/until-connected';
import { FirebaseReadService } from '../core/data/firebase-read.service';
import { liveRecords } from '../core/data/live-records';
import type { ClubPlayerLeagueMembership } from '../core/data/people/club-player.record';
import { lastAnswers } from '../core/data/last-answers';
import { followRights } from '../core/rights/live-rights';
import { ClubContextService } from '../core/selection/club-context.service';
import { LeagueContextService } from '../core/selection/league-context.service';
import { SupportSessionService } from '../core/session/support-session.service';
import { followContext } from '../core/start/live-context';
import { injectLeagueLists } from '../core/start/league-lists';
import { LeagueDataSyncService } from '../domain/league-sync/league-data-sync.service';
import type { PlayerTopic } from '../shared/player/player.topic';

/**
 * Follows the user's rights while the app is open. The app restarts with the remaining clubs and leagues when the club
 * is suspended, the account is disabled, or the selected league is deleted or closed to the user. A new league of the
 * user is added at once.
 */
export function followOpenClub(player: PlayerTopic, loadPage: (address: string) => void): void {
  const router = inject(Router);
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const read = inject(FirebaseReadService);
  const support = inject(SupportSessionService);
  const leagueData = inject(LeagueDataSyncService);

  function leave(): void {
    lastAnswers.forget();
    leagues.clearSelectedLeague();
    clubs.clear();
    // After this reload, the guards redirect users who are no longer admins.
    loadPage(router.url.startsWith('/app/admin') ? '/app/admin' : '/app/home');
  }
  followRights(player.isLeagueOnItsWay, leave);
  followContext(player.isLeagueOnItsWay);

  const placements = liveRecords<readonly ClubPlayerLeagueMembership[]>(() => {
    const id = support.active() || player.isLeagueOnItsWay() ? undefined : player.currentUser()?.id;
    return id ? (...heard) => read.listenLeaguePlacements(id, ...heard) : undefined;
  });
  const listAnew = injectLeagueLists();
  const looked = new Set<string>();
  effect(() => {
    const own = (placements() ?? []).filter(({ status, placement }) => status === 'active' && placement);
    const unlisted = own.filter(({ leagueId }) => !looked.has(leagueId) && !leagues.getLeagueById(leagueId));
    if (unlisted.length === 0) return;
    for (const { leagueId } of unlisted) looked.add(leagueId);
    untilConnected(() => untracked(listAnew)).catch((error: unknown) =>
      console.error('Failed to list a new league of the user:', error),
    );
  });

  const whyUnread = computed(() => {
    const id = player.leagueId();
    return id && !support.active() ? (leagueData.getLeagueError(id) ?? leagueData.whyUnread(id)) : undefined;
  });
  effect(() => {
    const leagueId = player.leagueId();
    if (!whyUnread()) return;
    void isClosed(read.getLeagueById(leagueId)).then((closed) => {
      if (closed && player.leagueId() === leagueId) leave();
    });
  });
}

/** Whether the league is deleted, or the user may no longer read it. False if the server doesn't answer. */
const isClosed = (league: Promise<unknown>): Promise<boolean> =>
  league.then(
    (found) => found === undefined,
    (failure) => judgeFailure(failure).kind === 'rights',
  );
