import { firstAddressOf, type ClubPersonKnown } from '../../../core/data/people/known-people.rules';
import { peopleMeant, type PeopleChosen, type PersonMeant } from '../../../core/names/people-meant.rules';
import { emailKey } from '../../../core/names/text-keys';
import { groupedBy } from '../../../core/tools/lists';
import {
  cellsBelow,
  cellsUnder,
  isEmptyLine,
  isPlayerBulkImportHeaderLine,
  pastedCells,
  pastedHeading,
  pastedStatus,
  type PastedHeading,
  type PastedStatus,
} from '../../shared/pasted-players.rules';
import type { ConflictFinder, IdentityWarning, ListedPerson } from '../people/person.rules';
import { isPlayerEmailInvalid, normalizePlayerNickname, normalizePlayerText } from '../people/person.rules';
import type { DivisionRosterCard } from '../roster/roster-cards.rules';
import type { BulkImportTexts } from './bulk-import.texts';
import { placeNewPlayer, type Club, type PlacedPlayer } from './new-players.rules';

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
  /** Whom of the club the line means: they don't come in again. */
  readonly meant: PersonMeant<ClubPersonKnown>;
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
  readonly clubPeople: readonly ClubPersonKnown[];
  readonly chosen?: PeopleChosen;
  /** Nobody new comes into a division then: who has none needs none. */
  readonly isSeasonLocked: boolean;
  readonly people: ConflictFinder<ListedPerson & { readonly leagueStatus?: string }>;
  readonly words: ImportWords;
}

const leagueStatusOf = { active: 'active', substitute: 'substitute', outside: 'inactive' } as const;

/** By its name or its number in any of the three languages, accents included. */
function findDivisionByImportName<D extends ImportDivision>(name: string, divisions: readonly D[]) {
  const wanted = normalizePlayerText(name);
  if (!wanted) return undefined;
  return divisions.find(({ name: own, order }) =>
    [own, `${order}`, `Divisão ${order}`, `Division ${order}`, `División ${order}`]
      .map(normalizePlayerText)
      .includes(wanted),
  );
}

/** Findings while they are being collected; no text comes twice. */
interface Draft extends Omit<PlayerBulkImportPreviewItem, 'valid' | 'errors' | 'warnings' | 'meant'> {
  readonly errors: Set<string>;
  readonly warnings: Set<string>;
}

function parsePlayerBulkImportLine(
  cells: readonly string[],
  lineNumber: number,
  around: ImportSurroundings,
  below: PastedStatus = 'active',
): Draft {
  const { people, words, divisions, isSeasonLocked } = around;
  const [displayName = '', nickname = '', email = '', status = '', divisionText = ''] = cells;
  const usual = divisionText !== '' ? 'active' : isSeasonLocked ? 'outside' : below;
  const leagueStatus = leagueStatusOf[pastedStatus(status) ?? usual];
  const division = findDivisionByImportName(divisionText, divisions);
  const shared = people.findPlayerEmailConflict(email);
  const conflict = people.findPlayerIdentityConflict(displayName, nickname);
  const warning = people.findPlayerIdentityWarning(displayName, nickname);

  const isHeldBack = isSeasonLocked && (leagueStatus !== 'inactive' || division !== undefined);
  const errors = [
    isHeldBack && words.texts.seasonRuns,
    displayName === '' && words.texts.missingName,
    isPlayerEmailInvalid(email) && words.invalidEmail,
    !isHeldBack && leagueStatus === 'active' && !division && words.texts.missingDivision,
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

/** Who is in the club already doesn't come in again, and nothing else need be said of them. */
function tellWhoIsMeant(line: Draft, meant: PersonMeant<ClubPersonKnown>, texts: BulkImportTexts, isSaid: boolean) {
  const { warnings, errors, email } = line;
  const { person, isOpen, among } = meant;
  if (isOpen) errors.add(texts.severalPeople);
  if (!person) {
    if (!isOpen && !isSaid && among.length > 0 && warnings.size === 0) warnings.add(texts.mayBeKnown);
    return;
  }
  warnings.clear();
  errors.delete(texts.missingDivision);
  if (firstAddressOf({ email, meant })) warnings.add(texts.getsEmail);
  else warnings.add(person.emails.includes(emailKey(email)) ? texts.knownEmail : texts.knownPlayer);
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
  let above: PastedHeading | undefined;
  for (const [index, line] of text.split(/\r?\n/).entries()) {
    const heading = pastedHeading(line);
    if (isPlayerBulkImportHeaderLine(line)) cellsOf = cellsBelow(line);
    else if (heading) above = heading;
    else if (!isEmptyLine(line))
      lines.push(parsePlayerBulkImportLine(cellsUnder(cellsOf(line), above), index + 1, around, above?.status));
  }
  addBatchConflicts(lines, around.words.texts);
  const { texts } = around.words;
  const meant = peopleMeant(lines, around.clubPeople, around.chosen);
  lines.forEach((line, index) => {
    const who = meant[index]!;
    tellWhoIsMeant(line, who, texts, around.chosen?.has(who.key) === true);
  });
  const newcomers = lines.filter((_, index) => !meant[index]!.person);
  for (const { email, errors, warnings } of newcomers) {
    const owner = around.people.findPlayerEmailConflict(email);
    if (owner?.leagueStatus !== 'disabled') continue;
    const text = around.words.sharedEmail(owner);
    warnings.delete(text);
    errors.add(text);
  }
  addCapacityWarnings(newcomers, around.cards, texts);
  return lines.map(({ errors, warnings, ...line }, index) => ({
    ...line,
    meant: meant[index]!,
    valid: errors.size === 0,
    errors: [...errors],
    warnings: [...warnings],
  }));
}

/** Those of a list whom the club hasn't got yet, each with card and place. */
export const placeNewcomers = (
  items: readonly PlayerBulkImportPreviewItem[],
  club: Club,
  poolId: string,
  startedAt: Date,
): PlacedPlayer[] =>
  items.flatMap((item, index) => {
    if (item.meant.person) return [];
    const player = { ...item, divisionId: item.leagueStatus === 'active' ? item.divisionId : poolId };
    return placeNewPlayer(player, club, 'admin_player_bulk_import', new Date(startedAt.getTime() + index));
  });
