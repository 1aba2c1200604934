import { defaultWizardFields, type WizardFields } from './wizard-fields';
import { isStructureComplete } from './wizard.rules';

it.each<[Partial<WizardFields>, boolean]>([
  [{}, true],
  [{ divisionsCount: null }, false],
  [{ promotedPerDivision: null, matchDurationMinutes: null, gapBetweenRoundsDays: null }, true],
  [{ promotedPerDivision: 1.5 }, false],
  [{ matchDurationMinutes: 20 }, false],
  [{ gapBetweenRoundsDays: 0 }, false],
])('goes on with %j: %s', (changes, isComplete) =>
  expect(isStructureComplete({ ...defaultWizardFields, ...changes })).toBe(isComplete),
);
