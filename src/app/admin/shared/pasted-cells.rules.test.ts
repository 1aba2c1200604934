import { expect, it } from 'vitest';

import { listFormat } from './list-format.texts';
import { cellReaderFor, isPlayerBulkImportHeaderLine, pastedCells, pastedHeading } from './pasted-cells.rules';

it.each([
  ['Ben Hill; ; ben@ria.test; suplente', 'Ben Hill||ben@ria.test|suplente'],
  ['Ben Hill, ben@ria.test', 'Ben Hill||ben@ria.test'],
  ['João  Araújo; ; joao@ria.test', 'João Araújo||joao@ria.test'],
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
  ['6. ben@ria.test', '||ben@ria.test'],
  ['6; ben@ria.test', '||ben@ria.test'],
  ['11. @bea', '@bea'],
  ['Ben Hill', 'Ben Hill'],
  ['Ana-Rita Sá; -; -; ; 1', 'Ana-Rita Sá||||1'],
  ['1. Ana Reis', 'Ana Reis'],
  ['2) Rui; ; rui@ria.test', 'Rui||rui@ria.test'],
  ['3 - Rui, rui@ria.test', 'Rui||rui@ria.test'],
  ['- Zé', 'Zé'],
  ['(4) Eva (sub)', 'Eva (sub)'],
  ['(sub) Eva', '(sub) Eva'],
  ['  • Érica Sá ✅', 'Érica Sá'],
  ['4️⃣ Tó 🎾', 'Tó'],
  ['10\tAna Reis\tana@ria.test', 'Ana Reis||ana@ria.test'],
  ['[18:22, 12/03/2026] Olga Prado: 5. Rui Mar', 'Rui Mar'],
  ['12/03/26, 18:22 - Olga: Rui Mar', 'Rui Mar'],
  ['[12:03] Rui: eu!', 'Rui'],
  ['[18:22, 12/03/2026] ~ Olga Prado: eu também jogo 🎾', 'Olga Prado'],
  ['12/03/26, 18:22 - Ana: +1', 'Ana'],
  ['[12:03] +351 910 000 000: Eu', 'Eu'],
  ['1. Ana Reis 912 345 678', 'Ana Reis'],
  ['2. João Silva - 913456789', 'João Silva'],
  ['João Silva (pai): +351 914 567 890', 'João Silva (pai)'],
  ['João Silva (913 456 789)', 'João Silva'],
  ['5- Ben Hill 🇬🇧 ben@ria.test', 'Ben Hill||ben@ria.test'],
  ['10. Zita 🎾 Vale', 'Zita Vale'],
  ['5️⃣ Bernardo Costa "Bé" 💪', 'Bernardo Costa|Bé'],
  ['Rita “Ritinha” Matos rita@ria.test', 'Rita Matos|Ritinha|rita@ria.test'],
  ['Rita "Ri" Matos; Ritinha', 'Rita "Ri" Matos|Ritinha'],
  ['6. "Bé"', 'Bé'],
  ['10. Gil Nunes gil@ria.test 😂', 'Gil Nunes||gil@ria.test'],
  ['Gil, gil@ria.test ✅, suplente', 'Gil||gil@ria.test|suplente'],
  ['Gil <gil@ria.test> (sub)', 'Gil (sub)||gil@ria.test'],
  ['Zé Mota +351 933-222-111 ze@ria.test', 'Zé Mota||ze@ria.test'],
  ['Rui; (+34) 612345678; rui@ria.test; suplente', 'Rui||rui@ria.test|suplente'],
  ['Eva 912345678@ria.test', 'Eva||912345678@ria.test'],
  ['Xico xico@amigos,test', 'Xico||xico@amigos,test'],
  ['Xico, xico@amigos,test, suplente', 'Xico||xico@amigos,test|suplente'],
  ['Xico; xico@amigos,test', 'Xico||xico@amigos,test'],
  ['"Gil, Beatriz", bea@ria.test, na liga, 1', 'Beatriz Gil||bea@ria.test|na liga|1'],
  ['"Gil, Beatriz",,,na liga,1', 'Beatriz Gil|||na liga|1'],
  ['Gil, Beatriz; ; ; na liga; 1', 'Beatriz Gil|||na liga|1'],
  ['Rui Sá, Filho; ; ; ; 1', 'Rui Sá, Filho||||1'],
  ['Xico; xico@amigos', 'Xico||xico@amigos'],
])('finds the columns of "%s"', (line, cells) => {
  expect(pastedCells(line).join('|').replace(/\|+$/, '')).toBe(cells);
});

it.each([
  ...['Nome; Nickname; Email; Estado; Divisão', 'Name, Email', 'Jugadores;;;'],
  ...['Nome', 'Nombre', 'Name', 'Jogadores', 'Jugador', '*Players (12)* 🎾'],
  ...['Nº; Jugador', 'N.º\tNome\tTelefone', '#, Player', '\tNombre', 'Nº Jugador'],
])('reads "%s" as a header', (line) => expect(isPlayerBulkImportHeaderLine(line)).toBe(true));

it.each(['Nome Certo; Email', 'Jogador 1', 'Jogador (1)', 'Ana Player'])('reads no header in "%s"', (line) =>
  expect(isPlayerBulkImportHeaderLine(line)).toBe(false),
);

it.each([
  'Div Costa',
  'Diva 3',
  'Ana Divisão',
  'Divisão 1; Ana Reis',
  '1ª divisão, Ana Reis, ana@ria.test',
  '3ª divisão: Ana, Rui',
  'Liga da Foz',
  'Ana na liga ✅',
  '🎾 Liga: Ana 🎾',
])('reads "%s" as a player', (line) => expect(pastedHeading(line)).toBeUndefined());

it.each(Object.values(listFormat))('reads the heading in the hint "%s"', (hint) => {
  const heading = /“(Divis\S+ 1)”/.exec(hint)?.[1] ?? '';
  expect(pastedHeading(heading)).toEqual({ division: '1' });
});

it.each([
  ...['*3ª divisão* 🎾', '3.ª Divisão:', '3a division', '3rd Division', 'Divisão 3', 'DIV. 3', '3ª Div. (8)'],
  ...[
    '3️⃣ Divisão 3',
    'Divisão 3;;;',
    'Terceira divisão',
    'Tercera división:',
    '3ª Divisão - terças 19h',
    'Divisão 3 (terças, 20h)',
    'Divisão 3 - sem suplentes',
  ],
])('reads "%s" as a heading', (line) => expect(pastedHeading(line)).toEqual({ division: '3' }));

it.each(['🎾 Liga de los martes 🎾', '*Torneio da Foz* 🏆', '🎾 Tuesday League'])('reads "%s" as a title', (line) =>
  expect(pastedHeading(line)).toEqual({}),
);

it('finds name and address when the header has them swapped', () =>
  expect(cellReaderFor('Email; Nome')('Ben Hill; ben@ria.test')).toEqual(['Ben Hill', '', 'ben@ria.test', '', '']));

it.each([
  ['Ben Hill; Benny; 2', 'Ben Hill|Benny|||2'],
  ['Ben Hill; ; suplente', 'Ben Hill|||suplente'],
  ['Ben Hill; 2; ; ; 1', 'Ben Hill|2|||1'],
])('reads "%s" below the headings of this app, also if the email address was left out', (line, cells) => {
  const read = cellReaderFor('Nome; Nickname; Email; Estado; Divisão');
  expect(read(line).join('|').replace(/\|+$/, '')).toBe(cells);
});
