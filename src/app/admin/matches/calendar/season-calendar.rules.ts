import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { Division } from '../../../core/data/competition/division.record';
import type { Round } from '../../../core/data/competition/round.record';
import type { Season } from '../../../core/data/competition/season.record';
import type { LeagueScheduling, LeagueStructureSettings } from '../../../core/data/leagues/league-structure.record';
import type { Match } from '../../../core/data/matches/match.record';
import { naturalOrder } from '../../../core/language/text-order';
import { buildRoundId } from '../../../core/names/competition-id.rules';
import { addDays, addMinutesToTime, timeToMinutes, weekdayOf } from '../../../core/tools/calendar.rules';
import { groupedBy } from '../../../core/tools/lists';
import { teamOf } from '../../../domain/matches/match-players.rules';
import { canUsePartnerRotation, rotateMembers, rotatePartners } from '../../../domain/matches/partner-rotation.rules';
import { buildScheduledDateForRound, type RoundCalendar } from '../../../domain/matches/round.rules';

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

/** Whoever plays after the first division doesn't begin later than this. */
const lastStart = timeToMinutes('22:30');

const daysOfYear = 365;

/** The day of a round, and the preferred ones on which nothing else is played until the next. */
function daysOfRound(number: number, calendar: RoundCalendar): [string, ...string[]] {
  const day = buildScheduledDateForRound(number, calendar);
  const between = Math.min(calendar.gapBetweenRoundsDays - 1, daysOfYear);
  const others = Array.from({ length: between }, (_, index) => addDays(day, index + 1));
  return [day, ...others.filter((date) => calendar.preferredDaysOfWeek.includes(weekdayOf(date) ?? NaN))];
}

/**
 * Where and when each match of a round is played, counted through all divisions. The first one fills the courts, then
 * hour after hour of the round's day. The others go on where the one before them stopped, over all days until the next
 * round; when these are full, courts are shared from the first hour on.
 */
function placesOfRound(courts: readonly string[], scheduling: LeagueScheduling, ofFirstDivision: number) {
  const { defaultStartTime, matchDurationMinutes } = scheduling;
  const evening = Math.max(0, lastStart - timeToMinutes(defaultStartTime));
  const roomOnDay = courts.length * (Math.floor(evening / matchDurationMinutes) + 1);
  // What the first division plays later than others may takes no room from them.
  const late = Math.max(0, ofFirstDivision - roomOnDay);

  return (days: readonly string[], match: number) => {
    const place = match < ofFirstDivision ? match : (match - late) % (roomOnDay * days.length);
    const day = match < ofFirstDivision ? 0 : Math.floor(place / roomOnDay);
    const placeOnDay = place - day * roomOnDay;
    const start = Math.floor(placeOnDay / courts.length) * matchDurationMinutes;
    return {
      scheduledDate: days[day] ?? '',
      courtName: courts[placeOnDay % courts.length] ?? '',
      scheduledStartTime: addMinutesToTime(defaultStartTime, start),
      scheduledEndTime: addMinutesToTime(defaultStartTime, start + matchDurationMinutes),
    };
  };
}

/**
 * Every round and match of a season; the same players and settings give the same calendar. Divisions share the courts,
 * one after the other.
 */
export function buildCalendarForSeason(
  season: Pick<Season, 'id' | 'startDate'>,
  divisions: readonly DivisionPlayers[],
  settings: CalendarSettings,
): SeasonCalendar {
  const { scheduling } = settings;
  const roundCount = Math.max(1, settings.roundsPerSeason);
  const calendar = {
    startDate: scheduling.startDate ?? season.startDate,
    preferredDaysOfWeek: scheduling.preferredDaysOfWeek,
    gapBetweenRoundsDays: Math.max(1, scheduling.gapBetweenRoundsDays),
  };
  const matchesOf = ({ players }: DivisionPlayers): number => Math.floor(players.length / 4);
  const placeOf = placesOfRound(
    getActiveCalendarCourtNames(settings),
    scheduling,
    divisions[0] ? matchesOf(divisions[0]) : 0,
  );

  const daysOfRounds = Array.from({ length: roundCount }, (_, index) => daysOfRound(index + 1, calendar));

  const rounds: Round[] = [];
  const matches: Match[] = [];
  let before = 0;
  for (const each of divisions) {
    const { division, players } = each;
    const ordered = [...players].sort((a, b) => naturalOrder(a.displayName, b.displayName));
    const turn =
      scheduling.avoidRepeatedPartners && canUsePartnerRotation(ordered.length, roundCount)
        ? rotatePartners
        : rotateMembers;
    for (const [turns, days] of daysOfRounds.entries()) {
      const number = turns + 1;
      const round: Round = {
        id: buildRoundId(division.id, number),
        seasonId: season.id,
        divisionId: division.id,
        number,
        name: `Jornada ${number}`,
        scheduledDate: days[0],
      };
      rounds.push(round);
      const order = turn(ordered, turns);
      for (let place = 0; place < matchesOf(each); place++) {
        const [a1, a2, b1, b2] = order.slice(place * 4, place * 4 + 4) as [Player, Player, Player, Player];
        matches.push({
          id: `${round.id}-match-${place + 1}`,
          seasonId: season.id,
          divisionId: division.id,
          roundId: round.id,
          ...placeOf(days, before + place),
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
    before += matchesOf(each);
  }
  return { rounds, matches };
}
