import { expect, it } from 'vitest';

import { usualSettings } from '../../../core/data/leagues/league-settings';
import { aClubPlayer } from '../../../core/data/people/club-player.fixture';
import { knownPeople } from '../../../core/data/people/known-people.rules';
import { importHeader } from '../../pasted-list/pasted-list';
import { parseImportPlayers, placedList, resizedList } from './import-players.rules';

const outlineOf = (text: string) =>
  parseImportPlayers(text, 4).map(({ displayName, status, divisionNumber, warningCodes }) =>
    [displayName, status, divisionNumber, ...warningCodes].filter((part) => part !== undefined).join(' '),
  );

it.each([
  ['nothing', '', []],
  ['the header alone', `${importHeader}\r\n`, []],
  ['a header below a title and between players', `Liga da Foz\n${importHeader}\nRui`, ['Rui outside']],
  ['a title above a table', 'Liga da Foz, 2026\t\n\nNome\tEmail\nRui\trui@x.test', ['Rui outside']],
  ['a short heading', 'Nome;Email;Div.\nRui;rui@x.test;2', ['Rui active 2']],
  [
    'a title above the tables of the divisions',
    'Liga da Foz;;\nDivisão 1;;\nNome;Telefone;Email\nRui;912;\nDivisão 2;;\nNome;Telefone;Email\nEva;;',
    ['Rui active 1', 'Eva active 2'],
  ],
  ['players above a division with headings', 'Ana\nDivisão 2\nNome;Email\nRui;', ['Ana outside', 'Rui active 2']],
  [
    'words in the column of the divisions',
    'Nome;Divisão\nRui;Suplente\nEva;fora\nGil;Ouro\nAna;Sem divisão',
    ['Rui substitute', 'Eva outside', 'Gil outside invalid_division', 'Ana outside'],
  ],
  ['a row with totals', 'Nome;Email;Divisão\nRui;rui@x.test;2\nTotal geral;;1', ['Rui active 2']],
  [
    'a division in a nickname’s place as a nickname, below all headings',
    `${importHeader}\nRui;2;rui@x.test`,
    ['Rui outside'],
  ],
  ['a substitute below all headings', `${importHeader}\nRui; suplente`, ['Rui substitute']],
  [
    'a table below other players',
    `${importHeader}\nOlga; ; olga@x.test; fora da liga;\nClube da Foz\t\t\nOutono 2026\t\t\n\nNome\tDiv.\tTelefone\nRui\t2\t912 345 678`,
    ['Olga outside', 'Rui active 2'],
  ],
  ['a line typed below a table', 'Nº\tNome\tDiv.\n1\tRui\t2\nEva; ; ; suplente', ['Rui active 2', 'Eva substitute']],
  ['an unknown status', 'Rui;;;lesionado;2\nEva;;;Na Liga;2', ['Rui active 2 unknown_status', 'Eva active 2']],
  ['a title and one heading', '🎾 Liga de los martes 🎾\nJugadores\nAna\nRui', ['Ana outside', 'Rui outside']],
  ['a heading in a division', 'Divisão 2\nNome\nRui', ['Rui active 2']],
  ['a numbered list with headings', 'Nº\tJugador\n1\tRui', ['Rui outside']],
  [
    'addresses below one heading',
    'Jogadores;;\nRui;;rui@x.test;;2\nEva;;xico@x',
    ['Rui active 2', 'Eva outside invalid_email'],
  ],
  ['an unknown column', 'Nome;Nickname;Email;Telefone;Estado;Divisão\nRui;;;912;na liga;2', ['Rui active 2']],
  ['a substitute with a division', 'Rui;;;Suplente;3', ['Rui substitute']],
  ['numbered players', 'Jogador 1;;;;1\nJogador 2;;;na liga;2', ['Jogador 1 active 1', 'Jogador 2 active 2']],
  ['unknown divisions', 'Rui;;;;5\nEva;;;;0', ['Rui outside invalid_division', 'Eva outside invalid_division']],
  ['a division in words', 'Rui;;;Ativo;Divisão 2\rEva;;;Na liga;', ['Rui active 2', 'Eva outside']],
  ['three players in a line', 'A;;;;1;B;;;suplente;C;;;fora;-', ['A active 1', 'B substitute', 'C outside']],
  ['empty cells between players', 'A;;;;1;;;;;B;;;;2', ['A active 1', 'B active 2']],
  ['a name where a division should be', 'Ana;;;;Rui;;;', ['Ana outside invalid_division']],
  [
    'the same player twice',
    'Ana Silva;;;;1\nana  silva;;;;2',
    ['Ana Silva active 1', 'ana silva active 2 duplicate_identity several_people'],
  ],
  ['a player without a name', ';ana;;;1', [' active 1 missing_name']],
  [
    'one player with and without an address',
    'Ana;;;;1\nAna;;ana@x.test;;2',
    ['Ana active 1', 'Ana active 2 duplicate_identity several_people'],
  ],
  [
    "a messenger's headings",
    '[21:14] Ana: *Liga da Foz* 🔥 quem entra? 🎾\nLiga da Foz 🎾 inscritos:\nRui: 912 345 678\n[18:22, 12/03/2026] Olga: *Suplentes (3):*\nEva\nGil;;;;2\nAna;;;fora\nOutros:\nTó: ✅',
    ['Rui outside', 'Eva substitute', 'Gil active 2', 'Ana outside', 'Tó outside'],
  ],
  [
    'headings without a colon',
    '*Divisão 2* 🎾\n1. Rui\nEva;;;;3\n\nDIVISÃO 1 (2 vagas)\nGil\nSuplentes\nAna\nTotal: 5',
    ['Rui active 2', 'Eva active 3', 'Gil active 1', 'Ana substitute'],
  ],
  ['a broken address', 'Xico xico@amigos', ['Xico outside invalid_email']],
  [
    'two people with one address',
    'Carla;;casa@x.test;;1\nNuno;;CASA@x.test;;1',
    ['Carla active 1', 'Nuno active 1 shared_email'],
  ],
  ['titles and remarks', 'Liga da Foz\nTerças 20h\nRui\n2 vagas\nObrigado a todos!', ['Rui outside']],
  [
    'titles above tables',
    'Foz\t\t\nNome\tEmail\tDiv.\nRui\t\t2\nLagoa\t\t\nNome\tEmail\tDiv.\nEva\t\t1',
    ['Rui active 2', 'Eva active 1'],
  ],
  ['who doesn’t play', 'Divisão 2\nAna\nNão jogam:\nRui', ['Ana active 2', 'Rui outside']],
  ['who can’t play on a day', 'Nome;Estado;Div.\nAna;Não joga às terças;2', ['Ana active 2']],
  ['levels', 'Ana Sá 4,5 \nEva Luz (3,5)\nRui 3.25', ['Ana Sá outside', 'Eva Luz outside', 'Rui outside']],
  ['the title of the substitutes', 'Divisão 1\nAna\nJogadores suplentes:\nRui', ['Ana active 1', 'Rui substitute']],
  ['a status behind the surname', 'Nome;Apelido;Div.\nAna;Luz (suplente);1', ['Ana Luz substitute']],
])('reads %s', (_, text, players) => {
  expect(outlineOf(text)).toEqual(players);
});

