import { appLanguages, type AppLanguage } from '../../../core/language/app-language';
import { friendlyMatchTexts } from '../../../shared/friendly-match/friendly-match.texts';
import { channelTexts } from './channel.texts';
import { chatLabels } from './chat-labels.texts';
import { composerTexts } from './composer.texts';
import { matchActionTexts } from './match-action.texts';
import { messageTexts } from './message.texts';

const textsIn = (language: AppLanguage) => ({
  ...chatLabels[language],
  ...channelTexts[language],
  ...messageTexts[language],
  ...composerTexts[language],
  ...friendlyMatchTexts[language],
  ...matchActionTexts[language],
});

export type ChatTexts = ReturnType<typeof textsIn>;

export const chatTexts = Object.fromEntries(appLanguages.map((language) => [language, textsIn(language)])) as Readonly<
  Record<AppLanguage, ChatTexts>
>;
