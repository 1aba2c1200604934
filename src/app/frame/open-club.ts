import { computed, effect, inject, untracked } from '@angular/core';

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
import { injectLeagueLists } from '../core/start/league-lists';
import { LeagueDataSyncService } from '../domain/league-sync/league-data-sync.service';
import type { PlayerTopic } from '../shared/player/player.topic';

/**
 * What the user may do changes under an open app. When the platform suspends the open club, the club disables the person,
 * or the open league is gone or no longer theirs, its pages close: the app begins anew with what is left to its user. Who
 * plays in one league more can open it at once.
 */
export function followOpenClub(player: PlayerTopic, loadPage: (address: string) => void): void {
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const read = inject(FirebaseReadService);
  const support = inject(SupportSessionService);
  const leagueData = inject(LeagueDataSyncService);

  function leave(): void {
    lastAnswers.forget();
    leagues.clearSelectedLeague();
    clubs.clear();
    loadPage('/app/home');
  }
  followRights(player.isLeagueOnItsWay, leave);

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
      console.error('Failed to list a league in which the user plays by now:', error),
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

/** Without an answer nobody knows. */
const isClosed = (league: Promise<unknown>): Promise<boolean> =>
  league.then(
    (found) => found === undefined,
    (failure) => judgeFailure(failure).kind === 'rights',
  );
