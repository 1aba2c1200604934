import { expect, it } from 'vitest';

import { readingOf } from './pasted-lines.rules';

it.each([
  ['Ana Reis\nRui Sá', [], [], []],
  ['Nome; Nickname; Email; Estado; Divisão\nRui Sá', [], [], []],
  [
    'Liga da Foz;;\n\nNº;Jogador;Telefone;Div.;Parceiro\n1;Rui Sá;912;2;Eva\n;Total geral;;26;',
    ['Jogador', 'Div.'],
    ['Telefone', 'Parceiro'],
    ['Liga da Foz', 'Total geral 26'],
  ],
  ['Rui Sá\nNome;Email\nEva Luz', ['Nome', 'Email'], [], ['Rui Sá']],
  ['Atleta;Mail;Telefone\nRui Sá', ['Atleta', 'Mail'], ['Telefone'], []],
  ['Participante;Correio eletrónico;Situação\nRui Sá', ['Participante', 'Correio eletrónico', 'Situação'], [], []],
  ['Nº;Nome do atleta;Endereço de email\n1;Rui Sá', ['Nome do atleta', 'Endereço de email'], [], []],
  ['🎾 Liga da Foz 🎾\nDivisão 1\nRui Sá\nSuplentes:\nEva Luz', [], [], ['🎾 Liga da Foz 🎾']],
  ['Grupo 1: Ana Reis\n[12:03] Olga: Grupo B\nRui Sá', [], [], ['Grupo 1: Ana Reis']],
])('says what counts in "%s"', (text, read, ignored, otherLines) =>
  expect(readingOf(text)).toEqual({ columns: read.length > 0 ? { read, ignored } : undefined, pairs: [], otherLines }),
);

it('takes many lines above a table for players', () =>
  expect(readingOf('Ana\nRui\nEva\nGil\nNome;Email\nZé').otherLines).toEqual([]));

it('names the pairs, and a column that may have the divisions', () =>
  expect(readingOf('Nome;Nível\nAna / Rui;2\nEva e Gil;3')).toEqual({
    columns: { read: ['Nome'], ignored: ['Nível'], level: 'Nível' },
    pairs: ['Ana / Rui'],
    otherLines: [],
  }));
