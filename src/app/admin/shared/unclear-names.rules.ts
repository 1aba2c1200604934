import { readPasted } from './pasted-lines.rules';

interface Found {
  readonly lineNumber: number;
  readonly names: readonly string[];
}

/** Writes names in another way into the lines of a text. In a spreadsheet, the other cells keep their places. */
function rewritten(text: string, found: readonly Found[], nextOf: (names: readonly string[]) => string): string {
  const lines = text.split(/\r\n?|\n/);
  for (const { lineNumber, names } of found) {
    const words = names.join(' ').match(/\p{L}+/gu) ?? [];
    lines[lineNumber - 1] = lines[lineNumber - 1]!.replace(
      new RegExp(`${words.join('[^\\p{L}]+')}\\.?`, 'u'),
      (typed) => nextOf(names) + typed.replace(/[^\t]/g, ''),
    );
  }
  return lines.join('\n');
}

/** Finds lines such as "Gil, Beatriz" and "Ana, Rui, Eva". Returns the first one, and the list as it is after each answer. */
export function unclearNames(text: string) {
  const all = readPasted(text).players.flatMap(({ lineNumber, unclear: names }) =>
    names ? { lineNumber, names } : [],
  );
  const [first] = all;
  if (!first) return undefined;
  // "Gil, Beatriz" may be one player in a list where "Ana, Rui, Eva" are three.
  const lines = all.filter(({ names }) => names.length > 2 === first.names.length > 2);
  const answer = (nextOf: (names: readonly string[]) => string) => rewritten(text, lines, nextOf);
  return {
    ...{ names: first.names, count: lines.length },
    asPlayers: answer((names) => names.join(' / ')),
    asFirst: answer(([name = '']) => name),
    asSurnames: answer(([surname, name]) => `${name} ${surname}`),
    asNames: answer(([name, surname]) => `${name} ${surname}`),
    asNicknames: answer(([name, nickname]) => `${name} "${nickname}"`),
  };
}
