import { computed, type Signal } from '@angular/core';

import type { ProfileTexts } from '../../i18n/profile.texts';
import { weekPaintingTopic } from '../../shared/week-grid/week-painting.topic';
import { availabilityGridDays } from './availability-grid.rules';
import type { AvailabilityTopic } from './availability.topic';

export const availabilityPaintingTopic = (
  { availabilitySaving: saving, selection, paint }: AvailabilityTopic,
  texts: Signal<ProfileTexts>,
) =>
  weekPaintingTopic(
    { saving, selection, paint },
    computed(() => availabilityGridDays.map((value) => ({ value, label: texts().formatWeekdayShort(value) }))),
  );
