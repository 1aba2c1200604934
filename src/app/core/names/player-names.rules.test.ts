import { formerNamesAfter } from './player-names.rules';

describe('player names', () => {
  it('keeps each earlier name once', () => {
    const renamed = { displayName: 'Ana Lopes', formerNames: ['Ana Reis'] };
    expect(formerNamesAfter(renamed, 'Ana Lopes')).toEqual(['Ana Reis']);
    expect(formerNamesAfter(renamed, 'Ana Reis')).toEqual(['Ana Lopes']);
    expect(formerNamesAfter({ displayName: 'Ana' }, 'Ana Reis')).toEqual(['Ana']);
    expect(formerNamesAfter({ displayName: 'Ana' }, 'Ana')).toBeUndefined();
  });
});
