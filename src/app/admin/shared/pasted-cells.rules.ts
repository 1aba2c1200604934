import { foldText, nameTyped } from '../../core/names/text-keys';

/** "active" players have a place in a division. "outside" players belong to the club, but not to the league. */
export type PastedStatus = 'active' | 'substitute' | 'outside';
export type Column = 'name' | 'surname' | 'nickname' | 'email' | 'status' | 'division';
export type Fields = Readonly<Partial<Record<Column, string>>>;

/** Removes what surrounds the words of a text: "*Suplentes:* 🎾" becomes "suplentes". */
export const wordsIn = (text: string): string => foldText(text).replace(/^[^a-z\d]+|[^a-z\dª]+$/g, '');

const statuses: readonly (readonly [PastedStatus, RegExp])[] = [
  ['substitute', /\bsupl(?!ic)|^reserv|^su[bs](s|stitut\w*|titut\w*)?$|\bespera$|^waiting/],
  [
    'outside',
    /\bfora\b|fuera|^outside|inac?tiv|disabled|^s[ei][mn] divis|^(na?o (jog|jueg)|not playing)(?!\w* (as|aos?|los|on) )/,
  ],
  [
    'active',
    /^((na|en la|in( the)?) (liga|league)|ac?tiv[aoe]s?|(confirmad|inscrit|efetiv|pag)[oa]|j[ou]gadora?|player|(por|falta) pagar|ok|sim?)$/,
  ],
];
export const statusIn = (text: string): PastedStatus | undefined =>
  statuses.find(([, words]) => words.test(wordsIn(text)))?.[0];

/** Matches a text that has only a status, unlike "Ana fora da liga". */
const statusAlone =
  /^(j[ou]gador[ae]s )?((supl(entes?)?|su[bs]\w*|reserv[ae]s?|fora|fuera|outside|na|en|in|the|la|d[ae]|liga|league|(in)?ac?tiv[aoe]s?|s[ei][mn]|divis\w+|gera(l|is)|general(es)?|lista?|espera|waiting|confirmad[oa]s?|pag[oa]|ok|na?o (jogam?|juegan?)|not playing)[ /]?)+$/;

const ordinals = [/^prim\w+ |^first /, /^segund\w+ |^second /, /^ter[cz]\w+ |^third /, /^[qc]uart\w+ |^fourth /];
/** "Box" only counts in front of a number, because it is also a surname. */
const divisionWord = '(?:div(?:isao|ision)?|grupo|group|serie|box(?=\\W*\\d))';
const numberFirst = new RegExp(`^(\\d{1,2})\\W*(?:[ao]|st|nd|rd|th)?\\W*${divisionWord}?$`);
const numberLast = new RegExp(`^[^a-z]*${divisionWord}\\W*(?:(\\d{1,2})|\\b([a-j]))$`);

/** The number of a division such as "2", "2ª divisão", "Segunda divisão", "Grupo B" or "B". */
export function divisionNumberIn(text: string): string | undefined {
  const words = ordinals.reduce((all, word, index) => all.replace(word, `${index + 1} `), wordsIn(text));
  const [, number, letter] = numberFirst.exec(words) ?? numberLast.exec(words) ?? /^()([a-j])$/.exec(words) ?? [];
  return letter ? `${'abcdefghij'.indexOf(letter) + 1}` : number;
}

/** The column of a cell that fits no other one. */
export function clearColumnOf(cell: string): 'email' | 'status' | 'division' | undefined {
  if (/[^\s@]@/.test(cell)) return 'email';
  if (statusIn(cell) && statusAlone.test(wordsIn(cell))) return 'status';
  return /\p{L}{2}|ª/u.test(cell) && divisionNumberIn(cell) ? 'division' : undefined;
}

export const importHeader = 'Nome; Nickname; Email; Estado; Divisão';

/** Matches names that clubs give to their divisions. */
export const divisionNames =
  /(?:(?:grupo|group|s[eé]rie|n[ií]vel|liga) +)?\b(ouro|oro|gold|prata|plata|silver|bronze|bronce|elite)\b/gi;

/** What a title such as "Divisão 2 (terças)", "Divisão Ouro" or "Suplentes:" says about the players below it. */
export function headingIn(title: string): Fields | undefined {
  const text = title.replace(/\([^()]*\)/, '');
  const column = clearColumnOf(text);
  const [, name] = /^\W*divisi?[oóã]\S* +(\p{L}[^\t;|]*?)\W*$/iu.exec(text) ?? [];
  if (name || column === 'division') return { division: divisionNumberIn(text) ?? name };
  return column === 'status' && statusIn(text) !== 'active' ? { status: wordsIn(text) } : undefined;
}

export const separatorIn = (line: string): string => ['\t', ';', '|'].find((one) => line.includes(one)) ?? ',';

/**
 * The cells of a line. Cells in quotes can contain separators, and "-" means empty. The comma in "xico@amigos,test" is a
 * mistyped dot, and the one in "Ana Reis 4,5" belongs to a level.
 */
export function cellsOf(line: string, separator: string): string[] {
  const inQuotes = `"[^"]*"|"|(?<=@[^\\s.,;@]+),(?=[a-z]{2})|(?<=^,[^,]*[^\\d,] \\(?\\d),(?=[05]\\)?\\s*$)`;
  const cells = `${separator}${line}`.matchAll(new RegExp(`[${separator}]((?:${inQuotes}|[^"${separator}]+)*)`, 'g'));
  return [...cells].map(([, cell = '']) =>
    nameTyped(cell)
      .replace(/^"(.*)"$|^[-–—]$/, '$1')
      .trim(),
  );
}

/** A line that `cellsOf` reads as these cells. */
export const lineWith = (cells: readonly string[]): string =>
  cells.map((cell) => (cell.includes(';') ? `"${cell.replaceAll('"', '')}"` : cell)).join('; ');
