import { convertToParamMap } from '@angular/router';

import { authTexts } from '../auth.texts';
import { getAuthErrorMessage, getSafeReturnUrl, readLoginQuery, resolvePostLoginTarget } from './login.rules';

const texts = authTexts['en-GB'];

const coded = (code: string, message: string, reason?: string) =>
  Object.assign(new Error(message), { code, details: { reason } });

describe('sign-in rules', () => {
  it.each([
    [coded('auth/invalid-credential', 'Firebase: Error (auth/invalid-credential).'), texts.invalidCredentials],
    [coded('auth/network-request-failed', 'Firebase: Error (auth/network-request-failed).'), texts.networkError],
    [coded('permission-denied', 'Missing or insufficient permissions.'), texts.permissionError],
    [coded('functions/resource-exhausted', 'Demasiados pedidos.', 'tooManyMails'), texts.tooManyAttempts],
    [
      coded('functions/permission-denied', 'This network of clubs is closed.', 'noRight'),
      'This network of clubs is closed.',
    ],
    [new Error('Something else'), 'Something else'],
    [new Error(''), 'fallback'],
    ['no error object', 'fallback'],
  ])('explain %s as: %s', (failure, expected) => {
    expect(getAuthErrorMessage(failure, texts, 'fallback')).toBe(expected);
  });

  it.each([
    [' /support/1/abc ', '/support/1/abc'],
    ['/app/home', ''],
    ['//elsewhere.example/support/', ''],
    ['https://elsewhere.example/support/', ''],
    [null, ''],
  ])('accept only a support link as return URL: %s', (returnUrl, expected) => {
    expect(getSafeReturnUrl(returnUrl)).toBe(expected);
  });

  it('ignore an empty invitation parameter', () => {
    expect(readLoginQuery(convertToParamMap({ invite: '', token: 'old' })).inviteToken).toBe('');
    expect(readLoginQuery(convertToParamMap({ token: 'old' })).inviteToken).toBe('old');
  });

  it.each([
    [true, true, true, '/app/home'],
    [false, true, true, '/app/admin'],
    [false, false, true, '/app/home'],
    [false, false, false, '/select-league?discover=1'],
  ])(
    'choose the first page: league %s, onboarding %s, club %s',
    (hasSelectedLeague, canStartClubOnboarding, hasAccessibleClub, to) => {
      expect(resolvePostLoginTarget({ hasSelectedLeague, canStartClubOnboarding, hasAccessibleClub })).toBe(to);
    },
  );
});
