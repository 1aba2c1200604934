import { emptyTexts } from '../../testing/texts';
import { authTexts } from './auth.texts';
import { mailLinkTexts } from './mail-link.texts';

describe('sign-in texts', () => {
  it('are never empty, in any language', () => {
    expect(emptyTexts(mailLinkTexts)).toEqual([]);
  });

  it('omit an unknown address', () => {
    expect(authTexts['en-GB'].inviteAcceptedBody('')).toBe(
      'This invitation has already been accepted. Open the app to access the club and its leagues.',
    );
  });

  it.each([
    ['Eva Couto', 'Este convite é para Eva Couto e só pode ser aceite com eva@foz.test.'],
    ['eva@foz.test', 'Este convite só pode ser aceite com eva@foz.test.'],
  ])('name the addressee of an invitation if the name is known: %s', (name, sentence) => {
    expect(authTexts['pt-PT'].inviteFor(name, 'eva@foz.test')).toBe(sentence);
  });
});
