import { computed, effect, inject, untracked, type Signal } from '@angular/core';

import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { Match } from '../../core/data/matches/match.record';
import { cellOfUser } from '../../core/session/cell-of-user';
import { localDate } from '../../core/tools/calendar.rules';
import { ChatService } from '../../domain/chat/chat.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { countMatchesForAttention } from '../../domain/matches/match-attention.rules';
import { MatchService } from '../../domain/matches/match.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';

const waitingIn = (matches: readonly Match[], now: Date): number =>
  Object.values(countMatchesForAttention(matches, now)).reduce((sum, count) => sum + count, 0);

/**
 * How many matches of the league wait for an admin, undefined while nobody has counted them. Where the whole season is
 * here it is counted on the device; else the backend counts, since a season has hundreds of matches.
 */
export function waitingMatches(leagueId: Signal<string>, isWanted: Signal<boolean>): Signal<number | undefined> {
  const reader = inject(FirebaseReadService);
  const chat = inject(ChatService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const matches = inject(MatchService);
  const leagueData = inject(LeagueDataSyncService);
  const isConfigured = reader.isConfigured();
  const counts = cellOfUser<ReadonlyMap<string, number>>(() => new Map());

  const divisionIds = computed(
    () => {
      const season = seasons.getActiveSeasonForLeague(leagueId());
      return season ? divisions.getDivisionsForSeason(season.id).map(({ id }) => id) : [];
    },
    { equal: (a, b) => a.join() === b.join() },
  );
  const isSeasonHere = computed(
    () =>
      !isConfigured ||
      (leagueData.hasLeagueLoaded(leagueId()) && divisionIds().every((id) => matches.isDivisionRead(id))),
  );
  /** Whoever sends a result or decides on it tells the match's channel. */
  const latestNews = computed(() =>
    chat
      .messages()
      .reduce((latest, { kind, createdAt }) => (kind === 'system' && createdAt > latest ? createdAt : latest), ''),
  );
  /** The backend is asked anew whenever any of this changes. */
  const occasion = computed(() => {
    if (!isWanted() || isSeasonHere() || divisionIds().length === 0) return undefined;
    const refreshedAt = leagueData.syncState().get(leagueId())?.updatedAt;
    return { league: leagueId(), ids: divisionIds(), news: latestNews(), refreshedAt };
  });

  async function countThere(ids: readonly string[]): Promise<number> {
    const now = new Date();
    const today = localDate(now);
    const found = await reader.getMatchesInQuestion(ids, today);
    const isCounted = ({ status, scheduledDate = '' }: Match): boolean =>
      status !== 'final' && !(status === 'scheduled' && scheduledDate >= today);
    return found.count - found.matches.filter(isCounted).length + waitingIn(found.matches, now);
  }

  effect(() => {
    const asked = occasion();
    if (!asked) return;
    const ofUser = untracked(counts);
    countThere(asked.ids).then(
      (count) => {
        if (untracked(counts) === ofUser) counts.update((held) => new Map(held).set(asked.league, count));
      },
      // Without a connection the last count stays.
      () => undefined,
    );
  });

  return computed(() => {
    if (!isSeasonHere()) return counts().get(leagueId());
    return waitingIn(
      divisionIds().flatMap((id) => matches.getMatchesForDivision(id)),
      new Date(),
    );
  });
}
