import { settingsIn } from '../../core/data/leagues/league-settings';
import type {
  LeagueStructureSettings,
  LeagueTableRankingSettings,
} from '../../core/data/leagues/league-structure.record';
import type { DivisionSchedulingPreference, League } from '../../core/data/leagues/league.record';
import type { Division } from '../../core/data/competition/division.record';
import { buildDivisionId } from '../../core/names/competition-id.rules';
import { sameContent, withOwnEdits } from '../../core/tools/lists';
import { startDateOr } from './structure-edits.rules';

/** The weekdays of a division in the next season. */
export interface DivisionSchedulingEntry {
  readonly divisionId: string;
  readonly divisionName: string;
  readonly preferredDaysOfWeek: readonly number[];
}

/** Once a season has begun, changes of these settings only apply to the next one. */
type DeferredSettings = Omit<LeagueStructureSettings, 'tableRankingSettings'>;

/** Normalizes settings, so that equal ones have the same JSON. */
function buildSerializableDeferredStructureSettings(
  settings: LeagueStructureSettings,
  today: string,
): DeferredSettings {
  const { scheduling } = settings;
  return {
    ...settingsIn(settings),
    courts: settings.courts.map(({ id, name, active, order }) => ({ id, name, active, order })),
    scheduling: {
      autoGenerateOnSeasonStart: scheduling.autoGenerateOnSeasonStart,
      preferredDaysOfWeek: scheduling.preferredDaysOfWeek,
      startDate: startDateOr(scheduling.startDate, today),
      defaultStartTime: scheduling.defaultStartTime,
      matchDurationMinutes: scheduling.matchDurationMinutes,
      gapBetweenRoundsDays: scheduling.gapBetweenRoundsDays,
      keepDivisionSameSlot: scheduling.keepDivisionSameSlot,
      usePlayerAvailability: scheduling.usePlayerAvailability,
      avoidRepeatedPartners: scheduling.avoidRepeatedPartners,
    },
    adjustmentRules: settings.adjustmentRules.map(({ id, name, description, trigger, pointsDelta, enabled }) => ({
      id,
      name: name.trim(),
      description: description.trim(),
      trigger,
      pointsDelta,
      enabled,
    })),
  };
}

export const haveSameRules = (a: LeagueStructureSettings, b: LeagueStructureSettings, today: string): boolean =>
  sameContent(
    buildSerializableDeferredStructureSettings(a, today),
    buildSerializableDeferredStructureSettings(b, today),
  );

export const haveSameCalendar = (a: LeagueStructureSettings, b: LeagueStructureSettings, today: string): boolean =>
  haveSameRules(withCalendarOf(b, a), b, today);

/** The settings with the courts and the scheduling of others. */
export const withCalendarOf = (
  settings: LeagueStructureSettings,
  { courts, scheduling }: LeagueStructureSettings,
): LeagueStructureSettings => ({ ...settings, courts, scheduling });

export const haveSameTables = (a: LeagueStructureSettings, b: LeagueStructureSettings): boolean =>
  sameContent(tablesOf(a), tablesOf(b));

const tablesOf = ({ tableRankingSettings: { classificationTable: shown, leagueRanking } }: LeagueStructureSettings) => [
  shown.showWins,
  shown.showLosses,
  shown.showSetDifference,
  shown.showAvatars,
  leagueRanking.enabled,
];

/** Compares the weekdays on which each division plays. A division without days follows the league. */
export function haveSameDays(
  a: readonly DivisionSchedulingEntry[],
  b: readonly DivisionSchedulingEntry[],
  leagueDays: readonly number[],
): boolean {
  const daysOf = (entries: readonly DivisionSchedulingEntry[]) =>
    buildNextSeasonDivisionSchedulingPreferences(entries).map(({ divisionOrder, preferredDaysOfWeek: own }) => [
      divisionOrder,
      own.length > 0 ? own : ascending(leagueDays),
    ]);
  return sameContent(daysOf(a), daysOf(b));
}

const ascending = (numbers: readonly number[]): readonly number[] => [...numbers].sort((a, b) => a - b);

const nextDivision = (seasonId: string, order: number, days: readonly number[]): DivisionSchedulingEntry => ({
  divisionId: `${seasonId}-next-season-division-${order}`,
  divisionName: `Divisão ${order}`,
  preferredDaysOfWeek: days,
});

/** The weekdays of the divisions in the next season, before the admin edits them. */
export function buildDivisionEntries(
  seasonId: string,
  { divisionsCount, scheduling }: LeagueStructureSettings,
  divisions: readonly Division[],
  planned: readonly DivisionSchedulingPreference[] = [],
): readonly DivisionSchedulingEntry[] {
  return Array.from({ length: divisionsCount }, (_, index) => {
    const order = index + 1;
    const division = divisions.find((candidate) => candidate.order === order);
    const days =
      planned.find(({ divisionOrder }) => divisionOrder === order)?.preferredDaysOfWeek ??
      division?.preferredDaysOfWeek ??
      scheduling.preferredDaysOfWeek;
    return division
      ? { divisionId: division.id, divisionName: division.name, preferredDaysOfWeek: days }
      : nextDivision(seasonId, order, days);
  });
}

