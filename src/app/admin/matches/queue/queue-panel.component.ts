import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { swapVerticalOutline } from 'ionicons/icons';

import type { AppLanguage } from '../../../core/language/app-language';
import type { AdminReviewTexts } from '../../shared/admin-review.texts';
import { ListEndComponent } from '../../shared/growing-list';
import { ShowAllComponent } from '../../../shared/show-all.component';
import { ValueDirective } from '../../../shared/value.directive';
import { matchKeyOf } from '../../shared/matches/busy-matches';
import { taskList } from '../../shared/tasks/task-list';
import { TaskRowComponent } from '../../shared/tasks/task-row.component';
import { OverdueMatchComponent } from '../attention/overdue-match.component';
import { RescheduleRequestComponent } from '../attention/reschedule-request.component';
import type { RescheduleTopic } from '../attention/reschedule.topic';
import type { DecisionsTopic } from '../decisions/decisions.topic';
import type { MatchListsTopic } from '../lists/match-lists.topic';
import { matchValidationSorts } from './validation-queue.rules';
import { queueTexts } from './validation-queue.texts';
import type { QueueTopic } from './validation-queue.topic';
import { ResultCardComponent } from './result-card.component';

/** The number of rows that fill about one screen. */
const tallRows = 6;

/** All matches that need an admin, in one list. */
@Component({
  selector: 'app-queue-panel',
  imports: [
    IonIcon,
    ListEndComponent,
    OverdueMatchComponent,
    RescheduleRequestComponent,
    ResultCardComponent,
    ShowAllComponent,
    TaskRowComponent,
    ValueDirective,
  ],
  templateUrl: './queue-panel.component.html',
  styleUrl: './queue-panel.component.css',
})
export class QueuePanelComponent {
  readonly queue = input.required<QueueTopic>();
  readonly lists = input.required<MatchListsTopic>();
  readonly decisions = input.required<DecisionsTopic>();
  readonly reschedule = input.required<RescheduleTopic>();
  readonly language = input.required<AppLanguage>();
  readonly reviewTexts = input.required<AdminReviewTexts>();

  protected readonly sortIcon = swapVerticalOutline;
  protected readonly sorts = matchValidationSorts;
  protected readonly texts = computed(() => queueTexts[this.language()]);
  protected readonly list = taskList({
    open: () => this.queue().filteredMatchValidationQueueMatches(),
    keyOf: matchKeyOf,
    of: () => {
      const queue = this.queue();
      return [
        queue.selectedMatchValidationFilter(),
        queue.selectedMatchValidationDivisionId(),
        queue.matchValidationSearchTerm(),
        queue.selectedMatchValidationSort(),
      ].join('\n');
    },
    first: tallRows,
  });
  protected readonly emptyState = computed(() => {
    const texts = this.texts();
    if (this.queue().selectedMatchValidationFilter() === 'overdue') {
      return { title: texts.overdueEmptyTitle, body: texts.overdueEmptyBody };
    }
    return this.lists().matchValidationQueueMatches().length > 0
      ? { title: texts.filteredEmptyTitle, body: texts.filteredEmptyBody }
      : { title: texts.emptyTitle, body: texts.emptyBody };
  });
}
