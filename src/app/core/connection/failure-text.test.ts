import { FirebaseError } from 'firebase/app';

import { CodedError, newReleaseCode } from './failure.rules';
import { failureText } from './failure-text';
import { failureTexts } from './failure.texts';
import { inviteRefusals } from '../joining/invite-refusals.texts';
import { withPatience } from './patience';
import { Refusal } from './refusal';

const texts = failureTexts['en-GB'];
const sdk = (code: string, message: string) => new FirebaseError(code, message);

describe('texts for failures', () => {
  it.each<[string, unknown, string]>([
    [
      'a refusal of a server function',
      sdk('functions/failed-precondition', 'Já pertences a este clube.'),
      'Já pertences a este clube.',
    ],
    ['a refusal of the app', new Refusal(inviteRefusals, 'expired'), 'This invitation has expired.'],
    ['an error of the app with its own text', new Error('The court is taken.'), 'The court is taken.'],
    ['a server function that fails without a reason', sdk('functions/internal', 'internal'), texts.busy],
    [
      'a request after the user signed out',
      sdk('permission-denied', 'Missing or insufficient permissions.'),
      texts.session,
    ],
    [
      'a document that cannot be read offline',
      sdk('unavailable', 'Failed to get document because the client is offline.'),
      texts.connection,
    ],
    [
      'an account that cannot be read offline',
      sdk('auth/network-request-failed', 'Firebase: Error (auth/network-request-failed).'),
      texts.connection,
    ],
    [
      'an upload that takes too long',
      sdk('storage/retry-limit-exceeded', 'Max retry time for operation exceeded'),
      texts.late,
    ],
    [
      'a script that does not load',
      new TypeError('Failed to fetch dynamically imported module: http://a/chunk.js'),
      texts.download,
    ],
    ['a script that a new release removed', new CodedError(newReleaseCode), texts.release],
    ['a script that does not load in Safari', new TypeError('Importing a module script failed.'), texts.download],
    ['an expired session', sdk('auth/user-token-expired', 'Firebase: Error (auth/user-token-expired).'), texts.session],
    ['an error code in the message', new Error('auth/requires-recent-login'), texts.session],
    ['a conflict with another write', sdk('aborted', 'the stored version does not match'), texts.changed],
    ['a bug in the app', new TypeError("Cannot read properties of undefined (reading 'id')"), 'Not saved.'],
    ['an unknown reason', undefined, 'Not saved.'],
  ])('explains %s', (_what, failure, said) => {
    expect(failureText(failure, 'Not saved.', 'en-GB')).toBe(said);
  });

  it('fails after a timeout if the backend never answers', async () => {
    await expect(withPatience(new Promise(() => undefined), 5)).rejects.toEqual(new CodedError('deadline-exceeded'));
    expect(await withPatience(Promise.resolve('stored'), 5)).toBe('stored');
  });
});
