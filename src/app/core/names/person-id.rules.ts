export interface KnownPerson {
  readonly clubPlayerId?: string;
  readonly playerId?: string;
  readonly userId?: string;
  /** The id of the place. */
  readonly id?: string;
}

/**
 * The id of a person in a club, which is the id of their card. Compare people by it and never by name: it stays the
 * same when name, email address or account change. Places of earlier releases have no card: the id of their player or
 * account identifies the person. If a place has none of these, its own id does.
 */
export const personIdOf = ({ clubPlayerId, playerId, userId, id }: KnownPerson): string =>
  clubPlayerId || playerId || userId || id || '';

/** False for the placeholder that stands in for the account of a player without one. */
export const isRealUserId = (userId: string | undefined): userId is string =>
  Boolean(userId?.trim()) && !userId?.startsWith('local-player-');
