import { nameOfClass } from './class-name.rules';

const monday = { id: 'first', weekday: 1, startTime: '18:00' } as const;
const saturday = { id: 'second', weekday: 6, startTime: '09:00' } as const;

it.each([
  ['Segunda-feira · 18:00', [monday], 'Monday · 18:00', 'Monday · 18:00'],
  ['Segunda-feira · 18:00', [monday, saturday], 'Monday · 18:00', 'Saturday · 09:00'],
  ['Lunes · 18:00 / Sábado · 09:00', [monday, saturday], 'Monday · 18:00 / Saturday · 09:00', 'Saturday · 09:00'],
  ['Turma das crianças', [monday, saturday], 'Turma das crianças', 'Turma das crianças'],
])('calls the class "%s", and its last lesson, in English', (name, weeklySlots, called, lastCalled) => {
  const group = { name, weeklySlots };
  expect([nameOfClass(group, 'en-GB'), nameOfClass(group, 'en-GB', weeklySlots.at(-1))]).toEqual([called, lastCalled]);
});
