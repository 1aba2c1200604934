import type { AppLanguage } from '../../../core/language/app-language';
import { translateRoundAndDivisionLabels } from '../../../core/language/competition-label.rules';

const endings: Record<AppLanguage, string> = {
  'pt-PT': ' · canal da divisão',
  'en-GB': ' · division channel',
  'es-ES': ' · canal de la división',
};

export const buildDivisionChannelSubtitle = (name: string, language: AppLanguage): string =>
  translateRoundAndDivisionLabels(name, language) + endings[language];

/** A stored subtitle for whoever reads it: division channels carry the language of the admin who prepared them. */
export function translateChannelSubtitle(subtitle: string, language: AppLanguage): string {
  const ending = Object.values(endings).find((known) => subtitle.endsWith(known));
  return ending
    ? buildDivisionChannelSubtitle(subtitle.slice(0, -ending.length), language)
    : translateRoundAndDivisionLabels(subtitle, language);
}
