import type { Division } from '../../../core/data/competition/division.record';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { Season } from '../../../core/data/competition/season.record';
import { takesPlace } from '../../../core/data/competition/taken-places.rules';
import type { League, LeagueSetupStatus } from '../../../core/data/leagues/league.record';
import type { Match } from '../../../core/data/matches/match.record';
import { getSeasonPhase, type SeasonPhase } from '../../../core/names/season-phase.rules';
import { unplayedMatches } from '../../../domain/matches/match-attention.rules';
import { matchDue } from '../../../domain/matches/match-time.rules';
import type { Phrase } from '../../../i18n/static-ui/phrase-values';
import type { FixedText } from '../../../i18n/static-ui/phrases';

export interface SetupProgressStep {
  readonly id: 'structure' | 'players' | 'roster' | 'calendar';
  readonly label: FixedText;
  readonly detail: Phrase;
  readonly done: boolean;
  readonly actionLabel: FixedText;
  /** The section of the dashboard in which the step is completed. */
  readonly section: 'structure' | 'players' | 'matches';
}

export interface SeasonChampionItem {
  readonly divisionName: string;
  readonly playerName: string;
  readonly points: number;
}

export interface SetupLeagueListItem {
  readonly league: League;
  readonly activeSeason: Season | null;
  readonly seasonLabel: string;
  /** Shown instead of the season's name if there is none. */
  readonly missingSeasonLabel: FixedText;
  readonly setupStatusLabel: FixedText;
  readonly divisionCount: number;
  readonly playerCount: number;
  readonly calendarLabel: Phrase;
  readonly matchCount: number;
  readonly unfinishedMatchCount: number;
  /** The matches that were not played. They don't keep the season open, and count for no player. */
  readonly unplayed: readonly Match[];
  /** The last match that still needs a result before the season can be closed. */
  readonly lastAwaited?: Match;
  readonly canCloseSeason: boolean;
  readonly seasonClosed: boolean;
  readonly seasonActionLabel: FixedText;
  readonly seasonActionHint: Phrase;
  readonly progressSteps: readonly SetupProgressStep[];
  readonly progressCompleted: number;
  readonly progressTotal: number;
  readonly progressPercent: number;
  readonly champions: readonly SeasonChampionItem[];
}

export interface DivisionFacts {
  readonly division: Division;
  readonly members: readonly DivisionMember[];
  readonly matches: readonly Match[];
  /** The first player in the standings. */
  readonly leader?: { readonly name: string; readonly points: number };
}

export interface LeagueFacts {
  readonly league: League;
  readonly activeSeason: Season | undefined;
  readonly hasClosedSeasons: boolean;
  /** Whether the user has just closed the season, and has not started the next one. */
  readonly recentlyClosed: boolean;
  readonly loaded: boolean;
  readonly rosterLocked: boolean;
  readonly divisions: readonly DivisionFacts[];
  readonly poolCount: number;
  readonly now: Date;
}

const phaseLabels: Readonly<Record<SeasonPhase, FixedText>> = {
  preparation: 'Em preparação',
  roster_confirmed: 'Plantéis confirmados',
  in_progress: 'Época em curso',
  closed: 'Época encerrada',
};

const syncingLabels: Readonly<Record<string, string>> = {
  'en-GB': 'Syncing active season',
  'es-ES': 'Sincronizando temporada activa',
};

const withDivisions: readonly LeagueSetupStatus[] = ['divisions_ready', 'calendar_ready', 'active', 'players_imported'];

/** Whether every division has exactly as many players as it needs. A "Sub" doesn't count. */
export const areDivisionsComplete = (divisions: readonly Pick<DivisionFacts, 'division' | 'members'>[]): boolean =>
  divisions.length > 0 &&
  divisions.every(
    ({ division, members }) =>
      members.filter((member) => takesPlace(member) && !member.seasonPlaceholder).length === division.maxPlayers,
  );

