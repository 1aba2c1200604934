import { sameContent, withOwnEdits } from './lists';

class Moment {
  constructor(readonly seconds: number) {}
  isEqual = (other: Moment): boolean => other.seconds === this.seconds;
}

it.each<[string, same: readonly unknown[], other: unknown]>([
  [
    'the cells of a week',
    [new Set(['1|18:00', '1|18:30']), new Set(['1|18:30', '1|18:00'])],
    new Set(['1|18:00', '2']),
  ],
  ['a map of lists', [new Map([['ana', [1, 2]]]), new Map([['ana', [1, 2]]])], new Map([['ana', [2, 1]]])],
  ['a time', [new Date(5), new Date(5)], new Date(6)],
  ['a time of the database', [new Moment(5), new Moment(5)], new Moment(6)],
  [
    'a record',
    [
      { a: 1, b: { c: 2, d: 3 } },
      { b: { d: 3, c: 2 }, a: 1 },
    ],
    { a: 1, b: { c: 2, d: 4 } },
  ],
  ['a record without a value', [{ a: 1, b: undefined }, { a: 1 }], { a: 1, b: null }],
  [
    'a list with a gap',
    [
      [1, undefined],
      [1, undefined],
    ],
    [1, null],
  ],
  ['an empty list', [[], []], {}],
  ['nothing', [undefined, undefined], null],
])('compares %s by its content', (_name, [one, same], other) => {
  expect([sameContent(one, same), sameContent(same, one)]).toEqual([true, true]);
  expect([sameContent(one, other), sameContent(other, one)]).toEqual([false, false]);
});

it('tells two chosen files apart', () => {
  const [one, other] = [new Blob(['a']), new Blob(['b'])];
  expect([sameContent({ photo: one }, { photo: one }), sameContent({ photo: one }, { photo: other })]).toEqual([
    true,
    false,
  ]);
});

it('keeps a set that is the only edit of a form', () => {
  const before = { name: 'Rui', hours: new Set([18]) };
  const edited = { ...before, hours: new Set([19]) };
  expect(withOwnEdits({ ...before, name: 'R.' }, before, edited)).toEqual({ name: 'R.', hours: new Set([19]) });
  const [monday, friday] = ['mon 18:00', 'fri 18:00'];
  expect(withOwnEdits(new Set([monday, friday]), new Set([monday]), new Set())).toEqual(new Set([friday]));
});

it('keeps the lessons that another admin has added, moved or removed meanwhile', () => {
  const lesson = (id: string, startTime = '18:00') => ({ id, startTime });
  const before = [lesson('a'), lesson('b'), lesson('c'), lesson('d')];
  const stored = [lesson('a'), lesson('b', '20:00'), lesson('c'), lesson('new')];
  const edited = [lesson('own'), lesson('a', '19:00'), lesson('b'), lesson('d')];
  expect(withOwnEdits(stored, before, edited)).toEqual([
    lesson('a', '19:00'),
    lesson('b', '20:00'),
    lesson('new'),
    lesson('own'),
  ]);
  expect(withOwnEdits(before, before, edited)).toBe(edited);
});

it('leaves a court removed if only its number has changed here', () => {
  const courts = (...ids: readonly string[]) => ids.map((id, index) => ({ id, order: index + 1 }));
  const merged = withOwnEdits(courts('a', 'c'), courts('a', 'b', 'c'), courts('b', 'c'));
  expect(merged.map(({ id }) => id)).toEqual(['c']);
});
