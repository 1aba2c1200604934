import {
  cellsOf,
  clearColumnOf,
  divisionNames,
  headingIn,
  separatorIn,
  statusIn,
  wordsIn,
  type Column,
  type Fields,
} from './pasted-cells.rules';
import { headerIn, usual, type Table } from './pasted-header.rules';
import { cleanName, isAboutList, isOddName, tidyPlayers, type PlayerCells } from './pasted-names.rules';
import { rowsOf, type Row } from './pasted-rows.rules';

export interface PastedLine extends PlayerCells {
  /** The place of the line in the text, from 1. Empty lines count, too. */
  readonly lineNumber: number;
  /** What the heading above says. The player's own status and division take precedence. */
  readonly above: Fields;
  /** Whether the line may be something else than a player. */
  readonly isDoubtful: boolean;
}

const hasText = (cell: string): boolean => /[\p{L}@]/u.test(cell.replace(/[ºª]/g, ''));

function inTable(cells: readonly string[], { titles, places }: Table): readonly PlayerCells[] {
  const names = places.get('name')!;
  const players = names.map((_, index) => ({
    // Players in one line share a status and a division, but not an address. One player can have two surnames.
    fields: Object.fromEntries(
      [...places].map(([column, same]) => {
        const isShared = column === 'status' || column === 'division';
        const own = names.length === 1 ? same : [same[index] ?? (isShared ? same[0]! : -1)];
        return [column, own.flatMap((place) => cells[place] || []).join(' ')];
      }),
    ) as Fields,
    unused: cells.filter((cell, place) => !index && !titles[place] && hasText(cell)),
  }));
  const named = players.filter(({ fields: { name, nickname, email } }) => name || nickname || email);
  return named.length > 0 ? named : players.slice(0, 1);
}

const isNumber = (cell: string): boolean => /^\d+$/.test(cell);

/** The columns of the cells that fit only one. A number is the division if it is the last cell, and the only number. */
function clearColumns(cells: readonly string[]) {
  const division = cells.filter(isNumber).length === 1 ? cells.filter(Boolean).at(-1)! : '';
  return cells.map((cell, place) => {
    const column = clearColumnOf(cell) ?? (isNumber(cell) && cell === division ? 'division' : undefined);
    return place > 0 || column !== 'status' ? column : undefined;
  });
}

/** Reads a player with semicolons. Some cells can be left out if the others are clear, as in "Ana; suplente". */
function inUsualColumns(cells: readonly string[]): PlayerCells {
  const fields: Partial<Record<Column, string>> = {};
  const unused: string[] = [];
  const clear = clearColumns(cells);
  for (const [place, cell] of cells.entries()) {
    if (!/[\p{L}\d]/u.test(cell)) continue;
    const isInPlace = cells.length >= usual.length && clear[place] !== 'email';
    const column = (
      isInPlace ? [usual[place], clear[place]] : [clear[place] ?? (fields.name ? usual[place] : 'name')]
    ).find((one) => one && !fields[one]);
    if (column) fields[column] = cell;
    else unused.push(cell);
  }
  return { fields, unused };
}

/** Reads a player in cells without a header. "Gil, Beatriz" can be one player or two: see `unclear`. */
function inAnyColumns(cells: readonly string[]): PlayerCells {
  const fields: Partial<Record<Column, string>> = {};
  const unused: string[] = [];
  const names: string[] = [];
  const clear = clearColumns(cells);
  for (const [place, cell] of cells.entries()) {
    const column = clear[place];
    if (column && !fields[column]) fields[column] = cell;
    // Only the next cell can belong to the name.
    else if (!column && hasText(cell) && (names.length === 0 || cells[place - 1] === names.at(-1))) names.push(cell);
    else if (/[\p{L}\d]/u.test(cell)) unused.push(cell);
  }
  const cleaned = names.map(cleanName);
  const unclear = cleaned.length > 1 && !cleaned.some(isOddName) ? cleaned : undefined;
  return { fields: { ...fields, name: (unclear ?? names).join('; ') }, unused, unclear };
}

/** Splits a line such as "Ana;;;;1;Rui;;;suplente". */
function expandSetupImportLine(cells: readonly string[]): (readonly string[])[] {
  const players: string[][] = [];
  for (let next = 0; next < cells.length;) {
    const player = [0, 1, 2, 3].map((place) => cells[next + place] ?? '');
    next += player.length;
    if (player.every((cell) => cell === '')) continue;
    const isActive = (statusIn(player[3]!) ?? 'active') === 'active';
    const takesDivision = isActive || /^([^\p{L}]*|(sem )?divis.*)$/iu.test(cells[next] ?? '');
    players.push([...player, (takesDivision && cells[next++]) || '']);
  }
  return players;
}

const withoutNumber = (cells: readonly string[]): readonly string[] =>
  /^\d{1,3}\W*$/.test(cells[0]!) && cells.length > 1 ? cells.slice(1) : cells;

