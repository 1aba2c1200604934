import { leftOutMark, nameMark } from './pasted-cells.rules';
import { readPasted } from './pasted-lines.rules';

const withLine = (text: string, lineNumber: number, nextOf: (line: string) => string): string =>
  text
    .split(/\r\n?|\n/)
    .map((line, place) => (place === lineNumber - 1 ? nextOf(line) : line))
    .join('\n');

const pair = /(\p{L}[^,\t:]*)[,\t] *(\P{L}*\p{L}+(?: \p{Lu}\p{L}+(?!\S*@))*)/u;

/** Finds lines such as "Khan, Asif", which can be one player or two. Returns the first one, and the list after each answer. */
export function unclearNames(text: string, hasSeveral = false) {
  const { unclear } = readPasted(text, hasSeveral);
  const [first] = unclear;
  const answer = (order: string) =>
    unclear.reduce((list, one) => withLine(list, one.lineNumber, (line) => line.replace(pair, order)), text);
  return (
    first && {
      ...{ names: first.names, count: unclear.length },
      ...{ asPlayers: answer('$1 / $2'), asOne: answer('$2 $1'), asFirst: answer('$1') },
    }
  );
}

/** The players that may be missing, and the list in which they count. */
export const leftOutPlayers = (text: string, hasSeveral: boolean) =>
  readPasted(text, hasSeveral)
    .leftOut.filter(({ title }) => title.split(' ').length < 5)
    .map(({ lineNumber, title }) => ({
      id: `${lineNumber} ${title}`,
      title,
      // Computed when it is used: the players are listed again after each key press.
      get list() {
        return withLine(text, lineNumber, (line) => {
          const start = Math.max(0, line.indexOf(title));
          const before = /\p{L}/u.test(line.slice(0, start).replace(leftOutMark, ''))
            ? `${line.slice(0, start)}\n`
            : '';
          return before + nameMark + line.slice(start).replace(/^\P{L}+/u, '');
        });
      },
    }));

/** A list that replaces another one. It keeps the lines that may have been left out by mistake. */
export const withLeftOut = (list: string, before: string): string =>
  list === before
    ? list
    : list +
      readPasted(before, true)
        .leftOut.map(({ title }) => `${leftOutMark}${title}\n`)
        .join('');
