/*
 * Checks which slots are suggested for a match, how they are grouped, and what is offered when a
 * player requests a slot. The tests replace single fields of one base search, which begins on
 * Tuesday 12 May 2026 with one court and no known player hours, and compare the results as short
 * strings. The strings keep the order of the suggestions, so a test can look at just the first
 * ones. The clock is part of the search, so the results do not depend on the day of the run.
 */
import type { PlayerAvailabilitySlot } from '../../../core/data/competition/player-availability.record';
import { aMatch } from '../../../core/data/matches/match.fixture';
import { engagementsOf } from '../../../domain/matches/engagements.rules';
import { matchDetailTexts } from '../match-detail.texts';
import {
  buildSuggestedScheduleOptions,
  groupSuggestedScheduleOptions,
  requestedScheduleGroup,
  type SlotSearch,
} from './slot-suggestions.rules';

const court = (order: number) => ({ id: `c${order}`, name: `Campo ${order}`, active: true, order });
/**
 * One period in which a player is free. The weekday stays 2 even where a test returns these hours
 * for other days, because they are compared with a range that has times but no day.
 */
const free = (startTime: string, endTime: string): PlayerAvailabilitySlot[] => [
  { id: 's', dayOfWeek: 2, startTime, endTime, active: true },
];

/** A search that starts on a Tuesday, for a division that plays on Tuesdays and Thursdays. */
const searchFor = (search: Partial<SlotSearch>): SlotSearch => ({
  match: aMatch(),
  isUnwanted: false,
  otherMatches: [],
  taken: [],
  courts: [court(1)],
  preferredDays: [2, 4],
  startTime: '19:00',
  minutes: 90,
  from: '2026-05-12',
  now: new Date(2026, 4, 1),
  courtName: '',
  // An empty list limits nothing: without known hours, each start time suits all players.
  hoursOn: () => [],
  texts: matchDetailTexts['pt-PT'],
  ...search,
});
/**
 * Writes each option as one line without the year, such as "05-12 19:00 20:30 Campo 1 success".
 */
const suggest = (search: Partial<SlotSearch> = {}): string[] =>
  buildSuggestedScheduleOptions(searchFor(search)).map(({ date, startTime, endTime, courtName, tone }) =>
    [date.slice(5), startTime, endTime, courtName, tone].join(' '),
  );

/**
 * Players who are not in the match that is searched for, so a match between them can block a court
 * but not a day.
 */
const others = { teamA: { player1Name: 'Eva', player2Name: 'Gil' }, teamB: { player1Name: 'Rui', player2Name: 'Zé' } };

