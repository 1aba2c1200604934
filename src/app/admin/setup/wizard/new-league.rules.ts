import type { Division } from '../../../core/data/competition/division.record';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { Season } from '../../../core/data/competition/season.record';
import { defaultLeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';
import { eachSetting, leagueNumbers, type LeagueNumber } from '../../../core/data/leagues/league-settings';
import {
  defaultTableRankingSettings,
  type LeagueStructureSettings,
} from '../../../core/data/leagues/league-structure.record';
import type { League, LeagueSetupStatus } from '../../../core/data/leagues/league.record';
import { isCardInUse, newClubPlayer, type ClubPlayer } from '../../../core/data/people/club-player.record';
import { buildDivisionId, buildPlayerPoolId, buildSeasonId } from '../../../core/names/competition-id.rules';
import { emailKey, isEmailAddress, slugOf } from '../../../core/names/text-keys';
import { localDate } from '../../../core/tools/calendar.rules';
import { getDivisionName, type SetupImportLine } from './import-players.rules';
import { typedWeekdays } from './typed-weekdays.rules';
import { courtNamesOf, divisionSummaries, naturalOr } from './wizard.rules';
import type { WizardFields } from './wizard-fields';

export interface NewLeagueScene {
  /** Identifies a run of the wizard. A retry in the same run continues the unfinished league. */
  readonly runId: string;
  /** An unfinished league of an earlier run that is being completed. */
  readonly unfinishedId?: string;
  readonly fields: WizardFields;
  /** The players on the list. Those without a name are left out. */
  readonly players: readonly SetupImportLine[];
  readonly club: { readonly id: string; readonly name: string };
  readonly createdBy: string;
  readonly now: string;
}

export interface NewPlayer {
  readonly card: ClubPlayer;
  readonly place: DivisionMember;
}

/** The number to store for a field. An empty field counts as 0. An invalid number is replaced by the default. */
function enteredNumber(name: LeagueNumber, entered: number | null): number {
  const { usual, smallest, step } = leagueNumbers[name];
  const number = entered ?? 0;
  const isFine = step === 1 ? Number.isInteger(number) && number >= smallest : Number.isFinite(number);
  return isFine ? number : usual;
}

export function structureOf(fields: WizardFields): LeagueStructureSettings {
  const { days: preferredDays } = typedWeekdays(fields.preferredDaysCsv);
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
      preferredDaysOfWeek: preferredDays.length > 0 ? preferredDays : [2, 4],
      defaultStartTime: fields.defaultStartTime || '19:00',
      matchDurationMinutes: naturalOr(fields.matchDurationMinutes, 90),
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

export const setupStatusOf = (fields: WizardFields, players: readonly SetupImportLine[]): LeagueSetupStatus => {
  if (players.length === 0) return 'setup_required';
  return divisionSummaries(fields, players).every(({ complete }) => complete) ? 'divisions_ready' : 'players_imported';
};

/** The preferred id of a new league. Another league of the club may already have it. */
export const wantedLeagueId = (clubId: string, name: string, now: string): string =>
  `${clubId}--${slugOf(name) || `league-${Date.parse(now)}`}`;

export function buildLeague(leagueId: string, { fields, players, club, createdBy, now }: NewLeagueScene): League {
  const setupStatus = setupStatusOf(fields, players);
  return {
    id: leagueId,
    name: fields.leagueName.trim(),
    slug: slugOf(fields.leagueName) || leagueId,
    clubAccountId: club.id,
    clubName: club.name,
    dataMode: 'real',
    setupStatus,
    setupUpdatedAt: now,
    setupCompletedAt: setupStatus === 'divisions_ready' ? now : undefined,
    colors: { primary: '#0f9f8f', secondary: '#2563eb', accent: '#f59e0b' },
    defaultLanguage: 'pt-PT',
    active: true,
    createdAt: now,
    createdBy,
    chatSettings: defaultLeagueChatSettings,
    structureSettings: structureOf(fields),
  };
}

export const buildFirstSeason = (leagueId: string, now: string): Season => ({
  id: buildSeasonId(leagueId, 1),
  leagueId,
  name: 'Época 1',
  status: 'active',
  startDate: localDate(new Date(now)),
  createdAt: now,
});

/** The numbered divisions, followed by the player pool. */
export function buildDivisions(
  seasonId: string,
  { divisionsCount, playersPerDivision }: LeagueStructureSettings,
  playerCount: number,
): Division[] {
  const numbers = Array.from({ length: divisionsCount }, (_, index) => index + 1);
  const shared = { seasonId, maxPlayers: playersPerDivision, preferredDaysOfWeek: [] };
  return [
    ...numbers.map((order) => ({
      ...shared,
      id: buildDivisionId(seasonId, order),
      name: getDivisionName(order),
      order,
    })),
    {
      ...shared,
      id: buildPlayerPoolId(seasonId),
      name: 'Bolsa de jogadores',
      order: divisionsCount + 1,
      maxPlayers: Math.max(playerCount, playersPerDivision),
    },
  ];
}

const leagueStatusOf = { active: 'active', substitute: 'substitute', outside: 'inactive' } as const;

/**
 * Creates a place in the season for each player, and a card if they don't have one. Players with equal names or
 * addresses get separate cards.
 */
export function buildPlayers(
  league: League,
  seasonId: string,
  players: readonly SetupImportLine[],
  clubPlayers: readonly ClubPlayer[] = [],
): NewPlayer[] {
  const [places, cards] = [new Set<string>(), new Set(clubPlayers.map(({ id }) => id))];
  const addresses = new Set(clubPlayers.filter(isCardInUse).map(({ email }) => emailKey(email)));
  return players.map((line, index) => {
    const { displayName, nickname, status, divisionNumber } = line;
    const email = isEmailAddress(line.email ?? '') ? line.email : undefined;
    const ofClub = `${league.clubAccountId ?? ''}__player__`;
    // All players of a league can read these ids, so they must not contain an email address.
    const name = slugOf([displayName, nickname].filter(Boolean).join('-')) || `player-${index + 1}`;
    const cardId = line.meant.person?.id ?? firstFree(ofClub + name, cards);
    const key = firstFree(slugOf(cardId.replace(ofClub, '')), places);
    const normalizedEmail = emailKey(email) || undefined;
    // If several players share an address, only the first one can be invited by it.
    const accountStatus = normalizedEmail && !addresses.has(normalizedEmail) ? 'invited' : 'local';
    addresses.add(normalizedEmail ?? '');
    const createdAt = new Date(Date.parse(league.createdAt) + index).toISOString();
    const divisionId =
      divisionNumber === undefined ? buildPlayerPoolId(seasonId) : buildDivisionId(seasonId, divisionNumber);
    return {
      card: newClubPlayer({
        id: cardId,
        clubId: league.clubAccountId ?? '',
        clubName: league.clubName,
        displayName,
        nickname,
        email,
        accountStatus,
        activeLeagueIds: status === 'outside' ? [] : [league.id],
        source: 'setup_import',
        createdAt,
      }),
      place: {
        id: `${divisionId}-${key}`,
        divisionId,
        clubPlayerId: cardId,
        playerId: cardId,
        userId: `local-player-${cardId}`,
        displayName,
        nickname,
        email,
        normalizedEmail,
        accountStatus,
        accountRole: 'user',
        role: 'player',
        leagueStatus: leagueStatusOf[status],
        createdAt,
      },
    };
  });
}

/** Returns "ana", or else "ana-2", "ana-3" and so on, and adds it to `taken`. */
function firstFree(wanted: string, taken: Set<string>): string {
  let candidate = wanted;
  for (let number = 2; taken.has(candidate); number++) candidate = `${wanted}-${number}`;
  taken.add(candidate);
  return candidate;
}
