/*
 * Checks how a season calendar pairs players, fills courts and hours, picks days for its rounds
 * and avoids matches of other leagues. The cases for a single league share one helper with
 * defaults, and override only the settings they are about. Matches are then reduced to short
 * texts, which keeps expected lists readable and lets a `Set` reveal duplicates. The cases for
 * several leagues chain calendars: the matches of one become engagements that the next must avoid.
 * The largest cases try whole grids of sizes and collect the combinations that fail.
 */
import { getDefaultLeagueScheduling, type LeagueScheduling } from '../../../core/data/leagues/league-structure.record';
import type { Match } from '../../../core/data/matches/match.record';
import { playersOf } from '../../../core/names/match-seats.rules';
import { buildCalendarForSeason, countLaterStarts, type SeasonCalendar } from './season-calendar.rules';
import { timeToMinutes } from '../../../core/tools/calendar.rules';
import { clashesOf, engagementsOf, type Engagement } from '../../../domain/matches/engagements.rules';

/**
 * Starts earlier than the scheduling's own `startDate` in `calendarOf`. The first round on
 * 2027-01-07 shows that the later date counts there.
 */
const season = { id: 'liga-season-2', startDate: '2027-01-01' };
const division = { id: 'liga-season-2-division-1' };
/**
 * In reverse order, with a lower-case g and an accented É. The expected matches start from A B C D
 * É F g H, so they also prove that names are sorted without regard to case or accents.
 */
const players = ['H', 'g', 'F', 'É', 'D', 'C', 'B', 'A'];
const court = (name: string, order: number, active = true) => ({ id: name, name, order, active });

/**
 * The extra fields shape the league. All inherited ones are scheduling settings that replace a
 * default.
 */
interface Wanted extends Partial<LeagueScheduling> {
  readonly names?: readonly string[];
  readonly divisions?: number;
  readonly rounds?: number;
  readonly courts?: readonly string[];
}

const numbered = (count: number, name: string) => Array.from({ length: count }, (_, index) => `${name} ${index + 1}`);

