import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { Division } from '../../../core/data/competition/division.record';
import type { Season } from '../../../core/data/competition/season.record';
import { takesPlace } from '../../../core/data/competition/taken-places.rules';
import type { League } from '../../../core/data/leagues/league.record';
import { isCalendarDate } from '../../../core/tools/calendar.rules';
import type { Phrase } from '../../../i18n/static-ui/phrase-values';
import { getActiveCalendarCourtNames } from './season-calendar.rules';

/** A problem that prevents the calendar, and the section in which an admin can fix it. */
export interface CalendarIssue {
  readonly id: string;
  readonly body: Phrase;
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
}

/** The players who get matches, including "Sub" placeholders, which keep the places of withdrawn players. */
export const getCalendarActiveMembersForDivision = (members: readonly DivisionMember[]): DivisionMember[] =>
  members.filter(takesPlace);

export function buildCalendarInitializationIssues(situation: CalendarSituation): CalendarIssue[] {
  const { league, season, rosters, startDate, today } = situation;
  if (!league) return [{ id: 'missing-league', body: 'Seleciona uma liga antes de gerar calendário.' }];
  if (!season) {
    const body = 'Cria ou ativa uma época antes de gerar calendário.';
    return [{ id: 'missing-season', body, section: 'setup' }];
  }
  const settings = league.structureSettings;
  const { preferredDaysOfWeek, defaultStartTime } = settings.scheduling;
  const issues: (CalendarIssue | false)[] = [
    situation.hasCalendarStarted && {
      id: 'calendar-started',
      body: calendarStarted,
    },
    rosters.length === 0 && {
      id: 'missing-divisions',
      body: 'Cria as divisões da época antes de gerar calendário.',
      section: 'structure',
    },
    getActiveCalendarCourtNames(settings).length === 0 && {
      id: 'missing-courts',
      body: 'Define pelo menos um campo ativo na estrutura da liga.',
      section: 'structure',
    },
    preferredDaysOfWeek.length === 0 && {
      id: 'missing-days',
      body: 'Seleciona pelo menos um dia preferencial de jogo.',
      section: 'structure',
    },
    !defaultStartTime && {
      id: 'missing-start-time',
      body: 'Define a hora base de início dos jogos.',
      section: 'structure',
    },
    !isCalendarDate(startDate) && {
      id: 'missing-start-date',
      body: 'Define a data a partir da qual a calendarização pode começar.',
    },
    startDate < today && {
      id: 'past-start-date',
      body: 'A data de início da calendarização não pode estar no passado.',
    },
  ];
  return [
    ...issues.filter((issue) => issue !== false),
    ...rosters.flatMap((roster) => rosterIssues(roster, settings.playersPerDivision)),
  ];
}

export const calendarStarted =
  'Esta época já tem jogos criados. Usa as ferramentas de gestão para ajustar jogos existentes.';

function rosterIssues({ division, members }: DivisionRoster, playersPerDivision: number): CalendarIssue[] {
  const active = getCalendarActiveMembersForDivision(members).length;
  const capacity = Math.max(1, division.maxPlayers || playersPerDivision);
  const issues: (CalendarIssue | false)[] = [
    active !== capacity && {
      id: `division-${division.id}-players`,
      body: ['{0} tem {1}/{2} jogadores ativos.', division.name, active, capacity],
      section: 'players',
    },
    active % 4 > 0 && {
      id: `division-${division.id}-multiple`,
      body: ['{0} precisa de um número de jogadores múltiplo de 4 para gerar jogos completos.', division.name],
      section: 'players',
    },
  ];
  return issues.filter((issue) => issue !== false);
}
