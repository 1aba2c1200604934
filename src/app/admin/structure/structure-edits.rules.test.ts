import type { LeagueNumber } from '../../core/data/leagues/league-settings';
import {
  initialStructureSettings,
  mayRotatePartners,
  schedulingNumber,
  startDateOr,
  withoutCourt,
  withStructureNumber,
} from './structure-edits.rules';
import { toggledDay } from '../shared/weekdays';

const settings = initialStructureSettings('2026-02-03');

it.each<[LeagueNumber, string, number]>([
  ['divisionsCount', '', 1],
  ['divisionsCount', 'abc', 1],
  ['divisionsCount', '2.5', 3],
  ['divisionsCount', '2999999', 100],
  ['promotedPerDivision', '-3', 0],
  ['pointsPerSet', '0.25', 0.25],
  ['presencePoints', '-1', 0],
])('reads %s "%s" as %d', (field, text, value) =>
  expect(withStructureNumber(settings, field, text)[field]).toBe(value),
);

it('raises 29 minutes to 30', () => expect(schedulingNumber('matchDurationMinutes', '29')).toBe(30));

it('keeps partner rotation while players and rounds are changed one after the other', () => {
  const between = withStructureNumber(settings, 'playersPerDivision', '4');
  expect(mayRotatePartners(between)).toBe(false);
  const four = withStructureNumber(between, 'roundsPerSeason', '3');
  expect([mayRotatePartners(four), four.scheduling.avoidRepeatedPartners]).toEqual([true, true]);
});

it('sorts days from Sunday on', () => expect(toggledDay(toggledDay([], 4), 0)).toEqual([0, 4]));

it.each([
  ['2026-13-45', '2026-13-45'],
  ['26-1-1', 'today'],
  ['', 'today'],
])('reads the date "%s" as %s', (text, date) => expect(startDateOr(text, 'today')).toBe(date));

it('renumbers the remaining courts', () => {
  const courts = [1, 2, 3].map((order) => ({ id: `c${order}`, name: '', active: true, order }));
  expect(withoutCourt(courts, 'c2').map(({ id, order }) => `${id} ${order}`)).toEqual(['c1 1', 'c3 2']);
});
