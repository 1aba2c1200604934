import { expect, it } from 'vitest';

import { parsePastedPlayers } from './pasted-players.rules';
import { leftOutPlayers, unclearNames } from './unclear-names.rules';

/** The players in a list, such as 'Beatriz Gil "Bia" bea@x.test substitute 2'. */
const namesIn = (text = '') =>
  parsePastedPlayers(text, {}).map(({ displayName, nickname, email, status, division }) =>
    [displayName, nickname && `"${nickname}"`, email, status !== 'active' && status, division]
      .filter(Boolean)
      .join(' '),
  );

it.each([
  ['Gil, Beatriz\nPérez López, Juan', ['Beatriz Gil', 'Juan Pérez López'], ['Gil "Beatriz"', 'Pérez López "Juan"']],
  ['Gil, Beatriz 🎾', ['Beatriz Gil'], ['Gil "Beatriz"']],
  ['Gil, B.', ['B. Gil'], ['Gil "B."']],
  [
    'Gil, Beatriz, bea@x.test, suplente',
    ['Beatriz Gil bea@x.test substitute'],
    ['Gil "Beatriz" bea@x.test substitute'],
  ],
  ['Gil, Beatriz <bea@x.test>', ['Beatriz Gil bea@x.test'], ['Gil "Beatriz" bea@x.test']],
  ['Gil, Beatriz, na liga, 2', ['Beatriz Gil 2'], ['Gil "Beatriz" 2']],
  [
    '*Divisão 1*\n1. Gil, Bea\nSá, Rui\nZita',
    ['Bea Gil 1', 'Rui Sá 1', 'Zita 1'],
    ['Gil "Bea" 1', 'Sá "Rui" 1', 'Zita 1'],
  ],
  [
    'Ana Reis\nGil, Beatriz\nEva Luz; Vi\nRui Mar, rui@x.test\nTó Sá, suplente',
    ['Ana Reis', 'Beatriz Gil', 'Eva Luz "Vi"', 'Rui Mar rui@x.test', 'Tó Sá substitute'],
    ['Ana Reis', 'Gil "Beatriz"', 'Eva Luz "Vi"', 'Rui Mar rui@x.test', 'Tó Sá substitute'],
  ],
  ['Nome; Nickname; Email; Estado; Divisão\nGil, Beatriz', ['Beatriz Gil'], ['Gil "Beatriz"']],
  ['Gil\tBeatriz\tbea@x.test', ['Beatriz Gil bea@x.test'], ['Gil "Beatriz" bea@x.test']],
])('asks what the names in "%s" are', (text, surnames, nicknames) => {
  const { asSurnames, asNames, asNicknames } = unclearNames(text)!;
  expect(namesIn(asSurnames)).toEqual(surnames);
  expect(namesIn(asNicknames)).toEqual(nicknames);
  expect(namesIn(asNames)).toEqual(nicknames.map((line) => line.replace(/^(Gil|Sá|Pérez López) "(\S+)"/, '$1 $2')));
  expect([asSurnames, asNames, asNicknames].map(unclearNames)).toEqual([undefined, undefined, undefined]);
});

it.each([
  ['', []],
  ['Ana Reis\nRui Sá', ['Ana Reis', 'Rui Sá']],
  ['Gil; Beatriz', ['Gil "Beatriz"']],
  ['Rui Sá\trui@x.test\tM3', ['Rui Sá rui@x.test']],
  ['Rui Sá\tDivisão 1\tFoz', ['Rui Sá Divisão 1']],
  ['Mar, Gil (suplente)', ['Mar; Gil substitute']],
  ['Ana tel. 912 345 678, Rui, Eva', ['Ana; Rui; Eva']],
  ['Ana Reis, ana@x.test', ['Ana Reis ana@x.test']],
  ['Ana Reis, fora da liga\nRui Sá, 2ª divisão', ['Ana Reis outside', 'Rui Sá 2ª divisão']],
  ['Divisão 2\nAna Reis, na liga\nRui Sá, suplente', ['Ana Reis 2', 'Rui Sá substitute']],
  ['"Gil, Beatriz", bea@x.test', ['Beatriz Gil bea@x.test']],
  ['Nome, Nickname\nGil, Beatriz', ['Gil "Beatriz"']],
  ['Apelido, Nome\nGil, Beatriz\nAna Reis', ['Beatriz Gil', 'Ana Reis']],
  ['Nome\tApelido\tEmail\nBeatriz\tGil\tbea@x.test', ['Beatriz Gil bea@x.test']],
  ['Last name,Given name\nGil,Beatriz', ['Beatriz Gil']],
  ['Apellidos y nombre; Email\nGil, Beatriz; bea@x.test', ['Beatriz Gil bea@x.test']],
])('asks nothing about "%s"', (text, players) => {
  expect(unclearNames(text)).toBeUndefined();
  expect(namesIn(text)).toEqual(players);
});

