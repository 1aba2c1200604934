import { Component, input } from '@angular/core';

import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { initialsOf } from '../../core/names/initials';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import { PersonComponent } from '../../shared/person.component';
import type { LeagueAdminsTopic } from './league-admins.topic';
import type { RolesTexts } from './roles.texts';
import { ListLoadingComponent } from '../shared/list-loading.component';
import { ReadAgainComponent } from '../shared/read-again.component';
import { ShowAllComponent } from '../../shared/show-all.component';

/** The owner and the admins of the club's leagues. */
@Component({
  selector: 'app-admins-tab',
  imports: [
    FeedbackLinesComponent,
    ListLoadingComponent,
    LoadFailedComponent,
    PersonComponent,
    ReadAgainComponent,
    ShowAllComponent,
  ],
  template: `
    @let words = texts();
    @if (!admins().isDirectoryRead() && admins().whyNotLoaded(); as reason) {
      <app-load-failed [reason]="reason" (retried)="admins().readAdmins()" />
    } @else {
      <div class="launch">
        <button
          type="button"
          class="button"
          [disabled]="!admins().canOpenLeagueAdminPromotionModal()"
          (click)="admins().openLeagueAdminPromotionModal()"
        >
          {{ words.promoteOpen }}
        </button>
        @if (admins().isDirectoryRead() && admins().leagueAdminCandidateItems().length === 0) {
          <p class="soft small">{{ words.noCandidates }}</p>
        }
      </div>
      @if (admins().whyNotLoaded(); as reason) {
        <app-read-again [label]="words.readAgain" (retried)="admins().readAdmins()">{{ reason }}</app-read-again>
      }
      @if (!admins().dialogOpen()) {
        <app-feedback-lines [error]="admins().error()" />
      }
      @if (!admins().isDirectoryRead()) {
        <app-list-loading [label]="words.readingAdmins" [rows]="3" />
      }
      <ul>
        @for (item of admins().isDirectoryRead() ? admins().leagueAdminDirectoryItems() : []; track item.userId) {
          <li [attr.data-admin-user-id]="item.userId" [attr.data-admin-email]="item.email">
            <app-person
              [name]="item.displayName"
              [initials]="initialsOf(item.displayName, 'P')"
              [userId]="item.userId"
              [size]="36"
            />
            <div class="who">
              <p class="name">
                <strong>{{ item.displayName }}</strong>
                <span class="pill" [class.plain]="item.role === 'league_admin'">
                  {{ item.role === 'super_admin' ? 'Super Admin' : 'Liga Admin' }}
                </span>
                @if (item.isDisabled) {
                  <span class="pill warn">{{ words.disabled }}</span>
                }
              </p>
              @if (item.isDisabled) {
                <p class="small">{{ words.disabledBody }}</p>
              }
              <p class="soft small address">{{ item.email || (item.isOrphan ? item.userId : words.noEmail) }}</p>
              @if (item.isCurrentUser) {
                <p class="small">{{ words.currentUser }}</p>
              }
            </div>
            @if (item.role === 'league_admin') {
              <button
                type="button"
                class="act bad"
                [disabled]="!admins().canDemoteLeagueAdmin(item)"
                (click)="admins().demoteLeagueAdmin(item.userId)"
              >
                {{ words.remove }}
              </button>
            } @else {
              <span class="soft small">{{ words.protectedRow }}</span>
            }
          </li>
        }
        <li appShowAll [count]="admins().leagueAdminDirectoryItems().length"></li>
      </ul>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-3);
    }

    .launch {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-3);
    }

    @media (width <= 480px) {
      .launch > .button {
        flex: 1 1 auto;
      }
    }

    li {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-2) var(--space-4);
      padding: var(--space-3) 0;
      border-top: 1px solid var(--line);
    }

    .who {
      flex: 1 1 132px;
      min-width: 0;
    }

    /* Aligns the row's action with the name, not with the avatar. */
    @media (width <= 480px) {
      li {
        display: grid;
        grid-template-columns: auto minmax(0, 1fr);
      }

      li > :last-child {
        grid-column: 2;
        justify-self: start;
      }
    }

    .name {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-2);
    }

    .address {
      overflow-wrap: anywhere;
    }
  `,
})
export class AdminsTabComponent {
  readonly admins = input.required<LeagueAdminsTopic>();
  readonly texts = input.required<RolesTexts>();

  protected readonly initialsOf = initialsOf;
}
