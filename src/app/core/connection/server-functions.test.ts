import { signInWithEmailAndPassword, signOut } from 'firebase/auth';

import { hook, mailedLink } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { preferredLanguageKey } from '../language/preferred-language';
import { safeLocalStorage } from '../tools/storage';
import { requireAuth } from './accounts';
import { callServerFunction, type AnswerOf } from './server-functions';

openWorld();
const auth = requireAuth();

/** `npm run types` fails if one of these mistakes compiles. They are never called. */
export const mistakes = {
  // @ts-expect-error No function has this name.
  name: () => callServerFunction('listJoinableClub'),
  // @ts-expect-error The function needs the id of a club.
  noPayload: () => callServerFunction('listClubJoinRequests'),
  // @ts-expect-error The field is called `clubId`.
  argument: () => callServerFunction('listClubJoinRequests', { club: 'clube-marlume' }),
  // @ts-expect-error The field is called `requests`.
  answer: (answer: AnswerOf<'listClubJoinRequests'>) => answer.request,
};

describe('server functions', () => {
  beforeAll(async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    await signInWithEmailAndPassword(auth, 'ana@clube.test', 'Padel2026');
  });

  it("return their data, or refuse in the user's language", async () => {
    const clubs = await callServerFunction('listJoinableClubs');
    expect(clubs).toMatchObject({ clubs: [{ id: 'clube-selvane', action: 'request_join' }] });
    const refused = { code: 'functions/failed-precondition' };
    for (const [language, message] of [
      ['pt-PT', 'Já pertences a este clube.'],
      ['en-GB', 'You already belong to this club.'],
      ['es-ES', 'Ya perteneces a este club.'],
    ] as const) {
      safeLocalStorage.write(preferredLanguageKey, language);
      const request = callServerFunction('requestClubJoin', { clubId: 'clube-marlume' });
      await expect(request).rejects.toMatchObject({ ...refused, message });
    }
  });

  it('send a password reset without revealing which addresses have an account', async () => {
    await signOut(auth);
    const ask = (email: string, continueUrl = `${location.origin}/auth/login`) =>
      callServerFunction('sendBrandedPasswordResetEmail', { email, continueUrl });
    expect(await ask('bruno@clube.test')).toEqual(await ask('ninguem@clube.test'));
    expect((await mailedLink('bruno@clube.test')).origin).toBe(location.origin);
    await expect(mailedLink('ninguem@clube.test')).rejects.toThrow('No mail');

    // Mails of the app never contain links to other sites.
    await ask('carla@clube.test', 'https://elsewhere.test/auth/login');
    expect((await mailedLink('carla@clube.test')).origin).toBe(location.origin);

    // Neither does a limit: strangers could otherwise use up a member's mails.
    for (let count = 1; count < 7; count++)
      expect(await ask('bruno@clube.test')).toEqual(await ask('ninguem@clube.test'));
  });
});