/** Changes the number of divisions. New ones get the weekdays of the league, even if they were just removed. */
export const resizeEntries = (
  seasonId: string,
  entries: readonly DivisionSchedulingEntry[],
  count: number,
  days: readonly number[],
): readonly DivisionSchedulingEntry[] =>
  Array.from({ length: count }, (_, index) => entries[index] ?? nextDivision(seasonId, index + 1, days));

export const buildNextSeasonDivisionSchedulingPreferences = (
  entries: readonly DivisionSchedulingEntry[],
): readonly DivisionSchedulingPreference[] =>
  entries
    .map(({ divisionId, preferredDaysOfWeek }, index) => ({
      divisionOrder: Number(/division-(\d+)$/.exec(divisionId)?.[1] ?? index + 1),
      preferredDaysOfWeek: ascending(preferredDaysOfWeek),
    }))
    .sort((a, b) => a.divisionOrder - b.divisionOrder);

/** The divisions of a season after a save. Existing ones keep their id, name and days. */
export function buildUpdatedDivisionsForSeason(
  seasonId: string,
  { divisionsCount, playersPerDivision }: LeagueStructureSettings,
  known: readonly Division[],
  buildDefaultDivisionName: (order: number) => string,
): readonly Division[] {
  return Array.from({ length: divisionsCount }, (_, index) => {
    const order = index + 1;
    const division = known.find((candidate) => candidate.order === order);
    return {
      id: division?.id ?? buildDivisionId(seasonId, order),
      seasonId,
      name: division?.name.trim() || buildDefaultDivisionName(order),
      order,
      maxPlayers: playersPerDivision,
      preferredDaysOfWeek: division?.preferredDaysOfWeek ?? [],
    };
  });
}

const unfinished: readonly string[] = ['setup_required', 'players_imported'];

const resolveSetupStatusAfterStructureSave = (status: League['setupStatus'] | undefined): League['setupStatus'] =>
  status === undefined || unfinished.includes(status) ? 'divisions_ready' : status;

export interface StructureEdits {
  readonly settings: LeagueStructureSettings;
  /** The table settings before the edits. Only those that differ are stored. */
  readonly tablesBefore: LeagueTableRankingSettings;
  readonly rulesChanged: boolean;
  /** Whether courts and scheduling apply to the active season. */
  readonly calendarAtOnce?: boolean;
  readonly entries: readonly DivisionSchedulingEntry[];
  readonly savedAt: string;
}

/** The table settings to store. Keeps those that other admins have changed meanwhile. */
const tablesAfter = (stored: League, { settings, tablesBefore }: StructureEdits): LeagueTableRankingSettings =>
  withOwnEdits(stored.structureSettings.tableRankingSettings, tablesBefore, settings.tableRankingSettings);

/** The league after a save during a season. The season keeps its rules, and the next one gets the new rules. */
export function withPlannedStructure(stored: League, edits: StructureEdits): League {
  const { settings, rulesChanged, calendarAtOnce, entries, savedAt } = edits;
  const tableRankingSettings = tablesAfter(stored, edits);
  const withCalendar = (rules: LeagueStructureSettings) => (calendarAtOnce ? withCalendarOf(rules, settings) : rules);
  const planned = stored.nextSeasonStructureSettings && withCalendar(stored.nextSeasonStructureSettings);
  const next = rulesChanged ? { ...settings, tableRankingSettings } : planned && { ...planned, tableRankingSettings };
  return {
    ...stored,
    setupStatus: resolveSetupStatusAfterStructureSave(stored.setupStatus),
    setupUpdatedAt: savedAt,
    structureSettings: { ...withCalendar(stored.structureSettings), tableRankingSettings },
    nextSeasonStructureSettings: next,
    nextSeasonDivisionSchedulingPreferences: rulesChanged
      ? buildNextSeasonDivisionSchedulingPreferences(entries)
      : stored.nextSeasonDivisionSchedulingPreferences,
    nextSeasonStructureSettingsUpdatedAt:
      next && (rulesChanged ? savedAt : stored.nextSeasonStructureSettingsUpdatedAt),
  };
}

/** The league after a save in a season without matches. The season gets the new rules at once. */
export const withStructureAtOnce = (stored: League, edits: StructureEdits): League =>
  withStructureInForce(stored, { ...edits.settings, tableRankingSettings: tablesAfter(stored, edits) }, edits.savedAt);

/** The league with new rules that apply now, and without rules for the next season. */
export const withStructureInForce = (stored: League, settings: LeagueStructureSettings, savedAt: string): League => ({
  ...stored,
  setupStatus: resolveSetupStatusAfterStructureSave(stored.setupStatus),
  setupUpdatedAt: savedAt,
  structureSettings: settings,
  nextSeasonStructureSettings: undefined,
  nextSeasonDivisionSchedulingPreferences: undefined,
  nextSeasonStructureSettingsUpdatedAt: undefined,
});
