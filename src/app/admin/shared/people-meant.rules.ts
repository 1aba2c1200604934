import { emailKey, foldName, foldText } from '../../core/names/text-keys';
import { groupedBy } from '../../core/tools/lists';

interface DescribedPerson {
  readonly displayName: string;
  readonly nickname?: string;
  readonly email?: string;
}

/** Who says most comes first: families share an address, and some of them a name. */
const signs: readonly ((person: DescribedPerson) => string)[] = [
  ({ displayName, nickname = '', email }) => `${emailKey(email)} ${foldText(displayName)} ${foldName(nickname)}`,
  ({ displayName, email }) => `${emailKey(email)} ${foldText(displayName)}`,
  ({ displayName, email }) => emailKey(email) && `${emailKey(email)} ${foldText(displayName).split(' ')[0]}`,
];

/** "Ana R." and "Ana" may be Ana Reis; "Ana Reis Filha" is not. */
function isShortFor(typed: string, whole: string): boolean {
  const words = foldText(whole).split(' ');
  return foldText(typed)
    .replaceAll('.', '')
    .split(' ')
    .every((start) => {
      const place = words.findIndex((word) => word.startsWith(start));
      words.splice(0, place + 1);
      return place >= 0;
    });
}

/** A line may leave the nickname out; another one tells somebody else. */
const hasNickname = (nickname: string | undefined, { nickname: own = '' }: DescribedPerson): boolean =>
  !nickname || foldName(nickname) === foldName(own);

/**
 * Whom of the people there each line of a typed list means, by name and address together. Everybody is meant by one line
 * only: the next one that says the same is somebody else.
 */
export function peopleMeant<P extends DescribedPerson>(
  lines: readonly DescribedPerson[],
  people: readonly P[],
): (P | undefined)[] {
  const meant = new Map<DescribedPerson, P>();
  const taken = new Set<P>();
  const isFree = (line: DescribedPerson) => (person: P) =>
    !taken.has(person) && hasNickname(line.nickname, person) && isShortFor(line.displayName, person.displayName);
  for (const signOf of signs) {
    const alike = groupedBy(people, signOf);
    alike.delete('');
    for (const line of lines) {
      if (meant.has(line)) continue;
      const person = alike.get(signOf(line))?.find(isFree(line));
      if (!person) continue;
      meant.set(line, person);
      taken.add(person);
    }
  }
  return lines.map((line) => meant.get(line));
}
