import { computed, inject } from '@angular/core';

import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { liveRecords } from '../../core/data/live-records';
import type { Match } from '../../core/data/matches/match.record';
import { LeagueDataSyncService } from '../../domain/freshness/league-data-sync.service';
import { isOpenToResult } from '../../domain/matches/match-list.rules';
import { MatchResultFlowService } from '../../domain/matches/match-result-flow.service';
import { MatchService } from '../../domain/matches/match.service';
import type { MatchSceneTopic } from './match-scene.topic';

export type MatchStoreTopic = ReturnType<typeof matchStoreTopic>;

/** Keeps the shown match as it is stored, and changes it there. */
export function matchStoreTopic(scene: MatchSceneTopic, isShown: () => boolean) {
  const reader = inject(FirebaseReadService);
  const data = inject(FirebaseDataService);
  const matches = inject(MatchService);
  const resultFlow = inject(MatchResultFlowService);
  const sync = inject(LeagueDataSyncService);
  const { divisionId, matchId, firebaseConfigured } = scene;

  function take(stored: Match): void {
    matches.upsertLocalMatch(stored);
    // Somebody has sent a result: what was typed here meanwhile is no draft of it any more.
    if (!isOpenToResult(stored) && !resultFlow.getOverride(matchId)?.status) resultFlow.clearOverride(matchId);
  }

  const isFollowed = computed(() => firebaseConfigured && isShown() && scene.match() !== null);
  // The players wait on this page for each other, and for the code of the door.
  liveRecords<readonly Match[]>(() => {
    if (!isFollowed()) return undefined;
    return (found, failed) =>
      reader.listenMatch(
        matchId,
        (stored) => {
          stored.forEach(take);
          found(stored);
        },
        failed,
      );
  });

  /**
   * Lays a change over the match as it is stored at this moment, so that nothing is lost that others have changed
   * since it was read here.
   */
  async function change(
    changed: (stored: Match) => Match,
    options?: { readonly deleteEmptySchedule: boolean },
  ): Promise<Match> {
    const stored = firebaseConfigured
      ? await reader.getMatchById(matchId)
      : matches.getStoredMatch(divisionId, matchId);
    if (!stored) throw new Error('Jogo não encontrado.');
    take(stored);
    const match = changed(stored);
    if (firebaseConfigured) await data.upsertMatch(match, options);
    matches.upsertLocalMatch(match);
    return match;
  }

  /** A link can lead to a division that nobody has opened yet. */
  function load(): void {
    sync
      .ensureDivisionFresh(divisionId)
      .catch((error: unknown) => console.error('Failed to load the division of a match:', error));
  }

  return { change, load };
}
