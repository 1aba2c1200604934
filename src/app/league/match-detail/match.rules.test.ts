import type { AppLanguage } from '../../core/language/app-language';
import { aMatch } from '../../core/data/matches/match.fixture';
import type { Match, MatchSetScore } from '../../core/data/matches/match.record';
import { asStep } from '../../domain/match-workflow/messages/match-workflow';
import { compactScoreLabel, setIndexesFor, summarizeScore, withoutOpenSets } from './result/set-scores.rules';
import { formatOverdueDuration, getOverdueMatchStatus } from './match-status.rules';
import {
  checkMovedMatch,
  endFrom,
  getScheduleAnnouncementType,
  scheduleOf,
  withEditedSchedule,
  type EditedSchedule,
} from './schedule/schedule.rules';

const sets = (text: string): MatchSetScore[] =>
  text.split(' ').map((set) => ({ teamA: Number(set[0]), teamB: Number(set[2]) }));

describe('a match without a result', () => {
  const evening = new Date(2026, 4, 12, 20, 30).getTime();
  const minute = 60_000;

  it.each<[string, Partial<Match>, string | undefined]>([
    ['at its end', { scheduledEndTime: '20:30' }, undefined],
    ['after its end', { scheduledEndTime: '20:28' }, 'Atrasado há 2 min'],
    ['after its start, where no end is known', { scheduledStartTime: '19:00' }, 'Atrasado há 1 h'],
    ['on its day, where no time is known', {}, undefined],
    ['days later', { scheduledDate: '2026-05-10' }, 'Atrasado há 1 d'],
    ['without a date', { scheduledDate: undefined }, undefined],
    ['on a day that is none', { scheduledDate: 'em breve' }, undefined],
    ['once it has one', { scheduledEndTime: '10:00', status: 'submitted' }, undefined],
  ])('is overdue or not %s', (_, fields, label) => {
    const match = aMatch({ status: 'scheduled', scheduledDate: '2026-05-12', ...fields });
    expect(getOverdueMatchStatus(match, 'pt-PT', evening)?.label).toBe(label);
  });

  it.each<[number, AppLanguage, string]>([
    [59_999, 'es-ES', 'menos de 1 min'],
    [59_999, 'en-GB', 'less than 1 min'],
    [60 * minute - 1, 'en-GB', '59 min'],
    [24 * 60 * minute - 1, 'en-GB', '23 h'],
    [48 * 60 * minute - 1, 'en-GB', '1 d'],
  ])('is overdue for %i ms in %s: %s', (elapsed, language, duration) => {
    expect(formatOverdueDuration(elapsed, language)).toBe(duration);
  });
});

describe('a typed score', () => {
  it('ends with the last set that was played', () => {
    expect(withoutOpenSets(sets('6-4 6-3 0-0'))).toEqual(sets('6-4 6-3'));
    expect(withoutOpenSets(sets('6-4 0-0 6-3'))).toHaveLength(3);
    expect(withoutOpenSets(sets('0-0 0-0 0-0'))).toEqual([]);
  });

  it('is summed up by sets, games and winner', () => {
    expect(summarizeScore({ score: sets('6-4 3-6 0-0') })).toEqual({
      ...{ setsA: 1, setsB: 1, gamesA: 9, gamesB: 10 },
      winner: undefined,
    });
    expect(summarizeScore({ score: sets('4-6 3-6') })?.winner).toBe('teamB');
    expect(summarizeScore({ score: sets('0-0') })).toBeNull();
    expect(compactScoreLabel({ score: sets('6-4 0-0 6-3') })).toBe('6-4 · 6-3');
  });

  it('has a row for each possible set, and for sets from before a change of the rules', () => {
    expect([1, 5, undefined].map((most) => setIndexesFor(most).length)).toEqual([1, 5, 3]);
    expect(setIndexesFor(1, sets('6-4 6-3 0-0'))).toEqual([0, 1]);
  });
});

