import { getPasswordStrength } from './password-strength.rules';

describe('password strength', () => {
  it.each([
    ['', 0, 'empty', false],
    ['abcdefghijkl', 3, 'weak', false],
    ['Padel202', 4, 'medium', true],
    ['Padel202!', 5, 'strong', true],
    ['Padel 2026é!', 6, 'strong', true],
    ['Padel 20', 4, 'medium', true],
    ['padelpadel2026!', 5, 'strong', false],
  ])('of "%s" is %i, %s, acceptable: %s', (password, score, tone, acceptable) => {
    expect(getPasswordStrength(password)).toMatchObject({ score, tone, acceptable });
  });
});
