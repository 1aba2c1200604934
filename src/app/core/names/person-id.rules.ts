export interface KnownPerson {
  readonly clubPlayerId?: string;
  readonly playerId?: string;
  readonly userId?: string;
}

/**
 * Who somebody is in a club: the id of their card. No two people share it, and it stays whatever becomes of name, address
 * and account. Seats in matches, lines of the table and all that is decided about people go by it; names are for reading.
 * Places from before there were cards have their own.
 */
export const personIdOf = ({ clubPlayerId, playerId, userId }: KnownPerson): string =>
  clubPlayerId || playerId || userId || '';
