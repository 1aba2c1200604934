interface NamedPlayer {
  readonly displayName: string;
  readonly formerNames?: readonly string[];
}

/** Matches of earlier releases contain only names: a former name finds its player there. */
export function formerNamesAfter(player: NamedPlayer, newName: string): string[] | undefined {
  if (player.displayName === newName) return player.formerNames && [...player.formerNames];
  return [...new Set([...(player.formerNames ?? []), player.displayName])].filter((name) => name !== newName);
}
