interface NamedPlayer {
  readonly displayName: string;
  readonly formerNames?: readonly string[];
}

/**
 * The former names of a player after a change of name. They are kept because matches of earlier releases contain only
 * names.
 */
export function formerNamesAfter(player: NamedPlayer, newName: string): string[] | undefined {
  if (player.displayName === newName) return player.formerNames && [...player.formerNames];
  return [...new Set([...(player.formerNames ?? []), player.displayName])].filter((name) => name !== newName);
}