// A space stands for the tab between two cells, and "_" for a blank.
it.each([
  [
    'divisions',
    'Divisão_1 Divisão_2 Divisão_3|Ana Rui Eva|Gil  Tó|2_jogadores 1_jogador 2_jogadores',
    '1Ana 1Gil 2Rui 3Eva 3Tó',
  ],
  ['groups below a title', 'Outono_2026  |Grupo_A Grupo_B|Ana Rui', '1Ana 2Rui'],
  [
    'merged headings above numbers and points',
    ' 1ª_Div.   2ª_Div. |1 Ana 12 1 Rui 9|2 Gil 10 2 Zé 8',
    '1Ana 1Gil 2Rui 2Zé',
  ],
  ['headings beside “Nº” and empty columns', 'Nº Divisão_1  Divisão_2|1 Ana  Rui|2   Zé', '1Ana 2Rui 2Zé'],
  ['headings for the points of each division', '1ª Pontos 2ª Pontos|Ana 12 Rui 9', '1Ana 2Rui'],
  [
    'tables with their own headings',
    'Divisão_1  Divisão_2 |Nome Email Nome Email|Ana a@x.test Rui r@x.test',
    '1Ana_a@x.test 2Rui_r@x.test',
  ],
  ['four divisions in two rows', 'Divisão_1 Divisão_2|Ana Rui||Divisão_3 Divisão_4|Eva Gil', '1Ana 2Rui 3Eva 4Gil'],
  ['substitutes below all divisions', 'Divisão_1 Divisão_2|Ana Rui|Suplentes |Eva Gil', '1Ana -Eva 2Rui -Gil'],
  ['a table below them', 'Divisão_1 Divisão_2|Ana Rui||Nome Email Divisão|Eva e@x.test 3', '1Ana 2Rui 3Eva_e@x.test'],
])('reads lists beside each other: %s', (_, sheet, players) => {
  const text = sheet.replaceAll(' ', '\t').replaceAll('_', ' ').replaceAll('|', '\r\n');
  const placed = parseImportPlayers(text, 4).map(({ displayName, email, divisionNumber = '-', warningCodes }) =>
    [`${divisionNumber}${displayName}`, email, ...warningCodes].filter(Boolean).join('_'),
  );
  expect(placed.join(' ')).toBe(players);
});

