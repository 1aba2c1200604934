import { leagueNumbers, leagueSwitches } from '../../core/data/leagues/league-settings';
import type { AppLanguage } from '../../core/language/app-language';
import { broadcastsPhrases } from './broadcasts.phrases';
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

/** By the Portuguese text as the page shows it, letter for letter: its English and its Spanish form. */
export type Phrases = Readonly<Record<string, readonly [enGB: string, esES: string]>>;

export type TranslatedLanguage = Exclude<AppLanguage, 'pt-PT'>;
type Forms = Readonly<Record<TranslatedLanguage, string>>;

/** What the wizard calls a league's settings. */
const settingPhrases: Phrases = Object.fromEntries(
  [...Object.values(leagueNumbers), ...Object.values(leagueSwitches)].map(({ caption }) => [
    caption['pt-PT'],
    [caption['en-GB'], caption['es-ES']],
  ]),
);

const tables: readonly Phrases[] = [
  broadcastsPhrases,
  chatPhrases,
  commonPhrases,
  dashboardPhrases,
  matchesPhrases,
  overviewPhrases,
  platformPhrases,
  playersPhrases,
  settingPhrases,
  setupPhrases,
  structurePhrases,
  trainingPhrases,
];

/** Every fixed text of the dashboard and the platform's pages that is written in Portuguese. */
export const staticUiPhrases: ReadonlyMap<string, Forms> = new Map(
  tables
    .flatMap((phrases) => Object.entries(phrases))
    .map(([text, [enGB, esES]]) => [text, { 'en-GB': enGB, 'es-ES': esES }]),
);
