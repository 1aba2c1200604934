import { getDefaultLeagueScheduling, type LeagueScheduling } from '../../../core/data/leagues/league-structure.record';
import type { Match } from '../../../core/data/matches/match.record';
import { playersOf } from '../../../core/names/match-seats.rules';
import { buildCalendarForSeason, countSharedCourts } from './season-calendar.rules';

const season = { id: 'liga-season-2', startDate: '2027-01-01' };
const division = { id: 'liga-season-2-division-1' };
const players = ['H', 'g', 'F', 'É', 'D', 'C', 'B', 'A'];
const court = (name: string, order: number, active = true) => ({ id: name, name, order, active });

interface Wanted extends Partial<LeagueScheduling> {
  readonly names?: readonly string[];
  readonly divisions?: number;
  readonly rounds?: number;
  readonly courts?: readonly string[];
}

const numbered = (count: number, name: string) => Array.from({ length: count }, (_, index) => `${name} ${index + 1}`);

/** Every division has players of the same names, who are different people. */
function calendarOf(wanted: Wanted = {}) {
  const { names = players, divisions = 1, rounds = 7, courts = numbered(2, 'Campo'), ...scheduling } = wanted;
  return buildCalendarForSeason(
    season,
    numbered(divisions, 'division').map((_, place) => ({
      division: { id: `liga-season-2-division-${place + 1}` },
      players: names.map((displayName) => ({ displayName, userId: `${displayName} ${place}` })),
    })),
    {
      roundsPerSeason: rounds,
      courts: [court('Fechado', 0, false), ...courts.map((name, order) => court(name, order))],
      // A Wednesday.
      scheduling: { ...getDefaultLeagueScheduling(), startDate: '2027-01-06', ...scheduling },
    },
  );
}

const teams = (match: Match | undefined) =>
  match &&
  playersOf(match)
    .map(({ name }) => name)
    .join('');
const slot = ({ courtName, scheduledDate, scheduledStartTime, scheduledEndTime }: Match) =>
  `${scheduledDate} ${scheduledStartTime}-${scheduledEndTime} ${courtName}`;

describe('a season calendar', () => {
  it('gives every two players of a division one match as partners', () => {
    const { matches } = calendarOf();
    expect(matches.slice(0, 4).map(teams)).toEqual(['AHBg', 'CFDÉ', 'AgHF', 'BÉCD']);
    const pairs = matches.flatMap((match) => {
      const [a1, a2, b1, b2] = playersOf(match).map(({ name }) => name);
      return [[a1, a2].sort().join(), [b1, b2].sort().join()];
    });
    expect(new Set(pairs).size).toBe((8 * 7) / 2);
  });

  it.each([{ rounds: 8 }, { avoidRepeatedPartners: false }])('moves everybody on by a place with %o', (settings) => {
    expect(calendarOf(settings).matches.slice(0, 4).map(teams)).toEqual(['ABCD', 'ÉFgH', 'BCDÉ', 'FgHA']);
  });

  it('fills the courts, then the evening', () => {
    const names = Array.from({ length: 12 }, (_, index) => `Jogador ${index + 1}`);
    expect(calendarOf({ names, rounds: 1 }).matches.map(slot)).toEqual([
      '2027-01-07 19:00-20:30 Campo 1',
      '2027-01-07 19:00-20:30 Campo 2',
      '2027-01-07 20:30-22:00 Campo 1',
    ]);
    const late = calendarOf({ rounds: 1, courts: ['Campo 1'], defaultStartTime: '23:00' });
    expect(late.matches.map(slot)[1]).toBe('2027-01-07 00:30-02:00 Campo 1');
  });

  it('lets the next division go on where the one before it stopped', () => {
    const { matches } = calendarOf({ divisions: 5, rounds: 1, courts: numbered(3, 'Campo') });
    expect(matches.map(slot)).toEqual([
      ...[1, 2, 3].map((court) => `2027-01-07 19:00-20:30 Campo ${court}`),
      ...[1, 2, 3].map((court) => `2027-01-07 20:30-22:00 Campo ${court}`),
      ...[1, 2, 3].map((court) => `2027-01-07 22:00-23:30 Campo ${court}`),
      // The next preferred day before the second round.
      '2027-01-12 19:00-20:30 Campo 1',
    ]);
    expect(countSharedCourts({ matches })).toBe(0);
  });

  it.each([
    { title: 'one evening', gapBetweenRoundsDays: 1, room: 3 },
    { title: 'a week with two evenings', gapBetweenRoundsDays: 7, room: 6 },
    { title: 'a week with four evenings', gapBetweenRoundsDays: 7, preferredDaysOfWeek: [1, 2, 3, 4], room: 12 },
    { title: 'late evenings', gapBetweenRoundsDays: 7, defaultStartTime: '23:00', room: 2 },
  ])('has $room hours a court and round with $title, and shares none before they are full', ({ room, ...settings }) => {
    const problems: string[] = [];
    for (let divisions = 1; divisions <= 12; divisions++) {
      for (const size of [4, 8, 12, 16]) {
        for (let courtCount = 1; courtCount <= 6; courtCount++) {
          const wanted = { ...settings, names: numbered(size, 'J'), rounds: 2, courts: numbered(courtCount, 'Campo') };
          const { matches, rounds } = calendarOf({ ...wanted, divisions });
          const alone = calendarOf(wanted).matches;
          const perRound = (divisions * size) / 4;
          const slots = new Set(matches.map(slot)).size / 2;
          const people = matches.flatMap((match) =>
            playersOf(match)
              .map(({ name }) => name)
              .map((name) => [match.divisionId, name, match.scheduledDate].join()),
          );
          // The first division may play on into the night, where nobody follows it.
          const late = Math.max(0, size / 4 - courtCount * (settings.defaultStartTime ? 1 : 3));
          const isSound =
            JSON.stringify(matches.slice(0, alone.length)) === JSON.stringify(alone) &&
            matches.length === perRound * 2 &&
            slots === Math.min(perRound, room * courtCount + late) &&
            new Set(people).size === people.length &&
            matches
              .slice(alone.length)
              .every(({ scheduledStartTime = '' }) => scheduledStartTime <= (settings.defaultStartTime ?? '22:30')) &&
            matches.every(
              ({ roundId, scheduledDate = '' }) =>
                roundId.endsWith('-1') === scheduledDate < (rounds[1]?.scheduledDate ?? ''),
            );
          if (!isSound) problems.push(`${divisions} divisions of ${size} on ${courtCount} courts`);
        }
      }
    }
    expect(problems).toEqual([]);
  });

  it('tells how many matches share a court and an hour', () => {
    const tight = { rounds: 1, courts: ['Campo 1'], gapBetweenRoundsDays: 1 };
    expect(countSharedCourts(calendarOf({ ...tight, divisions: 1 }))).toBe(0);
    // Three hours for four matches.
    expect(countSharedCourts(calendarOf({ ...tight, divisions: 2 }))).toBe(2);
  });

  it('plays the first round on a preferred day and the others at equal distances', () => {
    const { rounds } = calendarOf({ rounds: 3, gapBetweenRoundsDays: 10 });
    expect(rounds.map(({ id, name, scheduledDate }) => [id, name, scheduledDate])).toEqual([
      [`${division.id}-round-1`, 'Jornada 1', '2027-01-07'],
      [`${division.id}-round-2`, 'Jornada 2', '2027-01-17'],
      [`${division.id}-round-3`, 'Jornada 3', '2027-01-27'],
    ]);
  });
});
