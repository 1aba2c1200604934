import { convertToParamMap } from '@angular/router';

import { authTexts } from '../auth.texts';
import { getAuthErrorMessage, getSafeReturnUrl, readLoginQuery, resolvePostLoginTarget } from './login.rules';

const texts = authTexts['en-GB'];

describe('sign-in rules', () => {
  it.each([
    [new Error('Firebase: Error (auth/invalid-credential).'), texts.invalidCredentials],
    [new Error('auth/email-already-in-use after a network problem'), texts.accountExists],
    [new Error('PERMISSION-DENIED'), texts.permissionError],
    [new Error('A network request failed'), texts.networkError],
    [new Error('Something else'), 'Something else'],
    [new Error(''), 'fallback'],
    ['no error object', 'fallback'],
  ])('say of %s: %s', (failure, expected) => {
    expect(getAuthErrorMessage(failure, texts, 'fallback')).toBe(expected);
  });

  it.each([
    [' /support/1/abc ', '/support/1/abc'],
    ['/app/home', ''],
    ['//elsewhere.example/support/', ''],
    ['https://elsewhere.example/support/', ''],
    [null, ''],
  ])('let only a support link take over the road: %s', (returnUrl, expected) => {
    expect(getSafeReturnUrl(returnUrl)).toBe(expected);
  });

  it('take an empty invitation for none, whatever else the address says', () => {
    expect(readLoginQuery(convertToParamMap({ invite: '', token: 'old' })).inviteToken).toBe('');
    expect(readLoginQuery(convertToParamMap({ token: 'old' })).inviteToken).toBe('old');
  });

  it.each([
    [true, true, true, '/app/home'],
    [false, true, true, '/app/admin'],
    [false, false, true, '/app/home'],
    [false, false, false, '/select-league?discover=1'],
  ])(
    'lead on: league %s, onboarding %s, club %s',
    (hasSelectedLeague, canStartClubOnboarding, hasAccessibleClub, to) => {
      expect(resolvePostLoginTarget({ hasSelectedLeague, canStartClubOnboarding, hasAccessibleClub })).toBe(to);
    },
  );
});
