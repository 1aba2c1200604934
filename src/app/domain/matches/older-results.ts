import type { MatchSetScore } from '../../core/data/matches/match.record';
import { safeLocalStorage } from '../../core/tools/storage';

const olderKey = 'tovalo-typed-results';
/** The typed sets by user and match. A skipped set can be `null`. */
type OlderResults = Readonly<Record<string, Readonly<Record<string, readonly (MatchSetScore | null)[]>>>>;

/** Moves the results that a user has typed with an earlier release to the outbox with this name. Returns the name. */
export function moveOlderResults(name: string): string {
  try {
    const older = JSON.parse(safeLocalStorage.read(olderKey) ?? '{}') as OlderResults;
    for (const [userId, results] of Object.entries(older)) {
      for (const [matchId, sets] of Object.entries(results)) {
        const score = sets.map((set) => set ?? { teamA: 0, teamB: 0 });
        safeLocalStorage.write(`${name}-draft ${userId} ${matchId}`, JSON.stringify({ score }));
      }
    }
  } catch {
    // The stored text is damaged.
  }
  safeLocalStorage.remove(olderKey);
  return name;
}
