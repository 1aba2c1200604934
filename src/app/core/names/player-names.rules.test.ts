import { formerNamesAfter, playerFinder } from './player-names.rules';

describe('player names', () => {
  const players = [
    { displayName: 'Rui Santos', nickname: 'Rui', email: 'rui@clube.test' },
    { displayName: 'João  Sá', nickname: '@joca' },
    { displayName: 'Ana Reis Lopes', formerNames: ['Ana Reis'] },
    { displayName: 'Ана' },
    { displayName: 'Олена' },
    { displayName: 'Rui' },
  ];

  it.each([
    ['joao-sa', 'João  Sá'],
    [' JOCA ', 'João  Sá'],
    ['Ana Reis', 'Ana Reis Lopes'],
    ['RUI@clube.test', 'Rui Santos'],
    ['Rui', 'Rui'],
    ['Олена', 'Олена'],
    ['Marta', undefined],
    ['', undefined],
  ])('finds who is meant by "%s"', (name, displayName) => {
    expect(playerFinder(players)(name)?.displayName).toBe(displayName);
  });

  it('keeps each earlier name once', () => {
    const renamed = { displayName: 'Ana Lopes', formerNames: ['Ana Reis'] };
    expect(formerNamesAfter(renamed, 'Ana Lopes')).toEqual(['Ana Reis']);
    expect(formerNamesAfter(renamed, 'Ana Reis')).toEqual(['Ana Lopes']);
    expect(formerNamesAfter({ displayName: 'Ana' }, 'Ana Reis')).toEqual(['Ana']);
    expect(formerNamesAfter({ displayName: 'Ana' }, 'Ana')).toBeUndefined();
  });
});
