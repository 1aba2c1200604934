import { foldText } from '../../core/names/text-keys';
import { textOf } from './pasted-text.rules';

/** "active" players have a place in a division. "outside" players belong to the club, but not to the league. */
export type PastedStatus = 'active' | 'substitute' | 'outside';

const status =
  /^(supl|substitut|sub$|(na|en la|in( the)?) (liga|league)|(fora|fuera|outside)\b|(in)?ac?tiv[aoe]$|s[ei][mn] divis)/;
/** Whether a cell has a status or a division, such as "suplente", "2" or "2ª divisão". */
export function isPlacement(cell: string): boolean {
  const folded = foldText(cell);
  return status.test(folded) || /^\d+[aoªº]?$/.test(folded) || divisionHeading(folded) !== undefined;
}

/** What a heading says about the players below it. Their own status and division take precedence. */
export interface PastedHeading {
  readonly status?: PastedStatus;
  readonly division?: string;
}

/** In "Rui?", the player may still decline. In "Liga da Foz: quem joga?", there is no player. */
const questionWord = /\b(quem|alguem|quien|quienes|alguien|who|anyone)\b/;

/** Matches "divisao 3", "1. div. 3", "3ª divisao" and "terceira divisao". */
const divisionTitle =
  /^(?:[^a-z]*div(?:isao|ision)?\.? ?(\d{1,2})|(?:(\d{1,2}) ?(?:[aoªº.]|st|nd|rd|th)*|([a-z]+)) div(?:isao|ision)?)[^a-z\d]*$/;
const ordinals = [/^(prim|first)/, /^(segund|second)/, /^(ter[cz]|third)/, /^(quart|cuart|fourth)/];

/** Reads a heading such as "3ª divisao - tercas 19h" or "divisao 3: suplentes". */
function divisionHeading(folded: string): PastedHeading | undefined {
  const [title = '', about = ''] = folded.replace(/^[^a-z\d]+/, '').split(/ *[-–—:] *(.*)/);
  const [, after, before, word = ''] = divisionTitle.exec(title) ?? [];
  const place = ordinals.findIndex((ordinal) => ordinal.test(word));
  const division = after ?? before ?? (place < 0 ? undefined : `${place + 1}`);
  // "Divisão 3: Ana, Rui" names players.
  if (!division || /[,;|\t]/.test(about)) return undefined;
  return /^(suplente|substitute)/.test(about) ? { status: 'substitute' } : { division };
}

/** Matches "liga de los martes" and "tuesday league", but not "ana na liga". */
const leagueTitle = /^(\w+day\b.* )?(liga|league|torneio|torneo|tournament)\b[^@;|\t,:]*$/;
const edgeEmoji = /^[^\p{L}\p{N}]*\p{Extended_Pictographic}|\p{Extended_Pictographic}[^\p{L}\p{N}]*$/u;

/** Undefined if the line isn't a heading, such as "Liga da Foz 🎾 inscritos:", "*Divisão 2*" or "Total: 14". */
export function pastedHeading(line: string): PastedHeading | undefined {
  const text = textOf(line);
  const folded = foldText(text.replace(/\(.*\)/, ''));
  const words = folded.replace(/^[^a-z]+|[^a-z\d]+$/g, '');
  const division = divisionHeading(folded);
  if (division) return division;
  if (/^(suplente|substitute)s?$/.test(words)) return { status: 'substitute' };
  if (/^(grand |sub-?)?total\b/.test(words)) return {};
  // Without an emoji, the line may be a name.
  if (leagueTitle.test(words) && edgeEmoji.test(text)) return {};
  if (/\?[^\p{L}\p{N}]*$/u.test(text) && questionWord.test(words)) return {};
  if (!/^[^@;|\t]*:[\s*_~]*$/.test(text)) return undefined;
  return /^[^a-z]*(suplente|substitute)s?\b/.test(foldText(text)) ? { status: 'substitute' } : {};
}
