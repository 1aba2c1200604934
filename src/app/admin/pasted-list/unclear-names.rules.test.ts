import { expect, it } from 'vitest';

import { parsePastedPlayers } from './pasted-players.rules';
import { leftOutPlayers, unclearNames, withLeftOut } from './unclear-names.rules';

/** The players in a list, such as 'Beatriz Gil bea@x.test substitute 2'. */
const playersIn = (text: string) =>
  parsePastedPlayers(text, {}).map(({ displayName, email, status, division }) =>
    [displayName, email, status !== 'active' && status, division].filter(Boolean).join(' '),
  );

it.each([
  ['Mota, Xica', ['Mota', 'Xica'], ['Xica Mota']],
  [
    '1. Mota, Xica 🎾\nLobo, Xeca, suplente',
    ['Mota', 'Xica', 'Lobo', 'Xeca substitute'],
    ['Xica Mota', 'Xeca Lobo substitute'],
  ],
  ['"Gil, Beatriz", bea@x.test', ['Gil', 'Beatriz bea@x.test'], ['Beatriz Gil bea@x.test']],
  ['Gil\tBeatriz\tbea@x.test', ['Gil', 'Beatriz bea@x.test'], ['Beatriz Gil bea@x.test']],
  ['Divisão 2: Mota, Xica Maria', ['Mota 2', 'Xica Maria 2'], ['Xica Maria Mota 2']],
  ['Ana Reis; ; ; na liga;\nMota, Xica', ['Ana Reis', 'Mota', 'Xica'], ['Ana Reis', 'Xica Mota']],
  ['Ana Reis\nGil, Beatriz', ['Ana Reis', 'Gil', 'Beatriz'], ['Ana Reis', 'Beatriz Gil']],
])('asks whether "%s" are several players', (text, several, one) => {
  const { asPlayers, asOne } = unclearNames(text)!;
  expect([playersIn(asPlayers), playersIn(asOne)]).toEqual([several, one]);
  expect([asPlayers, asOne].map((list) => unclearNames(list))).toEqual([undefined, undefined]);
});

it.each([
  ['Ana, Rui, Eva', ['Ana', 'Rui', 'Eva']],
  ['Costa, Rui\nGil, Beatriz\nTan, Wei Ling', ['Rui Costa', 'Beatriz Gil', 'Wei Ling Tan']],
  ['Ana\tReis\ta@x.test\nRui\tGil\tr@x.test', ['Ana Reis a@x.test', 'Rui Gil r@x.test']],
  ['Ana\tGarcía\tLópez', ['Ana García López']],
  ['Ana Reis, Porto, Direita', ['Ana Reis']],
  ['Apellidos y nombre; Email\nGil, Beatriz; bea@x.test', ['Beatriz Gil bea@x.test']],
])('asks nothing about "%s"', (text, players) => {
  expect(unclearNames(text)).toBeUndefined();
  expect(playersIn(text)).toEqual(players);
});

it.each([
  ['Divisão 1\nAna\n2. Nao Tanaka\nRui', ['Ana 1, Nao Tanaka 1, Rui 1']],
  ['Ana Reis\t1\nNao Tanaka\t2', ['Ana Reis 1, Nao Tanaka 2']],
  ['Ana Reis\nRui Sá\n\nCumprimentos,\nMarta Vaz', ['Ana Reis, Rui Sá, Marta Vaz']],
  ['[19:05, 12/9/2026] Eva Luz: haha até já\n[19:06, 12/9/2026] Rui Sá: eu jogo', ['Eva Luz, Rui Sá']],
  ['Uma pergunta antes da lista:\nAna', []],
])('can read as players what it left out of "%s"', (text, lists) =>
  expect(leftOutPlayers(text, true).map(({ list }) => playersIn(list).join(', '))).toEqual(lists),
);

it('keeps what was left out in a list that is written anew', () => {
  const typed = 'Division 1\nAnn Reed\nNao Tanaka\nPS Harry Dunn is also in division 1\nThanks';
  const list = withLeftOut('Ann Reed; ; ; na liga; 1\n', typed);
  expect(list).toContain('Nao Tanaka\n');
  expect(list).toContain('PS Harry Dunn is also in division 1\n');
  expect(playersIn(`${list}Tom Hale`)).toEqual(['Ann Reed 1', 'Tom Hale']);
  expect(withLeftOut('Tom Hale\n', list)).toContain('Harry Dunn');
});
