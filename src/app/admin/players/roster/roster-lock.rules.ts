export interface RosterSituation {
  readonly locked: boolean;
  /** Whether the rosters were locked by the first match, not by an admin. */
  readonly lockedByPlay: boolean;
  /** Whether every division has exactly as many players as it needs. */
  readonly complete: boolean;
  /** Undefined until the matches are loaded. */
  readonly hasMatches: boolean | undefined;
}

/** Returns the key of the text that describes the state of the rosters. */
export function rosterNotice({ locked, lockedByPlay, complete, hasMatches }: RosterSituation) {
  if (!locked) return complete ? 'ready' : 'openIncomplete';
  // After an exit, a division may be incomplete. "lockedIncomplete" would suggest a reset, which deletes all results.
  if (hasMatches) return lockedByPlay ? 'lockedByPlay' : 'lockedByHand';
  return complete || hasMatches === undefined ? 'fixed' : 'lockedIncomplete';
}
