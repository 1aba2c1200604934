import { freeHoursOn, isPlayerAvailableForRange } from './availability.rules';

const [thursday, saturday] = [4, 6];
const evening = { startTime: '19:00', endTime: '20:30' };
const hours = (dayOfWeek: number, startTime: string, endTime: string, active = true) => ({
  id: `${dayOfWeek}`,
  ...{ dayOfWeek, startTime, endTime, active },
});

it.each([
  ['without any hours', [], true],
  ['with hours that are switched off', [hours(saturday, '10:00', '22:00', false)], true],
  ['with hours on Saturday only', [hours(saturday, '10:00', '22:00')], false],
  ['with hours on Thursday evening', [hours(thursday, '18:00', '22:00')], true],
  ['with hours until the match begins', [hours(thursday, '10:00', '19:00')], false],
])('a player %s is free for a match on Thursday evening: %s', (_, slots, expected) => {
  expect(isPlayerAvailableForRange(freeHoursOn(slots, thursday), evening)).toBe(expected);
});
