import { expect, it } from 'vitest';

import { listFormat } from '../shared/list-format.texts';
import { readPasted } from './pasted-lines.rules';

/** The players in a text, such as 'Ana Reis "Nita" ana@x.test suplente 2'. */
const playersIn = (text: string) =>
  readPasted(text).players.map(({ name, nickname, email, status, division }) =>
    [name, nickname && `"${nickname}"`, email, status, division].filter(Boolean).join(' '),
  );

it.each([
  [
    'a sheet with other columns, a title and a total',
    `Liga Interna 2026\t\t\t\t\t\t
\t\t\t\t\t\t
Nº\tNome\tApelido\tTelemóvel\tEmail\tDivisão\tPontos
1\tAna\tReis\t912 345 678\tana@x.test\t1\t12
2\tRui\tSá\t\t\t2\t9
\tTotal geral\t\t\t\t\t21`,
    ['Ana Reis ana@x.test 1', 'Rui Sá 2'],
    ['Telemóvel', 'Pontos', 'Liga Interna 2026', 'Total geral'],
  ],
  [
    'the export of a form',
    `Carimbo de data/hora,Nome completo,Endereço de e-mail,"Em que divisão jogas?","Dias, de preferência"
2026/10/01 10:00,"Ana Reis",ana@x.test,Divisão 2,"terça, quinta"
2026/10/01 10:01,Rui Sá,rui@x.test,Divisão 1,`,
    ['Ana Reis ana@x.test Divisão 2', 'Rui Sá rui@x.test Divisão 1'],
    ['Carimbo de data/hora', 'Dias, de preferência'],
  ],
  [
    'divisions beside each other',
    'Divisão 1\tDivisão 2\tDivisão 3\nAna\tEva\tGil\nRui\t\tZé\n2 jogadores\t1 jogador\t2 jogadores',
    ['Ana 1', 'Rui 1', 'Eva 2', 'Gil 3', 'Zé 3'],
    ['2 jogadores 1 jogador 2 jogadores'],
  ],
  [
    'groups with names',
    '*Ouro* 🥇\nAna Reis\nRui Sá\nGrupo Prata:\nEva Luz\nSenhoras\nLia',
    ['Ana Reis Ouro', 'Rui Sá Ouro', 'Eva Luz Prata', 'Lia Senhoras'],
    [],
  ],
  ['a group below a division', 'Divisão 1\nAna\nSenhoras:\nEva', ['Ana 1', 'Eva Senhoras'], []],
  ['names in another alphabet', 'Divisão 1: Анна Коваль, Олег Бондар', ['Анна Коваль 1', 'Олег Бондар 1'], []],
  [
    'a messenger’s list',
    '*Divisão 1* 🎾\n1️⃣ Ana Reis ✅\n2️⃣ Rui Sá 912 345 678\n3️⃣\n4º\n\n*Suplentes (1):*\n1. \u2068Eva\u2069',
    ['Ana Reis 1', 'Rui Sá 1', 'Eva *Suplentes :*'],
    [],
  ],
  [
    'unusual names among others',
    'Ana Reis 3.5\nRui Sá\nXeca 4 direita\nEva Luz',
    ['Ana Reis', 'Rui Sá', 'Xeca', 'Eva Luz'],
    [],
  ],
  [
    'a greeting, a sentence and a signature',
    'Hola Nuria, te paso la lista:\nAna\u00a0Reis\nRui Sá\n\nMarta, afinal o Gil Vaz também entra.\nAbraço,\nPedro',
    ['Ana Reis', 'Rui Sá', 'Gil Vaz'],
    ['Pedro', 'Marta'],
  ],
  ['surnames first', 'RUIZ Ana\nDE LA TORRE GIL Eva', ['Ana Ruiz', 'Eva de la Torre Gil'], []],
  [
    'names with a capital missing',
    'Rui costa silva\nMaria da silva\njosé Santos',
    ['Rui costa silva', 'Maria da silva', 'José Santos'],
    [],
  ],
  [
    'a list that goes on below a word of thanks',
    'Division 1\nAnn Reed\nThanks for setting this up!\nDivision 2\nTom Hale\nPS Harry Dunn is also in division 1',
    ['Ann Reed 1', 'Tom Hale 2'],
    ['Harry Dunn'],
  ],
  [
    'an address that is not that of the player',
    'Name\tEmail\tEmergency email\nAnn Reed\t\ttom@x.test\nEva Fox\teva@x.test\t',
    ['Ann Reed', 'Eva Fox eva@x.test'],
    ['Emergency email'],
  ],
  [
    'rows that look like titles',
    'Rui Nascimento;;;suplente;\nAna Costa;;;suplente;\nAyoze;;;suplente;',
    ['Rui Nascimento suplente', 'Ana Costa suplente', 'Ayoze suplente'],
    [],
  ],
  [
    'names that mean something else in front of an address, behind a number, and in small letters',
    'Divisão 1\n1. Ana Reis\n2. Sai Patel\nWinter Jones wj@x.test\nbekas - suplente\nRui Sá',
    ['Ana Reis 1', 'Sai Patel 1', 'Winter Jones wj@x.test 1', 'bekas suplente', 'Rui Sá 1'],
    [],
  ],
  [
    'a name with “e”',
    'João Sousa e Silva Pinto\nAna Reis e Rui Gil',
    ['João Sousa e Silva Pinto', 'Ana Reis', 'Rui Gil'],
    [],
  ],
  [
    'unusual names below the title of their column',
    'Divisão 1\tDivisão 2\nRui\tXano\nAna\tBecas',
    ['Rui 1', 'Ana 1', 'Xano 2', 'Becas 2'],
    [],
  ],
  [
    'capitals',
    'ANA DEL CAMPO\nRUI VILA NOVA\nGIL PAZ SUPLENTE\nEVA LUZ PAGOU',
    ['Ana del Campo', 'Rui Vila Nova', 'Gil Paz Suplente', 'Eva Luz'],
    [],
  ],
  ['who has paid', 'Liga Out-Dez, MB Way\nAna Reis ✅\nRui Sá ❌', ['Ana Reis', 'Rui Sá'], ['Liga Out-Dez, MB Way']],
  [
    'surnames that mean something else',
    'Divisão 1\nAna Campo\nRui Fora\nEva Reserva\nZuca\nMark Out',
    ['Ana Campo 1', 'Rui Fora 1', 'Eva Reserva 1', 'Zuca 1', 'Mark Out 1'],
    [],
  ],
  [
    'a first name that a full name has, too',
    'Divisão 1\nAna Reis\nRui Sá\nSuplentes\nAna',
    ['Ana Reis 1', 'Rui Sá 1', 'Ana Suplentes'],
    [],
  ],
  [
    'the addresses of pairs, and that of the club',
    'Ana Reis e Rui Sá (ana@x.test)\nEva / Gil - e@x.test / g@x.test\nContacto: geral@x.test',
    ['Ana Reis ana@x.test', 'Rui Sá', 'Eva e@x.test', 'Gil g@x.test'],
    ['Contacto: geral@x.test'],
  ],
  ['divisions in cells of their own', 'Ana\t1\nRui\t2\nEva\nGil\nZé', ['Ana 1', 'Rui 2', 'Eva', 'Gil', 'Zé'], []],
  ['divisions in front of the names', 'D1 Ana Reis\nD2 Rui Sá', ['Ana Reis 1', 'Rui Sá 2'], []],
  ['small letters', 'ana reis e rui sá\ncosta (suplente)', ['ana reis', 'rui sá', 'costa suplente'], []],
  [
    'substitutes beside players',
    'Titulares\tSuplentes\nAna\tRui\nEva\tGil',
    ['Ana', 'Eva', 'Rui Suplentes', 'Gil Suplentes'],
    [],
  ],
  [
    'numbers in names',
    'Grupo A\tGrupo B\nAna 1\tRui 1\nAna 2\tRui 2\nAna 3\tRui 3',
    ['Ana 1 1', 'Ana 2 1', 'Ana 3 1', 'Rui 1 2', 'Rui 2 2', 'Rui 3 2'],
    [],
  ],
  [
    'the same first names in two divisions',
    'Div. 1: Ana Reis, Rui Sá\nDiv. 2: Ana, Eva\nSuplentes: Rui',
    ['Ana Reis 1', 'Rui Sá 1', 'Ana 2', 'Eva 2', 'Rui Suplentes'],
    [],
  ],
  [
    'a list that is copied and grows',
    'Ana\nRui\nEva\n\nAna\nRui\nEva\nGil\n\nAna\nRui\nEva\nGil\nZé',
    ['Ana', 'Rui', 'Eva', 'Gil', 'Zé'],
    [],
  ],
  [
    'a first name that may be that of another player',
    'Ana Reis\nRui Sá\nRui (irmão da Ana)',
    ['Ana Reis', 'Rui Sá'],
    ['Rui (irmão da Ana)'],
  ],
  [
    'a surname with “e”',
    'Ana Sousa\nJoão Reis e Paz\nGil Vaz\nEva e Rui Sá',
    ['Ana Sousa', 'João Reis e Paz', 'Gil Vaz', 'Eva Sá', 'Rui Sá'],
    [],
  ],
  [
    'addresses in lines of their own',
    'Ana Reis\nrui.sa@x.test\nRui Sá\nJoana Luz\ngeral@x.test',
    ['Ana Reis', 'Rui Sá rui.sa@x.test', 'Joana Luz'],
    ['geral@x.test'],
  ],
  ['an address in a pair', 'Ana Sá / Joana Luz - joana@x.test', ['Ana Sá', 'Joana Luz joana@x.test'], []],
  [
    'namesakes',
    'João Silva (pai): +351 914 567 890\nJoão Silva (filho)',
    ['João Silva (pai)', 'João Silva (filho)'],
    [],
  ],
  [
    'names and addresses with commas',
    'Ana Reis,ana@x.test\n"Rui Sá","rui@x.test"\neva@x.test,Eva Luz',
    ['Ana Reis ana@x.test', 'Rui Sá rui@x.test', 'Eva Luz eva@x.test'],
    [],
  ],
  [
    'long names with words that mean something else',
    'Luis Gil\nLuis del Campo\nRui Vila Nova\nAna Rita Novo\nEva Prata 2',
    ['Luis Gil', 'Luis del Campo', 'Rui Vila Nova', 'Ana Rita Novo', 'Eva Prata'],
    [],
  ],
  [
    'an address in front of one of the names',
    'Ana Reis\ngil@x.test Gil Paz\nRui Sá',
    ['Ana Reis', 'Gil Paz gil@x.test', 'Rui Sá'],
    [],
  ],
  [
    'unusual names in pairs and behind a division',
    'Rui Sá / Patel\nKwame Lane;Gil Paz\nDivisão 1: Eva Luz, Mota',
    ['Rui Sá', 'Patel', 'Kwame Lane', 'Gil Paz', 'Eva Luz 1', 'Mota 1'],
    [],
  ],
  [
    'an address below an unusual name',
    'Ana Reis\nana@x.test\nZurk Xpto\nzx@x.test\nRui Sá\nrui@x.test',
    ['Ana Reis ana@x.test', 'Zurk Xpto zx@x.test', 'Rui Sá rui@x.test'],
    [],
  ],
  ['initials', 'J. Thomas, A. Martin, K. Kelly', ['J. Thomas', 'A. Martin', 'K. Kelly'], []],
  ['names in brackets', 'Ana Reis (Rui Sá)', ['Ana Reis'], ['Rui Sá']],
  ['a single division', 'Ana Reis, 2\nRui Sá\nEva Luz', ['Ana Reis 2', 'Rui Sá', 'Eva Luz'], []],
  ['namesakes in the order of others', 'Ana\nRui\nEva\nAna\nRui', ['Ana', 'Rui', 'Eva', 'Ana', 'Rui'], []],
  ['a nickname that can be a title', 'Ana Reis\nCapitão\nRui Sá', ['Ana Reis', 'Rui Sá'], ['Capitão']],
])('reads %s', (_, text, players, ignored) => {
  expect(playersIn(text)).toEqual(players);
  expect(readPasted(text).ignored).toEqual(ignored);
});

