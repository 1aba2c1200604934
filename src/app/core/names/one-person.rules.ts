import { foldText } from './text-keys';

/** "Zé" sounds like the end of "José". */
const soundOf = (name: string): string => foldText(name).replaceAll('s', 'z');
const soundsOf = (name = ''): string[] => soundOf(name).split(/[\s.]+/);

/** What people are called by whose name begins and ends otherwise: lists from a messenger are full of them. */
const calledOtherwise: Readonly<Record<string, string>> = {
  António: 'Tó Tozé Toni Toño',
  Augusto: 'Guga',
  Beatriz: 'Bia',
  Dolores: 'Lola',
  Eduardo: 'Dudu',
  Elizabeth: 'Betty Liz',
  Francisca: 'Chica Kika Paca Xica',
  Francisco: 'Chico Kiko Paco Quico Xico',
  Gustavo: 'Guga',
  Ignacio: 'Nacho',
  José: 'Pepe Zeca',
  Luís: 'Lucho',
  Manuel: 'Manel Manolo',
  Margarida: 'Guida',
  Rosario: 'Charo',
  Robert: 'Bob Bobby',
  William: 'Bill Billy',
};
const shortNames = new Map(Object.entries(calledOtherwise).map(([name, short]) => [soundOf(name), soundsOf(short)]));

const isShortFor = (short: string, name: string): boolean =>
  name.startsWith(short) || name.endsWith(short) || shortNames.get(name)?.includes(short) === true;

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
