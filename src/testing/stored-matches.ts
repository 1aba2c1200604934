import { TestBed } from '@angular/core/testing';

import { FirebaseDataService } from '../app/core/data/firebase-data.service';
import { changedMatch } from '../app/core/data/matches/match-change.writes';
import type { Match } from '../app/core/data/matches/match.record';
import { MatchService } from '../app/domain/matches/match.service';

/**
 * Fakes the stored matches: `changeMatch` applies each change to an in-memory copy. As in the app, this device shows the
 * stored match when the promise settles.
 */
export function storeMatches(matches: readonly Match[]) {
  const stored = new Map(matches.map((match) => [match.id, match]));
  const change = vi
    .spyOn(TestBed.inject(FirebaseDataService), 'changeMatch')
    .mockImplementation(async (matchId, changed) => {
      const before = stored.get(matchId);
      if (!before) throw new Error('Jogo não encontrado.');
      try {
        const match = changedMatch(before, changed(before));
        stored.set(matchId, match);
        return match;
      } finally {
        TestBed.inject(MatchService).upsertLocalMatch(stored.get(matchId)!);
      }
    });
  return {
    change,
    stored: (matchId: string) => stored.get(matchId),
    /** Simulates a change by another device. */
    put: (match: Match) => stored.set(match.id, match),
  };
}