it.each([
  ['Nome;Grupo\nAna;2\nRui;Grupo 1\nEva;B', ['Ana active 2', 'Rui active 1', 'Eva active 2']],
  ['Série;Jugador\nA;Ana\nB;Rui', ['Ana active 1', 'Rui active 2']],
  ['Name,Group\nAna,Group 2', ['Ana active 2']],
  ['First name,Surname,Box\nTom,Box,2\nAna,Reis,Reserve', ['Tom Box active 2', 'Ana Reis substitute']],
  ['Box 1\nTom Box\nBox 2:\nBox Hill', ['Tom Box active 1', 'Box Hill active 2']],
  ['1. Smith\n2. Box\n3. Hill', ['Smith outside', 'Box outside', 'Hill outside']],
  ['Box C\nHill B', ['Box C outside', 'Hill B outside']],
  ['Nome;Grupo;Divisão\nAna;2;1', ['Ana active 1']],
  ['Nome;Nível\nAna;2', ['Ana outside']],
  ['Nome;Em que divisão jogas?\nAna;Divisão 2', ['Ana active 2']],
  ['Grupo A\nAna\nSérie 2:\nRui\n3ª\nEva', ['Ana active 1', 'Rui active 2', 'Eva active 3']],
  ['Divisão 1\nGrupo A\nAna\nGrupo B\nRui\nDivisão 2\nGrupo A\nEva', ['Ana active 1', 'Rui active 1', 'Eva active 2']],
  // Merged cells
  ['Divisão;Nome\n1;Ana\n;Rui\n2;Eva\n;Gil', ['Ana active 1', 'Rui active 1', 'Eva active 2', 'Gil active 2']],
  ['Divisão;Nome\n1;Ana\n1;Rui\n;Eva', ['Ana active 1', 'Rui active 1', 'Eva outside']],
  ['Divisão;Dupla\n1;Ana / Rui\n;Eva / Gil', ['Ana active 1', 'Rui active 1', 'Eva active 1', 'Gil active 1']],
  [`${importHeader}\nDivisão 1;Ana\n;Rui\nDivisão 2;Eva`, ['Ana active 1', 'Rui active 1', 'Eva active 2']],
  ['Divisão;Nome\n1;Ana\n2;Rui\n;Eva\n1;Gil', ['Ana active 1', 'Rui active 2', 'Eva outside', 'Gil active 1']],
])('finds the divisions in "%s"', (text, players) => expect(outlineOf(text)).toEqual(players));

