import type { Season } from '../../core/data/competition/season.record';
import type { Match } from '../../core/data/matches/match.record';
import { matchEnd, parseScheduledMatchDate } from '../../domain/matches/match-time.rules';
import { countMatchesForAttention } from '../../domain/matches/match-attention.rules';
import type { FixedText } from '../../i18n/static-ui/phrases';

export type HealthTone = 'success' | 'neutral' | 'warning' | 'danger';

export interface HealthReport {
  readonly id: 'completed' | 'season-pace' | 'reschedules';
  readonly label: FixedText;
  /** The text of the number; null if the season has no matches yet. */
  readonly value: string | null;
  readonly tone: HealthTone;
}

export interface HealthCounts {
  readonly totalMatches: number;
  readonly submittedCount: number;
  readonly conflictCount: number;
  readonly overdueCount: number;
  readonly pendingRescheduleCount: number;
  readonly unscheduledCount: number;
  readonly seasonProgressPercent: number;
  readonly expectedProgressPercent: number;
}

/** What a league's card shows about its active season. */
export interface LeagueHealth extends HealthCounts {
  readonly finalMatches: number;
  readonly openMatches: number;
  /** The health of the season from 0 to 100; null without matches. */
  readonly score: number | null;
  readonly tone: HealthTone;
  readonly seasonStatusLabel: FixedText;
  readonly seasonPaceLabel: FixedText;
  readonly reports: readonly HealthReport[];
}

/** How many percentage points a season may be behind schedule without a warning. */
const toleratedLag = 8;
const slightLag = 20;

const percent = (part: number, whole: number): number => (whole > 0 ? Math.round((part / whole) * 100) : 0);
const clamp = (value: number): number => Math.min(100, Math.max(0, value));

/** How much of the season has passed, in percent. If a date is missing, the share of matches whose time has passed. */
export function calculateExpectedSeasonProgress(
  season: Pick<Season, 'startDate' | 'endDate'> | undefined,
  matches: readonly Match[],
  now: Date,
): number {
  if (matches.length === 0) return 0;
  const [start, end] = [dayOf(season?.startDate), dayOf(season?.endDate)];
  if (start && end && end > start) {
    return clamp(Math.round(((now.getTime() - start.getTime()) / (end.getTime() - start.getTime())) * 100));
  }
  return percent(matches.filter((match) => isDue(match, now)).length, matches.length);
}

const dayOf = (date: string | undefined): Date | undefined => parseScheduledMatchDate(date?.trim(), undefined);

function isDue(match: Match, now: Date): boolean {
  const end = match.scheduledEndTime?.trim() || match.scheduledStartTime?.trim() ? matchEnd(match) : undefined;
  return end !== undefined && end <= now;
}

/** Whether the season has ended with open matches. It already counts as ended on its last day. */
function isSeasonExpiredWithOpenMatches(
  season: Pick<Season, 'endDate'> | undefined,
  openMatches: number,
  now: Date,
): boolean {
  const end = dayOf(season?.endDate);
  return openMatches > 0 && end !== undefined && end < now;
}

/** Rates a season from 0 to 100. Without delays and open tasks, it gets 100. Without matches, it gets null. */
export function calculateLeagueHealthScore(
  input: HealthCounts & { readonly seasonExpiredWithOpenMatches: boolean },
): number | null {
  if (input.totalMatches <= 0) return null;
  const lag = input.expectedProgressPercent - input.seasonProgressPercent - toleratedLag;
  const deductions = [
    Math.min(28, Math.round(Math.max(0, lag) * 0.55)),
    Math.min(18, input.submittedCount * 4),
    Math.min(24, input.conflictCount * 8),
    Math.min(28, input.overdueCount * 5),
    Math.min(16, input.pendingRescheduleCount * 4),
    Math.min(12, input.unscheduledCount * 3),
    input.seasonExpiredWithOpenMatches ? 18 : 0,
  ];
  return clamp(deductions.reduce((score, deduction) => score - deduction, 100));
}

export function getHealthTone(score: number | null): HealthTone {
  if (score === null) return 'neutral';
  if (score >= 85) return 'success';
  if (score >= 70) return 'neutral';
  return score >= 50 ? 'warning' : 'danger';
}

const toneLabels: Record<HealthTone, FixedText> = {
  success: 'Saudável',
  neutral: 'Atenção leve',
  warning: 'Atenção',
  danger: 'Crítico',
};
export const getHealthToneLabel = ({ score, tone }: Pick<LeagueHealth, 'score' | 'tone'>): FixedText =>
  score === null ? 'Sem dados' : toneLabels[tone];

const toneColors: Record<HealthTone, string> = {
  success: '#22c55e',
  neutral: '#38bdf8',
  warning: '#f59e0b',
  danger: '#ef4444',
};
const getHealthToneColor = (tone: HealthTone): string => toneColors[tone];

