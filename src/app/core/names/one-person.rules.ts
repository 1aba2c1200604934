import { searchKey } from './text-keys';

/** Replaces "s" by "z", so that "Zé" matches the end of "José". */
const soundOf = (name: string): string => searchKey(name).replaceAll('s', 'z');
const soundsOf = (name = ''): string[] => soundOf(name).split(/[\s.]+/);

/** Short names that are neither the start nor the end of the full name. They are common in lists from messengers. */
const irregularShortNames: Readonly<Record<string, string>> = {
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
const shortNames = new Map(
  Object.entries(irregularShortNames).map(([name, short]) => [soundOf(name), soundsOf(short)]),
);

const isShortFor = (short: string, name: string): boolean =>
  name.startsWith(short) || name.endsWith(short) || shortNames.get(name)?.includes(short) === true;

/** Returns "pedr" for "pedrinho", the start of "pedro". */
const withoutDiminutive = (name: string): string => name.replace(/^(..+?)(z?inh|it)[ao]$/, '$1');

const areAlike = (word: string, other: string): boolean =>
  isShortFor(word, other) ||
  isShortFor(other, word) ||
  other.startsWith(withoutDiminutive(word)) ||
  word.startsWith(withoutDiminutive(other));

interface NamedAccount {
  readonly name: string;
  readonly nickname?: string | undefined;
}

/**
 * Whether the player on a card may be the holder of the linked account. Children can play with the account of a parent:
 * then the first names differ. A single word on the card may match any name of the account.
 */
export function mayBeOne(nameOnCard: string, { name, nickname }: NamedAccount): boolean {
  const [player = '', ...others] = soundsOf(nameOnCard);
  const words = soundsOf(name);
  const known = others.length > 0 ? words.slice(0, 1) : [...words, ...(nickname ? soundsOf(nickname) : [])];
  return known.some((word) => areAlike(player, word));
}

/**
 * Finds the person who holds an account, by the closest name. Several people can play with one account, even a father
 * and a son called João. An extra word on the card, or a short first name, counts more than a missing word; the first
 * card wins a tie.
 */
export function holderAmong<T>(
  people: readonly T[],
  nameOf: (person: T) => string,
  account: NamedAccount,
): T | undefined {
  const own = soundsOf(account.name);
  const distanceTo = (person: T): number => {
    const words = soundsOf(nameOf(person));
    const extra = words.filter((word) => !own.some((known) => areAlike(word, known)));
    const missing = own.filter((known) => !words.some((word) => areAlike(word, known)));
    return (extra.length + Number(words[0] !== own[0])) * 100 + missing.length;
  };
  return people.filter((person) => mayBeOne(nameOf(person), account)).sort((a, b) => distanceTo(a) - distanceTo(b))[0];
}
