import { aLeague } from '../core/data/leagues/league.fixture';
import { profileTexts } from '../i18n/profile.texts';
import { getSecurityErrorMessage, isEmailAddress, leagueAccountsOf, shortAccountId } from './profile.rules';

const texts = profileTexts['en-GB'];

describe('profile rules', () => {
  it('sort the selected league first, the others in natural order', () => {
    const leagues = ['Liga 10', 'liga 2', 'Álamo', 'Zona'].map((name) => aLeague({ id: name, name }));
    const accounts = leagueAccountsOf('ana', [...leagues, ...leagues], [], 'Zona');
    expect(accounts.map(({ leagueName }) => leagueName)).toEqual(['Zona', 'Álamo', 'liga 2', 'Liga 10']);
    expect(accounts.map(({ canSelect }) => canSelect)).toEqual([false, true, true, true]);
  });

  it.each([
    ['1234567890', '1234567890'],
    ['abcdefghijklmnopqrstuvwxyz12', 'abcdef…yz12'],
  ])('shorten the account id %s to %s', (id, expected) => {
    expect(shortAccountId(id)).toBe(expected);
  });

  it.each([
    [{ code: 'auth/invalid-credential' }, texts.securityWrongPassword],
    [{ code: 'auth/network-request-failed', message: 'auth/invalid-email' }, texts.securityNetworkError],
    [new Error('auth/requires-recent-login'), texts.securityRecentLoginRequired],
    [new Error('auth/missing-email'), texts.securitySaveError],
    [null, texts.securitySaveError],
  ])('explain why an account was not changed: %o', (failure, expected) => {
    expect(getSecurityErrorMessage(failure, texts)).toBe(expected);
  });

  it.each([
    ['ana@clube.test', true],
    ['ana@clube', false],
    ['ana reis@clube.test', false],
  ])('accept %s as an e-mail address: %s', (text, expected) => {
    expect(isEmailAddress(text)).toBe(expected);
  });
});
