import { groupedBy } from '../../core/tools/lists';
import { readPasted } from './pasted-lines.rules';

interface Found {
  readonly lineNumber: number;
  readonly names: readonly string[];
}

/** Matches names in the line that has them. "João Sá (2)" ends with a bracket. */
const patternOf = (names: readonly string[]): RegExp =>
  new RegExp(`${(names.join(' ').match(/[\p{L}\d]+/gu) ?? []).join('[^\\p{L}]+?')}((?<=\\d)\\))?\\.?`, 'u');

/** Writes names in another way into the lines of a text. In a spreadsheet, the other cells keep their places. */
function rewritten(
  text: string,
  found: readonly Found[],
  nextOf: (names: readonly string[], typed: string) => string,
): string {
  const lines = text.split(/\r\n?|\n/);
  for (const { lineNumber, names } of found) {
    lines[lineNumber - 1] = lines[lineNumber - 1]!.replace(
      patternOf(names),
      (typed) => nextOf(names, typed) + typed.replace(/[^\t]/g, ''),
    );
  }
  return lines.join('\n');
}

/** Finds lines such as "Gil, Beatriz" and "Ana, Rui, Eva". Returns the first one, and the list as it is after each answer. */
export function unclearNames(text: string) {
  const typed = text.split(/\r\n?|\n/);
  const all = readPasted(text).players.flatMap(({ lineNumber, unclear: names, fields: { email } }) =>
    // An answer can't change names with "tel." or a line break between them.
    names && patternOf(names).test(typed[lineNumber - 1]!) ? { lineNumber, names, isOne: email !== undefined } : [],
  );
  const [first] = all;
  if (!first) return undefined;
  // "Gil, Beatriz" may be one player in a list where "Ana, Rui, Eva" are three. "Gil, Beatriz, bia@ria.test" is one.
  const lines = all.filter(({ names, isOne }) => names.length > 2 === first.names.length > 2 && isOne === first.isOne);
  const answer = (nextOf: (names: readonly string[]) => string) => rewritten(text, lines, nextOf);
  return {
    ...{ names: first.names, count: lines.length },
    asPlayers: first.isOne ? undefined : answer((names) => names.join(' / ')),
    asFirst: answer(([name = '']) => name),
    asSurnames: answer(([surname, name]) => `${name} ${surname}`),
    asNames: answer(([name, surname]) => `${name} ${surname}`),
    asOne: answer((names) => names.join(' ')),
    asNicknames: answer(([name, nickname]) => `${name} "${nickname}"`),
  };
}

/** Matches "Equipa 1 - " in front of names. */
const label = /^.*?(?: [-–—]|:) +/;

/** The ways to read what was left out as players: "Equipa 1 - Ana e Rui" is one or two. All teams are read in the same way. */
export function leftOutPlayers(text: string, hasSeveral: boolean) {
  const { leftOut } = readPasted(text, hasSeveral);
  const groups = groupedBy(leftOut, ({ title }) => label.exec(title)?.[0].replace(/\P{L}/gu, '') ?? title);
  return [...groups.values()].flatMap((lines) => {
    const found = lines.map(({ lineNumber, title }) => ({ lineNumber, names: [title] }));
    const asOne = rewritten(text, found, (_, typed) => `✓: ${typed.replace(label, '')}`);
    const asTwo = rewritten(text, found, (_, typed) => `✓: ${typed.replace(label, '').replace(/ (e|y|and) /g, ' / ')}`);
    return [...new Set([asOne, asTwo])].flatMap((list) => {
      const typed = list.split('\n');
      const players = lines.flatMap(({ lineNumber }) => readPasted(typed[lineNumber - 1]!).players);
      const names = players.map(({ fields }) => ({ displayName: fields.name ?? '' }));
      return names.length > 0 ? { list, names } : [];
    });
  });
}
