import { expect, it } from 'vitest';

import { structureOf } from './new-league.rules';
import { defaultWizardFields } from './wizard-fields';

it('stores valid values, and defaults instead of invalid ones', () => {
  const entered = structureOf({
    ...defaultWizardFields,
    promotedPerDivision: 0,
    relegatedPerDivision: 1.5,
    pointsPerSet: null,
    preferredDaysCsv: '3,5',
    courtNames: ['Campo 1', ' campo  1 ', '', 'Central'],
  });
  expect(entered).toMatchObject({ promotedPerDivision: 0, relegatedPerDivision: 3, pointsPerSet: 0 });
  expect(entered.scheduling.preferredDaysOfWeek).toEqual([3, 5]);
  expect(entered.courts.map(({ id, name }) => `${id} ${name}`)).toEqual(['court-1 Campo 1', 'court-2 Central']);
  expect(structureOf({ ...defaultWizardFields, preferredDaysCsv: '' }).scheduling.preferredDaysOfWeek).toEqual([2, 4]);
});
