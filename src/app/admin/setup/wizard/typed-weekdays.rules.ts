import { weekdayNames } from '../../../core/language/weekday-label.rules';
import { foldText } from '../../../core/names/text-keys';

export interface TypedWeekdays {
  /** The weekdays in the order typed. Sunday is 0. */
  readonly days: readonly number[];
  /** The words that were not recognized as weekdays. */
  readonly unknown: readonly string[];
}

const rangeWords = ['a', 'ao', 'al', 'ate', 'hasta', 'to', 'until', 'through', '-'];
const linkingWords = ['e', 'y', 'and'];
const allNames = Object.values(weekdayNames);

/** Reads "1", "seg", "Segundas", "Mon" and "2ª" as Monday, which is the second day of the week in Portuguese. */
function weekdayOfWord(word: string): number | undefined {
  if (/^[0-6]$/.test(word)) return Number(word);
  if (/^[2-6][aª]$/.test(word)) return Number(word[0]) - 1;
  if (word.length < 3) return undefined;
  const isMeant = (name: string): boolean =>
    [word, word.replace(/s$/, '')].some((start) => foldText(name).startsWith(start));
  return allNames.map((names) => names.findIndex(isMeant)).find((day) => day >= 0);
}

/** Reads lists and ranges: "2,4", "ter e qui", "seg a sex". */
export function typedWeekdays(text: string): TypedWeekdays {
  const words = foldText(text)
    .replace(/[ -]feiras?/g, '')
    .replace(/[-–—]/g, ' - ')
    .split(/[\s,;/+&.]+/)
    .filter((word) => word !== '' && !linkingWords.includes(word));
  const days: number[] = [];
  const unknown: string[] = [];
  let rangeWord = '';
  for (const word of words) {
    const day = weekdayOfWord(word);
    const from = days.at(-1);
    if (day !== undefined) {
      if (rangeWord && from !== undefined)
        for (let next = (from + 1) % 7; next !== day; next = (next + 1) % 7) days.push(next);
      days.push(day);
      rangeWord = '';
    } else if (rangeWords.includes(word) && from !== undefined) rangeWord = word;
    else unknown.push(word);
  }
  return { days, unknown: rangeWord ? [...unknown, rangeWord] : unknown };
}
