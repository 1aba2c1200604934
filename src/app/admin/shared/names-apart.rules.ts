import { foldText } from '../../core/names/text-keys';
import { groupedBy } from '../../core/tools/lists';

/** People as a list calls them: beside a name that several have stands the first sign that only its bearer has. */
export function namesApart<P extends { readonly displayName: string }>(
  people: readonly P[],
  ...signs: readonly ((person: P) => string | undefined)[]
): string[] {
  const namesakes = groupedBy(people, ({ displayName }) => foldText(displayName));
  return people.map((person) => {
    const { displayName } = person;
    const others = (namesakes.get(foldText(displayName)) ?? []).filter((other) => other !== person);
    if (others.length === 0) return displayName;
    const clear = signs.find((signOf) => signOf(person) && others.every((other) => signOf(other) !== signOf(person)));
    const beside = (clear ? [clear] : signs).map((signOf) => signOf(person)).filter(Boolean);
    return beside.length > 0 ? `${displayName} (${beside.join(', ')})` : displayName;
  });
}