it.each([
  '26 jogadores',
  'Total: 26',
  ';26 jugadores inscritos',
  '1 player',
  'Nº de jogadores: 26',
  '3. Vaga',
  'Lista de inscritos 2026',
])('finds no player in "%s", and keeps the division', (line) =>
  expect(outlineOf(`Divisão 2\nAna\n${line}\nRui`)).toEqual(['Ana active 2', 'Rui active 2']),
);

it.each([
  ['Ana Reis / Rui Sá;;ana@x.test / rui@x.test;;2', ['Ana Reis ana@x.test 2', 'Rui Sá rui@x.test 2']],
  ['Dupla;Divisão\nAna & Rui;2', ['Ana 2', 'Rui 2']],
  [
    'Nome jogador 1,Email jogador 1,Nome jogador 2,Email jogador 2,Div.\nAna,ana@x.test,Rui,rui@x.test,2\nEva,,,,1',
    ['Ana ana@x.test 2', 'Rui rui@x.test 2', 'Eva 1'],
  ],
  ['Eva e Gil\nAna Reis e Rui Sá\nJoão Reis e Sousa', ['Eva', 'Gil', 'Ana Reis', 'Rui Sá', 'João Reis e Sousa']],
  ['Nome\tEmail\nAna\tana@x.test; a@x.test', ['Ana ana@x.test unused_cells']],
  [
    'Ana ana@x.test / a@x.test\nRui, rui@x.test, r@x.test',
    ['Ana ana@x.test unused_cells', 'Rui rui@x.test unused_cells'],
  ],
  ['Nome\tEmail\tDiv.\n"Ana Reis\n(capitã)"\t"ana@x.test\na@x.test"\t2', ['Ana Reis ana@x.test 2 unused_cells']],
  ['Ana\t912 345 678\tana@x.test\t2\nRui 912345678 rui@x.test 1', ['Ana ana@x.test 2', 'Rui rui@x.test 1']],
  ['Eva (suplente)\nGil - Divisão 2\nTó (2)', ['Eva substitute', 'Gil 2', 'Tó']],
  ['Divisão 2: Ana, Rui\nSuplentes: Eva', ['Ana 2', 'Rui 2', 'Eva substitute']],
  ['Divisão 2: terças, 19h\nAna\nDivisão 3 – Ouro\nRui\nDivisão 1: Eva', ['Ana 2', 'Rui 3', 'Eva 1']],
  ['Ana;;;;1;pago', ['Ana 1', 'pago odd_name']],
  ['Pos.;Nome\n1;Ana', ['Ana']],
  ['JOÃO DA SILVA;;;;1\nANA-RITA SÁ\nJP', ['João da Silva 1', 'Ana-Rita Sá', 'JP']],
  ['Nome;Estado;Div.\nAna;pago;1\nRui;desistiu;1\nEva;Reserva;', ['Ana 1', 'Rui', 'Eva substitute']],
  ['1ª;Ana Reis;ana@x.test\n2ª;Eva Luz;eva@x.test', ['Ana Reis ana@x.test', 'Eva Luz eva@x.test']],
  ['1º Ana\n2.º Rui\n3.ª\tEva\n*Gil Sá*', ['Ana', 'Rui', 'Eva', 'Gil Sá']],
  ['Rui Sá (lesionado)\nEva só joga à noite\n~Tó Cruz~', ['Rui Sá unknown_status', 'Eva', 'Tó Cruz unknown_status']],
  ['Eva (Grupo 2)\nGil - Div. 2', ['Eva 2', 'Gil 2']],
  ['RESERVAS\nEva\nDivisão 1\nGil (reserva)', ['Eva substitute', 'Gil substitute']],
  ['Ana <ana@x.test>, Rui Sá <rui@x.test>;', ['Ana ana@x.test', 'Rui Sá rui@x.test']],
  ['Ana <ana@x.test>, rui@x.test, Eva <eva@x.test>', ['Ana ana@x.test', 'rui@x.test missing_name', 'Eva eva@x.test']],
  ['ana@x.test, Rui <rui@x.test>', ['ana@x.test missing_name', 'Rui rui@x.test']],
  ['ana@x.test; rui@x.test', ['ana@x.test missing_name', 'rui@x.test missing_name']],
  ['1. Ana Reis ..... 41.5 pontos\n2. Rui (38 pts)\nEva 19 pts ⬇️', ['Ana Reis', 'Rui', 'Eva']],
  ['Divisão 1\nAna\nNovos\nRui', ['Ana 1', 'Rui']],
  ['Divisão 1\nAna\nDivisão 2 - Novos\nRui', ['Ana 1', 'Rui 2']],
  ['✓ Confirmados\nAna', ['Ana']],
  ['Divisão 1 - Ana, Rui, Eva', ['Ana 1', 'Rui 1', 'Eva 1']],
  ['Ana Mª Reis\nRui Padel\n+351 912 345 678', ['Ana Mª Reis', 'Rui']],
  ['[10:32, 12/01/2026] Ana: Também eu!\n[10:33] Rui: Eu e a Eva', ['Ana', 'Rui', 'Eva']],
  ['Primer apellido;Segundo apellido;Nombre\nGómez;Ruiz;Lucía\nMarín;;Javier', ['Lucía Gómez Ruiz', 'Javier Marín']],
  ['Eva - Gil\nNome: Ana\nAna-Rita Sá', ['Eva', 'Gil', 'Ana', 'Ana-Rita Sá']],
])('reads the players in "%s"', (text, players) =>
  expect(
    parseImportPlayers(text, 4).map(({ displayName, email, status, divisionNumber, warningCodes }) =>
      [displayName, email, divisionNumber, status === 'substitute' && status, ...warningCodes]
        .filter(Boolean)
        .join(' '),
    ),
  ).toEqual(players),
);

