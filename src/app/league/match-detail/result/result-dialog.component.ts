import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

import { calledNames } from '../../../core/names/called-names.rules';
import { DialogComponent } from '../../../shared/dialog.component';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { ScoreFieldsComponent, setProblemIn, type TypedGames } from '../../../shared/score-fields.component';
import type { MatchFeedbackTopic } from '../match-feedback.topic';
import type { MatchLabelsTopic } from '../match-labels.topic';
import type { MatchResultTopic } from './match-result.topic';
import type { MatchSceneTopic } from '../match-scene.topic';
import { gamesIn } from './set-scores.rules';

/** The games of each set, typed by those who played them or by a manager. */
@Component({
  selector: 'app-result-dialog',
  imports: [DialogComponent, FeedbackLinesComponent, ScoreFieldsComponent],
  template: `
    @let texts = scene().uiText();
    <app-dialog
      [heading]="texts.submitResultLabel"
      [closeLabel]="scene().sentences().close"
      [open]="result().resultModalOpen()"
      (closed)="result().closeResultModal()"
    >
      <ng-template>
        <app-score-fields
          [teams]="teams()"
          [sideLabels]="[texts.teamALabel, texts.teamBLabel]"
          [sets]="sets()"
          [disabled]="!canType()"
          [problem]="problem()"
          (typed)="type($event)"
        />

        @if (result().unsentResult(); as unsent) {
          @if (!unsent.canSend) {
            <p class="notice warn" role="status">{{ unsent.text }}</p>
          }
        }
        @if (scene().canEditMatch()) {
          @if (hasUnsavedChanges()) {
            <p class="notice small warn">{{ texts.unsavedChangesLabel }}</p>
          }
          @if (scene().isCurrentUserInMatch() && !scene().canManageResults()) {
            <p class="hint">{{ texts.adminConfirmNote }}</p>
          }
          <app-feedback-lines [error]="problem() ? null : feedback().saveError()" />
          <div class="app-dialog-foot">
            @if (scene().canSubmitMock()) {
              <button
                type="button"
                class="button"
                [disabled]="feedback().saving()"
                (click)="result().submitResultFromActions()"
              >
                {{ feedback().saving() ? texts.savingMatchLabel : texts.submitResultLabel }}
              </button>
            }
            @if (scene().canConfirmMock()) {
              <button
                type="button"
                class="button quiet"
                [disabled]="feedback().saving()"
                (click)="result().confirmMockResult()"
              >
                {{ texts.confirmResultLabel }}
              </button>
            }
            @if (scene().canFinalizeMock()) {
              <button
                type="button"
                class="button"
                [disabled]="feedback().saving()"
                (click)="result().finalizeMockResult()"
              >
                {{ texts.finalizeResultLabel }}
              </button>
            }
          </div>
        }
      </ng-template>
    </app-dialog>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ResultDialogComponent {
  readonly scene = input.required<MatchSceneTopic>();
  readonly labels = input.required<MatchLabelsTopic>();
  readonly feedback = input.required<MatchFeedbackTopic>();
  readonly result = input.required<MatchResultTopic>();
  readonly hasUnsavedChanges = input.required<boolean>();

  protected readonly canType = computed(() => this.scene().canEditScoreInputs() && this.scene().isOpen());
  protected readonly teams = computed(() => {
    const [a1, a2, b1, b2] = calledNames(
      this.labels()
        .players()
        .map(({ name }) => name),
    );
    return [`${a1} / ${a2}`, `${b1} / ${b2}`];
  });

  protected readonly sets = computed(() => {
    const result = this.result();
    return result.setIndexes().map((index) => ({
      label: this.scene().uiText().setLabel(index),
      teamA: result.getSetTeamAScore(index),
      teamB: result.getSetTeamBScore(index),
    }));
  });

  /** What is wrong with one set stands below it. */
  protected readonly problem = computed(() => setProblemIn(this.feedback().saveError()));

  /** The field shows what counts: a number of games that a set can have. */
  protected type({ place, side, event }: TypedGames): void {
    const field = event.target as HTMLInputElement;
    field.value = String(gamesIn(field.value));
    this.result().onSetScoreChange(place, side, event);
  }
}
