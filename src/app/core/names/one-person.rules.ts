import { foldText } from './text-keys';

/** "Zé" sounds like the end of "José". */
const soundsOf = (name = ''): string[] =>
  foldText(name)
    .replaceAll('s', 'z')
    .split(/[\s.]+/);

const isShortFor = (short: string, name: string): boolean => name.startsWith(short) || name.endsWith(short);

/**
 * Whether an account may be that of the player on a card. Children play with the account of a parent, whose nickname and
 * picture are not theirs: there the first names differ. Whom the card calls by a single word may go by any of theirs.
 */
export function mayBeOne(
  nameOnCard: string,
  { name, nickname }: { readonly name: string; readonly nickname?: string | undefined },
): boolean {
  const [player = '', ...others] = soundsOf(nameOnCard);
  const words = soundsOf(name);
  const known = others.length > 0 ? words.slice(0, 1) : [...words, ...(nickname ? soundsOf(nickname) : [])];
  return known.some((word) => isShortFor(player, word) || isShortFor(word, player));
}
