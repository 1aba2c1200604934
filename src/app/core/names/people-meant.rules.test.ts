import { expect, it } from 'vitest';

import { peopleMeant, somebodyNew } from './people-meant.rules';
import { emailKey, foldName, personNameKey } from './text-keys';

const club = [
  { displayName: 'João Silva', nickname: 'Joca', email: 'casa@x.test' },
  { displayName: 'João Silva Filho', email: 'Casa@x.test' },
  { displayName: 'Ana Reis', email: 'ana@x.test' },
  { displayName: 'Rui Sá' },
  { displayName: 'Rui Sá' },
  { displayName: 'Eva Luz', nickname: 'Vi', email: 'eva@x.test' },
  { displayName: 'Eva Luz', email: 'eva@x.test' },
  { displayName: "Conor O'Neill" },
  { displayName: 'Iker Gómez-Pérez' },
].map(({ displayName, nickname = '', email = '' }, index) => ({
  id: `${index}`,
  names: [personNameKey(displayName)],
  nicknames: nickname ? [foldName(nickname)] : [],
  emails: email ? [emailKey(email)] : [],
  hasAccount: false,
}));
const linesOf = (text: string) =>
  [...text.matchAll(/\s*([^;]+);([^;]*);(\S*)/g)].map(([, displayName = '', nickname, email]) => ({
    displayName,
    nickname,
    email,
  }));

it.each([
  ['João Silva;;casa@x.test', '0'],
  ['João Silva Filho;;casa@x.test João S.;;casa@x.test', '1 0'],
  ['João S.;;casa@x.test', 'ask'],
  ['João Silva;Jó;casa@x.test', 'ask'],
  ['João Silva;;outra@x.test', 'new'],
  ['Ana R.;;ANA@x.test Ana R.;;ana@x.test', '2 ask'],
  ['Ana Reis Filha;;ana@x.test Nuno Reis;;ana@x.test', 'ask new'],
  ['Joca Silva;; Joca J.;;', 'ask new'],
  ['rui sa;; Rui Sá;; Rui Sá;;', '3 4 ask'],
  ['Eva Luz;;eva@x.test Eva Luz;@vi;eva@x.test', '6 5'],
  ['Eva Luz;;', 'ask'],
  ['Rui;; Ana Reis;;', 'ask 2'],
  ['Conor O’Neill;; Conor ONeill;; Iker Gomez Perez;;', '7 ask 8'],
  // A space may make them two people, so the user has to say.
  ['Conor O Neill;;', 'ask'],
  ["Conor O'Neill;; Conor O Neill;;", '7 ask'],
  ['Gil Sant Ana;; Gil Sant’Ana;;', 'new ask'],
  ['Gil Paz;; gil  paz;; Gil Paz;;gil@x.test', 'new ask ask'],
  ['Gil Paz;Filho;casa@x.test Gil Paz;Pai;casa@x.test', 'new new'],
])('"%s" means %s', (text, expected) => {
  const meant = peopleMeant(linesOf(text), club);
  expect(meant.map(({ isOpen, person }) => (isOpen ? 'ask' : (person?.id ?? 'new'))).join(' ')).toBe(expected);
});

it("follows the user's choice, and offers the other candidates", () => {
  const lines = linesOf('Eva Luz;; Eva Luz;; Vi;; Ana Reis;;nova@x.test');
  const [first, second, third, fourth] = peopleMeant(lines, club);
  expect([first, second, third, fourth].map((one) => one?.among.map(({ id }) => id).join())).toEqual([
    '5,6',
    '5,6',
    '5',
    '2',
  ]);
  const chosen = new Map([
    [second!.key, '5'],
    [fourth!.key, '2'],
  ]);
  expect(peopleMeant(lines, club, chosen).map(({ person }) => person?.id)).toEqual(['6', '5', undefined, '2']);
  const isNew = new Map([[first!.key, somebodyNew]]);
  expect(peopleMeant(lines, club, isNew)[0]).toMatchObject({ person: undefined, isOpen: false });
});
