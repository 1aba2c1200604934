import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { Division } from '../../../core/data/competition/division.record';
import type { Round } from '../../../core/data/competition/round.record';
import type { Season } from '../../../core/data/competition/season.record';
import type { LeagueScheduling, LeagueStructureSettings } from '../../../core/data/leagues/league-structure.record';
import type { Match } from '../../../core/data/matches/match.record';
import { naturalOrder } from '../../../core/language/text-order';
import { buildRoundId } from '../../../core/names/competition-id.rules';
import { addDays, timeToMinutes, weekdayOf } from '../../../core/tools/calendar.rules';
import { inParts } from '../../../core/tools/lists';
import { teamOf } from '../../../domain/matches/match-players.rules';
import type { Engagement } from '../../../domain/matches/engagements.rules';
import { canUsePartnerRotation, rotateMembers, rotatePartners } from '../../../domain/matches/partner-rotation.rules';
import { datesOfRounds, type RoundCalendar } from '../../../domain/matches/round.rules';
import { personIdOf } from '../../../core/names/person-id.rules';
import { slotsOfRound } from './round-slots.rules';

export interface SeasonCalendar {
  readonly rounds: readonly Round[];
  readonly matches: readonly Match[];
}

type Player = Pick<DivisionMember, 'displayName' | 'userId'> &
  Partial<Pick<DivisionMember, 'clubPlayerId' | 'accountStatus'>>;
type Four = [Player, Player, Player, Player];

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

const minutesOfDay = 24 * 60;

/** Counts the matches that start later in the evening than in `usual`, the same calendar without other leagues. */
export function countLaterStarts(
  planned: SeasonCalendar,
  usual: SeasonCalendar,
  { defaultStartTime }: LeagueScheduling,
) {
  const first = timeToMinutes(defaultStartTime);
  const startOf = (match: Match | undefined) =>
    (timeToMinutes(match?.scheduledStartTime ?? '') - first + minutesOfDay) % minutesOfDay;
  return planned.matches.filter((match, index) => startOf(match) > startOf(usual.matches[index])).length;
}

const daysOfYear = 365;

/** For each round, its day, and the other preferred days before the next round. */
function daysOfRounds(count: number, calendar: RoundCalendar): readonly [string, ...string[]][] {
  const { gapBetweenRoundsDays, preferredDaysOfWeek } = calendar;
  const dates = datesOfRounds(count + 1, calendar);
  return dates.slice(0, count).map((day, index) => {
    const length = Math.min(gapBetweenRoundsDays + 6, daysOfYear);
    const others = Array.from({ length }, (_, days) => addDays(day, days + 1)).filter(
      (date) => date < dates[index + 1]! && preferredDaysOfWeek.includes(weekdayOf(date) ?? NaN),
    );
    return [day, ...others];
  });
}

/**
 * Generates all rounds and matches of a season. The result is deterministic. `taken` has the matches of the club's
 * other leagues: their courts and players are avoided.
 */
export function buildCalendarForSeason(
  season: Pick<Season, 'id' | 'startDate'>,
  divisions: readonly DivisionPlayers[],
  settings: CalendarSettings,
  taken: readonly Engagement[] = [],
): SeasonCalendar {
  const { scheduling } = settings;
  const roundCount = Math.max(1, settings.roundsPerSeason);
  const calendar = {
    startDate: scheduling.startDate ?? season.startDate,
    preferredDaysOfWeek: scheduling.preferredDaysOfWeek,
    gapBetweenRoundsDays: Math.max(1, scheduling.gapBetweenRoundsDays),
  };
  const courts = getActiveCalendarCourtNames(settings);
  const turnsOfRounds = Array.from({ length: roundCount }, (_, turns) => turns);

  /** The players of each match, by round. */
  const foursOf = ({ players }: DivisionPlayers): Four[][] => {
    const ordered = [...players].sort((a, b) => naturalOrder(a.displayName, b.displayName));
    const isRotating = scheduling.avoidRepeatedPartners && canUsePartnerRotation(ordered.length, roundCount);
    return turnsOfRounds.map((turns) => {
      const order = isRotating ? rotatePartners(ordered, turns) : rotateMembers(ordered, turns);
      return inParts(order, 4).filter((four): four is Four => four.length === 4);
    });
  };
  const foursOfDivisions = divisions.map(foursOf);
  const daysOf = daysOfRounds(roundCount, calendar);
  const slotsOfRounds = turnsOfRounds.map((turns) => {
    const people = foursOfDivisions.flatMap((fours) => fours[turns]!.map((four) => four.map(personIdOf)));
    const ofFirstDivision = foursOfDivisions[0]?.[turns]?.length ?? 0;
    const days = daysOf[turns]!;
    return { day: days[0], slots: slotsOfRound(people, ofFirstDivision, days, courts, scheduling, taken) };
  });

  const rounds: Round[] = [];
  const matches: Match[] = [];
  for (const [index, { division }] of divisions.entries()) {
    for (const [turns, { day, slots }] of slotsOfRounds.entries()) {
      const number = turns + 1;
      const round: Round = {
        id: buildRoundId(division.id, number),
        seasonId: season.id,
        divisionId: division.id,
        number,
        name: `Jornada ${number}`,
        scheduledDate: day,
      };
      rounds.push(round);
      for (const [place, [a1, a2, b1, b2]] of foursOfDivisions[index]![turns]!.entries()) {
        matches.push({
          id: `${round.id}-match-${place + 1}`,
          seasonId: season.id,
          divisionId: division.id,
          roundId: round.id,
          // `slots` has one entry for each match of the round, in the order of the divisions.
          ...slots.shift()!,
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
