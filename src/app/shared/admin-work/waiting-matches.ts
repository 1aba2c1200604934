import { computed, inject, type Signal } from '@angular/core';

import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { allOf, isKnown, known, liveAnswer, liveRecords, readOnce } from '../../core/data/live-records';
import type { Match } from '../../core/data/matches/match.record';
import { clock } from '../../core/tools/clock';
import { DivisionService } from '../../domain/divisions/division.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { countMatchesForAttention } from '../../domain/matches/match-attention.rules';
import { MatchService } from '../../domain/matches/match.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';

const waitingIn = (matches: readonly Match[], now: Date): number =>
  Object.values(countMatchesForAttention(matches, now)).reduce((sum, count) => sum + count, 0);

/**
 * The number of matches that wait for an admin; undefined until known. A season has hundreds of matches: unless they
 * are loaded anyway, this reads only those that may be waiting.
 */
export function waitingMatches(leagueId: Signal<string>, isWanted: Signal<boolean>): Signal<number | undefined> {
  const reader = inject(FirebaseReadService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const matches = inject(MatchService);
  const leagueData = inject(LeagueDataSyncService);

  const divisionIds = computed(
    () => {
      const season = seasons.getActiveSeasonForLeague(leagueId());
      return season ? divisions.getDivisionsForSeason(season.id).map(({ id }) => id) : [];
    },
    { equal: (a, b) => a.join() === b.join() },
  );
  const isSeasonLoaded = computed(
    () => leagueData.hasLeagueLoaded(leagueId()) && isKnown(allOf(divisionIds().map(matches.answerForDivision))),
  );

  const candidates = liveRecords<Match[]>(() => {
    const [ids, day] = [divisionIds(), clock.today()];
    const isNeeded = isWanted() && !isSeasonLoaded() && ids.length > 0;
    return isNeeded ? (...heard) => reader.listenMatchesInQuestion(ids, day, ...heard) : undefined;
  });

  const untimedCount = liveAnswer<number>(() => {
    const ids = candidates() && divisionIds();
    return ids && readOnce(() => reader.countMatchesWithoutTime(ids));
  });

  return computed(() => {
    const loadedMatches = () => divisionIds().flatMap((id) => matches.getMatchesForDivision(id));
    if (isSeasonLoaded()) return waitingIn(loadedMatches(), clock.now());
    const [found, others] = [candidates(), known(untimedCount())];
    if (!found || others === undefined) return undefined;
    const timed = found.filter(
      ({ status, scheduledDate, scheduledStartTime }) =>
        status !== 'scheduled' || (scheduledDate && scheduledStartTime),
    );
    return waitingIn(timed, clock.now()) + others;
  });
}
