import { firstAddressOf } from '../../../core/data/people/known-people.rules';
import { emailKey } from '../../../core/names/text-keys';
import { groupedBy } from '../../../core/tools/lists';
import { parsePastedPlayers, type PastedListScene, type PastedPlayer } from '../../shared/pasted-players.rules';
import type { ConflictFinder, IdentityWarning, ListedPerson } from '../people/person.rules';
import { normalizePlayerNickname, normalizePlayerText } from '../people/person.rules';
import type { DivisionRosterCard } from '../roster/roster-cards.rules';
import type { BulkImportTexts } from './bulk-import.texts';
import { placeNewPlayer, type Club, type PlacedPlayer } from './new-players.rules';

export interface PlayerBulkImportPreviewItem extends Pick<
  PastedPlayer,
  'lineNumber' | 'displayName' | 'nickname' | 'email' | 'meant'
> {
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

export interface ImportSurroundings extends Omit<PastedListScene, 'hasSeveralInLine'> {
  /** Those of the season, with how full they are. */
  readonly divisions: readonly DivisionRosterCard[];
  readonly people: ConflictFinder<ListedPerson & { readonly leagueStatus?: string }>;
  readonly words: ImportWords;
}

const leagueStatusOf = { active: 'active', substitute: 'substitute', outside: 'inactive' } as const;

/** By its name or its number in any of the three languages, accents included. */
function findDivisionByImportName(name: string, divisions: readonly DivisionRosterCard[]) {
  const wanted = normalizePlayerText(name);
  if (!wanted) return undefined;
  return divisions.find(({ name: own, order }) =>
    [own, `${order}`, `Divisão ${order}`, `Division ${order}`, `División ${order}`]
      .map(normalizePlayerText)
      .includes(wanted),
  );
}

/** Findings while they are being collected; no text comes twice. */
interface Draft extends Omit<PlayerBulkImportPreviewItem, 'valid' | 'errors' | 'warnings'> {
  readonly errors: Set<string>;
  readonly warnings: Set<string>;
}

function parsePlayerBulkImportLine(
  player: PastedPlayer,
  { people, words, divisions, isSeasonLocked }: ImportSurroundings,
): Draft {
  const { lineNumber, displayName, nickname, email, status, division: typed, meant, warningCodes } = player;
  const { texts } = words;
  const division = findDivisionByImportName(typed, divisions);
  const shared = people.findPlayerEmailConflict(email);
  const conflict = people.findPlayerIdentityConflict(displayName, nickname);
  const warning = people.findPlayerIdentityWarning(displayName, nickname);

  const isHeldBack = isSeasonLocked && !meant.person && (status !== 'outside' || division !== undefined);
  const isDisabled = !meant.person && shared?.leagueStatus === 'disabled';
  const errors = [
    isHeldBack && texts.seasonRuns,
    warningCodes.includes('missing_name') && texts.missingName,
    warningCodes.includes('invalid_email') && words.invalidEmail,
    !isHeldBack && !meant.person && status === 'active' && !division && texts.missingDivision,
    typed !== '' && !division && texts.unknownDivision(typed),
    warningCodes.includes('several_people') && texts.severalPeople,
    isDisabled && words.sharedEmail(shared),
  ];
  const warnings = meant.person
    ? [textOfKnown(player, texts)]
    : [
        shared && !isDisabled && words.sharedEmail(shared),
        conflict && words.identityConflict(conflict),
        warning && words.identityWarning(warning),
      ];
  const told = (found: readonly (string | false | undefined)[]) =>
    new Set(found.filter((text) => typeof text === 'string'));
  return {
    ...{ lineNumber, displayName, nickname, email, meant },
    leagueStatus: leagueStatusOf[status],
    divisionId: division?.id ?? '',
    divisionName: division?.name ?? words.noDivision,
    errors: told(errors),
    warnings: told(warnings),
  };
}

/** People of the club don't come in again, and nothing else need be said of them. */
function textOfKnown(player: PastedPlayer, texts: BulkImportTexts): string {
  if (firstAddressOf(player)) return texts.getsEmail;
  return player.meant.person?.emails.includes(emailKey(player.email)) ? texts.knownEmail : texts.knownPlayer;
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

/** Each newcomer's line with each other one that has the same key. */
function forEachPair(
  lines: readonly Draft[],
  keyOf: (line: Draft) => string,
  tell: (line: Draft, other: Draft) => void,
): void {
  const groups = groupedBy(lines, keyOf);
  groups.delete('');
  for (const group of groups.values()) {
    for (const line of group.filter(({ meant }) => !meant.person))
      for (const other of group) if (other !== line) tell(line, other);
  }
}

function addCapacityWarnings(
  newcomers: readonly Draft[],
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

/** One item for each player in a pasted list, with all that speaks against the line. */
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
