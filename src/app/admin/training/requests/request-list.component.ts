import { Component, computed, input } from '@angular/core';

import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { PersonComponent } from '../../../shared/person.component';
import { ShowAllComponent } from '../../../shared/show-all.component';
import { taskList } from '../../shared/tasks/task-list';
import { TaskRowComponent } from '../../shared/tasks/task-row.component';
import { WantedRowDirective } from '../../shared/wanted-row.directive';
import type { TrainingSectionTopic } from '../training-section.topic';
import type { RequestsTopic } from './requests.topic';

@Component({
  selector: 'app-request-list',
  imports: [PhrasePipe, PersonComponent, ShowAllComponent, TaskRowComponent, WantedRowDirective],
  template: `
    @if (isAnswered()) {
      <p class="notice" role="status">{{ section().texts().requestAnswered }}</p>
    }
    @for (row of list.rows(); track row.key) {
      @let request = row.task;
      @let group = section().getGroup(request.groupId);
      @let isFull = group && group.acceptedCount >= group.capacity;
      @let resolving = requests().resolvingRequestId() === request.id;
      <article
        class="card"
        [appTaskRow]="row"
        [isRefused]="requests().isRefused(request)"
        [appWantedRow]="request.id === wantedId()"
      >
        <app-person
          [name]="request.displayName"
          [userId]="request.userId"
          [initials]="section().getCoachInitials(request.displayName)"
          [size]="44"
        />
        <div class="words">
          <h3>{{ request.displayName }}</h3>
          @if (request.accountDisabled) {
            <p class="pill warn">{{ section().texts().accountDisabled }}</p>
          }
          <p class="small soft">{{ request.email || ('Email não disponível' | phrase) }}</p>
          <p>
            <span>{{ requests().getGroupName(request.groupId) }}</span> ·
            <span>{{ section().getCoachName(request.coachId) }}</span>
          </p>
          <p class="small soft numbers">
            {{ 'Pedido em {0}' | phrase: requests().formatRequestDate(request.requestedAt) }}
          </p>
          @if (group) {
            <p class="small soft numbers">
              {{ '{0}/{1} vagas ocupadas' | phrase: group.acceptedCount : group.capacity }}
              @if (isFull) {
                <span class="pill warn">{{ section().getStatusLabel('full') }}</span>
              }
            </p>
          }
        </div>
        <div class="actions">
          <button
            type="button"
            class="act"
            [disabled]="resolving"
            (click)="requests().resolveRequest(request, 'rejected')"
          >
            Recusar
          </button>
          <!-- Hide the button if the class is full or the account is disabled, because the backend would refuse. -->
          @if (!isFull && !request.accountDisabled) {
            <button
              type="button"
              class="button small"
              [disabled]="resolving"
              (click)="requests().resolveRequest(request, 'accepted')"
            >
              {{ (resolving ? 'A guardar...' : 'Aceitar') | phrase }}
            </button>
          }
        </div>
      </article>
    }
    @if (list.count() === 0) {
      <section class="card state">
        <h3 class="card-title">Sem pedidos pendentes</h3>
        <p>Os pedidos enviados pelos jogadores aparecerão aqui.</p>
      </section>
    }
    <app-show-all [count]="wantedId() ? 0 : list.count()" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(400px, 100%), 1fr));
      gap: var(--card-gap);
    }

    article {
      grid-template-columns: auto minmax(0, 1fr);
      align-content: start;
      align-items: start;
      gap: var(--space-3) var(--space-4);
    }

    .words {
      overflow-wrap: anywhere;
    }

    h3 {
      font-size: var(--text-card);
      font-weight: var(--weight-card);
    }

    .actions {
      grid-column: 1 / -1;
      display: flex;
      justify-content: flex-end;
      gap: var(--space-2);
    }

    .notice,
    .state {
      grid-column: 1 / -1;
    }
  `,
})
export class RequestListComponent {
  readonly section = input.required<TrainingSectionTopic>();
  readonly requests = input.required<RequestsTopic>();
  /** The request that a notification refers to. */
  readonly wantedId = input<string>();
  protected readonly list = taskList({ open: () => this.section().pendingRequests(), keyOf: ({ id }) => id });
  protected readonly isAnswered = computed(() => {
    const wanted = this.wantedId();
    return wanted !== undefined && !this.list.rows().some(({ key }) => key === wanted);
  });
}
