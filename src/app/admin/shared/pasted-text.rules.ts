import { foldText, nameTyped } from '../../core/names/text-keys';

const separators = ['\t', ';', '|', ','];

/** Matches the time and the sender at the start of a copied chat message. */
const messageMark =
  /^ *(?:\[[^\]]*\d:\d\d[^\]]*\]|\d{1,4}[/.-]\d{1,2}[/.-]\d{2,4},? \d{1,2}:\d\d(?::\d\d)?(?: ?[ap]\.?m\.?)? -)\s*([^:;|]+):\s*/i;
/** A message with only such words refers to its sender: "Rui: eu!", "Ana: +1", "Eva: contem comigo". */
const ownWords = new Set(
  (
    'eu tambem jogo vou quero alinho sim claro bora conta contem comigo estou dentro presente ca e ok ' +
    'yo tambien juego voy si me apunto cuenta contad conmigo ' +
    'me i im m in am too yes yep count play'
  ).split(' '),
);
/** Matches invisible characters, which would make equal names differ. */
const invisible = /[\u200b-\u200f\u202a-\u202e\u2060-\u2069\ufeff]/g;

/** Matches phone numbers. They are removed, because other players can see the names. */
const phone =
  /(?<![\p{L}\p{N}@._+-])(?:\(\+?\d(?:[ .-]{0,2}\d){8,14}\)|\(?\+?\d(?:[ ().-]{0,2}\d){8,14})(?![\p{L}\p{N}@._-])/gu;

/** True for an empty line, and for a list number without a name. */
export const isEmptyLine = (line: string): boolean => /^[^\p{L}\d@]*\d{0,3}[^\p{L}\d@]*$/u.test(line);

/** The text of a line without invisible characters, and without the time and sender of a chat message. */
export function textOf(typed: string): string {
  const line = typed.replace(invisible, '');
  const [mark, writer = ''] = messageMark.exec(line) ?? [];
  if (mark === undefined) return line;
  const text = line.slice(mark.length);
  const isOwn = foldText(text)
    .split(/[^\p{L}]+/u)
    .every((word) => word === '' || ownWords.has(word));
  // Use the sender's name, unless it is a phone number, as for senders who aren't in the phone's contacts.
  return isOwn && /\p{L}/u.test(writer) ? writer : text;
}

/** The text of a line, in which all commas separate cells. */
const separatedText = (typed: string): string =>
  textOf(typed)
    .replace(phone, '')
    .replace(mistypedDot, `$1${keptComma}`)
    .replace(quotedCell, (cell) => cell.replace(/[,;|]/g, keptComma));

const separatorIn = (line: string): string | undefined => separators.find((one) => line.includes(one));
export const separatorOf = (typed: string): string | undefined => separatorIn(separatedText(typed));

/** The cells of a spreadsheet, or the parts of a text with semicolons or commas. */
export function cellsOf(typed: string): string[] {
  const line = separatedText(typed);
  const separator = separatorIn(line);
  return (
    (separator === undefined ? [line] : line.split(separator))
      // Remove quotes, because exported files have quotes around their cells.
      .map((cell) =>
        nameTyped(
          cell
            .replaceAll(keptComma, ',')
            .trim()
            .replace(/^"(.*)"$/, '$1'),
        ),
      )
      .map((cell) => (/^[-–—]$/.test(cell) ? '' : cell.replace(afterAddress, '')))
  );
}

/**
 * Matches a comma that was typed instead of a dot: "xico@amigos,test" is one address, not an address and a cell "test".
 */
const mistypedDot = /(@[^\s@.,;|]+),(?=[a-z]{2,})/gi;
/** Matches emojis and punctuation after an address. */
const afterAddress = /(?<=@\S+)[^\p{L}\p{N}>)]+$/u;
/** A quoted cell of an exported file, which may contain separators: "Gil, Beatriz". */
const quotedCell = /(?<=^|[\t;|,]\s*)"[^"]*"(?=\s*(?:[\t;|,]|$))/g;
const keptComma = '\u0000';
