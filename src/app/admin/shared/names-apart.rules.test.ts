import { expect, it } from 'vitest';

import { namesApart } from './names-apart.rules';

it('tells namesakes apart by the first sign that only one of them has', () => {
  const people = [
    { displayName: 'João Silva', nickname: 'Joca', email: 'a@x.test', where: 'Divisão 1' },
    { displayName: 'joao  silva', nickname: '', email: 'b@x.test', where: 'Divisão 1' },
    { displayName: 'João Silva', email: 'a@x.test', where: 'Divisão 2' },
    { displayName: 'João Silva', email: 'a@x.test', where: 'Divisão 1' },
    { displayName: 'Ana Reis', nickname: 'Nita', where: 'Divisão 1' },
  ];
  const called = namesApart(
    people,
    ({ nickname }) => nickname,
    ({ email }) => email,
    ({ where }) => where,
  );
  expect(called).toEqual([
    'João Silva (Joca)',
    'joao  silva (b@x.test)',
    'João Silva (Divisão 2)',
    'João Silva (a@x.test, Divisão 1)',
    'Ana Reis',
  ]);
});
