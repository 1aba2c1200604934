import { emptyTexts } from '../../testing/texts';
import { authTexts } from './auth.texts';
import { mailLinkTexts } from './mail-link.texts';

describe('sign-in texts', () => {
  it('are never empty, in any language', () => {
    expect(emptyTexts(mailLinkTexts)).toEqual([]);
  });

  it('leave an unknown address out of the sentence', () => {
    expect(authTexts['en-GB'].inviteAcceptedBody('')).toBe(
      'This invitation has already been accepted. Open the app to access the club and its leagues.',
    );
  });
});
