import type { AppLanguage } from '../../core/language/app-language';
import { leagueRankingTexts } from './league-ranking.texts';
import { playerLabels } from './player-labels.texts';
import { playerMessages, type LabelledPlayer } from './player-messages.texts';

type Texts = (typeof playerLabels)[AppLanguage] &
  (typeof playerMessages)[AppLanguage] &
  (typeof leagueRankingTexts)[AppLanguage];
type Getters = { readonly [Name in keyof Texts]: Texts[Name] extends string ? () => string : Texts[Name] };

/** Every label of the players and matches sections as a function, so that it follows the app's language. */
export type ContextLabels = Getters & {
  readonly getPlayerDetailsNicknameLine: (player: Pick<LabelledPlayer, 'nickname'>) => string;
  readonly getPlayerDirectoryPlacementLabel: (player: Pick<LabelledPlayer, 'leagueStatus' | 'divisionName'>) => string;
};

export function contextLabels(language: () => AppLanguage): ContextLabels {
  const texts = (): Texts => ({
    ...playerLabels[language()],
    ...playerMessages[language()],
    ...leagueRankingTexts[language()],
  });
  const getter = (name: keyof Texts) => (argument: never) => {
    const text = texts()[name];
    return typeof text === 'string' ? text : text(argument);
  };
  const names = Object.keys(texts()) as (keyof Texts)[];
  const getters = Object.fromEntries(names.map((name) => [name, getter(name)])) as unknown as Getters;
  return {
    ...getters,
    getPlayerDetailsNicknameLine: ({ nickname }) =>
      nickname?.trim() ? `@${nickname.trim()}` : getters.getPlayerDetailsNoNicknameLabel(),
    getPlayerDirectoryPlacementLabel: ({ leagueStatus, divisionName }) =>
      (leagueStatus ?? 'active') === 'active' ? divisionName || getters.getPlayerNoDivisionLabel() : '',
  };
}
