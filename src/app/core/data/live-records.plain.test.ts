import { allOf, known, LoadFailure, type Answer } from './live-records';

const failed = new LoadFailure('Sem ligação.');

it.each<[Answer<readonly string[]>[], Answer<readonly (readonly string[])[]>]>([
  [[], []],
  [
    [[], ['ana']],
    [[], ['ana']],
  ],
  [[['ana'], undefined], undefined],
  [[undefined, failed], failed],
])('combines the answers %j', (answers, expected) => {
  expect(allOf(answers)).toEqual(expected);
});

it('has no length while an answer is missing or failed', () => {
  const count = (answer: Answer<readonly string[]>) => {
    // @ts-expect-error An answer may be missing, or have failed.
    const wrong = () => answer.length;
    return [wrong, known(answer)?.length][1];
  };
  expect([undefined, failed, []].map(count)).toEqual([undefined, undefined, 0]);
});