it('reads cells copied from a spreadsheet, and a dash as an empty value', () => {
  const [first, second] = parseImportPlayers(
    'Name\tNickname\tE-mail\tStatus\tDivision\nAna Reis\t-\tana@x.test\tna liga\t2\n\trui\t\t\t1',
    2,
  );
  expect(first).toMatchObject({ displayName: 'Ana Reis', nickname: undefined, email: 'ana@x.test', divisionNumber: 2 });
  expect(second).toMatchObject({ displayName: '', nickname: 'rui', valid: false });
});

it('finds the address of each player in a line', () => {
  expect(parseImportPlayers('A;a@x.test;;;1;B;b@x.test;;;2;;', 2)).toMatchObject([
    { displayName: 'A', nickname: undefined, email: 'a@x.test', divisionNumber: 1 },
    { displayName: 'B', nickname: undefined, email: 'b@x.test', divisionNumber: 2 },
  ]);
});

it('warns about the address of another person in the club, but not about their own', () => {
  const cards = [aClubPlayer({ displayName: 'Carla Pinto', email: 'casa@x.test' })];
  const people = knownPeople({ cards, accounts: [] });
  const codesOf = (name: string) => parseImportPlayers(`${name};;casa@x.test`, 1, people)[0]?.warningCodes;
  expect([codesOf('Carla P.'), codesOf('Nuno Pinto')]).toEqual([[], ['shared_email']]);
});

it.each([
  ['Olga Dias', ['olga@x.test']],
  ['Olga Dias; ; outra@x.test', ['outra@x.test']],
  ['Olga', [undefined]],
  ['Olga Dias\nOlga Dias', [undefined, undefined]],
  ['Olga Dias\nO. D.; ; olga@x.test', [undefined, 'olga@x.test']],
])('adds the address of the admin who enters the list: %s', (text, emails) => {
  const olga = { name: 'Olga Dias', email: 'Olga@x.test' };
  expect(parseImportPlayers(text, 1, [], undefined, olga).map(({ email }) => email)).toEqual(emails);
});

