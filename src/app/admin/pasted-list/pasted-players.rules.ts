import type { ClubPersonKnown } from '../../core/data/people/known-people.rules';
import {
  peopleMeant,
  type DescribedPerson,
  type PeopleChosen,
  type PersonMeant,
} from '../../core/names/people-meant.rules';
import { emailKey, foldText, isEmailAddress, personNameKey } from '../../core/names/text-keys';
import { divisionNumberIn, isNotActive, statusIn, type PastedStatus } from './pasted-words.rules';
import { readPasted } from './pasted-lines.rules';

/** The possible warnings about a pasted player, in the order in which they are shown. */
export type PastedWarning =
  | 'missing_name'
  | 'duplicate_identity'
  | 'odd_name'
  | 'invalid_email'
  | 'unused_cells'
  | 'shared_email'
  | 'unknown_status'
  | 'several_people'
  | 'maybe_known'
  | 'disabled';

/** One player of a pasted list. Missing fields are "". */
interface PlayerLine extends Required<DescribedPerson> {
  /** The line in the pasted text. Blank lines and headers count, too. */
  readonly lineNumber: number;
  readonly status: PastedStatus;
  /** The division as typed in the list. */
  readonly division: string;
  /** Its number, or NaN for a name such as "Ouro". */
  readonly divisionNumber: number;
  /** The status as typed, if it is not one of this app, such as "lesionado". The player counts as "active". */
  readonly unknownStatus?: string;
  /** The cells that don't count, such as a second address. */
  readonly unused?: string;
  readonly isDoubtful: boolean;
}

export interface PastedPlayer extends PlayerLine {
  readonly warningCodes: readonly PastedWarning[];
  /** The player card that the line refers to. */
  readonly meant: PersonMeant<ClubPersonKnown>;
}

export interface PastedListScene {
  readonly clubPeople?: readonly ClubPersonKnown[];
  readonly chosen?: PeopleChosen;
  /** The user who enters the list. */
  readonly writer?: { readonly name: string; readonly email: string } | null;
  /** Reads several players from a line of more than five cells. Otherwise the cells after the fifth don't count. */
  readonly hasSeveralInLine?: boolean;
  /** If locked, players without a status and a division stay outside the league. */
  readonly isSeasonLocked?: boolean;
}

function playerLinesIn(text: string, { hasSeveralInLine, isSeasonLocked }: PastedListScene): PlayerLine[] {
  const { players } = readPasted(text, hasSeveralInLine);
  return players.map((player) => {
    const { lineNumber, name, nickname = '', email = '', status: said = '', division: typed = '' } = player;
    // Lists often have "suplente" in the column of the divisions.
    const isStatus = said === '' && isNotActive(typed);
    const known = statusIn(isStatus ? typed : said);
    const division = isStatus ? '' : typed;
    return {
      ...{ lineNumber, displayName: name, nickname, email, division },
      isDoubtful: player.isOdd === true,
      divisionNumber: Number(/^\d+$/.test(division) ? division : divisionNumberIn(division)),
      unused: player.unclear,
      status: isSeasonLocked && !division && (!said || player.isTitled) ? 'outside' : (known ?? 'active'),
      unknownStatus: said && !known ? said : undefined,
    };
  });
}

/**
 * Adds the admin's email address to the line with their name, because it links the new card to their account. Requires
 * the full name: a first name alone may belong to another person.
 */
function withOwnAddress(lines: readonly PlayerLine[], { writer }: PastedListScene): readonly PlayerLine[] {
  const [name, email] = [personNameKey(writer?.name ?? ''), emailKey(writer?.email)];
  const own = lines.filter(({ displayName }) => personNameKey(displayName) === name);
  const isTheirs = name.includes(' ') && own.length === 1 && lines.every((line) => emailKey(line.email) !== email);
  return lines.map((line) => (isTheirs && line === own[0] && !line.email ? { ...line, email } : line));
}

/** Reads a pasted list of players, for all dialogs that accept one. The dialogs have the texts of the warnings. */
export function parsePastedPlayers(text: string, scene: PastedListScene): PastedPlayer[] {
  const { clubPeople = [], chosen } = scene;
  const lines = withOwnAddress(playerLinesIn(text, scene), scene);
  const meant = peopleMeant(lines, clubPeople, chosen);
  const addresses = new Set(clubPeople.flatMap(({ emails }) => emails));
  return lines.map((line, index) => {
    const { person, isOpen, isRepeated, among, key } = meant[index]!;
    const [name, email] = [foldText(line.displayName), emailKey(line.email)];
    const isNew = !person && !isOpen;
    const warnings: Readonly<Record<PastedWarning, boolean>> = {
      missing_name: name === '',
      duplicate_identity: isRepeated,
      odd_name: name !== '' && line.isDoubtful,
      invalid_email: email !== '' && !isEmailAddress(email),
      unused_cells: line.unused !== undefined,
      shared_email: isNew && email !== '' && addresses.has(email),
      unknown_status: line.unknownStatus !== undefined,
      several_people: isOpen,
      maybe_known: isNew && among.length > 0 && !chosen?.has(key),
      disabled: person?.isDisabled === true,
    };
    addresses.add(email);
    const warningCodes = (Object.keys(warnings) as PastedWarning[]).filter((code) => warnings[code]);
    return { ...line, warningCodes, meant: meant[index]! };
  });
}
