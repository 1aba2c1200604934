import { ChangeDetectionStrategy, Component, input } from '@angular/core';

import { DialogComponent } from '../../shared/dialog.component';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import type { LeagueAdminsTopic } from './league-admins.topic';
import type { RolesTexts } from './roles.texts';

/** Chooses who becomes an admin of the club's leagues. */
@Component({
  selector: 'app-promotion-dialog',
  imports: [DialogComponent, FeedbackLinesComponent],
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
        <div class="people" role="radiogroup" [attr.aria-label]="words.dialogTitle">
          @for (person of admins().leagueAdminCandidateItems(); track person.userId) {
            @let chosen = person.userId === admins().selectedCandidateUserId();
            <label [class.chosen]="chosen">
              <input
                type="radio"
                name="league-admin"
                [checked]="chosen"
                [disabled]="admins().saving()"
                (change)="admins().onLeagueAdminCandidateChange(person.userId)"
              />
              <span class="who">
                <strong>{{ person.displayName }}</strong>
                <span class="soft small">{{ person.email }}</span>
              </span>
              @if (chosen) {
                <span class="mark" aria-hidden="true">✓</span>
              }
            </label>
          } @empty {
            <p class="state">{{ words.noCandidates }}</p>
          }
        </div>
        <app-feedback-lines [error]="admins().error()" />
        <div class="app-dialog-foot">
          <button
            type="button"
            class="button quiet"
            [disabled]="admins().saving()"
            (click)="admins().closeLeagueAdminPromotionModal()"
          >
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

    .mark {
      color: var(--primary-deep);
      font-weight: var(--weight-title);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PromotionDialogComponent {
  readonly admins = input.required<LeagueAdminsTopic>();
  readonly texts = input.required<RolesTexts>();
}
