import { aSeason } from '../../core/data/competition/season.fixture';
import { aMatch } from '../../core/data/matches/match.fixture';
import type { Match } from '../../core/data/matches/match.record';
import {
  averageHealth,
  calculateExpectedSeasonProgress,
  calculateLeagueHealthScore,
  getHealthGaugeStyle,
  getHealthTone,
  getHealthToneLabel,
  rateSeason,
  type HealthCounts,
} from './league-health.rules';

const several = (count: number, fields: Partial<Match>): Match[] => Array.from({ length: count }, () => aMatch(fields));
const midnight = new Date(2026, 4, 1);
const spring = aSeason({ startDate: '2026-03-01', endDate: '2026-06-30' });
const played = { scheduledDate: '2026-04-20', scheduledStartTime: '19:00', courtName: 'Campo 1' };

describe('season health', () => {
  it('deducts points for open tasks and for being behind schedule', () => {
    const matches = [
      ...several(5, { status: 'final' }),
      ...several(2, { status: 'submitted' }),
      ...several(1, { status: 'conflict' }),
      ...several(3, played),
      ...several(5, { ...played, courtName: ' ' }),
      ...several(4, { ...played, scheduledDate: '2026-06-01' }),
    ];
    const health = rateSeason(spring, matches, midnight);
    // 61 of 121 days have passed, and a quarter is played. Deductions: 9 for the pace, 8, 8, 15, and the maximum of 12.
    expect(health).toMatchObject({ expectedProgressPercent: 50, seasonProgressPercent: 25, score: 48, tone: 'danger' });
    expect(health).toMatchObject({
      seasonStatusLabel: 'Época em curso',
      seasonPaceLabel: 'Atrasada face ao calendário',
    });
    expect(health.reports.map(({ value, tone }) => `${value} ${tone}`)).toEqual([
      '25% neutral',
      '-25% danger',
      '0 success',
    ]);
  });

  it('counts a season as late from its last day, and a reschedule request even on a final match', () => {
    const matches = [
      ...several(11, { status: 'final' }),
      aMatch({ status: 'final', rescheduleMeta: { status: 'requested' } }),
      ...several(2, played),
      ...several(2, { status: 'confirmed' }),
    ];
    const health = rateSeason(
      aSeason({ startDate: '2026-03-01', endDate: '2026-05-01' }),
      matches,
      new Date(2026, 4, 1, 9),
    );
    expect(health).toMatchObject({ score: 59, seasonStatusLabel: 'Fora do prazo', pendingRescheduleCount: 1 });
  });

  it.each([
    ['Sem época ativa', undefined, []],
    ['Calendário por gerar', spring, []],
    ['Pronta para fechar', spring, several(2, { status: 'final' })],
    ['Dentro do prazo', spring, [aMatch({ status: 'final' }), aMatch(played)]],
  ])('shows the status "%s"', (label, season, matches) => {
    expect(rateSeason(season, matches, midnight).seasonStatusLabel).toBe(label);
  });

  it('expects the share of due matches if a season has no end date', () => {
    const matches = [aMatch(played), aMatch({ ...played, scheduledStartTime: undefined }), ...several(2, {})];
    expect(calculateExpectedSeasonProgress(aSeason({ endDate: undefined }), matches, midnight)).toBe(25);
  });

  const nothing: HealthCounts = {
    totalMatches: 20,
    submittedCount: 0,
    conflictCount: 0,
    overdueCount: 0,
    pendingRescheduleCount: 0,
    unscheduledCount: 0,
    seasonProgressPercent: 50,
    expectedProgressPercent: 50,
  };
  it.each<[Partial<HealthCounts>, number | null, string]>([
    [{ totalMatches: 0 }, null, 'Sem dados'],
    [{ expectedProgressPercent: 58 }, 100, 'Saudável'],
    [{ expectedProgressPercent: 68 }, 94, 'Saudável'],
    [{ submittedCount: 9 }, 82, 'Atenção leve'],
    [{ overdueCount: 9, unscheduledCount: 1 }, 69, 'Atenção'],
    [{ overdueCount: 9, conflictCount: 9, submittedCount: 9, unscheduledCount: 9 }, 18, 'Crítico'],
  ])('rates %o with %s', (counts, expected, label) => {
    const score = calculateLeagueHealthScore({ ...nothing, ...counts, seasonExpiredWithOpenMatches: false });
    expect(score).toBe(expected);
    expect(getHealthToneLabel({ score, tone: getHealthTone(score) })).toBe(label);
  });

  it('fills the gauge from the left, and leaves it empty without a rating', () => {
    expect(getHealthGaugeStyle({ score: 42, tone: 'danger' })).toContain('#ef4444 0deg 76deg');
    expect(getHealthGaugeStyle({ score: null, tone: 'neutral' })).toContain('0deg 0deg');
  });

  it('averages the leagues that have a rating', () => {
    expect(averageHealth([90, null, 61])).toBe(76);
    expect(averageHealth([null])).toBeNull();
  });
});
