import type { League } from '../../../core/data/leagues/league.record';

/** What the wizard asks for. Number fields hold null while they are empty. */
export interface WizardFields {
  readonly leagueName: string;
  readonly clubName: string;
  readonly divisionsCount: number | null;
  readonly playersPerDivision: number | null;
  readonly roundsPerSeason: number | null;
  readonly setsPerMatch: number | null;
  readonly pointsPerSet: number | null;
  readonly presencePoints: number | null;
  readonly promotedPerDivision: number | null;
  readonly relegatedPerDivision: number | null;
  readonly defaultStartTime: string;
  readonly matchDurationMinutes: number | null;
  readonly gapBetweenRoundsDays: number | null;
  readonly preferredDaysCsv: string;
  readonly tieBreakEnabled: boolean;
  readonly allowAllSetsAfterWinner: boolean;
  readonly autoGenerateOnSeasonStart: boolean;
  readonly keepDivisionSameSlot: boolean;
  readonly usePlayerAvailability: boolean;
  readonly courtNames: readonly string[];
  readonly playersImportText: string;
}

export const defaultWizardFields: WizardFields = {
  leagueName: '',
  clubName: 'Clube Quelmo',
  divisionsCount: 10,
  playersPerDivision: 8,
  roundsPerSeason: 7,
  setsPerMatch: 3,
  pointsPerSet: 1,
  presencePoints: 1,
  promotedPerDivision: 3,
  relegatedPerDivision: 3,
  defaultStartTime: '19:00',
  matchDurationMinutes: 90,
  gapBetweenRoundsDays: 7,
  preferredDaysCsv: '2,4',
  tieBreakEnabled: true,
  allowAllSetsAfterWinner: false,
  autoGenerateOnSeasonStart: false,
  keepDivisionSameSlot: true,
  usePlayerAvailability: true,
  courtNames: ['Campo 1'],
  playersImportText: '',
};

/** A new league starts with the rules of the one that is open. */
export function fieldsOfLeague(league: League): WizardFields {
  const { structureSettings: structure } = league;
  const { preferredDaysOfWeek, ...scheduling } = structure.scheduling;
  const courtNames = structure.courts.map(({ name }) => name);
  // No defaults below: a field that is not taken over here doesn't compile.
  return {
    leagueName: league.name,
    clubName:
      league.clubName ||
      league.accountName ||
      league.organizationName ||
      league.ownerClubName ||
      defaultWizardFields.clubName,
    divisionsCount: structure.divisionsCount,
    playersPerDivision: structure.playersPerDivision,
    roundsPerSeason: structure.roundsPerSeason,
    setsPerMatch: structure.setsPerMatch,
    pointsPerSet: structure.pointsPerSet,
    presencePoints: structure.presencePoints,
    promotedPerDivision: structure.promotedPerDivision,
    relegatedPerDivision: structure.relegatedPerDivision,
    tieBreakEnabled: structure.tieBreakEnabled,
    allowAllSetsAfterWinner: structure.allowAllSetsAfterWinner,
    preferredDaysCsv: preferredDaysOfWeek.join(','),
    defaultStartTime: scheduling.defaultStartTime,
    matchDurationMinutes: scheduling.matchDurationMinutes,
    gapBetweenRoundsDays: scheduling.gapBetweenRoundsDays,
    autoGenerateOnSeasonStart: scheduling.autoGenerateOnSeasonStart,
    keepDivisionSameSlot: scheduling.keepDivisionSameSlot,
    usePlayerAvailability: scheduling.usePlayerAvailability,
    courtNames: courtNames.length > 0 ? courtNames : defaultWizardFields.courtNames,
    playersImportText: '',
  };
}
