import { appLanguages } from '../../core/language/app-language';
import { scoreRefusals, setProblemIn } from './match-score.texts';

it.each(appLanguages)('shows the refusals of one set below that set: %s', (language) => {
  const texts = Object.entries(scoreRefusals[language]).map(([reason, text]) => ({
    reason,
    text: typeof text === 'string' ? text : text(2),
  }));
  const ofOneSet = texts.filter(({ text }) => setProblemIn(text)?.place === 1).map(({ reason }) => reason);
  expect(ofOneSet).toEqual(['notWhole', 'negative', 'tied', 'noTieBreak', 'invalid', 'invalidWithoutTieBreak']);
});
