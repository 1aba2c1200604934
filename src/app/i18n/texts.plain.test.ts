import { emptyTexts } from '../../testing/texts';
import { homeTexts } from './home.texts';
import { leagueUiTexts } from './league-ui.texts';
import { exactLanguage, pageLanguage } from './page-language';
import { profileTexts } from './profile.texts';

describe('texts', () => {
  it.each([{ homeTexts }, { leagueUiTexts }, { profileTexts }])('are never empty, in any language: %o', (named) => {
    expect(Object.values(named).flatMap(emptyTexts)).toEqual([]);
  });

  it('use the plural forms of the language', () => {
    expect(homeTexts['en-GB'].attentionMessagesBody(1)).toBe('You have 1 unread message.');
    expect(homeTexts['pt-PT'].attentionMessagesBody(0)).toBe('Tens 0 mensagens por ler.');
    expect(profileTexts['es-ES'].availabilitySummary(0, 0)).toBe('Sin horarios definidos');
    expect(profileTexts['pt-PT'].availabilitySummary(1, 3)).toBe('1 horário ativo');
    expect(profileTexts['en-GB'].formatWeekdayShort(7)).toBe('Day');
  });

  it('follow exact language codes on the pages of a league', () => {
    expect(exactLanguage('en')).toBe('pt-PT');
    expect(pageLanguage('', 'es-ES')).toBe('es-ES');
    expect(pageLanguage('en-GB', 'es-ES')).toBe('en-GB');
  });
});
