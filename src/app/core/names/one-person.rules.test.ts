import { mayBeOne } from './one-person.rules';

it.each([
  ['Ana Reis', 'ana sousa', true],
  ['Zé Silva', 'José Silva', true],
  ['Beatriz Lobo', 'Bea', true],
  ['Mano', 'Rui Lobo', true],
  ['Tomás Pinto', 'Maria Pinto', false],
  ['Tomás Pinto', '', true],
])('%s may play as %s: %s', (player, owner, expected) => expect(mayBeOne(player, owner)).toBe(expected));
