import { expect, it } from 'vitest';

import { isPlayerBulkImportHeaderLine, pastedCells } from './pasted-players.rules';

it.each([
  ['Ben Hill; ; ben@ria.test; suplente', 'Ben Hill||ben@ria.test|suplente'],
  ['Ben Hill, ben@ria.test', 'Ben Hill||ben@ria.test'],
  ['Ben Hill; ben@ria.test;', 'Ben Hill||ben@ria.test'],
  ['Ben Hill\tben@ria.test\t2', 'Ben Hill||ben@ria.test||2'],
  ['Ben Hill, ben@ria.test, suplente', 'Ben Hill||ben@ria.test|suplente'],
  ['Ben Hill, ben@ria.test, na liga, Divisão 2', 'Ben Hill||ben@ria.test|na liga|Divisão 2'],
  ['Ben Hill, Benny, ben@ria.test', 'Ben Hill|Benny|ben@ria.test'],
  ['ben@ria.test, Ben Hill', 'Ben Hill||ben@ria.test'],
  ['Ben Hill <ben@ria.test>', 'Ben Hill||ben@ria.test'],
  ['Ben Hill ben@ria.test', 'Ben Hill||ben@ria.test'],
  ['Ben Hill - ben@ria.test', 'Ben Hill||ben@ria.test'],
  ['ben@ria.test', '||ben@ria.test'],
  ['Ben Hill', 'Ben Hill'],
  ['Ana-Rita Sá; -; -; ; 1', 'Ana-Rita Sá||||1'],
])('finds the columns of "%s"', (line, cells) => {
  expect(pastedCells(line).join('|').replace(/\|+$/, '')).toBe(cells);
});

it.each([
  ['Nome; Nickname; Email; Estado; Divisão', true],
  ['Name, Email', true],
  ['Nome', false],
  ['Nome Certo; Email', false],
])('knows whether "%s" names columns', (line, isHeader) => expect(isPlayerBulkImportHeaderLine(line)).toBe(isHeader));
