import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { Division } from '../../../core/data/competition/division.record';
import type { Season } from '../../../core/data/competition/season.record';
import { takesPlace } from '../../../core/data/competition/taken-places.rules';
import type { League } from '../../../core/data/leagues/league.record';
import type { AppLanguage } from '../../../core/language/app-language';
import { translateNumberedNames } from '../../../core/language/competition-label.rules';
import { isCalendarDate } from '../../../core/tools/calendar.rules';
import { calendarIssueTexts } from './calendar-issues.texts';
import { getActiveCalendarCourtNames } from './season-calendar.rules';

/** A problem that prevents the calendar, and the section in which an admin can fix it. */
export interface CalendarIssue {
  readonly id: string;
  readonly body: string;
  readonly section?: 'players' | 'setup' | 'structure';
}

export interface DivisionRoster {
  readonly division: Division;
  readonly members: readonly DivisionMember[];
}

export interface CalendarSituation {
  readonly league: League | null;
  readonly season: Season | undefined;
  readonly hasCalendarStarted: boolean;
  readonly rosters: readonly DivisionRoster[];
  readonly startDate: string;
  readonly today: string;
  readonly language: AppLanguage;
}

/** The players who get matches, including "Sub" placeholders, which keep the places of withdrawn players. */
export const getCalendarActiveMembersForDivision = (members: readonly DivisionMember[]): DivisionMember[] =>
  members.filter(takesPlace);

export function buildCalendarInitializationIssues(situation: CalendarSituation): CalendarIssue[] {
  const { league, season, rosters, startDate, today, language } = situation;
  const texts = calendarIssueTexts[language];
  if (!league) return [{ id: 'missing-league', body: texts.noLeague }];
  if (!season) {
    return [{ id: 'missing-season', body: texts.noSeason, section: 'setup' }];
  }
  const settings = league.structureSettings;
  const { preferredDaysOfWeek, defaultStartTime } = settings.scheduling;
  const issues: (CalendarIssue | false)[] = [
    situation.hasCalendarStarted && {
      id: 'calendar-started',
      body: texts.hasMatches,
    },
    rosters.length === 0 && {
      id: 'missing-divisions',
      body: texts.noDivisions,
      section: 'structure',
    },
    getActiveCalendarCourtNames(settings).length === 0 && {
      id: 'missing-courts',
      body: texts.noCourts,
      section: 'structure',
    },
    preferredDaysOfWeek.length === 0 && {
      id: 'missing-days',
      body: texts.noDays,
      section: 'structure',
    },
    !defaultStartTime && {
      id: 'missing-start-time',
      body: texts.noTime,
      section: 'structure',
    },
    !isCalendarDate(startDate) && {
      id: 'missing-start-date',
      body: texts.noDate,
    },
    startDate < today && {
      id: 'past-start-date',
      body: texts.pastDate,
    },
  ];
  return [
    ...issues.filter((issue) => issue !== false),
    ...rosters.flatMap((roster) => rosterIssues(roster, settings.playersPerDivision, language)),
  ];
}

function rosterIssues(
  { division, members }: DivisionRoster,
  playersPerDivision: number,
  language: AppLanguage,
): CalendarIssue[] {
  const texts = calendarIssueTexts[language];
  const name = translateNumberedNames(division.name, language);
  const active = getCalendarActiveMembersForDivision(members).length;
  const capacity = Math.max(1, division.maxPlayers || playersPerDivision);
  const issues: (CalendarIssue | false)[] = [
    active !== capacity && {
      id: `division-${division.id}-players`,
      body: texts.wrongPlayerCount(name, active, capacity),
      section: 'players',
    },
    active % 4 > 0 && {
      id: `division-${division.id}-multiple`,
      body: texts.unevenPlayerCount(name),
      section: 'players',
    },
  ];
  return issues.filter((issue) => issue !== false);
}
