import { foldText, withoutEmoji } from '../../core/names/text-keys';
import { clearColumnOf, type Fields } from './pasted-cells.rules';

/** Words with which no name starts, but titles, remarks and counts do. */
const listWords =
  /^((sub)?total|gera(l|is)|media|vag[ao]s?|li[vb]res?|tbc|jogador[ae]s|jugador[ae]s|players|participantes|inscri\w+|atletas|socios|pessoas|personas|people|lista?|listado|numero|ligas?|league|torneio|torneo|tournament|clube?|padel|epoca|temporada|season|outono|otono|inverno|invierno|verao|verano|segundas?|tercas?|quartas?|sextas?|lunes|martes|miercoles|jueves|viernes|(mon|tues|wednes|thurs|fri|satur|sun)day|feira|horas?|pista|nivel|level|categoria|category|divis\w+|grupos?|groups?|series?|equip[aeo]|team|(femin|mascul)in[oa]s?|mist[oa]s?|homens|senhoras|nome|nombre|name|email|outr[oa]s|otr[oa]s|obrigad[oa]|gracias|thanks|bom|quem|quien|who|falta[mn]?|nao|hoje|hoy|today|yes|ok|ac?tiv[ao]s|confirmad[oa]s?|pag[oa]s?|eu|yo|por|vou|voy|top|tel|ranking|classificacao|cumprimentos|abracos?|beijinhos|saludos|regards)$/;
/** Words with which few names start. */
const rareFirstWords = /^(buen[ao]s?|boa|sim|bora)$/;
const smallWords = /^(d[aeo]s?|em?|en|of|in|n[ao]?|no?s|[ao]s?|x|el|l[ao]s?|the|nr|num)$/;

/** Whether a text is about the list, and not about a player: "Liga da Foz", "Total: 26", "3 vagas", "Terças 20h". */
export function isAboutList(text: string): boolean {
  const words = foldText(text)
    .replace(/\d+ ?h/g, 'hora')
    .split(/[^a-z]+/);
  const first = words.find((word) => word && !smallWords.test(word)) ?? '';
  // "Terças: Ana Reis" names a player, too. "✓: Nao Tanaka" is one.
  const isTitle =
    listWords.test(first) || /^\W*\d+ (jogador|jugador|player)\b|^\W*(quintas?|campo|court)\W*(feira|\d)/i.test(text);
  return isTitle && !/✓:|@|[:,] *\p{Lu}/u.test(text);
}

/** Matches a name without signs and numbers. "Ana 2" and "João Sá (2)" tell namesakes apart. */
const plainName = /^(?!.* - )(\p{L}[\p{L}\p{M} .'’‘ʼ`´-]*( \(\d+\))?|\p{L}+ ?\d+)$/u;
/** Matches "Eva e Gil" and "Ana Reis e Rui Sá", but not "João Reis e Sousa". */
const twoNames = /^\p{L}+ (e|y|and) \p{L}| (e|y|and) \p{L}+ \p{L}/u;
const oddWords =
  /º|^([mf]\d|quintas?)$|^ola\b|\b(padel|liga|league|supl\w*|reserva|divis\w*|grupo|group|fora|nao|todos|todas|desist\w+|lesionad[oa]|pag[oa])\b/;

/** Whether a text isn't the name of one person, or has a remark. */
export function isOddName(name: string): boolean {
  const folded = foldText(name);
  const small = name.match(/(?<= )(?!(?:d[aeo]s?|del|e|y|l[ao]s?|van|von) |d['’])\p{Ll}/gu) ?? [];
  const isPlain = plainName.test(name) && small.length < (/^\p{Lu}/u.test(name) ? 1 : 3);
  const isOddFirst = [listWords, rareFirstWords].some((odd) => odd.test(folded.split(' ')[0]!));
  return !isPlain || isOddFirst || [oddWords, twoNames].some((odd) => odd.test(folded));
}

/** Matches what follows a name in a final table, as in "Ana Reis - 41 pontos". */
const score = /[\s(:,.–—-]+\d+([.,]\d+)? ?(pts?|pontos?|puntos?|points?)[.)\s]*$/i;

/** The name without a list number, points, emoji and the signs of a messenger: "*3. Ana Reis* ✅" becomes "Ana Reis". */
export const cleanName = (name: string): string =>
  withoutEmoji(name)
    .replace(score, '')
    .replace(/^(?:[^\p{L}(@"]|[ºª]|\(\d+\))+|[\s*_:,;-]+$/gu, '');

/** Matches "Gil, Beatriz" in a single cell. */
const surnameFirst = /^([^,]+), *(?![ \d]|(?:jr|j[uú]nior|filho|neto|sr|hijo)\b)([^,]+)$/i;
/** Matches a nickname in quotes, as in 'Bernardo Costa "Bé"'. */
const quoted = /^(.*\p{L}.*?)\s*["“”«]+([^"“”«»]+)["“”»]+\s*/u;
/** Matches "Eva (suplente)" and "Gil - Divisão 2". */
const noted = /^(.+?)(?: ?\(([^()]+)\)| [-–—] (.+))$/;

export interface PlayerCells {
  readonly fields: Fields;
  /** The cells that belong to no column. */
  readonly unused?: readonly string[];
  /** Several names, which can be several players, or the parts of one name, as in "Gil, Beatriz". */
  readonly unclear?: readonly string[];
}

/** Moves what follows a name to its column: a nickname in quotes, a status or a division. */
function withoutNote(fields: Fields): Fields {
  const [match = '', name = '', nickname] = (!fields.nickname && quoted.exec(fields.name ?? '')) || [];
  if (nickname) return withoutNote({ ...fields, nickname, name: `${name} ${fields.name!.slice(match.length)}` });
  const [, before, inBrackets, behind = ''] = noted.exec(withoutEmoji(fields.name ?? '')) ?? [];
  const note = inBrackets ?? behind;
  const column = clearColumnOf(note);
  return column && !fields[column] ? { ...fields, [column]: note, name: before } : fields;
}

/** Two players if the name is that of a pair, as in "Ana / Rui". Otherwise, only the first address of the player counts. */
export function tidyPlayers(player: PlayerCells): readonly PlayerCells[] {
  if (player.unclear) return [player];
  const named = withoutNote(player.fields);
  // "(suplente)" can also stand behind the surname.
  const { name: surname = '', ...fields } = withoutNote({ ...named, name: named.surname });
  const { email = '' } = fields;
  const first = cleanName(named.name ?? '').replace(surnameFirst, '$2 $1');
  const name = first.toLowerCase().endsWith(` ${surname.toLowerCase()}`) ? first : `${first} ${surname}`.trim();
  const [names, emails] = [name.split(/\s*[/+&]\s*/), email.split(/[\s/+&;,]+/)];
  const isPair = names.length > 1 && names.every((one) => /\p{L}{2}/u.test(one) && !isOddName(one));
  if (isPair && (!email || emails.length === names.length))
    return names.map((one, index) => ({ ...player, fields: { ...fields, name: one, email: emails[index] } }));
  const [own, ...others] = emails.every((one) => one.includes('@')) ? emails : [email];
  return [{ ...player, fields: { ...fields, name, email: own }, unused: [...(player.unused ?? []), ...others] }];
}
