import { Component, computed, input, linkedSignal } from '@angular/core';

import { initialsOf } from '../../core/names/initials';
import { isFoundIn, searchKey } from '../../core/names/text-keys';
import { DialogComponent } from '../../shared/dialog.component';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { PersonComponent } from '../../shared/person.component';
import { ValueDirective } from '../../shared/value.directive';
import { growingList, ListEndComponent } from '../shared/growing-list';
import type { LeagueAdminsTopic } from './league-admins.topic';
import type { RolesTexts } from './roles.texts';

/** Selects a new admin of the club's leagues. */
@Component({
  selector: 'app-promotion-dialog',
  imports: [DialogComponent, FeedbackLinesComponent, ListEndComponent, PersonComponent, ValueDirective],
  template: `
    @let words = texts();
    <app-dialog
      [heading]="words.dialogTitle"
      [closeLabel]="words.cancel"
      [open]="admins().dialogOpen()"
      [locked]="admins().saving()"
      (closed)="admins().closeLeagueAdminPromotionModal()"
    >
      <ng-template>
        <p class="soft">{{ words.dialogHelp }}</p>
        <input
          type="search"
          class="input"
          autocomplete="off"
          [attr.aria-label]="texts().search"
          [placeholder]="texts().search"
          [(appValue)]="query"
        />
        <div class="people" role="radiogroup" [attr.aria-label]="texts().dialogTitle">
          @for (person of list.shown(); track person.userId) {
            @let chosen = person.userId === admins().selectedCandidateUserId();
            <label [class.chosen]="chosen">
              <input
                type="radio"
                name="league-admin"
                [checked]="chosen"
                (change)="admins().onLeagueAdminCandidateChange(person.userId)"
              />
              <app-person
                [name]="person.displayName"
                [initials]="initialsOf(person.displayName, 'P')"
                [userId]="person.userId"
                [size]="36"
              />
              <span class="who">
                <strong>{{ person.displayName }}</strong>
                <span class="soft small">{{ person.email }}</span>
              </span>
            </label>
          } @empty {
            <p class="state">{{ query() ? words.nobodyFound : words.noCandidates }}</p>
          }
          @if (list.end(); as end) {
            <app-list-end [at]="end" (reached)="list.grow()" />
          }
        </div>
        <app-feedback-lines [error]="admins().error()" />
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="admins().closeLeagueAdminPromotionModal()">
            {{ words.cancel }}
          </button>
          <button
            type="button"
            class="button"
            [disabled]="!admins().canPromoteSelectedLeagueAdmin()"
            (click)="admins().promoteSelectedLeagueAdmin()"
          >
            {{ admins().saving() ? words.promoteSaving : words.promote }}
          </button>
        </div>
      </ng-template>
    </app-dialog>
  `,
  styles: `
    label {
      position: relative;
      display: flex;
      align-items: center;
      gap: var(--space-3);
      min-height: 60px;
      padding: var(--space-2) var(--space-3);
      border-top: 1px solid var(--line);
      cursor: pointer;
    }

    .chosen {
      background: var(--primary-wash);
    }

    .who {
      display: grid;
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
    }

    /* The dialog keeps its height while the user searches. */
    .people {
      min-height: 44dvh;
    }
  `,
})
export class PromotionDialogComponent {
  readonly admins = input.required<LeagueAdminsTopic>();
  readonly texts = input.required<RolesTexts>();

  protected readonly initialsOf = initialsOf;
  /** The search text. It is reset when the dialog opens. */
  protected readonly query = linkedSignal({ source: () => this.admins().dialogOpen(), computation: () => '' });
  private readonly found = computed(() => {
    const query = searchKey(this.query());
    return this.admins()
      .leagueAdminCandidateItems()
      .filter(({ displayName, email }) => isFoundIn(searchKey(`${displayName} ${email}`), query));
  });
  protected readonly list = growingList(this.found, this.query, 20);
}
