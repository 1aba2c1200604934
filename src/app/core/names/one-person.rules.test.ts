import { holderAmong, mayBeOne } from './one-person.rules';

it.each([
  ['Ana Reis', 'ana sousa', '', true],
  ['Zé Silva', 'José Silva', '', true],
  ['Beatriz Lobo', 'Bea', '', true],
  ['Bia', 'Beatriz Lobo', '', true],
  ['Francisco Melo', 'Xico', '', true],
  ['Lobo', 'Rui Lobo', '', true],
  ['Mano', 'Rui Lobo', 'Mano', true],
  ['Pedrinho', 'Pedro Alves', '', true],
  ['João Lima', 'Joãozinho', '', true],
  ['Rita Pinto', 'Rui Pinto', '', false],
  ['Tomás Pinto', 'Maria Pinto', '', false],
  ['Tomás', 'Maria Pinto', 'Mimi', false],
  ['Tomás Pinto', '', '', true],
])(
  'card "%s" may belong to the holder of the account "%s" with nickname "%s": %s',
  (player, name, nickname, expected) => expect(mayBeOne(player, { name, nickname })).toBe(expected),
);

it('finds the father and not the son who is called by the short name', () => {
  const cards = ['Pedrinho Alves', 'Pedro Alves'];
  expect(holderAmong(cards, (name) => name, { name: 'Pedro Alves' })).toBe('Pedro Alves');
});
