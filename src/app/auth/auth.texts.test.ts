import { emptyTexts } from '../../testing/texts';
import { authTexts } from './auth.texts';

describe('sign-in texts', () => {
  it('are never empty, in any language', () => {
    expect(emptyTexts(authTexts)).toEqual([]);
  });

  it('leave an unknown address out of the sentence', () => {
    expect(authTexts['en-GB'].inviteAcceptedBody('')).toBe(
      'This invitation has already been accepted. Open the app to access the club and its leagues.',
    );
  });
});
