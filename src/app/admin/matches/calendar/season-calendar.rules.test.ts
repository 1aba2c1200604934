import { getDefaultLeagueScheduling, type LeagueScheduling } from '../../../core/data/leagues/league-structure.record';
import type { Match } from '../../../core/data/matches/match.record';
import { playerNamesOf } from '../../../domain/matches/match-players.rules';
import { buildCalendarForSeason, countSharedCourts } from './season-calendar.rules';

const season = { id: 'liga-season-2', startDate: '2027-01-01' };
const division = { id: 'liga-season-2-division-1' };
const players = ['H', 'g', 'F', 'É', 'D', 'C', 'B', 'A'];
const court = (name: string, order: number, active = true) => ({ id: name, name, order, active });

interface Wanted extends Partial<LeagueScheduling> {
  readonly names?: readonly string[];
  readonly rounds?: number;
  readonly courts?: readonly string[];
}

function calendarOf({ names = players, rounds = 7, courts = ['Campo 1', 'Campo 2'], ...scheduling }: Wanted = {}) {
  return buildCalendarForSeason(
    season,
    [{ division, players: names.map((displayName) => ({ displayName, userId: displayName })) }],
    {
      roundsPerSeason: rounds,
      courts: [court('Fechado', 0, false), ...courts.map((name, order) => court(name, order))],
      // A Wednesday.
      scheduling: { ...getDefaultLeagueScheduling(), startDate: '2027-01-06', ...scheduling },
    },
  );
}

const teams = (match: Match | undefined) => match && playerNamesOf(match).join('');
const slot = ({ courtName, scheduledDate, scheduledStartTime, scheduledEndTime }: Match) =>
  `${scheduledDate} ${scheduledStartTime}-${scheduledEndTime} ${courtName}`;

describe('a season calendar', () => {
  it('gives every two players of a division one match as partners', () => {
    const { matches } = calendarOf();
    expect(matches.slice(0, 4).map(teams)).toEqual(['AHBg', 'CFDÉ', 'AgHF', 'BÉCD']);
    const pairs = matches.flatMap((match) => {
      const [a1, a2, b1, b2] = playerNamesOf(match);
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

  it('tells how many matches of different divisions share a court and an hour', () => {
    const [first, second] = [calendarOf({ rounds: 1 }), calendarOf({ rounds: 1, courts: ['Campo 1'] })];
    expect(countSharedCourts(first)).toBe(0);
    expect(countSharedCourts({ matches: [...first.matches, ...second.matches] })).toBe(2);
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
