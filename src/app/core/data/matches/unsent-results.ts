import { unsentInput } from '../../tools/unsent-input';
import type { MatchSetScore } from './match.record';

type Score = readonly MatchSetScore[];

const storedResults = unsentInput<Readonly<Record<string, Score>>>('tovalo-typed-results', {});

/** The results that the user entered on this device and the server has not stored yet, by match. */
export const unsentResults = storedResults.of;

/** Stores a result on the device. Without a score, or with zeros only, deletes the stored result. */
export function storeUnsentResult(userId: string, matchId: string, score?: Score): void {
  const { [matchId]: _, ...others } = storedResults.of(userId);
  const isTyped = score?.some((set) => set.teamA > 0 || set.teamB > 0);
  const scores = isTyped && score ? { ...others, [matchId]: score } : others;
  storedResults.write(userId, Object.keys(scores).length > 0 ? scores : undefined);
}
