import { expect, it } from 'vitest';

import { listFormat } from './list-format.texts';
import { readPasted } from './pasted-lines.rules';

/** The players in a text, such as 'Ana Reis "Nita" ana@x.test suplente 2'. */
const playersIn = (text: string) =>
  readPasted(text).players.map(({ fields: { name, nickname, email, status, division }, above }) =>
    [name, nickname && `"${nickname}"`, email, status ?? above.status, division || above.division]
      .filter(Boolean)
      .join(' '),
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
    ['Liga Interna 2026', 'Telemóvel', 'Pontos', 'Total geral'],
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
    ['2 jogadores', '1 jogador'],
  ],
  [
    'groups with names',
    '*Ouro* 🥇\nAna Reis\nRui Sá\nGrupo Prata:\nEva Luz',
    ['Ana Reis Ouro', 'Rui Sá Ouro', 'Eva Luz Prata'],
    [],
  ],
  ['names in another alphabet', 'Divisão 1: Анна Коваль, Олег Бондар', ['Анна Коваль 1', 'Олег Бондар 1'], []],
  [
    'a messenger’s list',
    '*Divisão 1* 🎾\n1️⃣ Ana Reis ✅\n2️⃣ Rui Sá 912 345 678\n3️⃣\n4º\n\n*Suplentes (1):*\n1. \u2068Eva\u2069',
    ['Ana Reis 1', 'Rui Sá 1', 'Eva suplentes'],
    [],
  ],
])('reads %s', (_, text, players, ignored) => {
  expect(playersIn(text)).toEqual(players);
  expect(readPasted(text).ignored).toEqual(ignored);
});

it.each([
  ['Ben Hill; ben@ria.test;', 'Ben Hill ben@ria.test'],
  ['Ben Hill\tben@ria.test\t2', 'Ben Hill ben@ria.test 2'],
  ['Ben Hill, ben@ria.test, na liga, Divisão 2', 'Ben Hill ben@ria.test na liga Divisão 2'],
  ['ben@ria.test, Ben Hill', 'Ben Hill ben@ria.test'],
  ['Gil\tBeatriz\tbea@ria.test', 'Gil; Beatriz bea@ria.test'],
  ['5- Ben Hill 🇬🇧 <ben@ria.test>', 'Ben Hill ben@ria.test'],
  ['Ben Hill; Benny; 2', 'Ben Hill "Benny" 2'],
  ['Ben Hill; 2; ; ; 1', 'Ben Hill "2" 1'],
  ['6. ben@ria.test', 'ben@ria.test'],
  ['Ana-Rita Sá; -; -; ; 1', 'Ana-Rita Sá 1'],
  ['10\tAna Reis\tana@ria.test', 'Ana Reis ana@ria.test'],
  ['*3.ª Zita 🎾 Vale*', 'Zita Vale'],
  ['João Silva (pai): +351 914 567 890', 'João Silva (pai)'],
  ['1. +351\u00a0933 - 222 - 111 Eva', 'Eva'],
  ['Zé Mota (933-222-111) ze@ria.test', 'Zé Mota ze@ria.test'],
  ['Rui; (+34) 612345678; rui@ria.test; suplente', 'Rui rui@ria.test suplente'],
  ['Eva,tel.912345678,eva.912345678@ria.test', 'Eva eva.912345678@ria.test'],
  ['Xico, xico@amigos,test, suplente', 'Xico xico@amigos,test suplente'],
  ['Rui; ; ; lesionado', 'Rui lesionado'],
  ['Ana; Nita; ; jogador; 1', 'Ana "Nita" jogador 1'],
  ['Ana; ; ana@ria.test; jogador; Divisão 1', 'Ana ana@ria.test jogador Divisão 1'],
  ['Nome; Nickname; Email; Estado\nAna; jogador; ; na liga', 'Ana "jogador" na liga'],
  ['Nome\tEstado\tDivisão\nAna\tjogador\tOuro', 'Ana jogador Ouro'],
  ['Ana Reis\t\t\tjogador\t1', 'Ana Reis 1'],
  ['Nome\tTipo\tDivisão\nAna\tjogador\t1', 'Ana 1'],
  ['Email\tJogador\n\nJogador\tPontos\tJogos\nEva\t0\t0', 'Eva'],
  ['Nome\tEstado\tEmail\n\nNº\tJogador\tEmail\n1\tEva\teva@ria.test', 'Eva eva@ria.test'],
  ['Nome\tEstado\n\nDivisão\tJogador\tPontos\n3\tEva\t9', 'Eva 3'],
  ['Nome; Nickname; Email; Estado; Divisão\nAna; ; ; na liga; Sócios', 'Ana na liga Sócios'],
  ['Divisão\tJogador\t1\t2\tTotal\n3\tAna Reis\t6\t2\t8', 'Ana Reis 3'],
  ['Nome\tEmail\tEstado\nAna\tana@ria.test\tJogador', 'Ana ana@ria.test Jogador'],
  ['Licença;Nível;Clube;Jogador;Pontos\n7;3;Ria;Ana Reis;9', 'Ana Reis'],
  ['Bueno Ruiz; ; ; ; 1', 'Bueno Ruiz 1'],
  ['Eva Luz (sócia 2034)', 'Eva Luz (sócia 2034)'],
  ['Terças\tAna Reis', 'Terças; Ana Reis'],
  ['[12/01/2026, 10:42:15] Zita: Eu não posso', 'Zita: Eu não posso'],
  ['[12/01/2026, 10:42:15] Zita: Eu! 🎾', 'Zita'],
  ['[12/01/2026, 10:42:15] Zita: Também', 'Zita'],
  ['[12/01/2026, 10:42:15] Zita: Eu também!', 'Zita'],
  ['[12/01/2026, 10:42:15] Zita: Sim, contem comigo', 'Zita'],
  ['[12/01/2026, 10:42:15] Zita: Yo también', 'Zita'],
  ['[12/01/2026, 10:42:15] Zita: Me voy', 'Zita: Me voy'],
  ['[12/01/2026, 10:42:15] Zita: Eu também não', 'Zita: Eu também não'],
  ['[12/01/2026, 10:42:15] Zita: In', 'Zita'],
  ['[12/01/2026, 10:42:15] Zita: Sim:', 'Zita'],
  ['[12/01/2026, 10:42:15] Zita: In:\nRui', 'Rui'],
  ['[12/01/2026, 10:42:15] Zita: no puedo', 'Zita: no puedo'],
  ['[12/01/2026, 10:42:15] Zita: No Nunes', 'No Nunes'],
])('reads the player in "%s"', (line, player) => expect(playersIn(line)).toEqual([player]));

it.each([
  ...['*3ª divisão* 🎾', '3.ª Divisão:', '3a division', '3rd Division', 'DIV. 3', '3ª Div. (8)', '3️⃣ Divisão 3'],
  ...['Divisão 3;;;', 'Divisão 3 (terças, 20h)', '3ª', 'Grupo C'],
  ...Object.values(listFormat).map((hint) => /“(Divis\S+ 1)”/.exec(hint)?.[1] ?? ''),
])('reads "%s" as a heading', (line) => expect(playersIn(`${line}\nRui`)).toEqual([expect.stringMatching(/^Rui \d$/)]));

it.each(['Suplicy', 'Prata', 'Div Costa', 'Diva 3', 'Diva', 'Jogador 1', 'Ana na liga'])(
  'reads "%s" as a player',
  (line) => expect(playersIn(`${line}\nRui`)).toEqual([line, 'Rui']),
);
