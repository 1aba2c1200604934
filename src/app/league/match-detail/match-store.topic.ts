import { computed, inject } from '@angular/core';

import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { failureOf, liveRecords } from '../../core/data/live-records';
import type { Match } from '../../core/data/matches/match.record';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { MatchService } from '../../domain/matches/match.service';
import type { MatchSceneTopic } from './match-scene.topic';

/** Listens to the shown match, and loads its division if needed. */
export function matchStoreTopic(scene: MatchSceneTopic, isShown: () => boolean) {
  const reader = inject(FirebaseReadService);
  const matches = inject(MatchService);
  const sync = inject(LeagueDataSyncService);
  const { divisionId, matchId } = scene;

  const isFollowed = computed(() => isShown() && scene.match() !== null);
  // Use a live query, because players wait on this page for each other's answers and for the door code.
  liveRecords<readonly Match[]>(() => {
    if (!isFollowed()) return undefined;
    return (found, failed) =>
      reader.listenMatch(
        matchId,
        (stored) => {
          for (const match of stored) matches.upsertLocalMatch(match);
          found(stored);
        },
        failed,
      );
  });

  function load(): void {
    matches.prepareChanges();
    sync
      .ensureDivisionFresh(divisionId)
      .catch((error: unknown) => console.error('Failed to load the division of a match:', error));
  }

  const failure = computed(() =>
    sync.isDivisionLoading(divisionId) ? undefined : failureOf(matches.answerForDivision(divisionId)),
  );
  return {
    load,
    failure,
    isComing: computed(() => matches.answerForDivision(divisionId) === undefined),
  };
}
