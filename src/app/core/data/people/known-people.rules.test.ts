import { expect, it } from 'vitest';

import { peopleMeant } from '../../names/people-meant.rules';
import { aClubPlayer } from './club-player.fixture';
import { knownPeople } from './known-people.rules';

const accounts = [{ id: 'paula', name: 'Paula Paz', nickname: 'Paulinha', email: 'paula@cais.test' }];
const child = aClubPlayer({ id: 'to', displayName: 'Tó Paz', userId: 'paula', email: 'paula@cais.test' });
const pasted = [
  aClubPlayer({ id: 'joao', displayName: 'João Silva -' }),
  aClubPlayer({ id: 'zita', displayName: 'Zita 🎾 Vale' }),
];
const renamed = aClubPlayer({ id: 'rita', displayName: 'Rita Sousa', formerNames: ['Rui Lobo', 'Rita Sosa'] });

it.each([
  ['a parent is not the child who plays with their account', 'Paula Paz', undefined],
  ['the child is', 'Tó Paz', 'to'],
  ['who was renamed is known by the earlier name', 'Rita Sosa', 'rita'],
  ['but not by that of somebody else who was on the card', 'Rui Lobo', undefined],
  ['who was pasted with a dash is known without it', 'João Silva', 'joao'],
  ['and with a picture', 'Zita Vale', 'zita'],
])('%s', (_, displayName, id) => {
  const people = knownPeople({ cards: [child, renamed, ...pasted], accounts });
  expect(peopleMeant([{ displayName }], people)[0]?.person?.id).toBe(id);
});
