import type { AppLanguage } from '../../../core/language/app-language';
import type { Match } from '../../../core/data/matches/match.record';
import { onCourtLabel } from '../../../core/names/match-player-name.rules';
import {
  paragraphs,
  proposalLabel,
  slotLabel,
  type PlayedMatch,
  type ScheduleProposal,
  type WorkflowMessage,
} from './message-parts.rules';
import { workflowTexts } from './workflow.texts';

const noteOfGeneratedCalendar = 'Calendário criado pelo arranque da calendarização da liga.';

export type ScheduleAnnouncement = 'completed' | 'rescheduled' | 'updated';

/** The title of the news that a match has lost its date or time. Undefined if it has both. */
export function openSlotTitle(
  language: AppLanguage,
  { scheduledDate, scheduledStartTime }: Pick<Match, 'scheduledDate' | 'scheduledStartTime'>,
): string | undefined {
  const { newDateOpen, newTimeOpen } = workflowTexts[language];
  if (!scheduledDate) return newDateOpen;
  return scheduledStartTime ? undefined : newTimeOpen;
}

/**
 * Announces a new date, time or court, or that a new date is still to be set. `place` names the division and the round
 * as the page shows them.
 */
export function scheduleAnnouncedMessage(
  language: AppLanguage,
  announcement: ScheduleAnnouncement,
  match: Match,
  place: string,
): WorkflowMessage {
  const texts = workflowTexts[language];
  const titles: Record<ScheduleAnnouncement, string> = {
    completed: texts.scheduleCompleted,
    rescheduled: texts.scheduleMoved,
    updated: texts.scheduleUpdated,
  };
  const title = openSlotTitle(language, match) ?? titles[announcement];
  const slot = match.scheduledDate ? [slotLabel(language, match)] : [];
  const about = [place, ...slot, onCourtLabel(match)].join('\n');
  const note = noteOfAdmin(match.schedulingMeta?.note);
  return {
    kind: announcement === 'rescheduled' ? 'match_rescheduled' : 'match_scheduled',
    text: paragraphs(`📅 ${title}`, about, ...(note ? [texts.note(note)] : [])),
  };
}

/** The note of an admin; empty for the default note of generated calendars. */
export function noteOfAdmin(stored: string | undefined): string {
  const note = stored?.trim() ?? '';
  return note === noteOfGeneratedCalendar ? '' : note;
}

export const scheduleValidatedMessage = (language: AppLanguage, proposal: ScheduleProposal): WorkflowMessage => ({
  kind: 'match_rescheduled',
  text: workflowTexts[language].scheduleValidated(proposalLabel(language, proposal)),
});

export function rescheduleRejectedMessage(language: AppLanguage, match: PlayedMatch): WorkflowMessage {
  const texts = workflowTexts[language];
  const title = `❌ ${texts.rescheduleRejectedTitle}`;
  return {
    kind: 'reschedule_rejected',
    text: paragraphs(title, texts.match(onCourtLabel(match)), texts.scheduleStays),
  };
}
