import { expect, it } from 'vitest';

import { peopleMeant } from './people-meant.rules';

const club = [
  { displayName: 'João Silva', nickname: 'Joca', email: 'casa@x.test' },
  { displayName: 'João Silva Filho', email: 'Casa@x.test' },
  { displayName: 'Ana Reis', email: 'ana@x.test' },
  { displayName: 'Rui Sá' },
  { displayName: 'Rui Sá' },
  { displayName: 'Eva Luz', nickname: 'Vi', email: 'eva@x.test' },
  { displayName: 'Eva Luz', email: 'eva@x.test' },
];

it.each([
  ['João Silva;;casa@x.test', [0]],
  ['João Silva Filho;;casa@x.test João S.;;casa@x.test', [1, 0]],
  ['João Silva;Jó;casa@x.test', [undefined]],
  ['João Silva;;outra@x.test', [undefined]],
  ['Ana R.;;ANA@x.test Ana R.;;ana@x.test', [2, undefined]],
  ['Ana Reis Filha;;ana@x.test Nuno Reis;;ana@x.test', [undefined, undefined]],
  ['rui sa;; Rui Sá;; Rui Sá;;', [3, 4, undefined]],
  ['Eva Luz;;eva@x.test Eva Luz;@vi;eva@x.test', [6, 5]],
  ['Rui;; Ana Reis;;', [undefined, undefined]],
])('"%s" means %j', (text, meant) => {
  const lines = [...text.matchAll(/\s*([^;]+);([^;]*);(\S*)/g)].map(([, displayName = '', nickname, email]) => ({
    displayName,
    nickname,
    email,
  }));
  expect(peopleMeant(lines, club).map((person) => person && club.indexOf(person))).toEqual(meant);
});
