import { isFirstName } from './first-names';
import { cellsOf } from './pasted-cells.rules';
import { isPerson, nameAt, withUsualCapitals } from './pasted-names.rules';
import { partsIn } from './pasted-parts.rules';
import type { Person } from './pasted-people.rules';
import { isNotActive, saidIn, statusIn, type Column } from './pasted-words.rules';

/** The columns of this app's own format. The last ones can be missing. */
const usual: readonly Column[] = ['name', 'nickname', 'email', 'status', 'division'];
export const areUsual = (columns: readonly (Column | undefined)[]): boolean =>
  columns.every((column, place) => usual[place] === column);

/** Whether a line without a header is in the format of this app, unlike "Ana Reis; Rui Sá" and "Ana; Rui; Eva". */
export function hasUsualFormat(text: string): boolean {
  const cells = text.includes(';') ? cellsOf(text, ';') : [];
  const isFilled = cells.filter(Boolean).length > 1;
  if (!isFilled || isPerson(cells[2])) return /^;;;|; ;/.test(text) || (/^[^@;]+;+$/.test(text) && isPerson(cells[0]));
  return cells.length > 4 || !(isPerson(cells[1]) && cells[1]!.includes(' '));
}

/** The column of a cell that can only belong there. */
function clearColumnOf(cell: string): Column | undefined {
  if (/[^\s@]@/.test(cell)) return 'email';
  if (saidIn(cell).status || (/\p{L}{2}/u.test(cell) && statusIn(cell))) return 'status';
  return saidIn(cell).division ? 'division' : undefined;
}

/** Reads a player in this app's format. Some cells can be left out if the others are clear, as in "Ana; suplente". */
function playerIn(cells: readonly string[], header?: readonly unknown[]): readonly Person[] {
  const fields: Partial<Record<Column, string>> = {};
  const unused: string[] = [];
  // "ana@x.test;Ana" and "Divisão 1;Ana"
  const isTurned = /^\S+@\S+$/.test(cells[0]!) || (saidIn(cells[0]!).division && isPerson(cells[1]));
  for (const [place, cell] of cells.entries()) {
    if (!/[\p{L}\d❌]/u.test(cell)) continue;
    const isInPlace = cells.length >= (header ?? usual).length && !/[^\s@]@/.test(cell);
    let column = isInPlace || (place === 0 && !isTurned) ? usual[place] : undefined;
    if (!column || fields[column]) {
      const isDivision = place > 0 && (!header || place === cells.length - 1) && /^\d+$/.test(cell);
      const clear = clearColumnOf(cell) ?? (isDivision ? 'division' : undefined);
      column = clear ?? (isInPlace ? undefined : fields.name ? usual[place] : 'name');
    }
    if (column && !fields[column]) fields[column] = cell;
    else unused.push(cell);
  }
  const { name: typed = '', email = '', ...others } = fields;
  const name = typed.replace(/^([^,]+), *([^,\d]+)$/, '$2 $1');
  const people = /[/&+]|\S@/.test(name) ? partsIn(name).flatMap((part) => part.name ?? []) : [];
  const emails = email.split(/[\s/&;,]+(?=\S+@)/);
  const found = people.length > 0 ? people : [{ name }];
  return found.map((person, place) => ({
    ...{ ...others, name: withUsualCapitals(person.name), email: emails[place] || undefined, isKnown: true },
    // "Rui 3.5" is Rui, and "pago" may be no name.
    isOdd:
      nameAt(person.name)?.isOdd === true ||
      /\d[.,]\d/.test(person.name) ||
      (/^\p{Ll}/u.test(person.name) && !isFirstName(person.name.split(' ')[0]!)),
    unclear: [...unused, ...emails.slice(found.length)].join(', ') || undefined,
  }));
}

/** Reads a line in this app's format. `hasSeveral` reads several players from more than five cells. */
export function playersIn(text: string, hasSeveral: boolean, header?: readonly unknown[]) {
  const cells = cellsOf(text.replace(/^\d{1,3}[.)ºª-]+ /, ''), ';');
  if (/^\d{1,3}\W*[ºª]?$/.test(cells[0]!)) cells.shift();
  // "Divisão 1;Ana" also counts for ";Rui" below.
  const before = saidIn(cells[0]!).division && !isPerson(cells[0]) ? cells[0] : undefined;
  if (!hasSeveral || cells.length < 6) return { before, people: playerIn(cells, header) };
  const players: Person[] = [];
  for (let next = 0; next < cells.length;) {
    const player = [0, 1, 2, 3].map((place) => cells[next + place] ?? '');
    next += player.length;
    if (player.some(Boolean)) players.push(...playerIn([...player, (!isNotActive(player[3]) && cells[next++]) || '']));
  }
  return { before, people: players };
}
