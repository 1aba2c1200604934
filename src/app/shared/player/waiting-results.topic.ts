import { computed, effect, inject, untracked, type Signal } from '@angular/core';

import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { cellOfUser } from '../../core/session/cell-of-user';
import { ChatService } from '../../domain/chat/chat.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';

/** How many results of the league wait for an admin: counted by the backend, since a season has hundreds of matches. */
export function waitingResultsTopic(leagueId: Signal<string>, canAccessAdmin: Signal<boolean>): Signal<number> {
  const reader = inject(FirebaseReadService);
  const chat = inject(ChatService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const leagueData = inject(LeagueDataSyncService);
  const counts = cellOfUser<ReadonlyMap<string, number>>(() => new Map());

  const divisionIds = computed(
    () => {
      const season = canAccessAdmin() && leagueId() ? seasons.getActiveSeasonForLeague(leagueId()) : undefined;
      return season ? divisions.getDivisionsForSeason(season.id).map(({ id }) => id) : [];
    },
    { equal: (a, b) => a.join() === b.join() },
  );
  /** Whoever sends a result or decides on it tells the match's channel. */
  const latestNews = computed(() =>
    chat
      .messages()
      .reduce((latest, { kind, createdAt }) => (kind === 'system' && createdAt > latest ? createdAt : latest), ''),
  );

  /** The count is asked for anew whenever any of this changes. */
  const occasion = computed(() => ({
    league: leagueId(),
    ids: divisionIds(),
    news: latestNews(),
    refreshedAt: leagueData.syncState().get(leagueId())?.updatedAt,
  }));

  effect(() => {
    const { league, ids } = occasion();
    if (ids.length === 0 || !reader.isConfigured()) return;
    const ofUser = untracked(counts);
    reader.countUndecidedMatches(ids).then(
      (count) => {
        if (untracked(counts) === ofUser) counts.update((held) => new Map(held).set(league, count));
      },
      // Without a connection the last count stays.
      () => undefined,
    );
  });

  return computed(() => (canAccessAdmin() ? (counts().get(leagueId()) ?? 0) : 0));
}