/** The CSS background of the gauge: a half disc that fills from left to right. */
export function getHealthGaugeStyle({ score, tone }: Pick<LeagueHealth, 'score' | 'tone'>): string {
  const filled = Math.round((clamp(score ?? 0) / 100) * 180);
  const track = 'rgb(226 232 240 / 95%)';
  const arc = `${getHealthToneColor(tone)} 0deg ${filled}deg, ${track} ${filled}deg 180deg`;
  return `conic-gradient(from 270deg, ${arc}, transparent 180deg)`;
}

function getHealthSeasonStatusLabel(
  season: Pick<Season, 'endDate'> | undefined,
  totalMatches: number,
  openMatches: number,
  now: Date,
  isBehind: boolean,
): FixedText {
  if (!season) return 'Sem época ativa';
  if (totalMatches === 0) return 'Calendário por gerar';
  if (openMatches === 0) return 'Pronta para fechar';
  if (isSeasonExpiredWithOpenMatches(season, openMatches, now)) return 'Fora do prazo';
  return isBehind ? 'Época em curso' : 'Dentro do prazo';
}

function getHealthSeasonPaceLabel(progress: number, expected: number, open: number, total: number): FixedText {
  if (total <= 0) return 'A saúde começa após gerar o calendário';
  if (open === 0) return 'Todos os jogos fechados';
  const lag = expected - progress;
  if (lag <= toleratedLag) return 'Dentro do ritmo esperado';
  return lag <= slightLag ? 'Ligeiramente atrasada' : 'Atrasada face ao calendário';
}

type ReportInput = Pick<
  LeagueHealth,
  'totalMatches' | 'finalMatches' | 'pendingRescheduleCount' | 'seasonProgressPercent' | 'expectedProgressPercent'
>;

function buildHealthReports(input: ReportInput): readonly HealthReport[] {
  const { totalMatches, finalMatches, pendingRescheduleCount } = input;
  const [completed, pace, reschedules] = [
    { id: 'completed', label: 'Jogos finalizados' },
    { id: 'season-pace', label: 'Ritmo da época' },
    { id: 'reschedules', label: 'Adiamentos' },
  ] as const;
  if (totalMatches === 0) {
    return [
      { ...completed, value: '—', tone: 'neutral' },
      { ...pace, value: null, tone: 'neutral' },
      { ...reschedules, value: '0', tone: 'success' },
    ];
  }
  const done = percent(finalMatches, totalMatches);
  const lag = input.expectedProgressPercent - input.seasonProgressPercent;
  return [
    { ...completed, value: `${done}%`, tone: done >= 80 ? 'success' : done >= 45 ? 'warning' : 'neutral' },
    {
      ...pace,
      value: lag <= toleratedLag ? 'OK' : `-${Math.round(lag)}%`,
      tone: lag <= toleratedLag ? 'success' : lag <= slightLag ? 'warning' : 'danger',
    },
    { ...reschedules, value: String(pendingRescheduleCount), tone: pendingRescheduleCount > 0 ? 'warning' : 'success' },
  ];
}

export function rateSeason(season: Season | undefined, matches: readonly Match[], now: Date): LeagueHealth {
  const totalMatches = matches.length;
  const finalMatches = matches.filter(({ status }) => status === 'final').length;
  const openMatches = totalMatches - finalMatches;
  const waiting = countMatchesForAttention(matches, now);
  const counts: HealthCounts = {
    totalMatches,
    submittedCount: waiting.submitted,
    conflictCount: waiting.conflict,
    overdueCount: waiting.overdue,
    pendingRescheduleCount: waiting.pendingReschedule,
    unscheduledCount: waiting.unscheduled,
    seasonProgressPercent: percent(finalMatches, totalMatches),
    expectedProgressPercent: calculateExpectedSeasonProgress(season, matches, now),
  };
  const { seasonProgressPercent: progress, expectedProgressPercent: expected } = counts;
  const score = calculateLeagueHealthScore({
    ...counts,
    seasonExpiredWithOpenMatches: isSeasonExpiredWithOpenMatches(season, openMatches, now),
  });
  return {
    ...counts,
    finalMatches,
    openMatches,
    score,
    tone: getHealthTone(score),
    seasonStatusLabel: getHealthSeasonStatusLabel(
      season,
      totalMatches,
      openMatches,
      now,
      expected - progress > toleratedLag,
    ),
    seasonPaceLabel: getHealthSeasonPaceLabel(progress, expected, openMatches, totalMatches),
    reports: buildHealthReports({ ...counts, finalMatches }),
  };
}

/** The average score of the leagues. Ignores leagues without a score, and returns null if no league has a score. */
export function averageHealth(scores: readonly (number | null)[]): number | null {
  const rated = scores.filter((score) => score !== null);
  return rated.length > 0 ? Math.round(rated.reduce((sum, score) => sum + score, 0) / rated.length) : null;
}
