import { TestBed } from '@angular/core/testing';

import { FirebaseDataService } from '../app/core/data/firebase-data.service';
import { changedMatch } from '../app/core/data/matches/match-change.writes';
import type { Match } from '../app/core/data/matches/match.record';

/** Fakes the stored matches: `changeMatch` applies each change to an in-memory copy. */
export function storeMatches(matches: readonly Match[]) {
  const stored = new Map(matches.map((match) => [match.id, match]));
  const change = vi
    .spyOn(TestBed.inject(FirebaseDataService), 'changeMatch')
    .mockImplementation(async (matchId, changed) => {
      const before = stored.get(matchId);
      if (!before) throw new Error('Jogo não encontrado.');
      const match = changedMatch(before, changed(before));
      stored.set(matchId, match);
      return { match };
    });
  return {
    change,
    stored: (matchId: string) => stored.get(matchId),
    /** Simulates a change by another device. */
    put: (match: Match) => stored.set(match.id, match),
  };
}
