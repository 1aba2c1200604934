const isWholeCourts = (count: number): boolean => count >= 4 && count % 4 === 0;

/** Whether each player can have a new partner in each round. */
export function canUsePartnerRotation(playerCount: number, roundCount: number): boolean {
  const players = Math.floor(playerCount);
  const rounds = Math.floor(roundCount);
  return isWholeCourts(players) && rounds >= 1 && rounds < players;
}

/** At most `roundCount` rounds: as many as each player can have new partners. */
export const countRoundsWithNewPartners = (playerCount: number, roundCount: number): number =>
  isWholeCourts(playerCount) ? Math.min(roundCount, playerCount - 1) : roundCount;

/** The players' order in one round (from 0): neighbours are partners, and each four share a court. */
export function rotatePartners<T>(players: readonly T[], roundIndex: number): T[] {
  const [first, ...others] = players;
  if (first === undefined || !isWholeCourts(players.length)) return [...players];
  const turns = others.length;
  const turn = ((Math.floor(roundIndex) % turns) + turns) % turns;
  const circle = [first, ...others.slice(turns - turn), ...others.slice(0, turns - turn)];
  return circle.flatMap((player, place) => (place < circle.length / 2 ? [player, circle.at(-1 - place)!] : []));
}

/**
 * The players' order in one round if partners may repeat: all players move by one place each round. So each player has
 * the same two partners in turn.
 */
export function rotateMembers<T>(members: readonly T[], roundIndex: number): T[] {
  const first = roundIndex % members.length;
  return [...members.slice(first), ...members.slice(0, first)];
}
