export interface RosterSituation {
  readonly locked: boolean;
  /** Whether an admin has locked the rosters, or the first match. */
  readonly lockedByPlay: boolean;
  /** Every division has exactly the players that it takes. */
  readonly complete: boolean;
  /** Undefined until the matches have been read. */
  readonly hasMatches: boolean | undefined;
}

/** What the card of the rosters says, by its name in the texts. */
export function rosterNotice({ locked, lockedByPlay, complete, hasMatches }: RosterSituation) {
  if (!locked) return complete ? 'ready' : 'openIncomplete';
  // Every exit leaves a place free in a season that is played: to begin it anew would delete its results.
  if (hasMatches) return lockedByPlay ? 'lockedByPlay' : 'lockedByHand';
  return complete || hasMatches === undefined ? 'fixed' : 'lockedIncomplete';
}