/** The players in a line without a header. The first cell can be a list number. */
function playersIn(typed: readonly string[], isClear: boolean, hasSeveral: boolean): readonly PlayerCells[] {
  const cells = withoutNumber(typed);
  if (isClear && cells.length > usual.length && hasSeveral) return expandSetupImportLine(cells).map(inUsualColumns);
  if (isClear && cells.length >= usual.length) return [inUsualColumns(cells)];
  // "Ana Reis <ana@x.test>" and "Ana Reis ana@x.test 2" have several cells, too.
  const parts = cells.flatMap((cell) => cell.split(/[<>]|\s(?=[^\s,]+@)|(?<=@[^\s,]+)\s/));
  const own = withoutNumber(parts.map((part) => part.trim().replace(/^"(.*)"$/, '$1')));
  return [isClear ? inUsualColumns(own) : inAnyColumns(own)];
}

/** Invisible characters would make equal names differ. */
const invisible = /[\u200b-\u200f\u202a-\u202e\u2060-\u2069\ufeff]/g;
/** Phone numbers, but not those in an address. They are removed, because other players see the names. */
const phone =
  /(?:\b(?:tel|tlm|telem|tm)[a-z]*[.:]? *)?(?=[+(\d])(?<!@[^\s,;|>]*)\(?\+?\d(?:[^\S\t\n]?[\u2011-\u2013().-]?[^\S\t\n]?\d){8,14}\)?\.?(?![^\s,;|<]*@)/gi;

/** The rows below a header, or above the first one. */
interface Section {
  readonly table?: Table;
  readonly isBeside?: boolean;
  readonly rows: readonly Row[];
}

function sectionsOf(rows: readonly Row[]): readonly Section[] {
  const sections: (Section & { readonly rows: Row[] })[] = [{ rows: [] }];
  for (const row of rows) {
    const { isBeside } = row;
    const table = row.isNote ? undefined : headerIn(row.line.replace(phone, ''), sections.at(-1)!.table);
    if (table || isBeside !== sections.at(-1)!.isBeside) sections.push({ table, isBeside, rows: [] });
    if (!table) sections.at(-1)!.rows.push(row);
  }
  return sections;
}

/** Whether the divisions left of the names are merged cells, which count for the rows below. Then each stands there once. */
function hasMergedDivisions({ table, rows }: Section): boolean {
  const [place = Infinity] = table?.places.get('division') ?? [];
  if (!table || place > table.places.get('name')![0]!) return false;
  const all = rows.flatMap(({ line }) => cellsOf(line, table.separator)[place] || []);
  return new Set(all).size === all.length && all.length * 2 <= rows.length;
}

type Line = ReturnType<typeof lineOf>;

/** Matches the title of those who have joined the club, which often has no colon. */
const newcomers = /^\W*(nov[ao]s|nuev[ao]s|entra(ra)?m|refor[cç]os|new players)\W*$/i;

function lineOf({ line: typed, isBeside, isNote }: Row, table: Table | undefined) {
  const line = typed.replace(phone, '');
  const columns = table && !table.isUsual && line.includes(table.separator) ? table : undefined;
  const separator = columns?.separator ?? separatorIn(line);
  const cells = cellsOf(line, separator);
  const filled = cells.filter((cell) => hasText(cell) || /^\d+ª$/.test(cell));
  return {
    ...{ typed, columns, cells, isEmpty: filled.length === 0, hasPhone: line !== typed },
    /** The only text of the line, or "". */
    alone: filled.length === 1 ? filled[0]! : separator === ',' && !columns ? line.trim() : '',
    isTitled: /:[\s*_~]*$/.test(typed) || (!isNote && !isBeside && newcomers.test(line)),
    isSingle: filled.length === 1 && !isBeside && line.includes(separator) && !line.includes('@'),
    // Without a header of several columns, only a semicolon makes clear that the second cell is a nickname.
    isClear: separator === ';' || (separator === table?.separator && table.titles.length > 1),
  };
}

/** Matches titles such as "Lesionados (2):", but not "Não vou jogar", which is an answer in a chat. */
const absentPeople =
  /^(j[ou]gador[ae]s )?(desist(iram|encias)|withdraw(n|als)|bajas|lesionad[oa]s|injured|ausentes|absent|na?o (vao|van a|podem|pueden)( j[ou]gar)?)( \(\d+)?$/;

/** What a title says about the lines below it. Undefined if the line is not a title. */
function titleIn({ alone, cells, isTitled }: Line, hasDivisions: boolean) {
  if (absentPeople.test(wordsIn(alone))) return { above: { status: alone } };
  const heading = cells.indexOf(alone) < 3 ? headingIn(alone) : undefined;
  const isRemark = isAboutList(alone);
  if (!alone || !(heading || isRemark || isTitled)) return undefined;
  // Below "Divisão 1", "Grupo A" is a part of it.
  if (heading?.division && hasDivisions && !/div|ª/i.test(alone)) return { isIgnored: true };
  // "Não confirmados:" ends the division above.
  const isEnd = !isRemark || /^\W*(ou?tr[oa]s|n[aã]o)/i.test(alone);
  return { above: heading ?? (isEnd ? {} : undefined), isIgnored: !heading };
}

/** The division in front of the first of several players: "Divisão 1; Ana Reis", or a merged cell. */
function divisionAbove({ columns, cells }: Line, isMerged: boolean): string | undefined {
  if (columns) return (isMerged && cells[columns.places.get('division')![0]!]) || undefined;
  return /\p{L}{3}/u.test(cells[0]!) ? headingIn(cells[0]!)?.division : undefined;
}

/** Matches "*Ouro* 🥇", "Grupo Prata (terças):", "Ouro | Prata", and the start of "Ouro: Ana, Rui". */
const groupTitle = new RegExp(
  `^(?:[^\\p{L}\\d,/()\\n]*${divisionNames.source}(?: *\\([^()\\n]*\\))?)+(?:[^\\p{L}\\d\\n]*$|(?=:| [-–—] ))`,
  'gimu',
);

/** Matches "Divisão 1", and "Divisão" above a column. */
const otherTitle = /(?:^|[\t;|])[^\w\t;|\n]*divis\S*(?:\W*\d| *[\t;|]| *$)/im;
/** Clubs also call their divisions "Ouro" and "Prata". A single one, or one among other titles, can be a surname. */
function withDivisions(text: string): string {
  const names = text.match(groupTitle)?.join('\n').toLowerCase().match(divisionNames);
  const areDivisions = new Set(names).size > 1 && !otherTitle.test(text);
  return areDivisions ? text.replace(groupTitle, (title) => title.replace(divisionNames, 'Divisão $1')) : text;
}

function read(text: string, hasSeveral: boolean) {
  const players: PastedLine[] = [];
  /** The columns, titles, totals and phone numbers that are left out, such as "Telefone" and "Total geral". */
  const ignored = new Set<string>();
  /** The titles and totals among them, which may be players such as "Nao Tanaka". */
  const leftOut: { readonly lineNumber: number; readonly title: string }[] = [];
  let above: Fields = {};
  let hasDivisions = false;
  const sections = sectionsOf(rowsOf(withDivisions(text.replace(invisible, ''))));
  for (const [index, section] of sections.entries()) {
    const { table, isBeside, rows } = section;
    if (isBeside !== sections[index - 1]?.isBeside) above = {};
    for (const title of table?.unused ?? []) ignored.add(title);
    const isMerged = hasMergedDivisions(section);
    const lines = rows.map((row) => ({ row, line: lineOf(row, table) }));
    // One or two cells alone above the first table are its titles.
    const isAboveTable = index === 0 && sections.length > 1;
    const others = isAboveTable ? lines.filter(({ line }) => !line.isEmpty && !titleIn(line, false)) : [];
    const areTitles = isAboveTable && others.length < 3 && others.every(({ line }) => line.isSingle);
    for (const { row, line } of lines) {
      const title =
        titleIn(line, hasDivisions) ?? (areTitles && !line.typed.includes('✓:') ? { isIgnored: true } : undefined);
      if (line.isEmpty) {
        if (line.hasPhone) ignored.add(row.line.trim());
      } else if (title) {
        // Every title ends a list of absent people, also "Confirmados".
        above = title.above ?? (above.status && !statusIn(above.status) ? {} : above);
        hasDivisions ||= /div/i.test(line.alone);
        if (title.isIgnored) {
          ignored.add(line.alone);
          leftOut.push({ lineNumber: row.lineNumber, title: line.alone });
        }
      } else {
        const division = divisionAbove(line, isMerged);
        if (division) above = { division };
        const isLast = row === rows.at(-1) && sections[index + 1]?.table !== undefined;
        const isDoubtful = row.isNote === true || (line.isSingle && isLast);
        const found = line.columns
          ? inTable(line.cells, line.columns)
          : playersIn(isBeside ? line.cells.filter(hasText) : line.cells, line.isClear, hasSeveral);
        const place = { lineNumber: row.lineNumber, above, isDoubtful };
        players.push(...found.flatMap(tidyPlayers).map((player) => ({ ...place, ...player })));
      }
    }
  }
  return { players, ignored: [...ignored], leftOut };
}

const last = new Map<boolean, { readonly text: string; readonly read: ReturnType<typeof read> }>();

/** Reads a list, but each text only once. `hasSeveral` reads several players from a line of more than five cells. */
export function readPasted(text: string, hasSeveral = false): ReturnType<typeof read> {
  if (last.get(hasSeveral)?.text !== text) last.set(hasSeveral, { text, read: read(text, hasSeveral) });
  return last.get(hasSeveral)!.read;
}
