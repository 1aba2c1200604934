import { buildUserDisplayNameFromEmail } from '../data/people/user-profile.record';
import { profileOfAccount } from './user-profile.rules';

it.each([
  ['joao.silva@clube.test', 'Joao Silva'],
  ['tovalo@clube.test', 'User'],
  ['Sistema@clube.test', 'User'],
])('derives the name of %s from the address: %s', (email, name) => {
  expect(buildUserDisplayNameFromEmail(email)).toBe(name);
});

it('replaces a name that is reserved for the app', () => {
  const account = { uid: 'u', email: 'rui.paz@clube.test', displayName: 'Tovalo ', photoURL: null };
  const profile = profileOfAccount(account, null, '', 'pt-PT');
  expect(profile.name).toBe('Rui Paz');
  // The device may have stored the refused profile.
  expect(profileOfAccount(account, { ...profile, name: 'tovalo' }, '', 'pt-PT').name).toBe('Rui Paz');
});