describe('slots for a match', () => {
  it('are at the usual time and right after it, on the preferred days of the division', () => {
    expect(suggest().slice(0, 3)).toEqual([
      '05-12 19:00 20:30 Campo 1 success',
      '05-12 20:30 22:00 Campo 1 success',
      '05-14 19:00 20:30 Campo 1 success',
    ]);
    // The 15 days from 12 to 26 May hold five Tuesdays and Thursdays. With two start times each,
    // that makes 10 options, which are cut to 8.
    expect(suggest()).toHaveLength(8);
    expect(suggest({ courts: [] })).toEqual([]);
  });

  // Months count from 0 in Date, so 4 is May. At 19:10 the 19:00 slot has begun and is refused,
  // but 20:30 is still possible. On 13 May the search moves to that Wednesday, and the 14th is the
  // first preferred day. The last case refuses the first fallback for the same reason and keeps
  // the second.
  it.each([
    ['in its last minutes', new Date(2026, 4, 12, 19, 10), {}, '05-12 20:30 22:00 Campo 1 success'],
    ['after its day', new Date(2026, 4, 13, 10), {}, '05-14 19:00 20:30 Campo 1 success'],
    ['months later', new Date(2026, 7, 4, 10), {}, '08-04 19:00 20:30 Campo 1 success'],
    [
      'when no slot suits all players',
      new Date(2026, 4, 12, 19, 10),
      { hoursOn: () => [free('08:00', '09:00')] },
      '05-14 19:00 20:30 Campo 1 warning',
    ],
  ])('are in the future for a match that moves %s', (_, now, search, first) => {
    const match = aMatch({ scheduledDate: '2026-05-12', scheduledStartTime: '19:00', scheduledEndTime: '20:30' });
    expect(suggest({ ...search, match, now })[0]).toBe(first);
  });

  it('begin with the usual time, also if the next one is after midnight', () => {
    const options = buildSuggestedScheduleOptions(searchFor({ startTime: '22:45' }));
    const times = groupSuggestedScheduleOptions(options).map(({ startTime }) => startTime);
    // 22:45 plus 90 minutes is 00:15, which stays with the evening it follows. Sorted as plain
    // clock times, 00:15 would come first. The third entry is the next preferred day.
    expect(times.slice(0, 3)).toEqual(['22:45', '00:15', '22:45']);
  });

  it('suit all players with a known availability', () => {
    // On Tuesday, 18:00 and 19:00 are too early for the second player, and 20:30 would end at
    // 22:00, after the first one leaves at 21:45. Only 20:00 to 21:30 fits. The undefined entry is
    // a player with unknown hours, who rules out nothing.
    const hoursOn = (weekday: number) =>
      weekday === 2 ? [free('18:00', '21:45'), free('20:00', '22:00'), undefined] : [];
    expect(suggest({ hoursOn }).slice(0, 2)).toEqual([
      '05-12 20:00 21:30 Campo 1 success',
      '05-14 19:00 20:30 Campo 1 success',
    ]);
    // A slot from 22:30 ends at 00:00. Compared as plain times, that end would seem to be before
    // 22:30 and the slot would pass.
    const untilMidnight = suggest({ startTime: '21:00', hoursOn: () => [free('19:00', '22:30')] });
    expect(untilMidnight.filter((slot) => slot.includes('00:00'))).toEqual([]);
  });

  it('skip taken courts, and days on which a player already has a match', () => {
    const onTuesday = { scheduledDate: '2026-05-12', courtName: 'Campo 1' };
    // This match overlaps the 19:00 slot on its court only. It ends at 20:30, exactly when the
    // next slot starts, and that is no clash.
    const taken = aMatch({ ...others, ...onTuesday, scheduledStartTime: '20:00', scheduledEndTime: '20:30' });
    expect(suggest({ courts: [court(1), court(2)], otherMatches: [taken] }).slice(0, 3)).toEqual([
      '05-12 19:00 20:30 Campo 2 success',
      '05-12 20:30 22:00 Campo 1 success',
      '05-12 20:30 22:00 Campo 2 success',
    ]);
    // Without an end time, a match of the division takes the 90 minutes of the search, so it ends
    // at 20:30 like its copy.
    const endless = aMatch({ ...others, ...onTuesday, scheduledStartTime: '19:00' });
    const ending = { ...endless, scheduledEndTime: '20:30' };
    expect(suggest({ otherMatches: [endless] })).toEqual(suggest({ otherMatches: [ending] }));
    // Proves that the match blocks something at all. Otherwise the two equal lists above would say
    // nothing.
    expect(suggest({ otherMatches: [endless] })).not.toEqual(suggest({}));
    // Shares a player with the match that is searched for. Within the division this closes the
    // whole day, whatever the time.
    const ownMatch = aMatch({ ...others, ...onTuesday, teamA: { player1Name: 'Duarte', player2Name: 'Gil' } });
    expect(suggest({ otherMatches: [ownMatch] })[0]).toBe('05-14 19:00 20:30 Campo 1 success');
  });

  it('skip courts and players that another division or league needs at that time', () => {
    const onTuesday = { id: 'other', scheduledDate: '2026-05-12', scheduledStartTime: '19:30' };
    // Without an end time, the match lasts the given 60 minutes, from 19:30 to 20:30. Its court is
    // recognised despite the space and the small letter.
    const taken = engagementsOf([aMatch({ ...others, ...onTuesday, courtName: ' campo 1' })], 60);
    expect(suggest({ taken })[0]).toBe('05-12 20:30 22:00 Campo 1 success');
    // Here the players are the same but the court is not. Unlike a match of the same division,
    // this one blocks only its own time, so 20:30 on that day remains.
    const elsewhere = engagementsOf([aMatch({ ...onTuesday, courtName: 'Campo 9' })], 60);
    expect(suggest({ taken: elsewhere })[0]).toBe('05-12 20:30 22:00 Campo 1 success');
  });

  it('that a player requests are on a free court, or say that there is none', () => {
    const onTuesday = { scheduledDate: '2026-05-12', scheduledStartTime: '19:30', scheduledEndTime: '21:00' };
    const takes = (...courts: number[]) =>
      engagementsOf(courts.map((number) => aMatch({ ...others, ...onTuesday, courtName: `Campo ${number}` })));
    const requested = (taken: SlotSearch['taken']) => {
      const search = searchFor({ match: aMatch({ courtName: 'Campo 1' }), courts: [court(1), court(2)], taken });
      const words = { label: 'Nova data pedida', note: '1/3', noFreeCourt: 'cheio' };
      // The request has no end time, so 90 minutes are added and it runs from 20:00 to 21:30. That
      // overlaps the taken time of 19:30 to 21:00.
      const group = requestedScheduleGroup(search, { date: '2026-05-12', startTime: '20:00' }, words);
      return [group?.tone, group?.note, group?.courts.map(({ courtName }) => courtName).join()];
    };
    expect(requested(takes(1))).toEqual(['success', '1/3', 'Campo 2']);
    // With no free court, both courts are still offered, but as a warning with the reason added to
    // the note.
    expect(requested(takes(1, 2))).toEqual(['warning', '1/3 · cheio', 'Campo 1,Campo 2']);
  });

  it('skip the current one while a player requests another', () => {
    const match = aMatch({ scheduledDate: '2026-05-12', scheduledStartTime: '19:00', scheduledEndTime: '20:30' });
    expect(suggest({ match })[0]).toBe('05-12 19:00 20:30 Campo 1 success');
    expect(suggest({ match, isUnwanted: true })[0]).toBe('05-12 20:30 22:00 Campo 1 success');
    const never = { hoursOn: () => [free('08:00', '09:00')] };
    // The first fallback is the current slot, which is refused on every court, so just the one on
    // the next preferred day is left.
    expect(suggest({ ...never, match, isUnwanted: true })).toEqual(['05-14 19:00 20:30 Campo 1 warning']);
  });

  it('fall back to the usual time when no slot suits all players', () => {
    const never = { hoursOn: () => [free('08:00', '09:00')], courtName: 'Campo 2' };
    // The first fallback keeps the court of the search, even if it is not in the list of courts.
    // The second takes the first court in the list.
    expect(suggest(never)).toEqual(['05-12 19:00 20:30 Campo 2 warning', '05-14 19:00 20:30 Campo 1 warning']);
    // With Tuesday as the only preferred day, the next one is a full week later, not the same day.
    expect(suggest({ ...never, preferredDays: [2] })[1]).toBe('05-19 19:00 20:30 Campo 1 warning');
    const both = { scheduledDate: '2026-05-14', scheduledStartTime: '19:00', scheduledEndTime: '20:30' };
    const taken = engagementsOf([aMatch({ ...others, ...both, courtName: 'Campo 1' })]);
    // A fallback whose court is taken moves to the first free court at the same time.
    expect(suggest({ ...never, taken, courts: [court(1), court(2)] })[1]).toBe('05-14 19:00 20:30 Campo 2 warning');
  });

  it('are grouped by time, with the earliest one recommended', () => {
    const option = { label: 'x', endTime: '20:30', tone: 'success' as const, note: 'Todos disponíveis' };
    const at = (date: string, courtName: string, tone: 'success' | 'warning' = 'success') => ({
      ...{ ...option, id: date + courtName, date, startTime: '19:00', courtName, tone },
    });
    // The warning has the earliest date but comes last, because the tone is compared before the
    // date. The two courts on 14 May become one group, sorted by name.
    const groups = groupSuggestedScheduleOptions([
      at('2026-05-12', 'Campo 1', 'warning'),
      at('2026-05-19', 'Campo 1'),
      at('2026-05-14', 'Campo 2'),
      at('2026-05-14', 'Campo 1'),
    ]);
    expect(
      groups.map(({ date, recommended, courts }) => [date, recommended, ...courts.map(({ courtName }) => courtName)]),
    ).toEqual([
      ['2026-05-14', true, 'Campo 1', 'Campo 2'],
      ['2026-05-19', false, 'Campo 1'],
      ['2026-05-12', false, 'Campo 1'],
    ]);
  });
});
