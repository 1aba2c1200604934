import { computed, inject } from '@angular/core';

import { failureOf } from '../../core/data/live-records';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { MatchService } from '../../domain/matches/match.service';
import type { MatchSceneTopic } from './match-scene.topic';

/** Loads the division of the shown match. */
export function matchStoreTopic({ divisionId }: MatchSceneTopic) {
  const matches = inject(MatchService);
  const sync = inject(LeagueDataSyncService);

  function load(): void {
    matches.prepareChanges();
    sync
      .ensureDivisionFresh(divisionId)
      .catch((error: unknown) => console.error('Failed to load the division of a match:', error));
  }

  const isLoading = computed(() => sync.isDivisionLoading(divisionId));
  const failure = computed(() => (isLoading() ? undefined : failureOf(matches.answerForDivision(divisionId))));
  return {
    load,
    failure,
    isComing: computed(() => isLoading() || matches.answerForDivision(divisionId) === undefined),
  };
}
