const isWholeCourts = (count: number): boolean => count >= 4 && count % 4 === 0;

/** Whether every round can bring each player a new partner. */
export function canUsePartnerRotation(playerCount: number, roundCount: number): boolean {
  const players = Math.floor(playerCount);
  const rounds = Math.floor(roundCount);
  return isWholeCourts(players) && rounds >= 1 && rounds < players;
}

/** The order of play of one round (from 0): neighbours are partners, and every four of them share a court. */
export function rotatePartners<T>(players: readonly T[], roundIndex: number): T[] {
  const [first, ...others] = players;
  if (first === undefined || !isWholeCourts(players.length)) return [...players];
  const turns = others.length;
  const turn = ((Math.floor(roundIndex) % turns) + turns) % turns;
  const circle = [first, ...others.slice(turns - turn), ...others.slice(0, turns - turn)];
  return circle.flatMap((player, place) => (place < circle.length / 2 ? [player, circle.at(-1 - place)!] : []));
}

/** The order of play where partners can't all change: everybody moves on by one place a round. */
export function rotateMembers<T>(members: readonly T[], roundIndex: number): T[] {
  const first = roundIndex % members.length;
  return [...members.slice(first), ...members.slice(0, first)];
}
