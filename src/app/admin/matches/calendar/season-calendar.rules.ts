import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { Division } from '../../../core/data/competition/division.record';
import type { Round } from '../../../core/data/competition/round.record';
import type { Season } from '../../../core/data/competition/season.record';
import type { LeagueScheduling, LeagueStructureSettings } from '../../../core/data/leagues/league-structure.record';
import type { Match } from '../../../core/data/matches/match.record';
import { naturalOrder } from '../../../core/language/text-order';
import { buildRoundId } from '../../../core/names/competition-id.rules';
import { addMinutesToTime } from '../../../core/tools/calendar.rules';
import { groupedBy } from '../../../core/tools/lists';
import { teamOf } from '../../../domain/matches/match-players.rules';
import { canUsePartnerRotation, rotateMembers, rotatePartners } from '../../../domain/matches/partner-rotation.rules';
import { buildScheduledDateForRound } from '../../../domain/matches/round.rules';

export interface SeasonCalendar {
  readonly rounds: readonly Round[];
  readonly matches: readonly Match[];
}

type Player = Pick<DivisionMember, 'displayName' | 'userId'>;

export interface DivisionPlayers {
  readonly division: Pick<Division, 'id'>;
  readonly players: readonly Player[];
}

type CalendarSettings = Pick<LeagueStructureSettings, 'courts' | 'roundsPerSeason'> & {
  readonly scheduling: LeagueScheduling;
};

export const getActiveCalendarCourtNames = ({ courts }: Pick<LeagueStructureSettings, 'courts'>): string[] =>
  courts
    .filter(({ active }) => active)
    .sort((a, b) => a.order - b.order)
    .map(({ name }) => name.trim())
    .filter((name) => name !== '');

/** How many matches have a court at an hour at which another one has it, too. */
export function countSharedCourts({ matches }: Pick<SeasonCalendar, 'matches'>): number {
  const slots = groupedBy(matches, ({ scheduledDate, scheduledStartTime, courtName }) =>
    [scheduledDate, scheduledStartTime, courtName].join(' '),
  );
  return [...slots.values()].reduce((count, { length }) => (length > 1 ? count + length : count), 0);
}

/**
 * Every round and match of a season; the same players and settings give the same calendar. Divisions share the days,
 * the hours and the courts.
 */
export function buildCalendarForSeason(
  season: Pick<Season, 'id' | 'startDate'>,
  divisions: readonly DivisionPlayers[],
  settings: CalendarSettings,
): SeasonCalendar {
  const { scheduling } = settings;
  const courts = getActiveCalendarCourtNames(settings);
  const roundCount = Math.max(1, settings.roundsPerSeason);
  const calendar = {
    startDate: scheduling.startDate ?? season.startDate,
    preferredDaysOfWeek: scheduling.preferredDaysOfWeek,
    gapBetweenRoundsDays: Math.max(1, scheduling.gapBetweenRoundsDays),
  };
  const slotOf = (place: number) => {
    const start = Math.floor(place / courts.length) * scheduling.matchDurationMinutes;
    return {
      courtName: courts[place % courts.length] ?? '',
      scheduledStartTime: addMinutesToTime(scheduling.defaultStartTime, start),
      scheduledEndTime: addMinutesToTime(scheduling.defaultStartTime, start + scheduling.matchDurationMinutes),
    };
  };

  const rounds: Round[] = [];
  const matches: Match[] = [];
  for (const { division, players } of divisions) {
    const ordered = [...players].sort((a, b) => naturalOrder(a.displayName, b.displayName));
    const turn =
      scheduling.avoidRepeatedPartners && canUsePartnerRotation(ordered.length, roundCount)
        ? rotatePartners
        : rotateMembers;
    for (let number = 1; number <= roundCount; number++) {
      const round: Round = {
        id: buildRoundId(division.id, number),
        seasonId: season.id,
        divisionId: division.id,
        number,
        name: `Jornada ${number}`,
        scheduledDate: buildScheduledDateForRound(number, calendar),
      };
      rounds.push(round);
      const order = turn(ordered, number - 1);
      for (let place = 0; place < Math.floor(order.length / 4); place++) {
        const [a1, a2, b1, b2] = order.slice(place * 4, place * 4 + 4) as [Player, Player, Player, Player];
        matches.push({
          id: `${round.id}-match-${place + 1}`,
          seasonId: season.id,
          divisionId: division.id,
          roundId: round.id,
          scheduledDate: round.scheduledDate,
          ...slotOf(place),
          schedulingMeta: {
            mode: scheduling.keepDivisionSameSlot ? 'division_shared' : 'fallback_default',
            note: '',
            availabilityConflict: false,
            unavailablePlayerNames: [],
          },
          teamA: teamOf(a1, a2),
          teamB: teamOf(b1, b2),
          status: 'scheduled',
        });
      }
    }
  }
  return { rounds, matches };
}
