import { recipientsIn } from './pasted-cells.rules';
import { partsOf } from './pasted-parts.rules';
import { isListWord, saidIn, wordsIn } from './pasted-words.rules';

export interface Line {
  /** The place of the line in the text, from 1. Empty lines count, too. */
  readonly lineNumber: number;
  readonly text: string;
  /** What a chat message is: its sender's own answer, one about others, or talk that says nothing about players. */
  readonly message?: 'own' | 'answer' | 'talk';
}

/** Long repetitions and endless words say nothing, but take long to read. */
const rubbish = /([^\n]{1,12}?)\1{40,}|[^\s,;]{200,}/gu;
/** Invisible characters would make equal names differ. */
const invisible = /[\u200b-\u200f\u202a-\u202e\u2060-\u2069\ufeff]/g;
const crosses = /[👎🚫⛔✖✗✘]/gu;
const emoji = /(?!❌)[\p{Extended_Pictographic}\p{Emoji_Modifier}\p{Regional_Indicator}\u20e3\ufe0f]/gu;
/** Phone numbers, but not those in an address. They are removed, because other players see the names. */
const phone =
  /(?:\b(?:tel|telef|telefone|tel[eé]fono|tlf|telem|telem[oó]vel|tlm|tm)\b[.:]? *)?(?=[+(\d])(?![1-9][ -]+\d{3} ?\d{3} ?\d{3}(?!\d))(?<!@[^\s,;|>]*)\(?\+?\d(?:[^\S\t\n]?[\u2011-\u2013().-]?[^\S\t\n]?\d){8,14}(?<=\d\d)\)?\.?(?![^\s,;|<]*@)/gi;
/** Matches "12 Sep, 19:44" and "12 Mar 2024", whose months can be names. */
const date =
  /\b\d{1,2} (?:jan|fe[bv]|mar|a[bp]r|ma[iy]|ju[nl]|a[gu][go]|sept?|set|o[cu]t|nov|de[cz]|dic|ene)\.?,? (?:at )?\d[\d:]*(?: at \d[\d:]*)?/gi;
/** Matches a cell with line breaks, which a spreadsheet puts in quotes. */
const cellWithBreaks = /(?<=^|[\t;,\n])"[^"\t;]*\n[^"\t;]*"(?=[\t;,\n]|$)/g;

/** A line without what says nothing about players. */
const cleaned = (line: string): string =>
  line
    .replace(/<mailto:/g, ' <')
    // "ana @x.test", "ana@x,test" and "ana@x.test."
    .replace(/ ?(@[\w-]+)[.,]([a-z]{2,})(?![\w@-]|\.\w)\.?/g, '$1.$2')
    // "Div. 1 Ana", "D1 Ana" and "A1 Ana"
    .replace(/^(\P{L}*)(?:((?:div\p{L}*\.?|grupo|group|[dg]) ?\d[ªa]?)|([a-d])\d) (?=\p{Lu}\p{Ll})/iu, '$1$2$3: ')
    // "[x] Ana"
    .replace(/^\W*\[.?\]/, '')
    // Wide gaps separate the columns of a printed list.
    .replace(/^.* {3,}.*/, (columns) => columns.replace(/(?<=\S) {2,}(?=\S)/g, '\t'))
    .replace(date, '')
    // In a chat, "~Ana~" is crossed out.
    .replace(/~(\p{L}[^~]*)~/gu, '$1 ❌')
    .replace(crosses, '❌')
    .replace(/^([^\p{L}❌]*)❌ *(.+)/u, '$1$2 ❌')
    .replace(/\?+/g, ' ?')
    .replace(emoji, '')
    .replace(phone, '')
    .replace(/ +$/, '');

/** Matches a copied chat message: its time, its sender and its text. */
const message = /^ *(?:\[[^\]]*\d:\d\d[^\]]*\]|\d[\d/.-]+,? \d{1,2}:\d\d[^-]* -) *~? *(?:([^:;|]+): *)?(.*)/;

/** Words with which people say whether they play themselves. */
const ownWords =
  /\b(eu|yo|me|meu|mi|my|i|comigo|conmigo|posso|puedo|vou|voy|quero|quiero|jogo|juego|entro|alinho|presente|dentro|in|yes|s[iy]m?|ok)\b/;

/** Turns a chat message into a line of a list: "Ana Reis - Eu quero!" */
function answerIn(sender: string, said: string): Omit<Line, 'lineNumber'> {
  const parts = partsOf(said);
  const first = parts.findIndex(({ name }) => name?.isKnown);
  const before = parts
    .slice(0, first)
    .map(({ text }) => text)
    .join(' ');
  if (!/\p{L}/u.test(sender)) return { text: said, message: first >= 0 ? 'answer' : 'talk' };
  // "Suplentes:" has a list below it.
  if (/:\*?$/.test(said)) return { text: said };
  const { status, division, unclear } = saidIn(said.replaceAll('?', ''));
  const isOwn = ownWords.test(wordsIn(first >= 0 ? before : said)) || /\b(eu|yo|me|i)\b/.test(wordsIn(said));
  if (!isOwn && first >= 0) return { text: said };
  const isAnswer = unclear || isOwn || status || division || (/^[^ ?]*( [^ ?]+)?$/.test(said) && !isListWord(said));
  return { text: `${sender} - ${said}`, message: isAnswer ? 'own' : 'talk' };
}

/** Matches the end of a sentence, but not of "Fco." or "Div." */
const sentenceEnd =
  /(?<=[!?]| \P{Zs}*\p{L}\p{Ll}\.)(?<!\b(?:fco|dña|div|cat|supl|cap|tel|esq|dir|[sdjm]ra?|mrs|eng|prof)\.) +(?=\p{Lu})/iu;

export function linesOf(text: string): readonly Line[] {
  let next = 1;
  // Then "❌" means that the fee is missing.
  const isAboutMoney = /\b(pag[oa]u?|paid|bizum|mb ?way)\b/i.test(text);
  return text
    .replace(/\r\n?/g, '\n')
    .replace(rubbish, '$1')
    .replace(/[^\S\t\n]/g, ' ')
    .replace(invisible, '')
    .replace(/^(?:BEGIN|VERSION|N|TEL|ORG|END)[:;].*$|^(?:FN|EMAIL)[^:\n]*:/gm, '')
    .replace(cellWithBreaks, (cell) => cell.replaceAll('\n', '\v'))
    .split('\n')
    .flatMap((typed) => {
      const lineNumber = next;
      next += typed.split('\v').length;
      const line = cleaned(isAboutMoney ? typed.replace(/❌/g, '') : typed);
      const [isMessage, sender = '', body = ''] = message.exec(line) ?? [];
      if (isMessage !== undefined) return [{ lineNumber, ...answerIn(sender, body) }];
      const parts = /[\t;|]/.test(line) ? [line] : line.split(sentenceEnd);
      return parts.flatMap(recipientsIn).map((part) => ({ lineNumber, text: part }));
    });
}