it('asks about the first unclear line, and says how many there are', () =>
  expect(unclearNames('Ana Reis\nGil, Beatriz 🎾\nSá, Rui')).toMatchObject({ names: ['Gil', 'Beatriz'], count: 2 }));

it.each([
  [
    'Ana Reis, Rui Sá, Gil Vaz\nEva, Ivo, Lia, Tó',
    ['Ana Reis', 'Rui Sá', 'Gil Vaz', 'Eva', 'Ivo', 'Lia', 'Tó'],
    'Ana Reis Eva',
  ],
  ['Divisão 2\n1. Ana, Rui, Gil', ['Ana 2', 'Rui 2', 'Gil 2'], 'Ana 2'],
  ['Ana\tRui\tGil\t2', ['Ana 2', 'Rui 2', 'Gil 2'], 'Ana 2'],
  ['Ana Reis, Porto, Direita', ['Ana Reis', 'Porto', 'Direita'], 'Ana Reis'],
  ['Gil, Beatriz', ['Gil', 'Beatriz'], 'Gil'],
  ['Rui Sá, Ana 2, João Sá (2), 2', ['Rui Sá 2', 'Ana 2 2', 'João Sá (2) 2'], 'Rui Sá 2'],
  ['Jogadores:\nAna Reis, Rui Sá, Gil Vaz', ['Ana Reis', 'Rui Sá', 'Gil Vaz'], 'Ana Reis'],
])('asks whether "%s" are several players', (text, players, first) => {
  const { asPlayers, asFirst } = unclearNames(text)!;
  expect(namesIn(asPlayers)).toEqual(players);
  expect(namesIn(asFirst).join(' ')).toEqual(first);
});

it('can join three parts of a name', () =>
  expect(namesIn(unclearNames('Ana\tGarcía\tLópez')!.asOne)).toEqual(['Ana García López']));

it('takes names with one address for one player', () =>
  expect(unclearNames('Gil, Beatriz, bea@x.test\nSá, Rui')).toMatchObject({ asPlayers: undefined, count: 1 }));

it('asks about two names apart from three', () => {
  const { asPlayers } = unclearNames('Ana Reis, Rui Sá, Gil Vaz\nSá, Zita')!;
  expect(namesIn(unclearNames(asPlayers!)?.asSurnames)).toEqual(['Ana Reis', 'Rui Sá', 'Gil Vaz', 'Zita Sá']);
});

it.each([
  ['Equipa 1 - Rui Melo & Tó Lopes\nEquipa 2 - Eva Luz / Gil', ['Rui Melo, Tó Lopes, Eva Luz, Gil']],
  ['Equipa 1 - Rui e Tó 912 345 678', ['Rui e Tó', 'Rui, Tó']],
  ['Divisão 1\nAna\n2. Nao Tanaka\nRui', ['Ana 1, Nao Tanaka 1, Rui 1']],
  ['Nome\tEmail\tDivisão\nNao Tanaka\t\t2', ['Nao Tanaka 2']],
  ['Nao Tanaka\t\t2\nNome\tEmail\nAna\tana@x.test', ['Nao Tanaka 2, Ana ana@x.test']],
  ['Ainda sem par:\nAna', []],
])('can read as players what it left out of "%s"', (text, lists) =>
  expect(leftOutPlayers(text, true).map(({ list }) => namesIn(list).join(', '))).toEqual(lists),
);
