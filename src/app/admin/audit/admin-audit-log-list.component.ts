import { Component, input, output } from '@angular/core';

import type { AdminAuditLogListItem } from './audit-items.rules';
import { auditTexts } from './audit.texts';
import { ListLoadingComponent } from '../shared/list-loading.component';
import { ShowAllComponent } from '../../shared/show-all.component';
import { LoadFailedComponent } from '../../shared/load-failed.component';

const defaults = auditTexts['pt-PT'];

@Component({
  selector: 'app-admin-audit-log-list',
  imports: [ListLoadingComponent, LoadFailedComponent, ShowAllComponent],
  template: `
    @if (error(); as reason) {
      <section class="card"><app-load-failed [reason]="reason" (retried)="retried.emit()" /></section>
    }
    @if (loading()) {
      <section class="card"><app-list-loading [label]="loadingLabel()" /></section>
    } @else if (items().length > 0) {
      <ul class="card">
        @for (item of items(); track item.id) {
          <li>
            <span class="badge" aria-hidden="true">!</span>
            <div>
              <p class="head">
                <strong>{{ item.actionLabel }}</strong>
                <span class="soft small">{{ item.dateLabel }}</span>
              </p>
              @if (item.summary) {
                <p class="summary">{{ item.summary }}</p>
              }
              <p class="chips-line">
                <span class="pill plain">{{ actorLabel() }}: {{ item.actorLabel }}</span>
                <span class="pill plain">{{ targetLabel() }}: {{ item.targetLabel }}</span>
              </p>
            </div>
          </li>
        }
        <li appShowAll [count]="items().length"></li>
      </ul>
    } @else if (!error()) {
      <div class="card state">
        <strong>{{ emptyTitle() }}</strong>
        <p>{{ emptyBody() }}</p>
      </div>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--card-gap);
    }

    ul {
      gap: 0;
      padding-block: var(--space-1);
    }

    li {
      display: flex;
      gap: var(--space-3);
      padding: var(--space-3) 0;
      content-visibility: auto;
      contain-intrinsic-block-size: auto 104px;
    }

    li + li {
      border-top: 1px solid var(--line);
    }

    li > div {
      display: grid;
      flex: 1;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-1);
      overflow-wrap: anywhere;
    }

    .badge {
      display: grid;
      place-items: center;
      flex: none;
      width: 36px;
      height: 36px;
      border-radius: 50%;
      background: var(--primary-wash);
      color: var(--primary-deep);
      font-weight: var(--weight-title);
    }

    .head {
      display: flex;
      align-items: baseline;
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

    .chips-line {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-2);
      margin-top: var(--space-1);
    }

    .pill {
      flex: 0 1 auto;
      white-space: normal;
    }
  `,
})
export class AdminAuditLogListComponent {
  readonly loading = input(false);
  readonly error = input<string | null>(null);
  readonly items = input<readonly AdminAuditLogListItem[]>([]);
  readonly loadingLabel = input(defaults.loading);
  readonly emptyTitle = input(defaults.emptyTitle);
  readonly emptyBody = input(defaults.emptyBody);
  readonly actorLabel = input(defaults.actor);
  readonly targetLabel = input(defaults.target);
  readonly retried = output();
}
