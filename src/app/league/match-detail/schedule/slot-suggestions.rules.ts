import type { LeagueCourt } from '../../../core/data/leagues/league-structure.record';
import type { Match } from '../../../core/data/matches/match.record';
import { isPlayerAvailableForRange, type FreeHours, type TimeRange } from '../../../domain/matches/availability.rules';
import { addDays, addMinutesToTime, isCalendarDate, localDate, weekdayOf } from '../../../core/tools/calendar.rules';
import { clashesOf, engagementsOf, type MatchEngagement } from '../../../domain/matches/engagements.rules';
import { matchStart, minutesOfMatch } from '../../../domain/matches/match-time.rules';
import type { ScheduleProposal } from '../../../domain/match-workflow/messages/message-parts.rules';
import { playerIdsOf } from '../../../domain/matches/match-players.rules';
import type { MatchDetailTexts } from '../match-detail.texts';

export interface SuggestedScheduleOption extends TimeRange {
  readonly id: string;
  readonly label: string;
  readonly date: string;
  readonly courtName: string;
  /** "success" for a slot that suits all players, "warning" for a fallback. */
  readonly tone: 'success' | 'warning';
  readonly note: string;
}

export interface SuggestedScheduleGroup extends Omit<SuggestedScheduleOption, 'courtName'> {
  readonly recommended: boolean;
  readonly courts: readonly {
    readonly id: string;
    readonly courtName: string;
    readonly option: SuggestedScheduleOption;
  }[];
}

export interface SlotSearch {
  readonly match: Match;
  /** Whether a player has requested another slot, so that the current one is not suggested. */
  readonly isUnwanted: boolean;
  /** The other matches of the division. */
  readonly otherMatches: readonly Match[];
  /** All other matches in the leagues of the club. */
  readonly taken: readonly MatchEngagement[];
  /** The league's active courts, in their order. */
  readonly courts: readonly LeagueCourt[];
  readonly preferredDays: readonly number[];
  readonly startTime: string;
  readonly minutes: number;
  /** The day from which slots are searched, or today if it is over. */
  readonly from: string;
  readonly now: Date;
  readonly courtName: string;
  /** When each known player of the match is free on a weekday. */
  readonly hoursOn: (weekday: number) => readonly FreeHours[];
  readonly texts: MatchDetailTexts;
}

const daysAhead = 14;
const mostOptions = 8;

export function buildSuggestedScheduleOptions(wanted: SlotSearch): SuggestedScheduleOption[] {
  if (wanted.courts.length === 0) return [];
  const today = localDate(wanted.now);
  const search = wanted.from < today ? { ...wanted, from: today } : wanted;
  const isFree = freeSlots(search);
  const suitable = candidateDates(search)
    .flatMap((date) => optionsOn(date, search))
    .filter(isFree);
  const onFirstFreeCourt = (option: SuggestedScheduleOption) =>
    [option, ...search.courts.map(({ name }) => ({ ...option, courtName: name }))].find(isFree) ?? [];
  const options = suitable.length > 0 ? suitable : fallbackOptions(search).flatMap(onFirstFreeCourt);
  const bySlot = new Map<string, SuggestedScheduleOption>();
  for (const option of options) {
    const slot = [option.date, option.startTime, option.endTime, option.courtName].join('|');
    if (!bySlot.has(slot)) bySlot.set(slot, option);
  }
  return [...bySlot.values()].slice(0, mostOptions);
}

/** The slot that a player has requested, on each free court, or on any court if none is free. */
export function requestedScheduleGroup(
  search: SlotSearch,
  { date, startTime, endTime }: ScheduleProposal,
  { noFreeCourt, ...words }: Pick<SuggestedScheduleOption, 'label' | 'note'> & { readonly noFreeCourt: string },
): SuggestedScheduleGroup | undefined {
  const courtNames = new Set([search.match.courtName, ...search.courts.map(({ name }) => name)].filter(Boolean));
  const options = [...courtNames].map((courtName): SuggestedScheduleOption => ({
    ...words,
    id: `requested-${courtName}`,
    date,
    startTime,
    endTime: endTime ?? addMinutesToTime(startTime, search.minutes),
    courtName,
    tone: 'success',
  }));
  const clashes = clashesIn(search);
  const free = options.filter((option) => clashes(option).ofCourt.length === 0);
  const full = options.map((option) => ({
    ...option,
    tone: 'warning' as const,
    note: [option.note, noFreeCourt].filter(Boolean).join(' · '),
  }));
  const [group] = groupSuggestedScheduleOptions(free.length > 0 ? free : full);
  return group && { ...group, recommended: false };
}

const weekdaysIn = (days: readonly number[]): number[] =>
  days.filter((day) => Number.isInteger(day) && day >= 0 && day <= 6);

/** The days for which slots are searched. Without preferred weekdays, all days are possible. */
function candidateDates({ from, preferredDays }: SlotSearch): string[] {
  if (!isCalendarDate(from)) return [from];
  const weekdays = weekdaysIn(preferredDays);
  return Array.from({ length: daysAhead + 1 }, (_, days) => addDays(from, days)).filter(
    (date) => weekdays.length === 0 || weekdays.includes(weekdayOf(date) ?? -1),
  );
}