it.each([
  ['Ben Hill; ben@ria.test;', 'Ben Hill ben@ria.test'],
  ['Ben Hill\tben@ria.test\t2', 'Ben Hill ben@ria.test 2'],
  ['Ben Hill, ben@ria.test, na liga, Divisão 2', 'Ben Hill ben@ria.test 2'],
  ['ben@ria.test, Ben Hill', 'Ben Hill ben@ria.test'],
  ['5- Ben Hill 🇬🇧 <ben@ria.test>', 'Ben Hill ben@ria.test'],
  ['Ben Hill; Benny; 2', 'Ben Hill "Benny" 2'],
  ['Nome; Nickname; Email; Estado; Divisão\nBen Hill;2', 'Ben Hill 2'],
  ['Capitão;Tita', 'Capitão "Tita"'],
  ['Ben Hill; 2; ; ; 1', 'Ben Hill "2" 1'],
  ['6. ben@ria.test', 'ben@ria.test'],
  ['Ana-Rita Sá; -; -; ; 1', 'Ana-Rita Sá 1'],
  ['*3.ª Zita 🎾 Vale*', 'Zita Vale'],
  ['1. +351\u00a0933 - 222 - 111 Eva', 'Eva'],
  ['Zé Mota (933-222-111) ze@ria.test', 'Zé Mota ze@ria.test'],
  ['Rui; (+34) 612345678; rui@ria.test; suplente', 'Rui rui@ria.test suplente'],
  ['Eva,tel.912345678,eva.912345678@ria.test', 'Eva eva.912345678@ria.test'],
  ['Xico, xico@amigos,test, suplente', 'Xico xico@amigos.test suplente'],
  ['Rui; ; ; lesionado', 'Rui lesionado'],
  ['Ana; Nita; ; jogador; 1', 'Ana "Nita" jogador 1'],
  ['Nome; Nickname; Email; Estado\nAna; jogador; ; na liga', 'Ana "jogador" na liga'],
  ['Nome\tEstado\tDivisão\nAna\tjogador\tOuro', 'Ana jogador Ouro'],
  ['Nome\tTipo\tDivisão\nAna\tjogador\t1', 'Ana 1'],
  ['Email\tJogador\n\nJogador\tPontos\tJogos\nEva\t0\t0', 'Eva'],
  ['Nome\tEstado\n\nDivisão\tJogador\tPontos\n3\tEva\t9', 'Eva 3'],
  ['Nome; Nickname; Email; Estado; Divisão\nAna; ; ; na liga; Sócios', 'Ana na liga Sócios'],
  ['Divisão\tJogador\t1\t2\tTotal\n3\tAna Reis\t6\t2\t8', 'Ana Reis 3'],
  ['Licença;Nível;Clube;Jogador;Pontos\n7;3;Ria;Ana Reis;9', 'Ana Reis'],
  ['| Nome | Divisão |\n|---|---|\n| Ana | 1 |', 'Ana 1'],
  ['Bueno Ruiz; ; ; ; 1', 'Bueno Ruiz 1'],
  ['Eva Luz (sócia 2034)', 'Eva Luz'],
  ['Terças\tAna Reis', 'Ana Reis'],
  ['[12/01/2026, 10:42:15] Zita: Eu! 🎾', 'Zita'],
  ['[12/01/2026, 10:42:15] Zita: Também', 'Zita'],
  ['[12/01/2026, 10:42:15] Zita: Sim, contem comigo', 'Zita'],
  ['[12/01/2026, 10:42:15] Zita: Yo también', 'Zita'],
  ['[12/01/2026, 10:42:15] Zita: Me voy', 'Zita Me voy'],
  ['[12/01/2026, 10:42:15] Zita: Eu também não', 'Zita Eu também não'],
  ['[12/01/2026, 10:42:15] Zita: In:\nRui', 'Rui'],
])('reads the player in "%s"', (line, player) => expect(playersIn(line)).toEqual([player]));

