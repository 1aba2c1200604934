import { buildUserDisplayNameFromEmail } from '../data/people/user-profile.record';
import { profileOfAccount } from './user-profile.rules';

it.each([
  ['joao.silva@clube.test', 'Joao Silva'],
  ['tovalo@clube.test', 'User'],
  ['Sistema@clube.test', 'User'],
])('calls whoever has only an address, %s, %s', (email, name) => {
  expect(buildUserDisplayNameFromEmail(email)).toBe(name);
});

it('frees an account that took a name of the app', () => {
  const account = { uid: 'u', email: 'rui.paz@clube.test', displayName: 'Tovalo ', photoURL: null };
  const profile = profileOfAccount(account, null, '', 'pt-PT');
  expect(profile.name).toBe('Rui Paz');
  // The device may have kept the profile that was refused.
  expect(profileOfAccount(account, { ...profile, name: 'tovalo' }, '', 'pt-PT').name).toBe('Rui Paz');
});
