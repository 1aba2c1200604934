import { cellsOf, separatorIn, wordsIn, type Column } from './pasted-cells.rules';

/** The columns of a list without a header. */
export const usual: readonly Column[] = ['name', 'nickname', 'email', 'status', 'division'];
/** What headers call the columns. The first entry counts if several columns match. */
const titlesOf: readonly (readonly [Column, RegExp])[] = [
  [
    'name',
    /^(.*\b(teu|seu|tu|your) )?((nome|nombre)s?( completo| proprio|( d[aeo]l?)? (jogador|jugador|atleta|soci[ao]|participante)a?|( [ey]| ?\/) ?(apell?idos?|sobrenome))?|apell?idos?(,| [ey]) (nome|nombre)s?|(first |given |full |player )?names?|primeiro nome)$/,
  ],
  ['name', /^(jogador|jugador|player|atleta|participante|inscrit[ao]|soci[ao])(e?s|as)?$/],
  ['name', /^(dupla|pareja|pair)s?$/],
  ['surname', /^(apell?idos?|sobrenome|ultimo nome|surname|(last|family) name)$/],
  ['nickname', /^(nick(name)?|alcunha|apodo)$/],
  ['email', /^((endereco|direccion) (de )?)?(e?-?mail|correi?o|eletronico)\b(?!.*(label|type))/],
  ['status', /^(estado|status|situac(ao|ion))$/],
  ['division', /^div$|\bdivis/],
  ['division', /^(grupo|group|serie|box)(e?s)?$/],
];
const numberTitle = /^(n[or]?|num\w*|pos\w*|classif\w*|id)?$/;

export interface Table {
  readonly separator: string;
  readonly titles: readonly string[];
  /** A column has several places if the header names several players. */
  readonly places: ReadonlyMap<Column, readonly number[]>;
  /** The titles of the columns that don't count. */
  readonly unused: readonly string[];
  /** Whether the header has the columns of this app in their usual order. */
  readonly isUsual: boolean;
}

/** Undefined if the line isn't a header. A header names at least the column of the names. `above` is the last header. */
export function headerIn(line: string, above?: Table): Table | undefined {
  const separator = separatorIn(line);
  const titles = cellsOf(line.replace(/[\s;|,]+$/, ''), separator);
  // "Jogador 1" is a player, and "Jogador 1; Email 1" a header.
  const plain = (title: string) =>
    titles.length > 1 ? title.replace(/\(.*\)|(?<!\d) ?\d$|^(primer|segundo) (?=apell)/gi, '') : title;
  const words = titles.map((title) => wordsIn(plain(title)));
  const places = new Map<Column, readonly number[]>();
  for (const [column, title] of titlesOf) {
    const found = words.find((word) => title.test(word));
    const same = [...words.keys()].filter((place) => words[place] === found);
    if (same.length > 0 && !places.has(column)) places.set(column, same);
  }
  const [name] = places.get('name') ?? [];
  if (name === undefined) return undefined;
  // "Ana; ; ; jogador" is a player, and so is a line with "jogador" below "Estado", an address or a single number.
  const isUsualRow = separator === ';' && /^$|@/.test(titles[usual.indexOf('email')] ?? '');
  const [status = isUsualRow ? usual.indexOf('status') : undefined] = above?.places.get('status') ?? [];
  const hasData = line.includes('@') || titles.filter((title) => /^\d\d?$/.test(title)).length === 1;
  // "Divisão; Jogador" is a header also below "Nome; Estado".
  const isTitled = titlesOf.some(([, title]) => title.test(words[0]!));
  const hasNumbers = words.slice(0, name).every((word) => numberTitle.test(word));
  const isPlayer =
    (above?.isUsual && separator === ';') ||
    (!hasNumbers && !isTitled && (name === status || (places.size === 1 && hasData)));
  if (isPlayer && !titlesOf[0]![1].test(words[name]!)) return undefined;
  // "Ana; jogador" and "Jogador 1;;;;2" are players.
  const isLikely = hasNumbers || (separator !== ',' && words.length > 2);
  const isClear = places.size > 1 || places.get('name')!.length > 1 || (isLikely && !/\d/.test(titles[name]!));
  if (!isClear && !titlesOf[0]![1].test(words[name]!)) return undefined;
  const used = [...places.values()].flat();
  return {
    ...{ separator, titles, places },
    unused: titles.filter((_, place) => !used.includes(place) && !numberTitle.test(words[place]!)),
    isUsual: words.every((word, place) =>
      titlesOf.some(([column, title]) => column === usual[place % usual.length] && title.test(word)),
    ),
  };
}
