import { isInRange, leagueNumberNames, mostDivisions, shortestMatch } from '../../../core/data/leagues/league-settings';
import type { League } from '../../../core/data/leagues/league.record';
import { foldText } from '../../../core/names/text-keys';
import { movementAfter, roundsAfter, type LeagueFormat } from '../../../domain/season-changes/league-size.rules';
import type { WizardFields } from './wizard-fields';

const isNatural = (value: number | null): value is number => Number.isInteger(value) && Number(value) > 0;
export const naturalOr = (value: number | null, fallback: number): number => (isNatural(value) ? value : fallback);

export const findLeagueNameConflict = (
  name: string,
  leagues: readonly League[],
  exceptId?: string,
): League | undefined => {
  const wanted = foldText(name);
  return wanted === ''
    ? undefined
    : leagues.find(({ id, name: taken }) => id !== exceptId && foldText(taken) === wanted);
};

/** The changed fields. The usual numbers of rounds, promotions and relegations follow the size of the divisions. */
export function withChanges(entered: WizardFields, changes: Partial<WizardFields>): WizardFields {
  const { roundsPerSeason } = entered;
  const before = naturalOr(entered.playersPerDivision, 1);
  const now = naturalOr({ ...entered, ...changes }.playersPerDivision, 1);
  return {
    ...entered,
    roundsPerSeason: roundsPerSeason && roundsAfter(before, roundsPerSeason, now),
    ...movementAfter(before, entered, now),
    ...changes,
  };
}

/** Removes empty and repeated names. */
export function courtNamesOf(names: readonly string[]): string[] {
  const seen = new Set<string>();
  return names
    .map((name) => name.trim())
    .filter((name) => {
      const key = foldText(name);
      return key !== '' && !seen.has(key) && seen.add(key);
    });
}

/** The names of the active courts in all leagues of the club. */
export const collectClubCourtNames = (leagues: readonly League[]): string[] =>
  courtNamesOf(
    leagues.flatMap(({ structureSettings }) =>
      structureSettings.courts.filter(({ active }) => active !== false).map(({ name }) => name),
    ),
  );

export const sizeOf = ({ divisionsCount, playersPerDivision, roundsPerSeason }: WizardFields): LeagueFormat => ({
  divisionsCount: Math.min(naturalOr(divisionsCount, 1), mostDivisions),
  playersPerDivision: naturalOr(playersPerDivision, 1),
  roundsPerSeason: naturalOr(roundsPerSeason, 1),
});

/** The chosen weekdays. Sunday is 0. */
export const preferredDaysOf = ({ preferredDaysCsv }: WizardFields): readonly number[] =>
  (preferredDaysCsv.match(/[0-6]/g) ?? []).map(Number);

/** Whether all numbers are valid. A number that may be 0 or has a usual value can be left empty. */
export const isStructureComplete = (fields: WizardFields): boolean =>
  leagueNumberNames.every((name) => isInRange(name, fields[name] ?? 0)) &&
  naturalOr(fields.matchDurationMinutes ?? shortestMatch, 0) >= shortestMatch &&
  isNatural(fields.gapBetweenRoundsDays ?? 1);
