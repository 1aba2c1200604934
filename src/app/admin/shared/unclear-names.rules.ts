import { readPasted } from './pasted-lines.rules';

/** Finds lines such as "Gil, Beatriz". Returns the first one, and the list as it is after each answer. */
export function unclearNames(text: string) {
  const lines = readPasted(text).players.filter(({ unclear }) => unclear);
  const [first, second] = lines[0]?.unclear ?? [];
  if (!first || !second) return undefined;
  const rewritten = (nameOf: (first: string, second: string) => string): string => {
    const typed = text.split(/\r\n?|\n/);
    for (const { lineNumber, unclear: [one, other] = ['', ''] } of lines) {
      const words = [one, other].map((name) => name.match(/\p{L}+/gu)?.join('[^\\p{L}]+'));
      // In a spreadsheet, the other cells keep their places.
      typed[lineNumber - 1] = typed[lineNumber - 1]!.replace(
        new RegExp(`${words.join('([^\\p{L}]+)')}\\.?`, 'u'),
        (_, between: string) => nameOf(one, other) + between.replace(/[^\t]/g, ''),
      );
    }
    return typed.join('\n');
  };
  return {
    ...{ first, second, count: lines.length },
    asSurnames: rewritten((surname, name) => `${name} ${surname}`),
    asNames: rewritten((name, surname) => `${name} ${surname}`),
    asNicknames: rewritten((name, nickname) => `${name} "${nickname}"`),
  };
}
