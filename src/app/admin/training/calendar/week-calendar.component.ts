import {
  afterNextRender,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  output,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronBackOutline, chevronForwardOutline } from 'ionicons/icons';

import type { TrainingGroup } from '../../../core/data/training/training-group.record';
import { weekdayOf } from '../../../core/tools/calendar.rules';
import { weekGridTimes } from '../../../shared/week-grid/week-cells.rules';
import type { UnavailabilityTopic } from '../coaches/unavailability.topic';
import { adminTrainingTexts } from '../training-section.texts';
import type { TrainingSectionTopic } from '../training-section.topic';
import { taughtHours, type TrainingWeekEvent } from './week-calendar.rules';
import type { WeekCalendarTopic } from './week-calendar.topic';

const weekdays = new Set(Object.values(adminTrainingTexts).flatMap((texts) => Object.values<string>(texts.weekdays)));

/** The classes of one week. The background shows the status of a class, the text colour its coach. */
@Component({
  selector: 'app-week-calendar',
  imports: [IonIcon],
  host: { class: 'card' },
  templateUrl: './week-calendar.component.html',
  styleUrl: './week-calendar.component.css',
})
export class WeekCalendarComponent {
  protected readonly isWeekday = (name: string): boolean => weekdays.has(name);
  protected readonly lessonOf = ({ group, date, startTime }: TrainingWeekEvent) =>
    group.weeklySlots.find((lesson) => lesson.startTime === startTime && lesson.weekday % 7 === weekdayOf(date));
  protected readonly icons = { back: chevronBackOutline, on: chevronForwardOutline };
  readonly section = input.required<TrainingSectionTopic>();
  readonly calendar = input.required<WeekCalendarTopic>();
  readonly unavailability = input.required<UnavailabilityTopic>();
  readonly classWanted = output<TrainingGroup>();

  private readonly scroll = viewChild.required<ElementRef<HTMLElement>>('scroll');
  private readonly injector = inject(Injector);

  constructor() {
    // On a phone, the week is wider than the screen. So scroll to its next lesson whenever this is another one.
    effect(() => {
      this.calendar().groupCalendarWeekLabel();
      this.calendar().groupCalendarFirstShown();
      this.section().createdBy();
      this.showFirstDay();
    });
  }

  protected goToToday(): void {
    this.calendar().goToCurrentGroupCalendarWeek();
    this.showFirstDay();
  }

  /** Scrolls until this day is next to the fixed column of hours. */
  private showFirstDay(): void {
    afterNextRender(
      () => {
        const { nativeElement: scroll } = this.scroll();
        const day = scroll.querySelector<HTMLElement>('.first');
        const hours = scroll.querySelector<HTMLElement>('.corner')?.offsetWidth ?? 0;
        scroll.scrollLeft = day ? day.offsetLeft - scroll.offsetLeft - hours : 0;
      },
      { injector: this.injector },
    );
  }

  /** The range of hours with classes, the same in every week. */
  private readonly hours = computed(() => taughtHours(this.section().groups()));
  protected readonly times = computed(() => weekGridTimes.slice(this.hours().first, this.hours().last));
  protected readonly rowsBefore = computed(() => this.hours().first);
  /** The largest number of lessons side by side. */
  protected readonly lanes = computed(() =>
    Math.max(
      1,
      ...this.calendar()
        .groupCalendarEvents()
        .map(({ laneCount }) => laneCount),
    ),
  );
  /** Coaches of lessons that are side by side. These only have room for initials, so the legend has the names. */
  protected readonly shortened = computed(() => {
    const ids = new Map(
      this.calendar()
        .groupCalendarEvents()
        .filter(({ laneCount }) => laneCount > 1)
        .map(({ group, coachColor }) => [group.coachId, coachColor]),
    );
    return [...ids].map(([id, colour]) => ({ id, colour, name: this.section().getCoachName(id) }));
  });
}
