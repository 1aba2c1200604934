import { isVerificationRequiredForNewAccount } from './email-verification.rules';

describe('email verification', () => {
  it.each([
    ['a verified account', true, '2026-12-01T00:00:00Z', true, false],
    ['an account older than the rule', false, '2026-08-03T16:14:59.999Z', undefined, false],
    ['an account as old as the rule', false, 'Mon, 03 Aug 2026 16:15:00 GMT', undefined, true],
    ['an account of unknown age', false, undefined, undefined, true],
    ['an old account with an explicit requirement', false, '2020-01-01T00:00:00Z', true, true],
    ['a new account with an explicit exemption', false, '2026-12-01T00:00:00Z', false, false],
  ])('is required or not for %s', (_what, emailVerified, creationTime, explicit, expected) => {
    const user = { emailVerified, metadata: { creationTime } };
    expect(isVerificationRequiredForNewAccount(user, explicit)).toBe(expected);
  });
});
