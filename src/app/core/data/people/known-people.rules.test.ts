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
  ['does not match a parent with the card of a child who uses their account', 'Paula Paz', undefined],
  ['matches that child', 'Tó Paz', 'to'],
  ['matches a renamed person by the earlier name', 'Rita Sosa', 'rita'],
  ['does not match the name of another person who had the card before', 'Rui Lobo', undefined],
  ['ignores a dash in a pasted name', 'João Silva', 'joao'],
  ['ignores an emoji in a pasted name', 'Zita Vale', 'zita'],
])('%s', (_, displayName, id) => {
  const people = knownPeople({ cards: [child, renamed, ...pasted], accounts });
  expect(peopleMeant([{ displayName }], people)[0]?.person?.id).toBe(id);
});
