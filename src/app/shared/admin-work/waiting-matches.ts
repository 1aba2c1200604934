import { computed, effect, inject, type Signal } from '@angular/core';

import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { Match } from '../../core/data/matches/match.record';
import { cellOfUser } from '../../core/session/cell-of-user';
import { localDate } from '../../core/tools/calendar.rules';
import { DivisionService } from '../../domain/divisions/division.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { countMatchesForAttention } from '../../domain/matches/match-attention.rules';
import { MatchService } from '../../domain/matches/match.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';

const waitingIn = (matches: readonly Match[], now: Date): number =>
  Object.values(countMatchesForAttention(matches, now)).reduce((sum, count) => sum + count, 0);

/** What the backend has said of a league: some matches were counted there, others have to be looked at. */
interface Found {
  readonly today: string;
  readonly count: number;
  readonly matches: readonly Match[];
}

function waitingAmong({ today, count, matches }: Found, now: Date): number {
  const isCounted = ({ status, scheduledDate = '' }: Match): boolean =>
    status !== 'final' && !(status === 'scheduled' && scheduledDate >= today);
  return count - matches.filter(isCounted).length + waitingIn(matches, now);
}

/**
 * How many matches of the league wait for an admin, undefined while nobody has counted them. Where the whole season is
 * here it is counted on the device; else the backend counts, since a season has hundreds of matches.
 */
export function waitingMatches(leagueId: Signal<string>, isWanted: Signal<boolean>): Signal<number | undefined> {
  const reader = inject(FirebaseReadService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const matches = inject(MatchService);
  const leagueData = inject(LeagueDataSyncService);
  const isConfigured = reader.isConfigured();
  const answers = cellOfUser<ReadonlyMap<string, Found>>(() => new Map());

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
  /** Matches begin and end while the app is open: it looks at the clock each time that it reads the league again. */
  const now = computed(() => new Date(leagueData.syncState().get(leagueId())?.updatedAt ?? Date.now()));
  const today = computed(() => localDate(now()));

  effect((onCleanup) => {
    const [league, ids, day] = [leagueId(), divisionIds(), today()];
    if (!isWanted() || isSeasonHere() || ids.length === 0) return;
    let turn = 0;
    const stop = reader.watchMatches(ids, async () => {
      const own = ++turn;
      const found = await reader.getMatchesInQuestion(ids, day);
      if (own === turn) answers.update((held) => new Map(held).set(league, { today: day, ...found }));
    });
    onCleanup(() => {
      turn += 1;
      stop();
    });
  });

  return computed(() => {
    if (isSeasonHere()) {
      return waitingIn(
        divisionIds().flatMap((id) => matches.getMatchesForDivision(id)),
        new Date(),
      );
    }
    const found = answers().get(leagueId());
    return found && waitingAmong(found, now());
  });
}
