/** What a plural replaces at the end of the singular: "divisão" and "ões" become "divisões". */
const replacedBy: Readonly<Record<string, RegExp>> = { ões: /ão$/, is: /l$/, ns: /m$/ };

const pluralOf = (word: string, ending: string): string =>
  word.replace(replacedBy[ending] ?? '', '').replace(/ón$/, 'on') + ending;

/** Writes the words of a text in the number that stands before them: "2 jogo(s) gerado(s)" becomes "2 jogos gerados". */
export function inNumber(text: string): string {
  let count: number | undefined;
  return text.replace(/(\d+)|(\p{L}+)\((\p{L}+)\)/gu, (found, number?: string, word = '', ending = '') => {
    if (number !== undefined) count = Number(number);
    if (number !== undefined || count === undefined) return found;
    return count === 1 ? word : pluralOf(word, ending);
  });
}
