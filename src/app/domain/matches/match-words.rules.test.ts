import { aMatch } from '../../core/data/matches/match.fixture';
import { dayLabelOf, momentLabel, setsLabelOf, slotInNearDays, slotLabelOf, winnersOf } from './match-words.rules';

const open = { date: 'Data por definir', time: 'Hora por definir' };

it.each([
  [{ scheduledDate: '2026-12-25', scheduledStartTime: '18:00', scheduledEndTime: '19:30' }, '25/12 · 18:00 - 19:30'],
  [{ scheduledDate: '2026-12-25', scheduledStartTime: '18:00' }, '25/12 · 18:00'],
  [{ scheduledDate: '2026-12-24', scheduledStartTime: '00:30' }, 'noite de quinta, 24/12 · 00:30'],
  [{ scheduledDate: 'a combinar' }, 'a combinar · Hora por definir'],
  [{}, 'Data por definir · Hora por definir'],
])('writes when a match is played: %o', (slot, label) =>
  expect(slotLabelOf(aMatch(slot), 'pt-PT', open)).toContain(label),
);

it('uses the same format for lessons and matches', () => {
  const lesson = momentLabel(new Date('2026-12-25T18:00'), 'pt-PT');
  expect(slotLabelOf(aMatch({ scheduledDate: '2026-12-25', scheduledStartTime: '18:00' }), 'pt-PT', open)).toBe(lesson);
});

it('separates sets by a dot', () => {
  const score = [
    { teamA: 6, teamB: 4 },
    { teamA: 3, teamB: 6 },
  ];
  expect([setsLabelOf(score), setsLabelOf()]).toEqual(['6-4 · 3-6', '']);
});

it.each([
  ['Ana Reis / Rui Lobo vs Eva Couto / Gil Nunes', [{ teamA: 6, teamB: 4 }], 'Ana / Rui'],
  ['Ana Reis / Rui Lobo vs Eva Couto / Gil Nunes', [{ teamA: 3, teamB: 6 }], 'Eva / Gil'],
  ['Ana Reis / Rui Lobo vs Eva Couto / Gil Nunes', undefined, ''],
  ['Jogo · Jornada 2', [{ teamA: 6, teamB: 4 }], ''],
])('names the winners of "%s"', (players, score, winners) => expect(winnersOf(players, score)).toBe(winners));

it.each([
  ['2026-12-31', 'Ontem'],
  ['2027-01-01', 'Hoje'],
  ['2027-01-02', 'Amanhã'],
  ['2027-01-03', 'domingo, 03/01'],
  ['a combinar', 'a combinar'],
])('on 1 January 2027, a list shows %s as "%s"', (scheduledDate, day) => {
  const slot = { scheduledDate, scheduledStartTime: '18:00' };
  expect(slotLabelOf(slot, 'pt-PT', { date: '', time: '' }, '2027-01-01')).toBe(`${day} · 18:00`);
});

it.each([
  ['10:00', 'pt-PT', '2026-12-31', 'Ontem à noite'],
  ['10:00', 'pt-PT', '2027-01-03', 'noite de domingo, 03/01'],
  ['10:00', 'en-GB', '2027-01-01', 'Tonight'],
  ['10:00', 'en-GB', '2027-01-03', 'night of Sun 03 Jan'],
  ['10:00', 'es-ES', '2027-01-02', 'Mañana por la noche'],
  ['10:00', 'es-ES', '2027-01-03', 'noche del dom, 03 ene'],
  ['00:10', 'en-GB', '2026-12-31', 'Tonight'],
  ['00:10', 'en-GB', '2027-01-01', 'night of Fri 01 Jan'],
] as const)(
  'at %s, in %s, a match after midnight is in the night of %s: "%s"',
  (time, language, scheduledDate, day) => {
    vi.useFakeTimers({ now: new Date(`2027-01-01T${time}`), toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    const slot = { scheduledDate, scheduledStartTime: '00:30' };
    const open = { date: '', time: '' };
    const written = slotLabelOf(slot, language, open, '2027-01-01');
    expect(written).toBe(`${day} · 00:30`);
    expect(slotInNearDays(slotLabelOf(slot, language, open), language, '2027-01-01')).toBe(written);
  },
);

it.each([
  ['2026-12-29', 'terça, 29/12'],
  ['2027-01-05', 'terça, 05/01'],
  ['2027-12-29', 'quarta, 29/12'],
  ['2027-12-30', 'quinta, 30/12/2027'],
  ['2028-01-05', 'quarta, 05/01/2028'],
])('on 30 December 2026, %s is "%s"', (date, label) => expect(dayLabelOf(date, 'pt-PT', '2026-12-30')).toBe(label));
