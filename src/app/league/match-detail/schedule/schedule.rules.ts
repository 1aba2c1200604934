import { Refusal } from '../../../core/connection/refusal';
import type { Match, MatchRescheduleMeta, MatchSchedulingMeta } from '../../../core/data/matches/match.record';
import { isCalendarDate } from '../../../core/tools/calendar.rules';
import { isMatchMissingSchedule } from '../../../domain/matches/match-attention.rules';
import { isPendingMatchReschedule } from '../../../domain/matches/match-list.rules';
import { buildRescheduledEndTime } from '../../../domain/matches/match-changes.rules';
import { matchRefusals } from '../../../domain/matches/match-refusal.texts';
import { matchStart } from '../../../domain/matches/match-time.rules';
import { noteOfAdmin, type ScheduleAnnouncement } from '../../../domain/match-workflow/messages/match-workflow';

/** The values of the editor's fields; missing ones are empty. */
export interface EditedSchedule {
  readonly date: string;
  readonly startTime: string;
  readonly endTime: string;
  readonly courtName: string;
  readonly note: string;
}

export const scheduleOf = (match: Match | null): EditedSchedule => ({
  date: match?.scheduledDate ?? '',
  startTime: match?.scheduledStartTime ?? '',
  endTime: match?.scheduledEndTime ?? '',
  courtName: match?.courtName ?? '',
  note: noteOfAdmin(match?.schedulingMeta?.note),
});

/**
 * The schedule as a form edits it. The slot is a list, which is always replaced as a whole. Otherwise one admin's day
 * could be combined with another admin's time.
 */
export const fieldsOf = ({ date, startTime, endTime, courtName, note }: EditedSchedule) => ({
  slot: [date, startTime, endTime] as const,
  courtName,
  note,
});
export const scheduleIn = ({ slot, ...others }: ReturnType<typeof fieldsOf>): EditedSchedule => {
  const [date, startTime, endTime] = slot;
  return { date, startTime, endTime, ...others };
};

/** Returns the end for a new start, so that the match keeps its duration. */
export const endFrom = (
  startTime: string,
  { startTime: scheduledStartTime, endTime }: Pick<EditedSchedule, 'startTime' | 'endTime'>,
): string => buildRescheduledEndTime({ scheduledStartTime, scheduledEndTime: endTime }, startTime, 0) ?? endTime;

export function getScheduleFieldsChanged(match: Match, edited: EditedSchedule): boolean {
  const stored = scheduleOf(match);
  return (Object.keys(stored) as (keyof EditedSchedule)[]).some((field) => stored[field] !== edited[field]);
}

/** Whether the day or the time has changed. A change of only the court or the note doesn't move a match. */
function isMoved(match: Match, edited: EditedSchedule): boolean {
  const stored = scheduleOf(match);
  return (['date', 'startTime', 'endTime'] as const).some((field) => stored[field] !== edited[field]);
}

export function hasMatchScheduleChanged(before: Match, after: Match): boolean {
  const { note: _, ...slot } = scheduleOf(after);
  return getScheduleFieldsChanged(before, { ...slot, note: scheduleOf(before).note });
}

/**
 * The announcement for a changed schedule. Null without a change, if the match is over, or while it is being planned:
 * players are only told once it has a day, a time and a court. If they know a day and time, they are told each change.
 */
export function getScheduleAnnouncementType(before: Match, after: Match): ScheduleAnnouncement | null {
  if (before.status === 'final' || !hasMatchScheduleChanged(before, after)) return null;
  if (isMatchMissingSchedule(after)) return before.scheduledDate && before.scheduledStartTime ? 'updated' : null;
  if (isPendingMatchReschedule(before) && isMoved(before, scheduleOf(after))) return 'rescheduled';
  return isMatchMissingSchedule(before) ? 'completed' : 'updated';
}

/** Throws for an invalid date, and if a final match would move into the future. Its date in the past can be corrected. */
export function checkMovedMatch(match: Match, moved: Match, now: Date): void {
  const { scheduledDate: date } = moved;
  // WebKit takes a year of five digits.
  if (date && date !== match.scheduledDate && !isCalendarDate(date)) throw new Refusal(matchRefusals, 'invalidDate');
  const start = matchStart(moved);
  if (match.status !== 'final' || !isMoved(match, scheduleOf(moved)) || !start || start <= now) return;
  throw new Refusal(matchRefusals, 'alreadyPlayed');
}

export interface ScheduleEditor {
  readonly name?: string;
  readonly userId?: string;
}

/** Applies the edited day, time and court to a match. If no court is entered, the match keeps its court. */
export const withEditedSlot = (match: Match, { date, startTime, endTime, courtName }: EditedSchedule): Match => ({
  ...match,
  scheduledDate: date || undefined,
  scheduledStartTime: startTime || undefined,
  scheduledEndTime: endTime || undefined,
  courtName: courtName || match.courtName,
});

export const withEditedSchedule = (
  match: Match,
  edited: EditedSchedule,
  editor: ScheduleEditor,
  now: string,
): Match => ({
  ...withEditedSlot(match, edited),
  rescheduleMeta: buildRescheduleMetaAfterScheduleSave(match, edited, editor, now),
  schedulingMeta: schedulingMetaAfter(match, edited, now),
});

/** Keeps the current day of the match, and rejects the players' request for another day. */
export function withKeptSchedule(match: Match, editor: ScheduleEditor, now: string): Match {
  const { rescheduleMeta } = match;
  if (!rescheduleMeta || !isPendingMatchReschedule(match) || !match.scheduledDate) return match;
  const note = 'The match stays as scheduled.';
  return { ...match, rescheduleMeta: { ...rescheduleMeta, ...decisionOf(editor, now, note), status: 'rejected' } };
}

const decisionOf = ({ name, userId }: ScheduleEditor, now: string, resolutionNote: string) => ({
  resolvedByName: name?.trim() || 'Admin',
  resolvedByUserId: userId || 'unknown-user',
  resolvedAt: now,
  resolutionNote,
});

function schedulingMetaAfter(match: Match, edited: EditedSchedule, now: string): MatchSchedulingMeta {
  const meta: MatchSchedulingMeta = {
    ...(match.schedulingMeta ?? { mode: 'fallback_default' }),
    note: edited.note.trim() || undefined,
  };
  if (!getScheduleFieldsChanged(match, edited)) return meta;
  return { ...meta, manuallyAdjusted: true, manualAdjustedAt: now, manualAdjustedByName: 'Admin' };
}

/** Only another day or time answers the players' request: a note leaves it open. */
function buildRescheduleMetaAfterScheduleSave(
  match: Match,
  edited: EditedSchedule,
  editor: ScheduleEditor,
  now: string,
): MatchRescheduleMeta | undefined {
  const { rescheduleMeta } = match;
  const answers = isPendingMatchReschedule(match) && !!edited.date && isMoved(match, edited);
  if (!rescheduleMeta || !answers) return rescheduleMeta;
  return { ...rescheduleMeta, ...decisionOf(editor, now, 'New schedule saved by admin.'), status: 'scheduled' };
}