describe('an edited schedule', () => {
  const planned = aMatch({
    scheduledDate: '2026-05-12',
    scheduledStartTime: '19:00',
    courtName: 'Campo 1',
    schedulingMeta: { mode: 'division_shared', note: 'Calendário criado pelo arranque da calendarização da liga.' },
  });
  const asked: Match = { ...planned, rescheduleMeta: { status: 'requested', reason: 'Viagem' } };
  const rita = { name: 'Rita', userId: 'rita' };
  const save = (match: Match, changes: Partial<EditedSchedule>) =>
    withEditedSchedule(match, { ...scheduleOf(match), ...changes }, rita, '2026-05-01T10:00:00.000Z');

  it.each([
    ['12:00', '20:30', '13:30'],
    ['23:00', '20:30', '00:30'],
    ['12:00', '', ''],
    ['', '20:30', '20:30'],
  ])('that begins at "%s" and took from 19:00 to "%s" ends at "%s"', (startTime, endTime, end) =>
    expect(endFrom(startTime, { startTime: '19:00', endTime })).toBe(end),
  );

  it.each<[string, Match, Partial<EditedSchedule>, string | null]>([
    ['another day', planned, { date: '2026-05-14' }, 'updated'],
    ['the first court', { ...planned, courtName: ' ' }, { courtName: 'Campo 2' }, 'completed'],
    ['the day that players asked for', asked, { date: '2026-05-14' }, 'rescheduled'],
    ['another court while players ask for another day', asked, { courtName: 'Campo 2' }, 'updated'],
    ['no day any more', planned, { date: '' }, 'updated'],
    ['no day any more, which players asked to change', asked, { date: '' }, 'updated'],
    ['a day, but no time yet', { ...planned, scheduledStartTime: undefined }, { date: '2026-05-14' }, null],
    ['another day after the final result', { ...planned, status: 'final' }, { date: '2026-05-11' }, null],
    ['a note alone', planned, { note: 'Levem bolas' }, null],
  ])('with %s is announced as %s', (_, match, changes, announcement) => {
    expect(getScheduleAnnouncementType(match, save(match, changes))).toBe(announcement);
  });

  it('answers the request of the players only by another day or time', () => {
    expect(save(asked, {}).rescheduleMeta).toBe(asked.rescheduleMeta);
    expect(save(asked, { date: '' }).rescheduleMeta).toBe(asked.rescheduleMeta);
    expect(save(asked, { note: 'Fica', courtName: 'Campo 2' }).rescheduleMeta).toBe(asked.rescheduleMeta);
    expect(save(asked, { note: 'Fica', startTime: '20:00' })).toMatchObject({
      rescheduleMeta: { status: 'scheduled', reason: 'Viagem', resolvedByName: 'Rita', resolvedByUserId: 'rita' },
      schedulingMeta: { mode: 'division_shared', note: 'Fica', manuallyAdjusted: true, manualAdjustedByName: 'Admin' },
    });
  });

  it('closes the request in the channel only by another day, and announces a lost one', () => {
    const toldStep = (changes: Partial<EditedSchedule>) => asStep.scheduled('channel', save(asked, changes)).step;
    expect(toldStep({ courtName: 'Campo 2' })).toBeUndefined();
    expect(toldStep({ date: '2026-05-14' })).toMatchObject({ happened: 'schedule_set', date: '2026-05-14' });
    expect(toldStep({ date: '' })).toMatchObject({ happened: 'schedule_set', date: undefined });
  });

  it.each([
    ['2026-05-14', true],
    ['', true],
    ['20277-02-16', false],
  ])('with the date "%s" can be saved: %s', (date, canBeSaved) => {
    const move = () => checkMovedMatch(planned, save(planned, { date }), new Date(2026, 4, 1));
    if (canBeSaved) expect(move).not.toThrow();
    else expect(move).toThrow('Escolhe uma data válida.');
  });

  it('accepts empty times, but not an empty court', () => {
    const emptied = save(planned, { date: '', startTime: '', courtName: '' });
    expect(emptied).toMatchObject({ scheduledDate: undefined, scheduledStartTime: undefined, courtName: 'Campo 1' });
  });
});
