import type { AppLanguage } from '../../../core/language/app-language';
import { translateCourtLabel } from '../../../core/language/competition-label.rules';
import type { ChatSystemMessageKind } from '../../../core/data/chat/chat-message-kind';
import type { Match, MatchSetScore } from '../../../core/data/matches/match.record';
import { dateFormat } from '../../../core/language/date-format';
import { dayOfStart } from '../../matches/match-night.rules';
import { workflowTexts } from './workflow.texts';

/** The kind and the text of a system message about a step of a match. */
export interface WorkflowMessage {
  readonly kind: ChatSystemMessageKind;
  readonly text: string;
}

export interface ScheduleProposal {
  readonly date: string;
  readonly startTime: string;
  readonly endTime?: string;
}

export type MatchTeams = Pick<Match, 'teamA' | 'teamB'>;
export type PlayedMatch = Pick<Match, 'teamA' | 'teamB' | 'substitutions' | 'score' | 'workflowMeta'>;

const noValue = '—';

export const paragraphs = (...written: readonly string[]): string => written.join('\n\n');

/** The first name that is not blank. */
export const firstName = (...names: readonly (string | undefined)[]): string =>
  names.map((name) => name?.trim()).find(Boolean) ?? '';

/** The original players, without substitutes. */
export const playersLabel = ({ teamA, teamB }: MatchTeams): string =>
  `${teamA.player1Name} / ${teamA.player2Name} vs ${teamB.player1Name} / ${teamB.player2Name}`;

const setLabels = (score: readonly MatchSetScore[] = []): string[] => score.map((set) => `${set.teamA}-${set.teamB}`);

/** The score as the chats page writes it. */
export const chatScoreLabel = (score: readonly MatchSetScore[] | undefined): string => setLabels(score).join(' · ');

/** The score as the match page and the admin sections write it. */
export const scoreLabel = (score: readonly MatchSetScore[] | undefined): string =>
  setLabels(score).join(' / ') || noValue;

export function slotLabel(
  language: AppLanguage,
  match: Pick<Match, 'scheduledDate' | 'scheduledStartTime' | 'scheduledEndTime' | 'courtName'>,
): string {
  const end = match.scheduledEndTime ? ` - ${match.scheduledEndTime}` : '';
  const time = `${match.scheduledStartTime || noValue}${end}`;
  return [
    match.scheduledDate || noValue,
    time,
    translateCourtLabel(match.courtName, language) || workflowTexts[language].court,
  ].join(' · ');
}

/** The date of a match with its weekday and year, in the given language. Returns an invalid date unchanged. */
export function dateLabel(language: AppLanguage, date: string, startTime: string): string {
  const day = new Date(`${date}T00:00:00`);
  if (Number.isNaN(day.getTime())) return date;
  const format = dateFormat(language, { weekday: 'short', day: '2-digit', month: 'short', year: 'numeric' });
  return dayOfStart(format.format(day), startTime, language);
}

export function proposalLabel(language: AppLanguage, { date, startTime, endTime }: ScheduleProposal): string {
  return `${dateLabel(language, date, startTime)} · ${startTime}${endTime ? ` - ${endTime}` : ''}`;
}
