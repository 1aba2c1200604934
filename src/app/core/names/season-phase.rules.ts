export type SeasonPhase = 'closed' | 'in_progress' | 'roster_confirmed' | 'preparation';

interface SeasonProgress {
  readonly seasonStatus?: string;
  readonly matchCount: number;
  readonly rosterLocked: boolean;
}

export function getSeasonPhase({ seasonStatus, matchCount, rosterLocked }: SeasonProgress): SeasonPhase {
  if (seasonStatus === 'closed') return 'closed';
  if (matchCount > 0) return 'in_progress';
  return rosterLocked ? 'roster_confirmed' : 'preparation';
}
