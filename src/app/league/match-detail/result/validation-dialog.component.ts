import { ChangeDetectionStrategy, Component, input } from '@angular/core';

import { DialogComponent } from '../../../shared/dialog.component';
import { PersonComponent } from '../../../shared/person.component';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import type { MatchApprovalsTopic } from './match-approvals.topic';
import type { MatchFeedbackTopic } from '../match-feedback.topic';
import type { MatchLabelsTopic } from '../match-labels.topic';
import type { MatchResultTopic } from './match-result.topic';
import type { MatchSceneTopic } from '../match-scene.topic';

/** A manager looks at a submitted result once more, and makes it official or sends it back with a note. */
@Component({
  selector: 'app-validation-dialog',
  imports: [DialogComponent, FeedbackLinesComponent, PersonComponent],
  template: `
    @let texts = scene().uiText();
    @let saving = feedback().saving();
    <app-dialog
      [heading]="texts.validateResultLabel"
      [closeLabel]="scene().sentences().close"
      [open]="approvals().validateResultModalOpen() && scene().canShowValidateResultAction()"
      (closed)="approvals().closeValidateResultModal()"
    >
      <ng-template>
        <div class="versus">
          @for (player of labels().players(); track $index) {
            <div class="player">
              <app-person
                [name]="player.name"
                [userId]="player.userId"
                [initials]="player.initials"
                [photoUrl]="player.avatarUrl"
                [size]="42"
              />
              <span class="small">{{ player.name }}</span>
            </div>
            @if ($index === 1) {
              <span class="pill plain">vs</span>
            }
          }
        </div>

        <dl class="sets numbers">
          @for (index of result().setIndexes(); track index) {
            @let gamesA = result().getSetTeamAScore(index);
            @let gamesB = result().getSetTeamBScore(index);
            @let isPlayed = gamesA > 0 || gamesB > 0;
            <div [class.soft]="!isPlayed">
              <dt>{{ texts.setLabel(index) }}</dt>
              <dd>{{ isPlayed ? gamesA + '-' + gamesB : '—' }}</dd>
            </div>
          }
        </dl>

        @if (approvals().scoreSummary(); as summary) {
          <dl class="summary numbers">
            <div>
              <dt class="small">{{ texts.setsLabel }}</dt>
              <dd>{{ summary.setsA }}-{{ summary.setsB }}</dd>
            </div>
            <div>
              <dt class="small">{{ texts.gamesLabel }}</dt>
              <dd>{{ summary.gamesA }}-{{ summary.gamesB }}</dd>
            </div>
            <div>
              <dt class="small">{{ texts.winnerLabel }}</dt>
              <dd>
                {{
                  summary.winner === 'teamA' ? texts.teamALabel : summary.winner === 'teamB' ? texts.teamBLabel : '—'
                }}
              </dd>
            </div>
          </dl>
        }

        @if (approvals().resultRejectionNoteOpen()) {
          <label class="field">
            <span class="label">{{ texts.rejectionNoteLabel }}</span>
            <textarea
              class="input"
              rows="3"
              [placeholder]="texts.rejectionNotePlaceholder"
              [value]="approvals().resultRejectionNote()"
              (input)="approvals().onResultRejectionNoteInput($event)"
            ></textarea>
          </label>
        }
        <app-feedback-lines [error]="feedback().saveError()" />

        <div class="app-dialog-foot">
          @if (approvals().resultRejectionNoteOpen()) {
            <button type="button" class="button quiet" (click)="approvals().closeResultRejectionNote()">
              {{ texts.cancelLabel }}
            </button>
            <button
              type="button"
              class="button danger"
              [disabled]="saving"
              (click)="approvals().rejectSubmittedResultFromValidation()"
            >
              {{ saving ? texts.savingMatchLabel : texts.sendRejectionLabel }}
            </button>
          } @else {
            <button type="button" class="button quiet" (click)="approvals().closeValidateResultModal()">
              {{ texts.cancelLabel }}
            </button>
            <button
              type="button"
              class="button quiet danger"
              [disabled]="saving"
              (click)="approvals().openResultRejectionNote()"
            >
              {{ texts.rejectLabel }}
            </button>
            <button type="button" class="button" [disabled]="saving" (click)="approvals().validateResultFromActions()">
              {{ saving ? texts.savingMatchLabel : texts.validateLabel }}
            </button>
          }
        </div>
      </ng-template>
    </app-dialog>
  `,
  styles: `
    .versus {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr)) auto repeat(2, minmax(0, 1fr));
      gap: var(--space-2);
      align-items: center;
    }

    .player {
      display: grid;
      justify-items: center;
      gap: var(--space-1);
      align-self: start;
      font-weight: var(--weight-strong);
      text-align: center;
    }

    .player .small {
      display: -webkit-box;
      max-width: 100%;
      overflow: hidden;
      overflow-wrap: break-word;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 3;
    }

    .versus .pill {
      align-self: start;
      margin-top: 9px;
    }

    @media (width < 600px) {
      .player .small {
        font-size: var(--text-tiny);
      }
    }

    dl {
      border-radius: var(--corner-control);
      background: var(--ground);
    }

    .sets {
      padding: var(--space-2) var(--space-4);
    }

    .sets div {
      display: flex;
      justify-content: space-between;
      padding: var(--space-2) 0;
      font-weight: var(--weight-strong);
    }

    .sets div + div {
      border-top: 1px solid var(--line);
    }

    .sets dd {
      font-size: var(--text-card);
      font-weight: var(--weight-card);
    }

    .summary {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      padding: var(--space-3);
      text-align: center;
    }

    .summary dt {
      color: var(--ink-soft);
    }

    .summary dd {
      font-weight: var(--weight-card);
    }

    /* Large letters: two players a line, and every figure on a line of its own. */
    @container (width < 15em) {
      .versus {
        grid-template-columns: repeat(2, minmax(0, 1fr));
      }

      .versus .pill {
        grid-column: 1 / -1;
        justify-self: center;
        margin: 0;
      }

      .summary {
        grid-template-columns: minmax(0, 1fr);
        gap: var(--space-2);
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ValidationDialogComponent {
  readonly scene = input.required<MatchSceneTopic>();
  readonly labels = input.required<MatchLabelsTopic>();
  readonly feedback = input.required<MatchFeedbackTopic>();
  readonly result = input.required<MatchResultTopic>();
  readonly approvals = input.required<MatchApprovalsTopic>();
}
