import { expect, it } from 'vitest';

import { callables } from '../functions/callables';
import { openWorld } from '../functions/calls.fixture';
import { originFor } from '../hosted/services';
import { appOrigin, nearOrigin } from './links';

it.each([
  ['a browser on this machine', 'http://localhost:4200', 'http://localhost:4200'],
  ['the Android app', 'https://localhost', appOrigin],
  ['the iPhone app', 'capacitor://localhost', appOrigin],
  ['another website', 'https://elsewhere.test', appOrigin],
  ['an unknown origin', undefined, appOrigin],
])('links to a reachable page after a call from %s', (_, page, near) => {
  expect(nearOrigin(page)).toBe(near);
  // In the hosted project, links always use the app's public address, not the caller's origin.
  expect(originFor(page)).toBe(appOrigin);
});

it('links to the app’s own origin in all mails, despite other URLs in calls and documents', () => {
  const { world, put } = openWorld();
  const elsewhere = 'https://localhost/auth/login';
  const call = (uid: string, name: string, data: object = {}) => {
    const caller = world.accounts.get(uid);
    const payload = { ...data, continueUrl: elsewhere, origin: elsewhere, invitationLink: elsewhere };
    callables.get(name)!({ world, caller, data: payload, origin: 'https://pages.test', from: '' });
  };
  put('clubInvites/i', {
    clubId: 'clube-marlume',
    email: 'eva@clube.test',
    status: 'pending',
    expiresAt: '2999-01-01T00:00:00.000Z',
    invitationLink: elsewhere,
  });
  call('nuno', 'requestClubJoin', { clubId: 'clube-selvane' });
  call('sofia', 'resolveClubJoinRequest', { requestId: 'clube-selvane__nuno', decision: 'rejected' });
  call('olga', 'sendClubInviteEmail', { inviteId: 'i' });
  call('', 'sendBrandedPasswordResetEmail', { email: 'ana@clube.test' });
  call('ana', 'sendBrandedVerificationEmail');
  expect(world.mails.map(({ kind, link }) => [kind, new URL(link).origin])).toEqual(
    ['clubJoinRequest', 'clubJoinRejected', 'clubInvite', 'resetPassword', 'verifyEmail'].map((kind) => [
      kind,
      'https://pages.test',
    ]),
  );
});
