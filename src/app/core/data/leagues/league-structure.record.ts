export interface LeagueCourt {
  readonly id: string;
  readonly name: string;
  readonly active: boolean;
  readonly order: number;
}

/** How calendars are made. */
export interface LeagueScheduling {
  readonly autoGenerateOnSeasonStart: boolean;
  /** From Sunday (0) on. */
  readonly preferredDaysOfWeek: readonly number[];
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

/** Points that admins add to or take from a player. */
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

export interface LeagueStructureSettings {
  readonly divisionsCount: number;
  readonly playersPerDivision: number;
  readonly roundsPerSeason: number;
  readonly courts: readonly LeagueCourt[];
  readonly scheduling: LeagueScheduling;
  readonly setsPerMatch: number;
  readonly tieBreakEnabled: boolean;
  readonly allowAllSetsAfterWinner: boolean;
  readonly pointsPerSet: number;
  readonly presencePoints: number;
  readonly promotedPerDivision: number;
  readonly relegatedPerDivision: number;
  readonly adjustmentRules: readonly AdjustmentRule[];
  readonly tableRankingSettings: LeagueTableRankingSettings;
}

export const defaultTableRankingSettings: LeagueTableRankingSettings = {
  classificationTable: { showWins: false, showLosses: false, showSetDifference: false, showAvatars: false },
  leagueRanking: { enabled: false },
};

export const getDefaultCourts = (): LeagueCourt[] =>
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
  divisionsCount: 10,
  playersPerDivision: 8,
  roundsPerSeason: 7,
  courts: getDefaultCourts(),
  scheduling: getDefaultLeagueScheduling(),
  setsPerMatch: 3,
  tieBreakEnabled: true,
  allowAllSetsAfterWinner: false,
  pointsPerSet: 1,
  presencePoints: 1,
  promotedPerDivision: 3,
  relegatedPerDivision: 3,
  adjustmentRules: [],
  tableRankingSettings: defaultTableRankingSettings,
});
