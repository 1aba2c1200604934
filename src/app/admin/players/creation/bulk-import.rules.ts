import { emailKey } from '../../../core/names/text-keys';
import { groupedBy } from '../../../core/tools/lists';
import { isPlayerBulkImportHeaderLine, pastedCells, cellsBelow } from '../../shared/pasted-players.rules';
import { peopleMeant } from '../../shared/people-meant.rules';
import type { ConflictFinder, IdentityWarning, ListedPerson } from '../people/person.rules';
import { isPlayerEmailInvalid, normalizePlayerNickname, normalizePlayerText } from '../people/person.rules';
import type { DivisionRosterCard } from '../roster/roster-cards.rules';
import type { BulkImportTexts } from './bulk-import.texts';

export interface PlayerBulkImportPreviewItem {
  /** In the pasted text, where blank lines and headers count. */
  readonly lineNumber: number;
  readonly displayName: string;
  readonly nickname: string;
  readonly email: string;
  readonly leagueStatus: 'active' | 'substitute' | 'inactive';
  readonly divisionId: string;
  readonly divisionName: string;
  readonly valid: boolean;
  /** They keep the line from being imported; warnings don't. */
  readonly errors: readonly string[];
  readonly warnings: readonly string[];
}

export interface ImportWords {
  readonly texts: BulkImportTexts;
  readonly noDivision: string;
  readonly invalidEmail: string;
  readonly sharedEmail: (other: ListedPerson) => string;
  readonly identityConflict: (conflict: { player: ListedPerson }) => string;
  readonly identityWarning: (warning: IdentityWarning<ListedPerson>) => string;
}

interface ImportDivision {
  readonly id: string;
  readonly name: string;
  readonly order: number;
}

export interface ImportSurroundings {
  readonly divisions: readonly ImportDivision[];
  readonly cards: readonly DivisionRosterCard[];
  readonly listed: readonly ListedPerson[];
  readonly people: ConflictFinder<ListedPerson>;
  readonly words: ImportWords;
}

const statuses: Readonly<Record<string, PlayerBulkImportPreviewItem['leagueStatus']>> = {
  suplente: 'substitute',
  substitute: 'substitute',
  substitutes: 'substitute',
  'fora da liga': 'inactive',
  'outside league': 'inactive',
  'fuera de la liga': 'inactive',
  inactive: 'inactive',
  inativo: 'inactive',
  inactivo: 'inactive',
};

/** By its name or its number in any of the three languages, accents included. */
function findDivisionByImportName<D extends ImportDivision>(name: string, divisions: readonly D[]) {
  const wanted = normalizePlayerText(name);
  if (!wanted) return undefined;
  return divisions.find(({ name: own, order }) =>
    [own, `Divisão ${order}`, `Division ${order}`, `División ${order}`].map(normalizePlayerText).includes(wanted),
  );
}

/** Findings while they are being collected; no text comes twice. */
interface Draft extends Omit<PlayerBulkImportPreviewItem, 'valid' | 'errors' | 'warnings'> {
  readonly errors: Set<string>;
  readonly warnings: Set<string>;
}

function parsePlayerBulkImportLine(cells: readonly string[], lineNumber: number, around: ImportSurroundings): Draft {
  const { people, words, divisions } = around;
  const [displayName = '', nickname = '', email = '', status = '', divisionText = ''] = cells;
  const leagueStatus = statuses[normalizePlayerText(status)] ?? 'active';
  const division = findDivisionByImportName(divisionText, divisions);
  const shared = people.findPlayerEmailConflict(email);
  const conflict = people.findPlayerIdentityConflict(displayName, nickname);
  const warning = people.findPlayerIdentityWarning(displayName, nickname);

  const errors = [
    displayName === '' && words.texts.missingName,
    isPlayerEmailInvalid(email) && words.invalidEmail,
    leagueStatus === 'active' && !division && words.texts.missingDivision,
    divisionText !== '' && !division && words.texts.unknownDivision(divisionText),
  ];
  const warnings = [
    shared && words.sharedEmail(shared),
    conflict && words.identityConflict(conflict),
    warning && words.identityWarning(warning),
  ];
  const told = (found: readonly (string | false | undefined)[]) =>
    new Set(found.filter((text) => typeof text === 'string'));
  return {
    lineNumber,
    displayName,
    nickname,
    email,
    leagueStatus,
    divisionId: division?.id ?? '',
    divisionName: division?.name ?? words.noDivision,
    errors: told(errors),
    warnings: told(warnings),
  };
}

