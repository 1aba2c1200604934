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

/** Either may be short for the other. */
const areAlike = (word: string, other: string): boolean => isShortFor(word, other) || isShortFor(other, word);

interface NamedAccount {
  readonly name: string;
  readonly nickname?: string | undefined;
}

/**
 * Whether an account may be that of the player on a card. Children play with the account of a parent, whose nickname and
 * picture are not theirs: there the first names differ. Whom the card calls by a single word may go by any of theirs.
 */
export function mayBeOne(nameOnCard: string, { name, nickname }: NamedAccount): boolean {
  const [player = '', ...others] = soundsOf(nameOnCard);
  const words = soundsOf(name);
  const known = others.length > 0 ? words.slice(0, 1) : [...words, ...(nickname ? soundsOf(nickname) : [])];
  return known.some((word) => areAlike(player, word));
}

/**
 * Which of the people who play with one account is its holder: a father and a son may both be called João. A word that the
 * account doesn't know tells more than one that the card leaves out. Of equal names the first one counts.
 */
export function holderAmong<T>(
  people: readonly T[],
  nameOf: (person: T) => string,
  account: NamedAccount,
): T | undefined {
  const own = soundsOf(account.name);
  const distanceTo = (person: T): number => {
    const words = soundsOf(nameOf(person));
    const strange = words.filter((word) => !own.some((known) => areAlike(word, known)));
    const missing = own.filter((known) => !words.some((word) => areAlike(word, known)));
    return strange.length * 100 + missing.length;
  };
  return people.filter((person) => mayBeOne(nameOf(person), account)).sort((a, b) => distanceTo(a) - distanceTo(b))[0];
}