it.each([
  ...['*3ª divisão* 🎾', '3.ª Divisão:', '3a division', '3rd Division', 'DIV. 3', '3ª Div. (8)', '3️⃣ Divisão 3'],
  ...['Divisão 3;;;', 'Divisão 3 (terças, 20h)', '3ª', 'Grupo C'],
  ...Object.values(listFormat).map((hint) => /“(Divis\S+ 1)”/.exec(hint)?.[1] ?? ''),
])('reads "%s" as a heading', (line) => expect(playersIn(`${line}\nRui`)).toEqual([expect.stringMatching(/^Rui \d$/)]));

it.each(['Jogador 12', 'Ana 2', 'Equipa Azul', 'Suplente Silva', 'Kwame', 'R2D2', 'João Reis e Paz'])(
  'reads "%s" in the first cell as a name',
  (name) => {
    const lines = [`${name};;;fora da liga`, `${name};;x@x.test`, `${name};Xuxa`, `${name};;;;1`];
    const header = 'Nome; Nickname; Email; Estado; Divisão';
    for (const text of [...lines, ...[...lines, `${name};`].map((line) => `${header}\n${line}`)])
      expect(readPasted(text).players.map((player) => player.name)).toEqual([name]);
  },
);

it.each([
  ['surnames first', 'PARDO GIL AINHOA\nLASA RUIZ BEÑAT\nSAEZ MORA ANDER'],
  ['divisions behind the names', 'Ana Reis 1\nRui Sá 1\nEva Luz 2'],
  ['a sentence', 'Olá, quero inscrever a Olívia Brandão na liga'],
  ['addresses in front of the names', 'ana.reis@x.test Ana Reis\nrsa@x.test Rui Sá'],
])('keeps earlier players while others are typed below: %s', (_, text) => {
  const players = playersIn(text);
  expect(players).not.toEqual([]);
  for (const typed of ['T', 'Tiago', 'Tiago Lopes', 'Tiago Lopes\nKwame Mensah'])
    expect(playersIn(`${text}\n${typed}`).slice(0, players.length)).toEqual(players);
});

it.each(['Suplicy', 'Diva', 'Jogador 1'])('reads "%s" as a player', (line) =>
  expect(playersIn(`${line}\nRui`)).toEqual([line, 'Rui']),
);

it.each([
  'Ana Reis;;ana0reis+padel@x.test',
  'Ana Reis ana0reis+padel@x.test',
  'Nome\tEmail\nAna Reis\tana0reis+padel@x.test',
])('keeps the address in "%s"', (text) => expect(playersIn(text)).toEqual(['Ana Reis ana0reis+padel@x.test']));
