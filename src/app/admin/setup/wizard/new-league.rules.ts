import {
  eachSetting,
  isInRange,
  leagueNumbers,
  shortestMatch,
  type LeagueNumber,
} from '../../../core/data/leagues/league-settings';
import {
  defaultTableRankingSettings,
  type LeagueStructureSettings,
} from '../../../core/data/leagues/league-structure.record';
import type { SentTo } from '../../../core/connection/server-functions';
import { isTime } from '../../../core/tools/calendar.rules';
import { uniqueId } from '../../../core/tools/unique-id';
import type { SetupImportLine } from './import-players.rules';
import { courtNamesOf, naturalOr, preferredDaysOf } from './wizard.rules';
import type { WizardFields } from './wizard-fields';

/** The number to store for a field. An empty field counts as 0. An invalid number is replaced by the default. */
function enteredNumber(name: LeagueNumber, entered: number | null): number {
  const number = entered ?? 0;
  return isInRange(name, number) ? number : leagueNumbers[name].usual;
}

export function structureOf(fields: WizardFields): LeagueStructureSettings {
  return {
    ...eachSetting(
      (name) => enteredNumber(name, fields[name]),
      (name) => fields[name],
    ),
    courts: courtNamesOf(fields.courtNames).map((name, index) => ({
      id: `court-${index + 1}`,
      name,
      active: true,
      order: index + 1,
    })),
    scheduling: {
      preferredDaysOfWeek: preferredDaysOf(fields),
      defaultStartTime: isTime(fields.defaultStartTime) ? fields.defaultStartTime : '19:00',
      matchDurationMinutes: Math.max(shortestMatch, naturalOr(fields.matchDurationMinutes, 90)),
      gapBetweenRoundsDays: naturalOr(fields.gapBetweenRoundsDays, 7),
      autoGenerateOnSeasonStart: fields.autoGenerateOnSeasonStart,
      keepDivisionSameSlot: fields.keepDivisionSameSlot,
      usePlayerAvailability: fields.usePlayerAvailability,
      avoidRepeatedPartners: true,
    },
    adjustmentRules: [],
    tableRankingSettings: defaultTableRankingSettings,
  };
}

/** What the server needs to store the league. */
export const leagueToSend = (
  fields: WizardFields,
  players: readonly SetupImportLine[],
  club: { readonly id: string; readonly name: string },
): SentTo<'createLeague'> => ({
  clubId: club.id,
  clubName: club.name,
  name: fields.leagueName.trim(),
  structure: structureOf(fields),
  players: players.map(({ displayName, nickname, email, status, divisionNumber, meant }) => ({
    ...{ displayName, nickname, email, status, divisionNumber },
    personId: meant.person?.id,
  })),
  requestId: uniqueId(),
});
