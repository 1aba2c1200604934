import { Component, computed, input, linkedSignal } from '@angular/core';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { AdminSectionTabsComponent, type AdminSectionTab } from '../../shared/admin-section-tabs.component';
import { WeekCalendarComponent } from './calendar/week-calendar.component';
import { weekCalendarTopic } from './calendar/week-calendar.topic';
import { AutomaticClassesDialogComponent } from './classes/automatic-classes-dialog.component';
import { automaticClassesTopic } from './classes/automatic-classes.topic';
import { ClassDetailDialogComponent } from './classes/class-detail-dialog.component';
import { ClassEditorDialogComponent } from './classes/class-editor-dialog.component';
import { classEditorTopic } from './classes/class-editor.topic';
import { enrolmentTopic } from './classes/enrolment.topic';
import { CoachCardsComponent } from './coaches/coach-cards.component';
import { CoachEditorDialogComponent } from './coaches/coach-editor-dialog.component';
import { coachEditorTopic } from './coaches/coach-editor.topic';
import { UnavailabilityDialogComponent } from './coaches/unavailability-dialog.component';
import { unavailabilityTopic } from './coaches/unavailability.topic';
import { RequestListComponent } from './requests/request-list.component';
import { requestsTopic } from './requests/requests.topic';
import { trainingSectionTopic } from './training-section.topic';
import type { WaitingWanted } from '../shared/admin-dashboard-context';
import { ListLoadingComponent } from '../shared/list-loading.component';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';

const tabIds = ['coaches', 'groups', 'requests'] as const;
type TrainingSectionTab = (typeof tabIds)[number];

/** The club's coaches, their classes by week, and join requests. */
@Component({
  selector: 'app-admin-training-section',
  imports: [
    PhrasePipe,
    AdminSectionTabsComponent,
    AutomaticClassesDialogComponent,
    ClassDetailDialogComponent,
    ClassEditorDialogComponent,
    CoachCardsComponent,
    CoachEditorDialogComponent,
    FeedbackLinesComponent,
    ListLoadingComponent,
    LoadFailedComponent,
    RequestListComponent,
    UnavailabilityDialogComponent,
    WeekCalendarComponent,
  ],
  templateUrl: './admin-training-section.component.html',
  styleUrl: './admin-training-section.component.css',
})
export class AdminTrainingSectionComponent {
  readonly waitingWanted = input<WaitingWanted>();

  protected readonly section = trainingSectionTopic();
  protected readonly coachEditor = coachEditorTopic(this.section);
  protected readonly unavailability = unavailabilityTopic(this.section);
  protected readonly classEditor = classEditorTopic(this.section);
  protected readonly automatic = automaticClassesTopic(this.section);
  protected readonly enrolment = enrolmentTopic(this.section);
  protected readonly requests = requestsTopic(this.section);
  protected readonly calendar = weekCalendarTopic(this.section);

  private readonly openTab = linkedSignal<WaitingWanted | undefined, TrainingSectionTab>({
    source: this.waitingWanted,
    computation: (wanted, previous) => (wanted ? 'requests' : (previous?.value ?? 'coaches')),
  });
  readonly selectedTab = this.openTab.asReadonly();

  protected readonly tabs = computed((): readonly AdminSectionTab[] => {
    const { countOf, texts } = this.section;
    const { coaches, groups, requests } = texts().tabs;
    const counted = (list: 'coaches' | 'groups') => ({
      count: countOf(list) ?? 0,
      counted: countOf(list) !== undefined,
      keepsPlace: true,
    });
    return [
      { id: 'coaches', label: coaches, ...counted('coaches') },
      { id: 'groups', label: groups, ...counted('groups') },
      { id: 'requests', label: requests, count: countOf('requests') ?? 0, waiting: true, keepsPlace: true },
    ];
  });

  selectTab(id: string): void {
    this.openTab.update((open) => tabIds.find((tab) => tab === id) ?? open);
    this.section.showResult();
  }
}