/** Lines that say the same person, or might. Only lines that share something are compared. */
function addBatchConflicts(lines: readonly Draft[], texts: BulkImportTexts): void {
  const nameOf = ({ displayName }: Draft) => normalizePlayerText(displayName);
  const nicknameOf = ({ nickname }: Draft) => normalizePlayerNickname(nickname);

  forEachPair(
    lines,
    ({ email }) => emailKey(email),
    (line, other) => {
      line.warnings.add(texts.repeatedEmail(other.lineNumber));
    },
  );
  forEachPair(lines, nameOf, (line, other) => {
    const isSame = nicknameOf(line) === nicknameOf(other);
    line.warnings.add((isSame ? texts.repeatedIdentity : texts.repeatedName)(other.lineNumber));
  });
  forEachPair(lines, nicknameOf, (line, other) => {
    if (nameOf(line) !== nameOf(other)) line.warnings.add(texts.repeatedNickname(other.lineNumber));
  });
}

/** Each line with each other one that has the same key, from both sides. */
function forEachPair(
  lines: readonly Draft[],
  keyOf: (line: Draft) => string,
  tell: (line: Draft, other: Draft) => void,
): void {
  const groups = groupedBy(lines, keyOf);
  groups.delete('');
  for (const group of groups.values()) {
    for (const line of group) for (const other of group) if (other !== line) tell(line, other);
  }
}

/** Who is in the club already doesn't come in again, and nothing else need be said of them. Answers the others. */
function findNewcomers(lines: readonly Draft[], { listed, words }: ImportSurroundings): Draft[] {
  const meant = peopleMeant(lines, listed);
  return lines.filter(({ warnings, email }, index) => {
    if (!meant[index]) return true;
    warnings.clear();
    warnings.add(email ? words.texts.knownEmail : words.texts.knownPlayer);
    return false;
  });
}

function addCapacityWarnings(
  lines: readonly Draft[],
  cards: readonly DivisionRosterCard[],
  texts: BulkImportTexts,
): void {
  const cardOf = new Map(cards.map((card) => [card.id, card]));
  const coming = new Map<string, number>();
  for (const { leagueStatus, divisionId, errors, warnings } of lines) {
    const card = cardOf.get(divisionId);
    if (errors.size > 0 || leagueStatus !== 'active' || !card) continue;
    const count = (coming.get(divisionId) ?? 0) + 1;
    coming.set(divisionId, count);
    const { name, playerCount, maxPlayers, freeSlots } = card;
    if (freeSlots === 0) warnings.add(texts.divisionFull(name));
    else if (count > freeSlots) warnings.add(texts.divisionWillExceed(name, playerCount + count, maxPlayers));
  }
}

/** One item for each player in a pasted list, with all that speaks against the line. */
export function buildPlayerBulkImportPreview(text: string, around: ImportSurroundings): PlayerBulkImportPreviewItem[] {
  const lines: Draft[] = [];
  let cellsOf = pastedCells;
  for (const [index, line] of text.split(/\r?\n/).entries()) {
    if (isPlayerBulkImportHeaderLine(line)) cellsOf = cellsBelow(line);
    else if (line.trim() !== '') lines.push(parsePlayerBulkImportLine(cellsOf(line), index + 1, around));
  }
  addBatchConflicts(lines, around.words.texts);
  addCapacityWarnings(findNewcomers(lines, around), around.cards, around.words.texts);
  return lines.map(({ errors, warnings, ...line }) => ({
    ...line,
    valid: errors.size === 0,
    errors: [...errors],
    warnings: [...warnings],
  }));
}
