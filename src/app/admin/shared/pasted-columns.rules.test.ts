import { expect, it } from 'vitest';

import { cellReaderFor, isPlayerBulkImportHeaderLine } from './pasted-columns.rules';

it.each([
  ...['Nome; Nickname; Email; Estado; Divisão', 'Name, Email', 'Jugadores;;;'],
  ...['Nome', 'Nombre', 'Name', 'Jogadores', 'Jugador', '*Players (12)* 🎾'],
  ...['Nº; Jugador', 'N.º\tNome\tTelefone', '#, Player', '\tNombre', 'Nº Jugador'],
])('reads "%s" as a header', (line) => expect(isPlayerBulkImportHeaderLine(line)).toBe(true));

it.each(['Nome Certo; Email', 'Jogador 1', 'Jogador (1)', 'Ana Player'])('reads no header in "%s"', (line) =>
  expect(isPlayerBulkImportHeaderLine(line)).toBe(false),
);

it('finds name and address when the header has them swapped', () =>
  expect(cellReaderFor('Email; Nome')('Ben Hill; ben@ria.test')).toEqual([['Ben Hill', '', 'ben@ria.test', '', '']]));

it.each([
  ['Ben Hill; Benny; 2', 'Ben Hill|Benny|||2'],
  ['Ben Hill; ; suplente', 'Ben Hill|||suplente'],
  ['Ben Hill; 2; ; ; 1', 'Ben Hill|2|||1'],
])('reads "%s" below the headings of this app, also if the email address was left out', (line, cells) => {
  const read = cellReaderFor('Nome; Nickname; Email; Estado; Divisão');
  expect(read(line)[0]!.join('|').replace(/\|+$/, '')).toBe(cells);
});
