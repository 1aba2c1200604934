import { userKeep } from '../../tools/storage';
import type { MatchSetScore } from './match.record';

type Score = readonly MatchSetScore[];

interface UnsentResults {
  readonly userId: string;
  readonly scores: Readonly<Record<string, Score>>;
}

const keptAs = 'unsent results';

/** What this user has typed on this device and the backend doesn't have, by match: it outlives a closed app. */
export function unsentResults(userId: string | undefined): UnsentResults['scores'] {
  const kept = userKeep.read<UnsentResults>(keptAs);
  return userId && kept?.userId === userId ? kept.scores : {};
}

/** Without a score, nothing is left to send. */
export function keepUnsentResult(userId: string, matchId: string, score?: Score): void {
  const { [matchId]: _, ...others } = unsentResults(userId);
  const isTyped = score?.some((set) => set.teamA > 0 || set.teamB > 0);
  const scores = isTyped && score ? { ...others, [matchId]: score } : others;
  userKeep.keep(keptAs, Object.keys(scores).length > 0 ? { userId, scores } : undefined);
}
