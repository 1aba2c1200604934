import { FirebaseError } from 'firebase/app';

import { CodedError, newReleaseCode } from './failure.rules';
import { failureText } from './failure-text';
import { failureTexts } from './failure.texts';
import { inviteRefusals } from '../joining/invite-refusals.texts';
import { withPatience } from './patience';
import { Refusal } from './refusal';

const texts = failureTexts['en-GB'];
const sdk = (code: string, message: string) => new FirebaseError(code, message);

describe('what people read when something fails', () => {
  it.each<[string, unknown, string]>([
    [
      'a function refuses',
      sdk('functions/failed-precondition', 'Já pertences a este clube.'),
      'Já pertences a este clube.',
    ],
    ['this app refuses', new Refusal(inviteRefusals, 'expired'), 'This invitation has expired.'],
    ['this app refuses by a table of its own', new Error('Somebody was faster.'), 'Somebody was faster.'],
    ['a function fails without a word', sdk('functions/internal', 'internal'), texts.busy],
    ['nobody is signed in any more', sdk('permission-denied', 'Missing or insufficient permissions.'), texts.session],
    [
      'a document is out of reach',
      sdk('unavailable', 'Failed to get document because the client is offline.'),
      texts.connection,
    ],
    [
      'an account is out of reach',
      sdk('auth/network-request-failed', 'Firebase: Error (auth/network-request-failed).'),
      texts.connection,
    ],
    ['a file takes too long', sdk('storage/retry-limit-exceeded', 'Max retry time for operation exceeded'), texts.late],
    [
      'a part of the app is missing',
      new TypeError('Failed to fetch dynamically imported module: http://a/chunk.js'),
      texts.download,
    ],
    ['a newer app has taken its place', new CodedError(newReleaseCode), texts.release],
    ['the same in another browser', new TypeError('Importing a module script failed.'), texts.download],
    [
      'the session has ended',
      sdk('auth/user-token-expired', 'Firebase: Error (auth/user-token-expired).'),
      texts.session,
    ],
    ['a code comes without the SDK', new Error('auth/requires-recent-login'), texts.session],
    ['somebody else was quicker', sdk('aborted', 'the stored version does not match'), texts.changed],
    ['this app has a fault', new TypeError("Cannot read properties of undefined (reading 'id')"), 'Not saved.'],
    ['there is no reason', undefined, 'Not saved.'],
  ])('%s', (_what, failure, said) => {
    expect(failureText(failure, 'Not saved.', 'en-GB')).toBe(said);
  });

  it('comes soon, also when the backend never answers', async () => {
    await expect(withPatience(new Promise(() => undefined), 5)).rejects.toEqual(new CodedError('deadline-exceeded'));
    expect(await withPatience(Promise.resolve('stored'), 5)).toBe('stored');
  });
});
