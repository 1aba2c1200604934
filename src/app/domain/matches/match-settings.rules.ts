import { usualSettings } from '../../core/data/leagues/league-settings';
import { getDefaultLeagueScheduling } from '../../core/data/leagues/league-structure.record';
import type { League } from '../../core/data/leagues/league.record';

/** What a league's settings say about the matches of its divisions. */
export interface DivisionMatchSettings {
  readonly setsPerMatch: number;
  readonly tieBreakEnabled: boolean;
  readonly allowAllSetsAfterWinner: boolean;
  readonly courtNames: readonly string[];
  readonly defaultStartTime: string;
  readonly matchDurationMinutes: number;
  readonly usePlayerAvailability: boolean;
  readonly keepDivisionSameSlot: boolean;
  readonly avoidRepeatedPartners: boolean;
}

const defaultMatchSettings: DivisionMatchSettings = {
  ...usualSettings,
  ...getDefaultLeagueScheduling(),
  courtNames: [],
};

export function matchSettingsOf(league: League | null | undefined): DivisionMatchSettings {
  if (!league) return defaultMatchSettings;
  const { courts, scheduling, ...settings } = league.structureSettings;
  const courtNames = courts
    .filter(({ active }) => active)
    .sort((a, b) => a.order - b.order)
    .map(({ name }) => name.trim())
    .filter((name) => name !== '');
  return { ...settings, ...scheduling, courtNames };
}
