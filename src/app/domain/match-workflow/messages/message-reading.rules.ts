import type { ChatSystemMessageKind } from '../../../core/data/chat/chat-message-kind';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import type { MatchSetScore } from '../../../core/data/matches/match.record';
import { foldText } from '../../../core/names/text-keys';
import type { MatchTeams, ScheduleProposal } from './message-parts.rules';
import {
  adminScheduleValidationPhrases,
  allPlayersAcceptedResultPhrases,
  homeClosingPhrases,
  resultApprovalPhrases,
  resultClosingPhrases,
  scheduleApprovalPhrases,
} from './workflow-phrases';

/** What a reader looks at. The sender's name is "Sistema" on all of these messages, so nobody reads it. */
export type ReadMessage = Pick<ChatMessage, 'id' | 'kind' | 'systemKind' | 'text' | 'senderUserId'>;

const holdsOneOf = (phrases: readonly string[]): ((text: string) => boolean) => {
  const folded = phrases.map(foldText);
  return (text) => {
    const read = foldText(text);
    return folded.some((phrase) => read.includes(phrase));
  };
};

const isOfKind = (message: ReadMessage, kind: ChatSystemMessageKind): boolean =>
  message.kind === 'system' && message.systemKind === kind;

const approvesResult = holdsOneOf(resultApprovalPhrases);
const closesResult = holdsOneOf(resultClosingPhrases);
const closesResultAtHome = holdsOneOf(homeClosingPhrases);
const tellsAllAccepted = holdsOneOf(allPlayersAcceptedResultPhrases);
const approvesSchedule = holdsOneOf(scheduleApprovalPhrases);
const validatesSchedule = holdsOneOf(adminScheduleValidationPhrases);

export const isResultApproval = (message: ReadMessage): boolean =>
  isOfKind(message, 'match_result_confirmed') && approvesResult(message.text);

export const isResultApprovedByAll = (message: ReadMessage): boolean =>
  isOfKind(message, 'match_result_confirmed') && tellsAllAccepted(message.text);

export const isResultClosing = (message: ReadMessage): boolean =>
  isOfKind(message, 'match_finalized') || (isOfKind(message, 'match_result_confirmed') && closesResult(message.text));

/** The home page also closes a submission on the admin section's rejection, which is an announcement. */
export const isResultClosingAtHome = (message: ReadMessage): boolean =>
  message.kind === 'system' && (message.systemKind === 'match_finalized' || closesResultAtHome(message.text));

export const isScheduleApproval = (message: ReadMessage): boolean =>
  isOfKind(message, 'match_rescheduled') && approvesSchedule(message.text);

export const isScheduleValidation = (message: ReadMessage): boolean =>
  isOfKind(message, 'match_rescheduled') && validatesSchedule(message.text);

const approvalPhrases = [...resultApprovalPhrases, ...scheduleApprovalPhrases].map(foldText);

/** Who approves, without the words that follow: a nickname like "cor" stands in those too. */
export function approverIn({ text }: ReadMessage): string {
  const read = foldText(text);
  const ends = approvalPhrases.map((phrase) => read.indexOf(phrase)).filter((place) => place >= 0);
  return read
    .slice(0, Math.min(...ends))
    .replace(/^[^\p{L}\p{N}]+/u, '')
    .trim();
}

export const isSubstituteAssignment = (message: ReadMessage): boolean => isOfKind(message, 'substitute_assigned');

const linesOf = (text: string): string[] =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);

// The built-in word boundary takes "ó" for the end of a word, and older web views know no look-behind.
const wholeWords = (...phrases: readonly string[]): RegExp =>
  new RegExp(`(?:^|[^\\p{L}\\p{N}])(?:${phrases.join('|')})(?=$|[^\\p{L}\\p{N}])`, 'iu');

const submitterPhrase = wholeWords('submeteu o resultado', 'envió el resultado', 'submitted the result');
const scheduleRequesterPhrase = wholeWords('pediu alteração', 'pidió cambiar', 'requested a schedule change');
const substituteRequesterWord = wholeWords('pediu', 'pidio', 'pidió', 'requested');

function nameBefore(phrase: RegExp, lines: readonly string[]): string {
  const line = lines.find((candidate) => phrase.test(candidate));
  return line?.slice(0, line.search(phrase)).trim() ?? '';
}

export const submitterName = (text: string): string => nameBefore(submitterPhrase, linesOf(text));

export const scheduleRequesterName = (text: string): string => nameBefore(scheduleRequesterPhrase, linesOf(text));

/** The title is skipped: "Substitute requested" names nobody. */
export function substituteRequesterName(text: string): string {
  const lines = linesOf(text.replace(/^\s*🙋\s*/u, ''));
  return nameBefore(substituteRequesterWord, lines.length > 1 ? lines.slice(1) : lines);
}

const assignedSubstitute = /adicionou (.+?) como substituto|añadió (.+?) como suplente|added (.+?) as substitute/iu;

export function assignedSubstituteName(text: string): string {
  const [, ...names] = assignedSubstitute.exec(text) ?? [];
  return names.find(Boolean)?.trim() ?? '';
}

/** The sets of the result line; none when the line or its sets are missing. */
export function submittedScore(text: string): MatchSetScore[] {
  const result = linesOf(text).find((line) => /^result(?:ado)?:/i.test(line)) ?? '';
  return [...result.matchAll(/(\d+)\s*[-–]\s*(\d+)/g)].map(([, teamA, teamB]) => ({
    teamA: Number(teamA),
    teamB: Number(teamB),
  }));
}

const technicalSlot =
  /(?:dados técnicos|datos técnicos|technical slot):\s*(\d{4}-\d{2}-\d{2})\s*(?:·|-|às|a las|at)?\s*(\d{2}:\d{2})(?:\s*[-–]\s*(\d{2}:\d{2}))?/iu;

export function proposedSlot(text: string): ScheduleProposal | undefined {
  const [, date, startTime, endTime] = technicalSlot.exec(text) ?? [];
  return date && startTime ? { date, startTime, endTime } : undefined;
}

/** The other player of the first pair in which `isPlayer` finds somebody; "" when it finds nobody. */
export function partnerName(match: MatchTeams | undefined, isPlayer: (name: string) => boolean): string {
  for (const { player1Name, player2Name } of match ? [match.teamA, match.teamB] : []) {
    if (isPlayer(player1Name)) return player2Name.trim();
    if (isPlayer(player2Name)) return player1Name.trim();
  }
  return '';
}