it.each([
  ['1x4', '1 1 1 1 1', '1 1 1 1 sub'],
  ['1x8', '1 1 1 1 1 1 1 1 2 2 2', '1 1 1 1 1 1 1 1 sub sub sub'],
  ['3x4', '2 2 2 2 1 1 1 1 1 1 1 1', '3 3 3 3 1 1 1 1 2 2 2 2'],
  ['1x4', '1 2 3 4 - sub', '1 1 1 1 - sub'],
  // Players stay in their divisions as long as there is room.
  ['3x4', '1 1 1 1 1 2 2 2 2 2 3 3 3 3', '1 1 1 1 sub 2 2 2 2 sub 3 3 3 3'],
  ['1x4', '1 injured 1 1 1', '1 sub 1 1 1'],
  ['2x4', '1 injured 1 1 1 1 1 1', '1 1 1 1 2 2 2 2'],
  ['2x4', '1 1 1 1 1 2 2 2', '1 1 1 1 2 2 2 2'],
])('in a league of %s, players of the divisions "%s" get "%s"', (size, before, after) => {
  const [divisionsCount = 0, playersPerDivision = 0] = size.split('x').map(Number);
  const status = { '-': 'fora da liga;', sub: 'suplente;', injured: 'lesionado;1' } as Record<string, string>;
  const text = before
    .split(' ')
    .map((place, index) => `"P${index}; M4";M4 "rede; direita";;${status[place] ?? `;${place}`}`)
    .join('\n');
  const resized = resizedList(text, parseImportPlayers(text, 10), usualSettings, {
    divisionsCount,
    playersPerDivision,
  });
  const placed = parseImportPlayers(resized.text, 10);
  const outline = placed.map(({ divisionNumber, status }) => divisionNumber ?? (status === 'outside' ? '-' : 'sub'));
  expect(outline.join(' ')).toBe(after);
  expect(resized.substitutes).toHaveLength(after.split('sub').length - before.split('sub').length);
});

it('still reports the players of a division without a number after a change of size', () => {
  const lines = parseImportPlayers('Ana;;;;1\nRui;;;;1\nEva;;;;Feminina', 4);
  const [before, size] = [1, 2].map((count) => ({ divisionsCount: count, playersPerDivision: 2 / count }));
  const { text } = resizedList('', lines, before!, size!);
  expect(parseImportPlayers(text, 4).map(({ isLeftOut }) => isLeftOut)).toEqual([false, false, true]);
});

it('fills the first divisions with room, but only with players for whom the list names no place', () => {
  const text =
    'Olga;;;fora da liga;\nAna\nEva (suplente)\nRui;;;lesionado;\nGil\nZé;;;;2\nIvo\nTó;;;;Sem divisão\nLia\nNão jogam:\nBia';
  const placed = placedList(parseImportPlayers(text, 4), { divisionsCount: 1, playersPerDivision: 2 });
  expect(outlineOf(placed)).toEqual([
    'Olga outside',
    'Ana active 1',
    'Eva substitute',
    'Rui outside unknown_status',
    'Gil active 1',
    'Zé active 2',
    'Ivo active 2',
    'Tó outside',
    'Lia active 3',
    'Bia outside',
  ]);
});

it.each([
  ...['Desistiram', 'Desistências (2):', 'Não vão jogar:', 'No van a jugar', 'Não podem:', 'Withdrawn'],
  ...['Ausentes:', 'Lesionados', 'Jogadores lesionados:', 'Bajas', 'Injured', 'Absent'],
])('gives players below "%s" no place, up to the next title', (title) => {
  const lines = parseImportPlayers(`Divisão 1\nAna\nSuplentes\nRui\n${title}\nEva\n\nLia\nConfirmados:\nGil`, 4);
  const outline = outlineOf(placedList(lines, usualSettings)).map((line) => line.replace(' unknown_status', ''));
  expect(outline).toEqual(['Ana active 1', 'Rui substitute', 'Eva outside', 'Lia outside', 'Gil active 1']);
});
