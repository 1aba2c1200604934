import { leagueNumbers, leagueSwitches } from '../../core/data/leagues/league-settings';
import { appLanguages } from '../../core/language/app-language';
import { broadcastsPhrases } from './broadcasts.phrases';
import { calendarPhrases } from './calendar.phrases';
import { chatPhrases } from './chat.phrases';
import { commonPhrases } from './common.phrases';
import { dashboardPhrases } from './dashboard.phrases';
import { matchesPhrases } from './matches.phrases';
import { overviewPhrases } from './overview.phrases';
import { platformPhrases } from './platform.phrases';
import { playersPhrases } from './players.phrases';
import { setupPhrases } from './setup.phrases';
import { structurePhrases } from './structure.phrases';
import { trainingPhrases } from './training.phrases';

const [, ...translatedLanguages] = appLanguages;
export type TranslatedLanguage = (typeof translatedLanguages)[number];
/** A text in each language but Portuguese, in the order of `appLanguages`. */
export type Translations = OneText<typeof translatedLanguages>;
type OneText<Languages extends readonly unknown[]> = { readonly [Index in keyof Languages]: string };
/** The translations by the exact Portuguese text on the page. */
export type Phrases = Readonly<Record<string, Translations>>;

export const translationIn = (language: TranslatedLanguage, translations: Translations): string =>
  translations[translatedLanguages.indexOf(language)]!;

/** The names of league settings. */
const settings = [...Object.values(leagueNumbers), ...Object.values(leagueSwitches)].map(
  ({ caption }): [string, Translations] => [caption['pt-PT'], [caption['en-GB'], caption['es-ES']]],
);

const tables = {
  ...calendarPhrases,
  ...broadcastsPhrases,
  ...chatPhrases,
  ...commonPhrases,
  ...dashboardPhrases,
  ...matchesPhrases,
  ...overviewPhrases,
  ...platformPhrases,
  ...playersPhrases,
  ...setupPhrases,
  ...structurePhrases,
  ...trainingPhrases,
};
/** A Portuguese text with translations. */
export type FixedText = keyof typeof tables;

/** All fixed texts of the dashboard and the platform's pages, which are written in Portuguese. */
export const staticUiPhrases: ReadonlyMap<string, Translations> = new Map([
  ...Object.entries<Translations>(tables),
  ...settings,
]);
