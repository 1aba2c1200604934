import { withoutSubstituteMark } from './match-player-name.rules';
import { foldText } from './text-keys';

/**
 * All forms of a name, the preferred one first. For "João Silva (2)" these are "João", "João S.", "João Silva",
 * "João (2)" and "João Silva (2)". "Jogador 18" has a single form.
 */
function formsOf(name: string): string[] {
  const [, bare = '', mark] = /^(.*?)(\s\([^()]+\))?$/s.exec(withoutSubstituteMark(name).trim()) ?? [];
  const words = bare.split(/\s+/);
  const [first = '', last = ''] = [words[0], words.at(-1)];
  const hasSurname = words.length > 1 && !/\d/.test(last);
  return [
    ...(hasSurname ? [first, `${first} ${[...last][0]?.toUpperCase()}.`, `${first} ${last}`] : []),
    ...(mark ? [`${first}${mark}`] : []),
    words.join(' ') + (mark ?? ''),
  ];
}

/** Shortens each name to its first form that is unique among `names`, which is often the first name alone. */
export function calledNames(names: readonly string[]): string[] {
  const forms = names.map(formsOf);
  const formAt = (place: number, step: number): string => forms[place]?.[step] ?? forms[place]?.at(-1) ?? '';
  return names.map((name, place) => {
    const isClear = (form: string, step: number) =>
      names.every((_, other) => other === place || foldText(formAt(other, step)) !== foldText(form));
    const called = forms[place]?.find(isClear) ?? formAt(place, Infinity);
    return withoutSubstituteMark(name) === name ? called : `(Sub) ${called}`;
  });
}

/**
 * Leaves out the middle names of people whose surnames are longer than `longest`: "Maria Alvarenga". Names that would then
 * be the same stay whole.
 */
export function withoutMiddleNames(names: readonly string[], longest: number): string[] {
  const shortened = names.map((name) => {
    const [, bare = '', mark = ''] = /^(.*?)(\s\([^()]+\))?$/s.exec(name.trim()) ?? [];
    const [first = '', ...surnames] = bare.split(/\s+/);
    return surnames.join(' ').length > longest ? `${first} ${surnames.at(-1)}${mark}` : name;
  });
  const isClear = (name: string) => shortened.filter((other) => foldText(other) === foldText(name)).length === 1;
  return shortened.map((name, place) => (isClear(name) ? name : names[place]!));
}

/** Adds to each player the shortest name that is unique in the match. */
export function calledTeams<P extends { readonly name: string }>(
  teams: readonly (readonly P[])[],
): (P & { readonly called: string })[][] {
  const called = calledNames(teams.flat().map(({ name }) => name)).values();
  return teams.map((team) => team.map((player) => ({ ...player, called: called.next().value ?? player.name })));
}

/** The short names of a team, such as "Ana / Rui". */
export const calledPair = (team: readonly { readonly called: string }[]): string =>
  team.map(({ called }) => called).join(' / ');

const pairs = /^(.+?) \/ (.+?) vs (.+?) \/ (.+)$/;

/** Shortens the names in the title of a match channel: "Ana Reis / Rui Lobo vs Eva Couto / Gil Nunes". */
export function calledPairs(title: string): string {
  const [, ...names] = pairs.exec(title.trim()) ?? [];
  const [a1, a2, b1, b2] = calledNames(names);
  return names.length === 4 ? `${a1} / ${a2} vs ${b1} / ${b2}` : title;
}
