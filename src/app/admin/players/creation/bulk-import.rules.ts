import type { SentTo } from '../../../core/connection/server-functions';
import { longestListedName } from '../../../core/data/leagues/league-settings';
import type { ClubPlayer } from '../../../core/data/people/club-player.record';
import { firstAddressOf } from '../../../core/data/people/known-people.rules';
import { divisionNumberOf } from '../../../core/names/competition-id.rules';
import { emailKey, foldName } from '../../../core/names/text-keys';
import { groupedBy } from '../../../core/tools/lists';
import { parsePastedPlayers, type PastedListScene, type PastedPlayer } from '../../pasted-list/pasted-list';
import type { ConflictFinder, IdentityWarning, ListedPerson } from '../people/person.rules';
import { normalizePlayerNickname, normalizePlayerText, playerNameKey } from '../people/person.rules';
import type { DivisionRosterCard } from '../roster/roster-cards.rules';
import type { BulkImportTexts } from './bulk-import.texts';

export interface PlayerBulkImportPreviewItem extends Pick<
  PastedPlayer,
  'lineNumber' | 'displayName' | 'nickname' | 'email' | 'division' | 'meant' | 'unknownStatus'
> {
  readonly leagueStatus: 'active' | 'substitute' | 'inactive';
  readonly divisionId: string;
  readonly divisionName: string;
  /** Whether the player is to play, but the list names no division of the league. */
  readonly needsDivision: boolean;
  readonly valid: boolean;
  /** Errors prevent the import, warnings don't. */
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

export interface ImportSurroundings extends Omit<PastedListScene, 'hasSeveralInLine'> {
  /** The divisions of the active season. */
  readonly divisions: readonly DivisionRosterCard[];
  readonly people: ConflictFinder<ListedPerson & { readonly leagueStatus?: string }>;
  readonly words: ImportWords;
}

const leagueStatusOf = { active: 'active', substitute: 'substitute', outside: 'inactive' } as const;

/**
 * Finds a division by its name or number: "Ouro", "2", "Division 2". Accents must match. Groups and series have no name of
 * their own: "B" is the second division.
 */
function findDivision({ division, divisionNumber }: PastedPlayer, divisions: readonly DivisionRosterCard[]) {
  const wanted = normalizePlayerText(division);
  if (!wanted) return undefined;
  const found = divisions.find(({ name: own, order }) =>
    [own, `${order}`, `Divisão ${order}`, `Division ${order}`, `División ${order}`]
      .map(normalizePlayerText)
      .includes(wanted),
  );
  return found ?? (wanted.startsWith('div') ? undefined : divisions.find(({ order }) => order === divisionNumber));
}

/** A line whose messages are still being collected. The sets prevent duplicates. */
interface ImportLine extends Omit<PlayerBulkImportPreviewItem, 'valid' | 'errors' | 'warnings'> {
  readonly errors: Set<string>;
  readonly warnings: Set<string>;
}

function parsePlayerBulkImportLine(
  player: PastedPlayer,
  { people, words, divisions, isSeasonLocked }: ImportSurroundings,
): ImportLine {
  const { lineNumber, displayName, nickname, email, status, division: typed, meant, warningCodes } = player;
  const isLong = [displayName, nickname].some(({ length }) => length > longestListedName);
  const { texts } = words;
  const division = findDivision(player, divisions);
  const shared = people.findPlayerEmailConflict(email);
  const conflict = people.findPlayerIdentityConflict(displayName, nickname);
  const warning = people.findPlayerIdentityWarning(displayName, nickname);

  const isHeldBack = isSeasonLocked && !meant.person && (status !== 'outside' || division !== undefined);
  const isDisabled = !meant.person && shared?.leagueStatus === 'disabled';
  const needsDivision = !isHeldBack && !meant.person && status === 'active' && !division;
  const errors = [
    isHeldBack && texts.seasonRuns,
    warningCodes.includes('missing_name') && texts.missingName,
    isLong && texts.longName,
    warningCodes.includes('invalid_email') && words.invalidEmail,
    needsDivision && texts.missingDivision,
    needsDivision && typed !== '' && texts.unknownDivision(typed),
    warningCodes.includes('several_people') && texts.severalPeople,
    isDisabled && words.sharedEmail(shared),
  ];
  const warnings = meant.person
    ? [messageForExisting(player, texts)]
    : [
        shared && !isDisabled && words.sharedEmail(shared),
        conflict && words.identityConflict(conflict),
        warning && words.identityWarning(warning),
        warningCodes.includes('odd_name') && texts.oddName,
        typed !== '' && !division && !needsDivision && texts.unknownDivision(typed),
        player.unused && texts.unused(player.unused),
        player.unknownStatus && texts.unknownStatus(player.unknownStatus),
      ];
  const messagesIn = (found: readonly (string | false | undefined)[]) =>
    new Set(found.filter((text) => typeof text === 'string'));
  return {
    ...{ lineNumber, displayName, nickname, email, meant, unknownStatus: player.unknownStatus },
    ...{ division: typed, needsDivision },
    leagueStatus: leagueStatusOf[status],
    divisionId: division?.id ?? '',
    divisionName: division?.name ?? words.noDivision,
    errors: messagesIn(errors),
    warnings: messagesIn(warnings),
  };
}

/** The message for a person who is already in the club. It is the only one, because this person is not imported. */
function messageForExisting(player: PastedPlayer, texts: BulkImportTexts): string {
  if (firstAddressOf(player)) return texts.getsEmail;
  return player.meant.person?.emails.includes(emailKey(player.email)) ? texts.knownEmail : texts.knownPlayer;
}

/** Warns about lines that may mean the same person. */
function addBatchConflicts(lines: readonly ImportLine[], texts: BulkImportTexts): void {
  const nameOf = ({ displayName }: ImportLine) => playerNameKey(displayName);
  const nicknameOf = ({ nickname }: ImportLine) => normalizePlayerNickname(nickname);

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

/** Visits each line of a new player, together with every other line that has the same key. */
function forEachPair(
  lines: readonly ImportLine[],
  keyOf: (line: ImportLine) => string,
  visit: (line: ImportLine, other: ImportLine) => void,
): void {
  const groups = groupedBy(lines, keyOf);
  groups.delete('');
  for (const group of groups.values()) {
    for (const line of group.filter(({ meant }) => !meant.person))
      for (const other of group) if (other !== line) visit(line, other);
  }
}

function addCapacityWarnings(
  newcomers: readonly ImportLine[],
  divisions: readonly DivisionRosterCard[],
  texts: BulkImportTexts,
): void {
  for (const { id, name, playerCount, maxPlayers, freeSlots } of divisions) {
    const coming = newcomers.filter(
      ({ errors, leagueStatus, divisionId }) => errors.size === 0 && leagueStatus === 'active' && divisionId === id,
    );
    for (const [index, { warnings }] of coming.entries()) {
      const count = playerCount + index + 1;
      if (freeSlots === 0) warnings.add(texts.divisionFull(name));
      else if (index >= freeSlots) warnings.add(texts.divisionWillExceed(name, count, maxPlayers));
    }
  }
}

export function buildPlayerBulkImportPreview(text: string, around: ImportSurroundings): PlayerBulkImportPreviewItem[] {
  const { texts } = around.words;
  const players = parsePastedPlayers(text, around);
  const lines = players.map((player) => parsePlayerBulkImportLine(player, around));
  addBatchConflicts(lines, texts);
  lines.forEach(({ warnings }, index) => {
    if (warnings.size === 0 && players[index]!.warningCodes.includes('maybe_known')) warnings.add(texts.mayBeKnown);
  });
  addCapacityWarnings(
    lines.filter(({ meant }) => !meant.person),
    around.divisions,
    texts,
  );
  return lines.map(({ errors, warnings, ...line }) => ({
    ...line,
    valid: errors.size === 0,
    errors: [...errors],
    warnings: [...warnings],
  }));
}

/** The new players, and the people of the club who get their first email address. */
export const newsIn = (items: readonly PlayerBulkImportPreviewItem[]): PlayerBulkImportPreviewItem[] =>
  items.filter((item) => !item.meant.person || firstAddressOf(item));

/** What the server needs to store the list. `cards` are those that the admin has seen. */
export function listToSend(
  items: readonly PlayerBulkImportPreviewItem[],
  seasonId: string,
  cards: readonly ClubPlayer[],
  now: Date,
): SentTo<'importPlayers'> {
  const news = newsIn(items);
  const names = new Set(news.map(({ displayName }) => foldName(displayName)));
  return {
    seasonId,
    players: news.map(({ displayName, nickname, email, leagueStatus, divisionId, meant: { person } }) => ({
      ...{ displayName, nickname, email, personId: person?.id },
      status: person || leagueStatus === 'inactive' ? 'outside' : leagueStatus,
      divisionNumber: divisionNumberOf(divisionId),
    })),
    seenIds: cards.filter(({ displayName }) => names.has(foldName(displayName))).map(({ id }) => id),
    enteredAt: now.toISOString(),
  };
}