/** Builds a calendar. The players of different divisions have the same names, but are different people. */
function calendarOf(wanted: Wanted = {}) {
  // Whatever isn't named here stays in `scheduling` and is spread last below, so it wins over the
  // defaults.
  const { names = players, divisions = 1, rounds = 7, courts = numbered(2, 'Campo'), ...scheduling } = wanted;
  // The closed court has the lowest order. If inactive courts weren't skipped, it would be the
  // first to appear in the expected places. The division's index in each `userId` keeps players
  // with equal names apart.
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

const namesOf = (match: Match): string[] => playersOf(match).map(({ name }) => name);
/**
 * Partners stand next to each other: AHBg means A and H against B and g.
 */
const teams = (match: Match | undefined) =>
  match &&
  playersOf(match)
    .map(({ name }) => name)
    .join('');
/**
 * Puts day, hours and court in one text, so two matches in the same place give equal texts.
 */
const slot = ({ courtName, scheduledDate, scheduledStartTime, scheduledEndTime }: Match) =>
  `${scheduledDate} ${scheduledStartTime}-${scheduledEndTime} ${courtName}`;

describe('season calendar', () => {
  it('gives each pair of players in a division one match as partners', () => {
    const { matches } = calendarOf();
    expect(matches.slice(0, 4).map(teams)).toEqual(['AHBg', 'CFDÉ', 'AgHF', 'BÉCD']);
    // Sorting each pair makes A with B equal to B with A.
    const pairs = matches.flatMap((match) => {
      const [a1, a2, b1, b2] = namesOf(match);
      return [[a1, a2].sort().join(), [b1, b2].sort().join()];
    });
    // Seven rounds of two matches have 28 pairs of partners, and eight players form exactly 28
    // different pairs. A `Set` of 28 therefore means that no pair is missing or repeated.
    expect(new Set(pairs).size).toBe((8 * 7) / 2);
  });

  // Each of eight players has only seven possible partners, so an eighth round can't avoid a
  // repeat. Both that and the switched-off setting lead to the simple rotation: ABCD and ÉFgH are
  // followed by BCDÉ and FgHA.
  it.each([{ rounds: 8 }, { avoidRepeatedPartners: false }])('rotates all players by one place with %o', (settings) => {
    expect(calendarOf(settings).matches.slice(0, 4).map(teams)).toEqual(['ABCD', 'ÉFgH', 'BCDÉ', 'FgHA']);
  });

  it('fills the courts first, then the hours of the evening', () => {
    // Twelve players make three matches. With two courts, the third has to wait for the next hour.
    const names = Array.from({ length: 12 }, (_, index) => `Jogador ${index + 1}`);
    expect(calendarOf({ names, rounds: 1 }).matches.map(slot)).toEqual([
      '2027-01-07 19:00-20:30 Campo 1',
      '2027-01-07 19:00-20:30 Campo 2',
      '2027-01-07 20:30-22:00 Campo 1',
    ]);
    // The second match starts 90 minutes after 23:00. The clock wraps to 00:30, but the date
    // remains that of the evening on which play began.
    const late = calendarOf({ rounds: 1, courts: ['Campo 1'], defaultStartTime: '23:00' });
    expect(late.matches.map(slot)[1]).toBe('2027-01-07 00:30-02:00 Campo 1');
  });

  it('continues with the next division where the previous one stopped, and plays late only if no other day is free', () => {
    // Seven divisions of eight players make 14 matches. Three courts take six matches at 19:00 and
    // 20:30 on each of the two days, so 12 fit early. Only the last two go to 22:00 on the first
    // day.
    const { matches } = calendarOf({ divisions: 7, rounds: 1, courts: numbered(3, 'Campo') });
    expect(matches.map(slot)).toEqual([
      ...[1, 2, 3].map((court) => `2027-01-07 19:00-20:30 Campo ${court}`),
      ...[1, 2, 3].map((court) => `2027-01-07 20:30-22:00 Campo ${court}`),
      // The next preferred day before the second round.
      ...[1, 2, 3].map((court) => `2027-01-12 19:00-20:30 Campo ${court}`),
      ...[1, 2, 3].map((court) => `2027-01-12 20:30-22:00 Campo ${court}`),
      ...[1, 2].map((court) => `2027-01-07 22:00-23:30 Campo ${court}`),
    ]);
  });

  it("assumes the league's usual duration for a match without an end", () => {
    const [match] = calendarOf({ rounds: 1 }).matches;
    // Same court and day as the first match, which starts at 19:00. If that one lasts 60 minutes,
    // it ends just as this one begins, and touching isn't a clash. With 90 minutes it ends at
    // 20:30 and overlaps.
    const later = { ...match!, scheduledStartTime: '20:00', scheduledEndTime: '21:30' };
    const clashes = (usualMinutes: number) =>
      clashesOf(later, engagementsOf([{ ...match!, scheduledEndTime: undefined }], usualMinutes)).ofCourt.length;
    expect([clashes(60), clashes(90)]).toEqual([0, 1]);
  });

  // `room` is the number of start times per court in one round. From 19:00, an evening has three:
  // 19:00, 20:30 and 22:00. Two evenings give 6 and four give 12. From 23:00 each evening has just
  // one, so two evenings give 2.
  it.each([
    { title: 'one evening', gapBetweenRoundsDays: 1, room: 3 },
    { title: 'a week with two evenings', gapBetweenRoundsDays: 7, room: 6 },
    { title: 'a week with four evenings', gapBetweenRoundsDays: 7, preferredDaysOfWeek: [1, 2, 3, 4], room: 12 },
    { title: 'late evenings', gapBetweenRoundsDays: 7, defaultStartTime: '23:00', room: 2 },
  ])('has $room hours a court and round with $title, and never uses a court twice', ({ room, ...settings }) => {
    const problems: string[] = [];
    for (let divisions = 1; divisions <= 12; divisions++) {
      for (const size of [4, 8, 12, 16]) {
        for (let courtCount = 1; courtCount <= 6; courtCount++) {
          const wanted = { ...settings, names: numbered(size, 'J'), rounds: 2, courts: numbered(courtCount, 'Campo') };
          const { matches, rounds } = calendarOf({ ...wanted, divisions });
          // The first division by itself. Its matches must come out identical when other divisions
          // are added.
          const alone = calendarOf(wanted).matches;
          const perRound = (divisions * size) / 4;
          const onCourt = matches.filter(({ courtName }) => courtName !== '');
          // Names repeat across divisions, so the division is part of the key. A duplicate would
          // be someone who plays twice on one date.
          const people = matches.flatMap((match) =>
            playersOf(match)
              .map(({ name }) => name)
              .map((name) => [match.divisionId, name, match.scheduledDate].join()),
          );
          // Late matches of the first division: no other division plays after them.
          const late = Math.max(0, size / 4 - courtCount * (settings.defaultStartTime ? 1 : 3));
          // For 12 divisions of 16 on one court with room 6, a round has 48 matches. The first
          // division needs four hours but an evening has three, so `late` is 1 and 7 matches get a
          // court. In the last condition, `<` binds before `===`: a match belongs to round one
          // exactly when its date is before the second round.
          const isSound =
            JSON.stringify(matches.slice(0, alone.length)) === JSON.stringify(alone) &&
            matches.length === perRound * 2 &&
            new Set(onCourt.map(slot)).size === onCourt.length &&
            onCourt.length / 2 === Math.min(perRound, room * courtCount + late) &&
            new Set(people).size === people.length &&
            matches
              .slice(alone.length)
              .every(({ scheduledStartTime = '' }) => scheduledStartTime <= (settings.defaultStartTime ?? '22:30')) &&
            matches.every(
              ({ roundId, scheduledDate = '' }) =>
                roundId.endsWith('-1') === scheduledDate < (rounds[1]?.scheduledDate ?? ''),
            );
          // Collecting instead of asserting here makes a failure list all bad combinations at
          // once.
          if (!isSound) problems.push(`${divisions} divisions of ${size} on ${courtCount} courts`);
        }
      }
    }
    expect(problems).toEqual([]);
  });

  it('gives no court to a match without a free place', () => {
    // An interval of one day leaves a single evening for each round.
    const tight = { rounds: 1, courts: ['Campo 1'], gapBetweenRoundsDays: 1 };
    const courts = (divisions: number) => calendarOf({ ...tight, divisions }).matches.map(({ courtName }) => courtName);
    // Four matches, but only three hours.
    expect([courts(1), courts(2)]).toEqual([
      ['Campo 1', 'Campo 1'],
      ['Campo 1', 'Campo 1', 'Campo 1', ''],
    ]);
  });

  describe('for up to three leagues of a club', () => {
    /** The first players of each league are the same people, known only by card or only by account. */
    const playersOf = (league: number, size: number, shared: number) =>
      numbered(size, 'J').map((displayName, place) => {
        // Shared players alternate: J 1 is known by card and J 2 by account, with the same value
        // in every league. The others have a card that starts with the league's number. Their
        // local user ids are equal across leagues although the people differ, so only the card
        // tells them apart.
        const [isShared, hasAccount] = [place < shared, place < shared && place % 2 === 1];
        return {
          displayName,
          userId: hasAccount ? displayName : `local-${displayName}`,
          clubPlayerId: hasAccount ? undefined : `${isShared ? 'club' : league} ${displayName}`,
          accountStatus: hasAccount ? ('active' as const) : ('local' as const),
        };
      });

    /** The courts and players that are busy in each half hour. */
    const halfHoursOf = (matches: readonly Match[], league: number, shared: number) =>
      matches.flatMap((match) => {
        // A match of 90 minutes covers three half hours. One from 19:00 covers minutes 1140, 1170
        // and 1200, and one from 20:00 begins at 1200, so on the same court both yield the same
        // key.
        const begin = timeToMinutes(match.scheduledStartTime ?? '');
        // The number after "J " tells whether a player is shared. Shared players keep a bare name,
        // so their keys can collide between leagues. The others get the league's number in front.
        const people = namesOf(match).map((name) => (Number(name.slice(2)) <= shared ? name : `${league} ${name}`));
        return [0, 30, 60].flatMap((minutes) =>
          [match.courtName, ...people].map((one) => [match.scheduledDate, begin + minutes, one].join(' ')),
        );
      });

    /** Starts the leagues in turn. Returns whether anything is busy twice, and the number of matches without a court. */
    function startAll(starts: readonly string[], courtCount: number, size: number, shared: number) {
      // Grows with each league, so the order of `starts` matters: a later league avoids the
      // earlier ones, which never move for it.
      let taken: readonly Engagement[] = [];
      let unplaced = 0;
      const busy = starts.flatMap((defaultStartTime, league) => {
        const players = playersOf(league, size, shared);
        const { matches } = buildCalendarForSeason(
          { id: `liga-${league}-season-1`, startDate: '2027-01-06' },
          [{ division: { id: `liga-${league}-season-1-division-1` }, players }],
          {
            roundsPerSeason: 3,
            courts: numbered(courtCount, 'Campo').map((name, order) => court(name, order)),
            scheduling: { ...getDefaultLeagueScheduling(), defaultStartTime },
          },
          taken,
        );
        // Must follow the build, or the league would have to avoid its own matches.
        taken = [...taken, ...engagementsOf(matches)];
        const onCourt = matches.filter(({ courtName }) => courtName !== '');
        unplaced += matches.length - onCourt.length;
        return halfHoursOf(onCourt, league, shared);
      });
      return { isTwice: new Set(busy).size < busy.length, unplaced };
    }

    it.each([
      { starts: ['19:00'], room: 6 },
      { starts: ['19:00', '19:00'], room: 6 },
      { starts: ['19:00', '19:00', '19:00'], room: 6 },
      // If the leagues start at different times, some hours of each evening can't be used.
      { starts: ['19:00', '20:00'], room: 4 },
      { starts: ['20:00', '19:00', '20:00'], room: 3 },
    ])(
      'has no court or player twice at the same time, and places all matches while there is room, from $starts',
      ({ starts, room }) => {
        const problems: string[] = [];
        for (let courts = 1; courts <= 6; courts++) {
          for (const size of [4, 8, 12, 16, 24]) {
            for (const shared of [0, 1, 4, size]) {
              const { isTwice, unplaced } = startAll(starts, courts, size, shared);
              // Two leagues of 24 players have 12 matches a round, which fit on two courts with
              // room 6 but not on one.
              const hasRoom = (size / 4) * starts.length <= room * courts;
              // Double use is wrong in every case, but a match without a court is accepted when
              // there are more matches than room.
              const isSound = !isTwice && !(hasRoom && unplaced > 0);
              if (!isSound)
                problems.push(`${size} players, ${shared} of them shared, on ${courts} courts: ${unplaced}`);
            }
          }
        }
        expect(problems).toEqual([]);
      },
    );

    it('plays on another preferred day before it plays late, and counts the matches that start later', () => {
      const players = playersOf(0, 8, 8);
      const scheduling = { ...getDefaultLeagueScheduling(), startDate: '2027-01-05' };
      const settings = { roundsPerSeason: 3, courts: [court('Campo', 1)], scheduling };
      // Everyone plays in all three leagues and there is one court, so each calendar passed in
      // blocks its hours completely.
      const build = (...others: readonly SeasonCalendar[]) => {
        const taken = others.flatMap(({ matches }) => engagementsOf(matches));
        return buildCalendarForSeason(season, [{ division, players }], settings, taken);
      };
      const first = build();
      const second = build(first);
      const third = build(first, second);
      const hours = ({ matches }: SeasonCalendar) =>
        matches.slice(0, 2).map((match) => `${match.scheduledDate} ${match.scheduledStartTime}`);
      expect([first, second, third].map(hours)).toEqual([
        ['2027-01-05 19:00', '2027-01-05 20:30'],
        ['2027-01-07 19:00', '2027-01-07 20:30'],
        ['2027-01-05 22:00', '2027-01-07 22:00'],
      ]);
      // Only the hour counts: the second calendar plays on other days at the same times and gives
      // 0. The third starts all its six matches at 22:00, later than the first calendar does.
      expect([first, second, third].map((planned) => countLaterStarts(planned, first, scheduling))).toEqual([0, 0, 6]);
    });

    it('moves other matches if a player can only play at one hour', () => {
      // One court has two hours. A is busy in the second, where the second match would be.
      const names = ['C', 'D', 'E', 'F', 'A', 'G', 'H', 'I'];
      // The display names are the positions, so sorting by name keeps the order of `names`, while
      // `userId` identifies the person.
      const players = names.map((name, place) => ({
        displayName: `${place}`,
        userId: name,
        accountStatus: 'active' as const,
      }));
      // From 21:30 to 23:00 in minutes. The court is a different one, so only A is blocked, not
      // the place.
      const busy = { date: '2027-01-07', start: 1290, end: 1380, court: 'outro', people: ['A'] };
      // Eight rounds lead to the plain rotation, so the first match is C D E F and the second A G
      // H I.
      const settings = {
        roundsPerSeason: 8,
        courts: [court('Campo', 1)],
        scheduling: { ...getDefaultLeagueScheduling(), preferredDaysOfWeek: [4], defaultStartTime: '20:00' },
      };
      const { matches } = buildCalendarForSeason(season, [{ division, players }], settings, [busy]);
      // A's match can only take 20:00, which the first match already holds. That one has to give
      // way and move to 21:30.
      expect(matches.slice(0, 2).map((match) => match.scheduledStartTime)).toEqual(['21:30', '20:00']);
    });
  });

  // The season starts on a Wednesday.
  it.each([
    ['Tuesday and Thursday', [2, 4], 7, ['01-07', '01-14', '01-21', '01-28']],
    ['Tuesday and Thursday', [2, 4], 3, ['01-07', '01-12', '01-19', '01-26']],
    ['Tuesday and Thursday', [2, 4], 2, ['01-07', '01-12', '01-14', '01-19']],
    ['Tuesday and Thursday', [2, 4], 10, ['01-07', '01-19', '02-02', '02-16']],
    ['Friday', [5], 1, ['01-08', '01-15', '01-22', '01-29']],
  ])('plays all rounds on %s %j with an interval of %i days', (_, preferredDaysOfWeek, gapBetweenRoundsDays, dates) => {
    // The next round is on the first preferred day once the interval has passed. With 3 days,
    // 01-07 leads to 01-10, and the next Tuesday or Thursday is 01-12. Nine divisions make 18
    // matches a round, more than the six places of one evening, so matches also spill onto the
    // days between rounds.
    const { rounds, matches } = calendarOf({ rounds: 4, divisions: 9, preferredDaysOfWeek, gapBetweenRoundsDays });
    expect(rounds.slice(0, 4).map(({ id, name, scheduledDate }) => [id, name, scheduledDate])).toEqual(
      dates.map((date, index) => [`${division.id}-round-${index + 1}`, `Jornada ${index + 1}`, `2027-${date}`]),
    );
    // A date without a time is parsed as UTC, so `getUTCDay` gives the right weekday in any time
    // zone.
    const weekdays = new Set(matches.map(({ scheduledDate = '' }) => new Date(scheduledDate).getUTCDay()));
    // Each weekday used must be a preferred one, but not every preferred day has to be used.
    expect(preferredDaysOfWeek).toEqual(expect.arrayContaining([...weekdays]));
  });
});
