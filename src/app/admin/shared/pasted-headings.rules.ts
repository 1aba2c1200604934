import { foldText } from '../../core/names/text-keys';
import { textOf } from './pasted-text.rules';

/** "active" players have a place in a division. "outside" players belong to the club, but not to the league. */
export type PastedStatus = 'active' | 'substitute' | 'outside';

const status =
  /^(supl|substitut|reserv|sub$|(na|en la|in( the)?) (liga|league)|(fora|fuera|outside)\b|(in)?ac?tiv[aoe]$|s[ei][mn] divis)/;
/** Whether a cell has a status or a division, such as "suplente", "2" or "2ª divisão". */
export function isPlacement(cell: string): boolean {
  const folded = foldText(cell);
  return status.test(folded) || /^\d+[aoªº]?$/.test(folded) || divisionHeading(folded) !== undefined;
}

/** Whether a cell has a division, also one with a name: "2", "Grupo B" or "Divisão Ouro". */
export function isDivision(cell: string): boolean {
  const folded = foldText(cell);
  return /^(\d|divis)/.test(folded) || divisionHeading(folded)?.division !== undefined;
}

/** What a heading says about the players below it. Their own status and division take precedence. */
export interface PastedHeading {
  readonly status?: PastedStatus;
  readonly division?: string;
}

const substitutes = /^(suplente|substitute|reserv[ae])s?\b/;

/** In "Rui?", the player may still decline. In "Liga da Foz: quem joga?", there is no player. */
const questionWord = /\b(quem|alguem|quien|quienes|alguien|who|anyone)\b/;

/** What clubs call a division. */
const divisionWord = '(?:div(?:isao|ision)?|grupo|group|serie)';
/** Matches "divisao 3", "1. div. 3" and "serie b". */
const numberLast = new RegExp(String.raw`^[^a-z]*${divisionWord}\.?(?: ?(\d{1,2})| ([a-j]))[^a-z\d]*$`);
/** Matches "3ª divisao", "terceiro grupo" and "3ª". */
const numberFirst = new RegExp(
  String.raw`^(?:(?:(\d{1,2}) ?(?:[aoªº.]|st|nd|rd|th)*|([a-z]+)) ${divisionWord}|(\d{1,2})ª)[^a-z\d]*$`,
);
const ordinals = [/^(prim|first)/, /^(segund|second)/, /^(ter[cz]|third)/, /^(quart|cuart|fourth)/];
const letters = 'abcdefghij';

/** The number of a division in a title such as "divisao 3", "3ª divisao" or "serie c". */
function divisionNumber(folded: string): string | undefined {
  const [, digits, letter] = numberLast.exec(folded) ?? [];
  const [, before, word = '', alone] = numberFirst.exec(folded) ?? [];
  const place = letter ? letters.indexOf(letter) : ordinals.findIndex((ordinal) => ordinal.test(word));
  return digits ?? before ?? alone ?? (place < 0 ? undefined : `${place + 1}`);
}

/** The number of a division in a cell of its column, such as "Grupo 2" or "B". */
export const divisionNumberIn = (cell: string): string | undefined =>
  divisionNumber(foldText(cell)) ?? divisionNumber(`serie ${foldText(cell)}`);

/** Reads a heading such as "3ª divisao - tercas 19h" or "divisao 3: suplentes". */
function divisionHeading(folded: string): PastedHeading | undefined {
  const [title = '', about = ''] = folded.replace(/^[^a-z\d]+/, '').split(/ *[-–—:] *(.*)/);
  const division = divisionNumber(title);
  // "Divisão 3: Ana, Rui" names players.
  if (!division || /[,;|\t]/.test(about)) return undefined;
  return substitutes.test(about) ? { status: 'substitute' } : { division };
}

/** Matches "liga de los martes" and "tuesday league", but not "ana na liga". */
const leagueTitle = /^(\w+day\b.* )?(liga|league|torneio|torneo|tournament)\b[^@;|\t,:]*$/;
const edgeEmoji = /^[^\p{L}\p{N}]*\p{Extended_Pictographic}|\p{Extended_Pictographic}[^\p{L}\p{N}]*$/u;

/** Undefined if the line isn't a heading, such as "Liga da Foz 🎾 inscritos:" or "*Divisão 2*". */
export function pastedHeading(line: string): PastedHeading | undefined {
  const text = textOf(line);
  const folded = foldText(text.replace(/\(.*\)/, ''));
  const words = folded.replace(/^[^a-z]+|[^a-z\d]+$/g, '');
  const division = divisionHeading(folded);
  if (division) return division;
  if (substitutes.test(words) && /^\w+(s:? \d+)?$/.test(words)) return { status: 'substitute' };
  // Without an emoji, the line may be a name.
  if (leagueTitle.test(words) && edgeEmoji.test(text)) return {};
  if (/\?[^\p{L}\p{N}]*$/u.test(text) && questionWord.test(words)) return {};
  if (!/^[^@;|\t]*:[\s*_~]*$/.test(text)) return undefined;
  return substitutes.test(words) ? { status: 'substitute' } : {};
}

/** The words of lines that count players or free places, or name the list. "Jogador 1" is a player. */
const listWords = new Set(
  (
    'jogadores jugadores players participantes inscritos inscritas atletas socios pessoas personas people ' +
    'divisoes divisiones divisions grupos groups lista listado list total geral general ' +
    'vaga vagas vago livre livres libre libres plaza plazas lugar lugares free place places ' +
    'de en em of in n no nr num numero number'
  ).split(' '),
);
/** Whether a line is about the list, and not about a player: "26 jogadores", "Total: 26", "Vaga", "Lista de inscritos". */
export function isAboutList(line: string): boolean {
  const folded = foldText(line);
  const words = folded.match(/[a-z]+/g) ?? [];
  return (
    /^[^a-z]*(grand |sub-?)?total\b|^\d+ (jogador|jugador|player)$/.test(folded) ||
    (words.length > 0 && words.every((word) => listWords.has(word)))
  );
}
