import {
  leagueNumbers,
  settledNumber,
  shortestMatch,
  usualSettings,
  type LeagueNumber,
} from '../../core/data/leagues/league-settings';
import {
  adjustmentTriggers,
  defaultTableRankingSettings,
  getDefaultLeagueScheduling,
  normalizeTableRankingSettings,
  type AdjustmentRule,
  type AdjustmentTrigger,
  type LeagueCourt,
  type LeagueStructureSettings,
} from '../../core/data/leagues/league-structure.record';
import { numberIn } from '../../core/tools/typed-number';
import { canUsePartnerRotation } from '../../domain/matches/partner-rotation.rules';

const smallestScheduling = { matchDurationMinutes: shortestMatch, gapBetweenRoundsDays: 1 } as const;
export type SchedulingNumberField = keyof typeof smallestScheduling;

/** Returns 0 for an empty field or an invalid number. */
export const typedNumber = (text: string): number => numberIn(text) || 0;

export function withStructureNumber(
  settings: LeagueStructureSettings,
  field: LeagueNumber,
  text: string,
): LeagueStructureSettings {
  const { smallest, most = Infinity, step } = leagueNumbers[field];
  const number = typedNumber(text);
  const inRange = Math.min(most, Math.max(smallest, step === 1 ? Math.round(number) : number));
  return { ...settings, [field]: settledNumber(field, inRange) };
}

/** Whether partners can rotate with these numbers. If not, `avoidRepeatedPartners` stays stored, but has no effect. */
export const mayRotatePartners = ({ playersPerDivision, roundsPerSeason }: LeagueStructureSettings): boolean =>
  canUsePartnerRotation(playersPerDivision, roundsPerSeason);

export const withScheduling = (
  settings: LeagueStructureSettings,
  changes: Partial<LeagueStructureSettings['scheduling']>,
): LeagueStructureSettings => ({ ...settings, scheduling: { ...settings.scheduling, ...changes } });

export const schedulingNumber = (field: SchedulingNumberField, text: string): number =>
  Math.max(smallestScheduling[field], Math.round(typedNumber(text)));

/** Returns `today` if the text isn't a date. Only checks the format, so that a date can be typed digit by digit. */
export const startDateOr = (text: string | undefined, today: string): string => {
  const date = text?.trim() ?? '';
  return /^\d{4}-\d{2}-\d{2}$/.test(date) ? date : today;
};

export const addedCourt = (courts: readonly LeagueCourt[], name: string, now: number): readonly LeagueCourt[] => {
  const order = courts.length + 1;
  return [...courts, { id: `court-${now}-${order}`, name, active: true, order }];
};

export const withoutCourt = (courts: readonly LeagueCourt[], id: string): readonly LeagueCourt[] =>
  courts.filter((court) => court.id !== id).map((court, index) => ({ ...court, order: index + 1 }));

export const addedRule = (rules: readonly AdjustmentRule[], now: number): readonly AdjustmentRule[] => [
  ...rules,
  {
    id: `adjustment-${now}-${rules.length + 1}`,
    name: '',
    description: '',
    trigger: 'custom',
    pointsDelta: 0,
    enabled: true,
  },
];

export const changedById = <T extends { readonly id: string }>(
  records: readonly T[],
  id: string,
  change: (record: T) => Partial<T>,
): readonly T[] => records.map((record) => (record.id === id ? { ...record, ...change(record) } : record));

export const triggerOf = (text: string): AdjustmentTrigger | undefined =>
  adjustmentTriggers.find((trigger) => trigger === text);

const manualTriggers: readonly string[] = ['late_arrival', 'no_show', 'manual', 'custom'];

/** Manual rules are only notes for admins. The standings apply the others automatically. */
export const isManualAdjustmentTrigger = (trigger: string): boolean => manualTriggers.includes(trigger);

/** The settings to show until a league is selected. */
export const initialStructureSettings = (today: string): LeagueStructureSettings => ({
  ...usualSettings,
  divisionsCount: 1,
  courts: [],
  adjustmentRules: [],
  scheduling: { ...getDefaultLeagueScheduling(), startDate: today },
  tableRankingSettings: defaultTableRankingSettings,
});

/** A deep copy with normalized table settings. */
export const cloneStructureSettings = (settings: LeagueStructureSettings): LeagueStructureSettings => ({
  ...structuredClone(settings),
  tableRankingSettings: normalizeTableRankingSettings(settings.tableRankingSettings),
});