export function buildSetupLeagueListItem(facts: LeagueFacts): SetupLeagueListItem {
  const { league, activeSeason, divisions, rosterLocked } = facts;
  const { divisionsCount } = league.structureSettings;
  const expectedDivisions = !facts.loaded && divisionsCount > 0 && withDivisions.includes(league.setupStatus);
  const fallbackCount = expectedDivisions ? divisionsCount : 0;
  const matches = divisions.flatMap((division) => division.matches);
  const matchCount = matches.length;
  const unfinishedMatchCount = matches.filter(({ status }) => status !== 'final').length;
  const unplayed = unplayedMatches(matches, facts.now);
  const dueOf = (match: Match) => matchDue(match)?.getTime() ?? 0;
  const awaited = matches
    .filter((match) => match.status !== 'final' && !unplayed.includes(match))
    .sort((a, b) => dueOf(a) - dueOf(b));
  const playerCount =
    facts.poolCount + divisions.reduce((sum, { members }) => sum + members.filter(takesPlace).length, 0);

  const seasonClosed = facts.recentlyClosed || (!activeSeason && facts.hasClosedSeasons);
  const canCloseSeason = !!activeSeason && matchCount > 0 && awaited.length === 0 && !seasonClosed;
  const phase = seasonClosed
    ? 'closed'
    : getSeasonPhase({ seasonStatus: activeSeason?.status, rosterLocked, matchCount });
  const progressSteps = buildSteps(facts, matchCount);
  const progressCompleted = progressSteps.filter(({ done }) => done).length;
  const isSyncing = !activeSeason && fallbackCount > 0;
  const missingSeasonLabel = isSyncing ? 'A sincronizar época ativa' : 'Sem época ativa';

  return {
    league,
    activeSeason: activeSeason ?? null,
    seasonLabel: activeSeason?.name || (isSyncing && syncingLabels[league.defaultLanguage]) || missingSeasonLabel,
    missingSeasonLabel,
    setupStatusLabel: phaseLabels[phase],
    divisionCount: activeSeason && divisions.length > 0 ? divisions.length : fallbackCount,
    playerCount,
    calendarLabel: matchCount > 0 ? ['{0} jogo(s)', matchCount] : 'Sem calendário',
    matchCount,
    unfinishedMatchCount,
    unplayed,
    lastAwaited: awaited.at(-1),
    canCloseSeason,
    seasonClosed,
    seasonActionLabel: seasonClosed ? 'Iniciar nova Época' : 'Fechar Época',
    seasonActionHint: !canCloseSeason
      ? ['{0} jogo(s) por finalizar.', awaited.length]
      : unplayed.length > 0
        ? ['{0} jogo(s) sem resultado.', unplayed.length]
        : 'Todos os jogos estão finalizados.',
    progressSteps,
    progressCompleted,
    progressTotal: progressSteps.length,
    progressPercent: Math.round((progressCompleted / progressSteps.length) * 100),
    champions: [...divisions]
      .sort((a, b) => a.division.order - b.division.order)
      .map(({ division, leader }) => ({
        divisionName: division.name,
        playerName: leader?.name ?? '',
        points: leader?.points ?? 0,
      })),
  };
}

function buildSteps({ activeSeason, divisions, rosterLocked }: LeagueFacts, matchCount: number): SetupProgressStep[] {
  const hasCalendar = matchCount > 0;
  const isComplete = areDivisionsComplete(divisions);
  const isConfirmed = !!activeSeason && (hasCalendar || rosterLocked);
  const completed = isComplete ? 'Divisões completas' : 'Configuração concluída no arranque';
  const step = (
    id: SetupProgressStep['id'],
    label: FixedText,
    done: boolean,
    [doneDetail, openDetail]: readonly [Phrase, Phrase],
    [actionLabel, section]: readonly [FixedText, SetupProgressStep['section']],
  ): SetupProgressStep => ({ id, label, done, detail: done ? doneDetail : openDetail, actionLabel, section });
  return [
    step(
      'structure',
      'Estrutura',
      divisions.length > 0,
      [['{0} divisão(ões) criada(s)', divisions.length], 'Falta criar as divisões'],
      ['Configurar', 'structure'],
    ),
    step(
      'players',
      'Jogadores',
      isComplete || isConfirmed,
      [completed, 'Falta completar as divisões'],
      ['Organizar', 'players'],
    ),
    step(
      'roster',
      'Plantéis',
      isConfirmed,
      ['Plantéis confirmados', 'Falta confirmar os plantéis'],
      ['Confirmar', 'players'],
    ),
    step(
      'calendar',
      'Calendário',
      hasCalendar,
      [['{0} jogo(s) gerado(s)', matchCount], 'Falta gerar o calendário'],
      ['Iniciar', 'matches'],
    ),
  ];
}
