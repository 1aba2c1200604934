import { expect, it } from 'vitest';

import { parsePastedPlayers } from './pasted-players.rules';
import { unclearNames } from './unclear-names.rules';

const namesIn = (text = '') =>
  parsePastedPlayers(text, {}).map(({ displayName, nickname, email }) =>
    [displayName, nickname && `"${nickname}"`, email].filter(Boolean).join(' '),
  );

it.each([
  ['Gil, Beatriz\nPérez López, Juan', ['Beatriz Gil', 'Juan Pérez López'], ['Gil "Beatriz"', 'Pérez López "Juan"']],
  ['Gil, Beatriz, bea@x.test, suplente', ['Beatriz Gil bea@x.test'], ['Gil "Beatriz" bea@x.test']],
  ['*Divisão 1*\n1. Gil, Bea\nSá, Rui\nZita', ['Bea Gil', 'Rui Sá', 'Zita'], ['Gil "Bea"', 'Sá "Rui"', 'Zita']],
  ['Nome; Nickname; Email; Estado; Divisão\nGil, Beatriz', ['Beatriz Gil'], ['Gil "Beatriz"']],
])('asks what the names in "%s" are', (text, surnames, nicknames) => {
  const unclear = unclearNames(text);
  expect(namesIn(unclear?.asSurnames)).toEqual(surnames);
  expect(namesIn(unclear?.asNicknames)).toEqual(nicknames);
  expect([unclear?.asSurnames, unclear?.asNicknames].map((answer) => unclearNames(answer!))).toEqual([
    undefined,
    undefined,
  ]);
});

it.each([
  '',
  'Ana Reis\nRui Sá',
  'Gil; Beatriz',
  'Ana Reis, ana@x.test',
  'Ana Reis, suplente',
  'Nome, Nickname\nGil, Beatriz',
  'Ana Reis\nEva Luz\nRui Sá, Ruca',
  'Ana, Rui, Eva, Gil',
  '"Gil, Beatriz", bea@x.test',
])('asks nothing about "%s"', (text) => expect(unclearNames(text)).toBeUndefined());