function optionsOn(
  date: string,
  { startTime, minutes, hoursOn, courts, texts }: SlotSearch,
): SuggestedScheduleOption[] {
  const weekday = weekdayOf(date);
  const hoursOfPlayers = weekday === undefined ? [] : hoursOn(weekday);
  const starts = new Set([
    startTime,
    addMinutesToTime(startTime, minutes),
    ...hoursOfPlayers.flatMap((hours = []) => hours.map((slot) => slot.startTime)),
  ]);
  return [...starts]
    .sort((a, b) => minutesOfMatch(a) - minutesOfMatch(b))
    .map((start): TimeRange => ({ startTime: start, endTime: addMinutesToTime(start, minutes) }))
    .filter((range) => hoursOfPlayers.every((hours) => isPlayerAvailableForRange(hours, range)))
    .flatMap((range) =>
      courts.map((court) => ({
        ...range,
        id: `availability-${date}-${range.startTime}-${court.id}`,
        label: texts.scheduleSuggestedAvailabilityLabel,
        date,
        courtName: court.name,
        tone: 'success' as const,
        note: texts.scheduleSuggestedAvailabilityNote,
      })),
    );
}

/** The league's usual time, on the first possible day and on the next preferred one. */
function fallbackOptions(search: SlotSearch): SuggestedScheduleOption[] {
  const { from, preferredDays, startTime, minutes, courts, courtName, match, texts } = search;
  const firstCourt = courts[0]?.name ?? '';
  const usual = {
    startTime,
    endTime: addMinutesToTime(startTime, minutes),
    label: texts.scheduleSuggestedFallbackLabel,
    tone: 'warning' as const,
  };
  return [
    {
      ...usual,
      id: 'fallback-default-current-day',
      date: from,
      courtName: courtName || match.courtName || firstCourt || 'Court 1',
      note: texts.scheduleSuggestedFallbackDefaultNote,
    },
    {
      ...usual,
      id: 'fallback-next-preferred-day',
      date: findNextPreferredDate(from, preferredDays),
      courtName: firstCourt,
      note: texts.scheduleSuggestedFallbackNextDayNote,
    },
  ];
}

function findNextPreferredDate(from: string, preferredDays: readonly number[]): string {
  const today = weekdayOf(from);
  const weekdays = weekdaysIn(preferredDays);
  if (today === undefined || weekdays.length === 0) return from;
  return addDays(from, Math.min(...weekdays.map((day) => (day - today + 7) % 7 || 7)));
}

const clashesIn = ({ match, otherMatches, taken, minutes }: SlotSearch) => {
  const all = [...engagementsOf(otherMatches, minutes), ...taken];
  return ({ date, startTime, endTime, courtName }: SuggestedScheduleOption) =>
    clashesOf(
      { ...match, scheduledDate: date, scheduledStartTime: startTime, scheduledEndTime: endTime, courtName },
      all,
    );
};

/**
 * Returns a function that checks whether a slot is free: it is in the future, its court is free, and no player has
 * another match at that time, or another match of the division on that day. While a player requests another slot, the
 * current one is refused.
 */
function freeSlots(search: SlotSearch): (option: SuggestedScheduleOption) => boolean {
  const players = playerIdsOf(search.match);
  const busyDays = new Set(
    search.otherMatches
      .filter((other) => playerIdsOf(other).some((id) => players.includes(id)))
      .map(({ scheduledDate }) => scheduledDate),
  );
  const clashes = clashesIn(search);
  const { match, isUnwanted, now } = search;
  return (option) => {
    const isAsNow = option.date === match.scheduledDate && option.startTime === match.scheduledStartTime;
    const start = matchStart({ scheduledDate: option.date, scheduledStartTime: option.startTime });
    if (busyDays.has(option.date) || (isUnwanted && isAsNow) || (start && start <= now)) return false;
    const { ofCourt, ofPeople } = clashes(option);
    return ofCourt.length === 0 && ofPeople.length === 0;
  };
}

/** Groups the suggestions by time. Each group has all courts at that time. The first group is recommended. */
export function groupSuggestedScheduleOptions(options: readonly SuggestedScheduleOption[]): SuggestedScheduleGroup[] {
  const groups = new Map<string, SuggestedScheduleOption[]>();
  for (const option of options) {
    const key = [option.label, option.date, option.startTime, option.endTime, option.tone].join('|');
    groups.set(key, [...(groups.get(key) ?? []), option]);
  }
  const inOrder = (a: SuggestedScheduleOption, b: SuggestedScheduleOption) =>
    a.tone.localeCompare(b.tone) ||
    a.date.localeCompare(b.date) ||
    minutesOfMatch(a.startTime) - minutesOfMatch(b.startTime);
  return [...groups]
    .flatMap(([id, [first, ...others]]) => (first ? [{ id, first, others }] : []))
    .sort((a, b) => inOrder(a.first, b.first))
    .map(({ id, first: { courtName: _, ...slot }, first, others }, place) => ({
      ...slot,
      id,
      recommended: place === 0,
      courts: [first, ...others]
        .map((option) => ({ id: option.id, courtName: option.courtName, option }))
        .sort((a, b) => a.courtName.localeCompare(b.courtName)),
    }));
}
