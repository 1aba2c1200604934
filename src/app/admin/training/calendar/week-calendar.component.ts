import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';

import type { TrainingGroup } from '../../../core/data/training/training-group.record';
import { weekGridTimes } from '../../../shared/week-grid/week-cells.rules';
import type { UnavailabilityTopic } from '../coaches/unavailability.topic';
import type { TrainingSectionTopic } from '../training-section.topic';
import type { WeekCalendarTopic } from './week-calendar.topic';

/** The whole day at a glance: the fill says the state, the colour of a name the coach. */
@Component({
  selector: 'app-week-calendar',
  host: { class: 'card' },
  templateUrl: './week-calendar.component.html',
  styleUrl: './week-calendar.component.css',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class WeekCalendarComponent {
  readonly section = input.required<TrainingSectionTopic>();
  readonly calendar = input.required<WeekCalendarTopic>();
  readonly unavailability = input.required<UnavailabilityTopic>();
  readonly classWanted = output<TrainingGroup>();

  protected readonly times = weekGridTimes;
  /** How many lessons stand beside each other at most. */
  protected readonly lanes = computed(() =>
    Math.max(
      1,
      ...this.calendar()
        .groupCalendarEvents()
        .map(({ laneCount }) => laneCount),
    ),
  );
}
