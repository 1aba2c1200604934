import { Component, computed, input } from '@angular/core';

import { initialsOf } from '../../../core/names/initials';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { LoadFailedComponent } from '../../../shared/load-failed.component';
import { PersonComponent } from '../../../shared/person.component';
import { formatTimestamp } from '../../shared/timestamps.rules';
import type { PlayersHost } from '../players-host';
import type { JoinRequestsTopic } from './join-requests.topic';
import { joinRequestsTexts } from './join-requests.texts';
import { ListLoadingComponent } from '../../shared/list-loading.component';
import { ShowAllComponent } from '../../../shared/show-all.component';
import { SwitchComponent } from '../../shared/switch.component';
import { taskList } from '../../shared/tasks/task-list';
import { TaskRowComponent } from '../../shared/tasks/task-row.component';
import { WantedRowDirective } from '../../shared/wanted-row.directive';

/** The pending join requests, and the switch that lets users find the club and ask to join. */
@Component({
  selector: 'app-requests-tab',
  imports: [
    PhrasePipe,
    ListLoadingComponent,
    LoadFailedComponent,
    PersonComponent,
    ShowAllComponent,
    SwitchComponent,
    TaskRowComponent,
    WantedRowDirective,
  ],
  template: `
    @let words = texts();
    <section class="card">
      <header>
        <div>
          <p class="eyebrow">{{ words.club }}</p>
          <h2 class="card-title">{{ words.title }}</h2>
          <p class="soft explains">{{ words.body }}</p>
        </div>
        @let isVisible = topic().isVisible();
        <app-switch
          class="visibility"
          [class.unknown]="isVisible === undefined"
          [label]="words.visible"
          [note]="words.visibleHint"
          [value]="isVisible ?? false"
          [disabled]="topic().isVisibilitySaving()"
          (chosen)="topic().toggleClubJoinRequestsEnabled($event)"
        />
      </header>

      @if (!topic().whyNotLoaded() && topic().error(); as error) {
        <p class="notice bad" role="alert">{{ error }}</p>
      }
      @if (topic().isLoading()) {
        <app-list-loading [label]="words.loading" [rows]="4" />
      } @else if (topic().whyNotLoaded(); as reason) {
        <app-load-failed [reason]="reason" (retried)="topic().loadClubJoinRequests()" />
      } @else {
        @if (wantedAnswer(); as answered) {
          <p class="notice" role="status">{{ words.answered(answered.displayName, answered.status) }}</p>
        }
        <ul>
          @for (row of rows(); track row.request.id) {
            <li [appTaskRow]="row.row" [isRefused]="row.isRefused" [appWantedRow]="row.request.id === wantedId()">
              <app-person
                [name]="row.request.displayName"
                [userId]="row.request.userId"
                [initials]="row.initials"
                [size]="40"
              />
              <div class="about">
                <strong>{{ row.request.displayName }}</strong>
                <span class="soft small">{{ row.request.email || ('Email não disponível' | phrase) }}</span>
                <span class="soft small numbers">{{ row.asked }}</span>
              </div>
              <div class="ways">
                <button
                  type="button"
                  class="button quiet small"
                  [disabled]="row.isResolving"
                  (click)="topic().refuseClubJoinRequest(row.request)"
                >
                  {{ words.refuse }}
                </button>
                <button
                  type="button"
                  class="button small"
                  [disabled]="row.isResolving"
                  (click)="topic().openClubJoinResolutionModal(row.request)"
                >
                  {{ row.isResolving ? words.saving : words.accept }}
                </button>
              </div>
            </li>
          }
          @if (list.count() === 0) {
            <li class="state">
              <span class="done" aria-hidden="true">✓</span>
              <strong>{{ words.emptyTitle }}</strong>
              <span class="small">{{ words.emptyBody }}</span>
            </li>
          }
          <li appShowAll [count]="wantedId() ? 0 : list.count()"></li>
        </ul>
      }
    </section>
  `,
  styles: `
    header {
      display: flex;
      flex-wrap: wrap;
      align-items: flex-start;
      justify-content: space-between;
      gap: var(--space-4);
    }

    header > div {
      flex: 1 1 320px;
    }

    .visibility {
      flex: 0 1 340px;
      box-sizing: border-box;
      padding: var(--space-3);
      border-radius: var(--corner-control);
      background: var(--ground);
    }

    .unknown {
      visibility: hidden;
    }

    li:not(.state) {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-2) var(--space-3);
      padding: var(--space-3) 0;
      border-top: 1px solid var(--line);
    }

    li.wanted {
      padding-inline: var(--space-3);
    }

    .about {
      display: grid;
      flex: 1 1 200px;
      min-width: 0;
      overflow-wrap: anywhere;
    }

    .ways {
      display: flex;
      gap: var(--space-2);
    }

    .done {
      color: var(--good);
      font-size: 26px;
      font-weight: var(--weight-title);
    }

    @media (width <= 760px) {
      /* Shows the requests above the visibility switch. */
      header {
        display: contents;
      }

      .visibility {
        order: 1;
      }

      .visibility,
      .ways {
        flex: 1 1 100%;
      }

      .ways > * {
        flex: 1 1 0;
        min-height: 44px;
      }
    }
  `,
})
export class RequestsTabComponent {
  readonly host = input.required<PlayersHost>();
  readonly topic = input.required<JoinRequestsTopic>();
  /** The request in the link that has opened the dashboard. */
  readonly wantedId = input<string>();
  protected readonly texts = computed(() => joinRequestsTexts[this.host().language()]);
  protected readonly list = taskList({
    open: () => this.topic().pendingClubJoinRequests(),
    keyOf: ({ id }) => id,
  });
  /** The answer to the request of the link, unless the list shows it. */
  protected readonly wantedAnswer = computed(() => {
    const id = this.wantedId();
    return this.list.rows().some(({ key }) => key === id) ? undefined : this.topic().answeredRequest(id);
  });
  protected readonly rows = computed(() =>
    this.list.rows().map((row) => {
      const request = row.task;
      const asked = formatTimestamp(request.lastRequestedAt, this.host().language()) || '—';
      return {
        row,
        request,
        initials: initialsOf(request.displayName, 'P'),
        asked: this.texts().asked(asked, request.requestCount),
        isResolving: this.topic().resolvingId() === request.id,
        isRefused: this.topic().answeredRequest(request.id)?.status === 'rejected',
      };
    }),
  );
}
