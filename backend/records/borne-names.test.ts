import { expect, it } from 'vitest';

import { rulesText } from '../rules/rules-file';
import { openWorld } from '../functions/calls.fixture';
import { lookAlikes, nameAsRead } from './name-as-read';

const clubId = 'clube-marlume';
const bearers = (open: ReturnType<typeof openWorld>, name: string) => open.fields(`borneNames/${nameAsRead(name)}`)?.of;

it.each([
  ['OLGA  dias', 'Olga Dias'],
  ['Ólga Días', 'Olga Dias'],
  ['O\u0301lga Di\u0301as', 'Olga Dias'],
  ['Оlgа Dіаs', 'Olga Dias'],
  ['OIga D1as', 'Olga Dias'],
  ['Ｏｌｇａ Ⓓⓘⓐⓢ', 'Olga Dias'],
  ['𝓞𝓵𝓰𝓪 𝐃𝐢𝐚𝐬', 'Olga Dias'],
  ['Օlցa Ꭰiaꜱ', 'Olga Dias'],
  ['Olga\u200b\u3164Dias', 'Olga Dias'],
])('%s reads like %s', (name, known) => expect(nameAsRead(name)).toBe(nameAsRead(known)));

it('tells apart who is called otherwise', () => {
  const names = [
    'Ana Reis',
    'Ana Rosa',
    'Ana R.',
    'Jogador 1',
    'Jogador 10',
    'Дмитрий',
    'Հայկ',
    '李',
    'Zoë Łuk',
    'Zoe Luís',
  ];
  expect(new Set(names.map(nameAsRead)).size).toBe(names.length);
});

it('folds every letter that is one of ours in another dress, and the access rules fold the same', () => {
  const rules = rulesText('firestore.rules');
  for (const [letters, letter] of lookAlikes) expect(rules).toContain(`.replace('[${letters}]', '${letter}')`);
  const missed: string[] = [];
  for (let code = 0x80; code < 0x20000; code += 1) {
    if (code >= 0xd800 && code < 0xe000) continue;
    const dressed = String.fromCodePoint(code);
    const plain = dressed.normalize('NFKD').replace(/\p{M}/gu, '');
    if (/^[a-z]$/i.test(plain) && nameAsRead(dressed) !== nameAsRead(plain)) missed.push(dressed);
  }
  expect(missed).toEqual([]);
});

it('follows people through their clubs, their names and their cards', () => {
  const open = openWorld();
  const { put } = open;
  expect(bearers(open, 'Olga Dias')).toEqual({ olga: [clubId] });
  put('users/ana', { name: 'Ana Sol' });
  // What the club calls her stays hers.
  expect(bearers(open, 'Ana Reis')).toEqual({ ana: [clubId] });
  expect(bearers(open, 'Ana Sol')).toEqual({ ana: [clubId] });
  put(`clubPlayers/${clubId}__player__ana`, { displayName: 'Ana Sol' });
  expect(bearers(open, 'Ana Reis')).toBeUndefined();
});

it('keeps the name on a card without an account for whoever will have it', () => {
  const open = openWorld();
  const card = (userId: string) =>
    open.put('clubPlayers/c', {
      clubId,
      displayName: 'Tiago Reis',
      userId,
      accountStatus: userId ? 'active' : 'local',
    });
  card('');
  expect(bearers(open, 'Tiago Reis')).toEqual({ c: [clubId] });
  card('nuno');
  expect(bearers(open, 'Tiago Reis')).toEqual({ nuno: [clubId] });
  open.world.serve((draft) => draft.remove('clubPlayers/c'));
  expect(bearers(open, 'Tiago Reis')).toBeUndefined();
});

it('calls whoever comes in under the name of somebody there as the club does', () => {
  const comesIn = (displayName: string) => {
    const open = openWorld();
    open.put('users/nuno', { name: 'Olga Dias' });
    open.put('clubPlayers/c', { clubId, displayName, userId: 'nuno', accountStatus: 'active' });
    return open.fields('users/nuno').name;
  };
  expect(comesIn('Nuno Lima')).toBe('Nuno Lima');
  // The club may have namesakes.
  expect(comesIn('Olga Dias')).toBe('Olga Dias');
});
