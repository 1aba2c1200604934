import type { AppLanguage } from '../../../core/language/app-language';
import { translateRoundAndDivisionLabels } from '../../../core/language/competition-label.rules';

const endings: Record<AppLanguage, string> = {
  'pt-PT': ' · canal da divisão',
  'en-GB': ' · division channel',
  'es-ES': ' · canal de la división',
};

type Forms = Readonly<Record<Exclude<AppLanguage, 'pt-PT'>, string>>;
const general: Forms = { 'en-GB': 'General channel of the club', 'es-ES': 'Canal general del club' };
const division: Forms = { 'en-GB': 'Division channel', 'es-ES': 'Canal de la división' };
/** The stored default subtitles and parts of them, with their translations. */
const usual = new Map<string, Forms>([
  ['Canal geral', general],
  ['Canal geral do clube', general],
  ['Canal geral da liga', general],
  ['Canal da divisão', division],
  ['Canal de divisão', division],
  ['Canal personalizado', { 'en-GB': 'Custom channel', 'es-ES': 'Canal personalizado' }],
  ['Chat do jogo', { 'en-GB': 'Match chat', 'es-ES': 'Chat del partido' }],
  ['Substituto necessário', { 'en-GB': 'Substitute needed', 'es-ES': 'Se necesita suplente' }],
]);

export const buildDivisionChannelSubtitle = (name: string, language: AppLanguage): string =>
  translateRoundAndDivisionLabels(name, language) + endings[language];

/**
 * Default subtitles are stored in Portuguese, those of division channels in the language of the admin who created them.
 */
export function translateChannelSubtitle(subtitle: string, language: AppLanguage): string {
  const ending = Object.values(endings).find((each) => subtitle.endsWith(each));
  if (ending) return buildDivisionChannelSubtitle(subtitle.slice(0, -ending.length), language);
  const known = (part: string) => (language === 'pt-PT' ? undefined : usual.get(part)?.[language]);
  const parts = subtitle.split(' · ');
  return parts.map((part) => known(part) ?? translateRoundAndDivisionLabels(part, language)).join(' · ');
}

export const channelInLanguage = <T extends { readonly title: string; readonly subtitle?: string }>(
  channel: T,
  language: AppLanguage,
): T => ({
  ...channel,
  title: translateRoundAndDivisionLabels(channel.title, language),
  ...(channel.subtitle && { subtitle: translateChannelSubtitle(channel.subtitle, language) }),
});
