import { expect, it } from 'vitest';

import { structureOf } from './new-league.rules';
import { defaultWizardFields } from './wizard-fields';

it('stores valid values, and defaults instead of invalid ones', () => {
  const entered = structureOf({
    ...defaultWizardFields,
    promotedPerDivision: 0,
    relegatedPerDivision: 1.5,
    pointsPerSet: null,
    presencePoints: -1,
    defaultStartTime: '25:00',
    matchDurationMinutes: 20,
    preferredDaysCsv: '3,5',
    courtNames: ['Campo 1', ' campo  1 ', '', 'Central'],
  });
  expect(entered).toMatchObject({
    promotedPerDivision: 0,
    relegatedPerDivision: 3,
    pointsPerSet: 0,
    presencePoints: 1,
  });
  expect(entered.scheduling).toMatchObject({
    preferredDaysOfWeek: [3, 5],
    defaultStartTime: '19:00',
    matchDurationMinutes: 30,
  });
  expect(entered.courts.map(({ id, name }) => `${id} ${name}`)).toEqual(['court-1 Campo 1', 'court-2 Central']);
});
