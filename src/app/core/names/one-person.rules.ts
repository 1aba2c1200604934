import { foldText } from './text-keys';

/** "Zé" sounds like the end of "José". */
const firstNameOf = (name: string): string => (foldText(name).split(/[\s.]/)[0] ?? '').replaceAll('s', 'z');

/**
 * Whether an account may be that of the player on a card. Children play with the account of a parent, whose nickname and
 * picture are not theirs: there the first names differ. "Mano" alone speaks against nobody.
 */
export function mayBeOne(nameOnCard: string, nameOfAccount: string): boolean {
  const [player, owner] = [firstNameOf(nameOnCard), firstNameOf(nameOfAccount)];
  const isShortFor = (short: string, name: string) => name.startsWith(short) || name.endsWith(short);
  return !nameOnCard.trim().includes(' ') || isShortFor(player, owner) || isShortFor(owner, player);
}
