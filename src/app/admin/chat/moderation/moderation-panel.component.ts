import { Component, input } from '@angular/core';

import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { AdminSectionTabsComponent } from '../../../shared/admin-section-tabs.component';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { LoadFailedComponent } from '../../../shared/load-failed.component';
import { ModerationDetailComponent } from './moderation-detail.component';
import type { ModeratedMessage } from './moderation.rules';
import type { ModerationTopic } from './moderation.topic';
import { ListLoadingComponent } from '../../shared/list-loading.component';
import { ShowAllComponent } from '../../../shared/show-all.component';
import { taskList } from '../../shared/tasks/task-list';
import { TaskRowComponent } from '../../shared/tasks/task-row.component';

/** Open reports, resolved reports, and deleted messages. */
@Component({
  selector: 'app-moderation-panel',
  imports: [
    PhrasePipe,
    AdminSectionTabsComponent,
    FeedbackLinesComponent,
    ListLoadingComponent,
    LoadFailedComponent,
    ModerationDetailComponent,
    ShowAllComponent,
    TaskRowComponent,
  ],
  template: `
    @let topic = moderation();
    @let words = topic.texts();
    <div class="toolbar">
      <app-admin-section-tabs
        variant="filter"
        [ariaLabel]="'Moderação do chat' | phrase"
        [tabs]="topic.tabs()"
        [selectedTab]="topic.tab()"
        (selectedTabChange)="topic.selectAdminChatModerationTabFromTabs($event)"
      />
      <button type="button" class="act" [disabled]="topic.loading()" (click)="topic.loadAdminChatModerationLogs()">
        {{ topic.loading() ? words.loading : words.refresh }}
      </button>
    </div>
    <app-feedback-lines [error]="topic.whyNotLoaded() ? null : topic.error()" />
    @if (topic.loading()) {
      <app-list-loading [label]="words.loading" [rows]="5" />
    } @else if (topic.whyNotLoaded(); as reason) {
      <app-load-failed [reason]="reason" (retried)="topic.loadAdminChatModerationLogs()" />
    } @else {
      <ul>
        @for (row of list.rows(); track row.key) {
          @let message = row.task;
          @let isResolved = row.isDone || topic.tab() === 'resolved_reports';
          <li [appTaskRow]="row">
            <button type="button" (click)="topic.openDetails(message.id)">
              <span class="mark" aria-hidden="true" [class.done]="isResolved">{{ isResolved ? '✓' : '!' }}</span>
              <span class="words">
                <span class="head">
                  <strong translate="no">{{ message.preview }}</strong>
                  <span class="soft small numbers">{{ message.time }}</span>
                </span>
                <span class="soft small">
                  {{ message.summary[0]?.label }} {{ message.summary[0]?.value }} · {{ message.summary[1]?.value }}
                </span>
              </span>
            </button>
          </li>
        }
        @if (list.count() === 0) {
          <li class="state">
            <strong>{{ words.empty[topic.tab()].title }}</strong>
            <p>{{ words.empty[topic.tab()].body }}</p>
          </li>
        }
        <li appShowAll [count]="list.count()" [of]="list.view()"></li>
      </ul>
    }
    <app-moderation-detail [moderation]="topic" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-3);
    }

    .toolbar {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-2);
    }

    li {
      border-top: 1px solid var(--line);
    }

    li button {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      width: 100%;
      min-height: 64px;
      padding: var(--space-2) 0;
      border: 0;
      background: transparent;
      text-align: left;
    }

    .mark {
      display: grid;
      place-items: center;
      flex: none;
      width: 36px;
      height: 36px;
      border-radius: 50%;
      background: var(--warn-wash);
      color: var(--warn);
      font-weight: var(--weight-title);
    }

    .mark.done {
      background: var(--good-wash);
      color: var(--good);
    }

    .words {
      display: grid;
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
    }

    .head {
      display: flex;
      justify-content: space-between;
      gap: 0 var(--space-3);
    }

    .head > .small {
      flex: none;
    }

    @media (width <= 760px) {
      .head {
        display: grid;
      }
    }
  `,
})
export class ModerationPanelComponent {
  readonly moderation = input.required<ModerationTopic>();

  protected readonly list = taskList<ModeratedMessage>({
    open: () => {
      const { tab, loading, deletions, reports } = this.moderation();
      if (loading()) return undefined;
      return tab() === 'deleted_messages' ? deletions() : reports();
    },
    keyOf: ({ id }) => id,
    of: () => this.moderation().tab(),
  });
}
