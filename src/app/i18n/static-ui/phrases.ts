import { leagueNumbers, leagueSwitches } from '../../core/data/leagues/league-settings';
import type { AppLanguage } from '../../core/language/app-language';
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

/** English and Spanish by the exact Portuguese text on the page. */
export type Phrases = Readonly<Record<string, readonly [enGB: string, esES: string]>>;

export type TranslatedLanguage = Exclude<AppLanguage, 'pt-PT'>;
type Forms = Readonly<Record<TranslatedLanguage, string>>;

/** The names of league settings in the setup wizard. */
const settingPhrases: Phrases = Object.fromEntries(
  [...Object.values(leagueNumbers), ...Object.values(leagueSwitches)].map(({ caption }) => [
    caption['pt-PT'],
    [caption['en-GB'], caption['es-ES']],
  ]),
);

const tables: readonly Phrases[] = [
  calendarPhrases,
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

/** All fixed texts of the dashboard and the platform's pages, which are written in Portuguese. */
export const staticUiPhrases: ReadonlyMap<string, Forms> = new Map(
  tables
    .flatMap((phrases) => Object.entries(phrases))
    .map(([text, [enGB, esES]]) => [text, { 'en-GB': enGB, 'es-ES': esES }]),
);
