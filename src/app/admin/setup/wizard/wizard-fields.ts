import {
  settingsIn,
  shortestMatch,
  usualSettings,
  type NumbersAndSwitches,
} from '../../../core/data/leagues/league-settings';
import type { League } from '../../../core/data/leagues/league.record';

/** The values in the fields of the wizard. An empty number field is null. */
export interface WizardFields extends NumbersAndSwitches<number | null> {
  readonly leagueName: string;
  readonly clubName: string;
  readonly defaultStartTime: string;
  readonly matchDurationMinutes: number | null;
  readonly gapBetweenRoundsDays: number | null;
  readonly preferredDaysCsv: string;
  readonly autoGenerateOnSeasonStart: boolean;
  readonly keepDivisionSameSlot: boolean;
  readonly usePlayerAvailability: boolean;
  readonly courtNames: readonly string[];
  readonly playersImportText: string;
}

export const defaultWizardFields: WizardFields = {
  ...usualSettings,
  leagueName: '',
  clubName: 'Clube Quelmo',
  defaultStartTime: '19:00',
  matchDurationMinutes: 90,
  gapBetweenRoundsDays: 7,
  preferredDaysCsv: '2,4',
  autoGenerateOnSeasonStart: false,
  keepDivisionSameSlot: true,
  usePlayerAvailability: true,
  courtNames: ['Campo 1'],
  playersImportText: '',
};

/** Fills the wizard with the rules of an existing league. */
export function fieldsOfLeague(league: League): WizardFields {
  const { structureSettings: structure } = league;
  const { preferredDaysOfWeek, ...scheduling } = structure.scheduling;
  const courtNames = structure.courts.map(({ name }) => name);
  // Lists all fields instead of spreading `defaultWizardFields`, so that a missing field is a compile error.
  return {
    leagueName: league.name,
    clubName: league.clubName ?? defaultWizardFields.clubName,
    ...settingsIn(structure),
    preferredDaysCsv: preferredDaysOfWeek.join(','),
    defaultStartTime: scheduling.defaultStartTime,
    matchDurationMinutes: Math.max(shortestMatch, scheduling.matchDurationMinutes),
    gapBetweenRoundsDays: scheduling.gapBetweenRoundsDays,
    autoGenerateOnSeasonStart: scheduling.autoGenerateOnSeasonStart,
    keepDivisionSameSlot: scheduling.keepDivisionSameSlot,
    usePlayerAvailability: scheduling.usePlayerAvailability,
    courtNames: courtNames.length > 0 ? courtNames : defaultWizardFields.courtNames,
    playersImportText: '',
  };
}
