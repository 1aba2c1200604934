import { appLanguages } from '../../../core/language/app-language';
import { seasonExitTexts } from './season-exit.texts';

it.each(appLanguages)('tells in %s how many substitute requests failed', (language) => {
  expect(seasonExitTexts[language].withdrawn('Ana Reis', 1, 2)).toMatch(/: 2\.$/);
});
