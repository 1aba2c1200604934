import { calendarDate, fieldsOf, flag, list, number, numbers, oneOf, optionalList, text } from '../stored-values';
import {
  eachSetting,
  leagueNumbers,
  leagueSwitches,
  settledNumber,
  usualSettings,
  type NumbersAndSwitches,
} from './league-settings';

export interface LeagueCourt {
  readonly id: string;
  readonly name: string;
  readonly active: boolean;
  readonly order: number;
}

export interface LeagueScheduling {
  readonly autoGenerateOnSeasonStart: boolean;
  /** 0 is Sunday. */
  readonly preferredDaysOfWeek: readonly number[];
  /** Without a date, the app suggests the current one. */
  readonly startDate?: string;
  readonly defaultStartTime: string;
  readonly matchDurationMinutes: number;
  readonly gapBetweenRoundsDays: number;
  readonly keepDivisionSameSlot: boolean;
  readonly usePlayerAvailability: boolean;
  readonly avoidRepeatedPartners: boolean;
}

export const adjustmentTriggers = [
  'presence',
  'late_arrival',
  'no_show',
  'win_bonus',
  'loss_penalty',
  'manual',
  'custom',
] as const;
export type AdjustmentTrigger = (typeof adjustmentTriggers)[number];

/** A reason for which admins can give points to a player, or take them away. */
export interface AdjustmentRule {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  readonly trigger: AdjustmentTrigger;
  readonly pointsDelta: number;
  readonly enabled: boolean;
}

export interface LeagueTableRankingSettings {
  readonly classificationTable: {
    readonly showWins: boolean;
    readonly showLosses: boolean;
    readonly showSetDifference: boolean;
    readonly showAvatars: boolean;
  };
  readonly leagueRanking: { readonly enabled: boolean };
}

/** The rules of a league. Their numbers and switches are defined in `league-settings.ts`. */
export interface LeagueStructureSettings extends NumbersAndSwitches {
  readonly courts: readonly LeagueCourt[];
  readonly scheduling: LeagueScheduling;
  readonly adjustmentRules: readonly AdjustmentRule[];
  readonly tableRankingSettings: LeagueTableRankingSettings;
}

/** All members load these settings at each start of the app. */
export const longestSettingText = 500;
export const mostSettingItems = 200;

export const defaultTableRankingSettings: LeagueTableRankingSettings = {
  classificationTable: { showWins: false, showLosses: false, showSetDifference: false, showAvatars: false },
  leagueRanking: { enabled: false },
};

const getDefaultCourts = (): LeagueCourt[] =>
  [1, 2].map((order) => ({ id: `court-${order}`, name: `Court ${order}`, active: true, order }));

export const getDefaultLeagueScheduling = (): LeagueScheduling => ({
  autoGenerateOnSeasonStart: true,
  preferredDaysOfWeek: [2, 4],
  defaultStartTime: '19:00',
  matchDurationMinutes: 90,
  gapBetweenRoundsDays: 7,
  keepDivisionSameSlot: true,
  usePlayerAvailability: true,
  avoidRepeatedPartners: true,
});

export const getDefaultLeagueStructureSettings = (): LeagueStructureSettings => ({
  ...usualSettings,
  courts: getDefaultCourts(),
  scheduling: getDefaultLeagueScheduling(),
  adjustmentRules: [],
  tableRankingSettings: defaultTableRankingSettings,
});

export function mapLeagueStructureSettings(value: unknown): LeagueStructureSettings {
  const stored = fieldsOf(value) ?? {};
  return {
    ...eachSetting(
      (name) => settledNumber(name, number(stored[name], leagueNumbers[name].usual)),
      (name) => flag(stored[name], leagueSwitches[name].usual),
    ),
    courts: mapLeagueCourts(stored['courts']),
    scheduling: mapLeagueScheduling(stored['scheduling']),
    adjustmentRules: mapAdjustmentRules(stored['adjustmentRules']),
    tableRankingSettings: mapLeagueTableRankingSettings(stored['tableRankingSettings']),
  };
}

/** Drops repeated items. Other items with the same id get a new one. */
const distinct = <T extends { readonly id: string; readonly name: string }>(items: readonly T[]): T[] =>
  items
    .slice(0, mostSettingItems)
    .filter((item, place) => items.findIndex(({ id, name }) => id === item.id && name === item.name) === place)
    .map((item, place, kept) =>
      kept.findIndex(({ id }) => id === item.id) === place ? item : { ...item, id: `${item.id}-${place + 1}` },
    );

function mapLeagueCourts(value: unknown): LeagueCourt[] {
  const courts = optionalList(value)?.map((item, index) => {
    const stored = fieldsOf(item) ?? {};
    return {
      id: text(stored['id'], `court-${index + 1}`),
      name: text(stored['name'], `Court ${index + 1}`),
      active: flag(stored['active'], true),
      order: number(stored['order'], index + 1),
    };
  });
  return courts ? distinct(courts) : getDefaultCourts();
}

function mapLeagueScheduling(value: unknown): LeagueScheduling {
  const stored = fieldsOf(value) ?? {};
  const defaults = getDefaultLeagueScheduling();
  const days = list(stored['preferredDaysOfWeek']);
  return {
    autoGenerateOnSeasonStart: flag(stored['autoGenerateOnSeasonStart'], defaults.autoGenerateOnSeasonStart),
    preferredDaysOfWeek: days.length > 0 ? numbers(days) : defaults.preferredDaysOfWeek,
    startDate: calendarDate(stored['startDate']),
    defaultStartTime: text(stored['defaultStartTime'], defaults.defaultStartTime),
    matchDurationMinutes: number(stored['matchDurationMinutes'], defaults.matchDurationMinutes),
    gapBetweenRoundsDays: number(stored['gapBetweenRoundsDays'], defaults.gapBetweenRoundsDays),
    keepDivisionSameSlot: flag(stored['keepDivisionSameSlot'], defaults.keepDivisionSameSlot),
    usePlayerAvailability: flag(stored['usePlayerAvailability'], defaults.usePlayerAvailability),
    avoidRepeatedPartners: flag(stored['avoidRepeatedPartners'], defaults.avoidRepeatedPartners),
  };
}

const mapAdjustmentRules = (value: unknown): AdjustmentRule[] =>
  distinct(
    list(value).map((item, index) => {
      const stored = fieldsOf(item) ?? {};
      return {
        id: text(stored['id'], `adjustment-rule-${index + 1}`),
        name: text(stored['name']),
        description: text(stored['description']),
        trigger: oneOf(adjustmentTriggers, stored['trigger'], 'custom'),
        pointsDelta: number(stored['pointsDelta']),
        enabled: flag(stored['enabled'], true),
      };
    }),
  );

function mapLeagueTableRankingSettings(value: unknown): LeagueTableRankingSettings {
  const stored = fieldsOf(value);
  const isShown = (part: string, name: string): boolean => fieldsOf(stored?.[part])?.[name] === true;
  return {
    classificationTable: {
      showWins: isShown('classificationTable', 'showWins'),
      showLosses: isShown('classificationTable', 'showLosses'),
      showSetDifference: isShown('classificationTable', 'showSetDifference'),
      showAvatars: isShown('classificationTable', 'showAvatars'),
    },
    leagueRanking: { enabled: isShown('leagueRanking', 'enabled') },
  };
}

export const normalizeTableRankingSettings = (
  settings?: Partial<LeagueTableRankingSettings> | null,
): LeagueTableRankingSettings => mapLeagueTableRankingSettings(settings);
