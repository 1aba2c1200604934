import { Component, computed, input } from '@angular/core';

import { DialogComponent } from '../../../shared/dialog.component';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { matchQuestionTexts } from '../../../shared/match-questions.texts';
import { ScoreBoardComponent } from '../../../shared/score-board.component';
import { ValueDirective } from '../../../shared/value.directive';
import type { MatchApprovalsTopic } from './match-approvals.topic';
import type { MatchFeedbackTopic } from '../match-feedback.topic';
import type { MatchLabelsTopic } from '../match-labels.topic';
import type { MatchResultTopic } from './match-result.topic';
import type { MatchSceneTopic } from '../match-scene.topic';

/** A manager checks a submitted result, then makes it official or sends it back with a note. */
@Component({
  selector: 'app-validation-dialog',
  imports: [DialogComponent, FeedbackLinesComponent, ScoreBoardComponent, ValueDirective],
  template: `
    @let texts = scene().uiText();
    @let saving = feedback().saving();
    <app-dialog
      [heading]="texts.validateResultLabel"
      [closeLabel]="scene().sentences().close"
      [open]="approvals().validateResultModalOpen() && scene().canShowValidateResultAction()"
      [locked]="saving"
      (closed)="approvals().closeValidateResultModal()"
    >
      <ng-template>
        @if (scene().match(); as match) {
          <p class="numbers">{{ labels().getMatchDateTimeLabel(match) }}</p>
        }
        <app-score-board [players]="labels().players()" [sets]="sets()" />
        @if (scene().requests().result; as result) {
          <p class="soft">{{ scene().sentences().playersAccepted(result.approvers.length, result.required) }}</p>
          @if (result.approvers.length === 0) {
            <p class="notice warn">{{ notAgreed() }}</p>
          }
        }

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
              <dd>{{ winner() }}</dd>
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
              [appValue]="approvals().resultRejectionNote()"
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
            <button type="button" class="button danger" (click)="approvals().rejectSubmittedResultFromValidation()">
              {{ saving ? texts.savingMatchLabel : texts.sendRejectionLabel }}
            </button>
          } @else {
            <button type="button" class="button quiet" (click)="approvals().closeValidateResultModal()">
              {{ texts.cancelLabel }}
            </button>
            <button type="button" class="button quiet danger" (click)="approvals().openResultRejectionNote()">
              {{ texts.rejectLabel }}
            </button>
            <button type="button" class="button" (click)="approvals().validateResultFromActions()">
              {{ saving ? texts.savingMatchLabel : texts.validateLabel }}
            </button>
          }
        </div>
      </ng-template>
    </app-dialog>
  `,
  styles: `
    .summary {
      display: grid;
      grid-template-columns: auto auto minmax(0, 1fr);
      gap: var(--space-5);
      padding: var(--space-3) var(--space-4);
      border-radius: var(--corner-control);
      background: var(--ground);
    }

    .summary dt {
      color: var(--ink-soft);
    }

    .summary dd {
      font-weight: var(--weight-card);
    }

    /* Large font size: one number a line. */
    @container (width < 15em) {
      .summary {
        grid-template-columns: minmax(0, 1fr);
        gap: var(--space-2);
      }
    }
  `,
})
export class ValidationDialogComponent {
  readonly scene = input.required<MatchSceneTopic>();
  readonly labels = input.required<MatchLabelsTopic>();
  readonly feedback = input.required<MatchFeedbackTopic>();
  readonly result = input.required<MatchResultTopic>();
  readonly approvals = input.required<MatchApprovalsTopic>();

  protected readonly notAgreed = computed(() => matchQuestionTexts[this.scene().language()].notAgreed);
  protected readonly sets = computed(() => this.result().sets());
  protected readonly winner = computed(() => {
    const side = this.approvals().scoreSummary()?.winner;
    return side ? this.labels().teams()[side === 'teamA' ? 0 : 1] : '—';
  });
}
