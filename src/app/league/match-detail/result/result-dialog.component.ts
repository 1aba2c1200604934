import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

import { DialogComponent } from '../../../shared/dialog.component';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import type { MatchFeedbackTopic } from '../match-feedback.topic';
import type { MatchLabelsTopic } from '../match-labels.topic';
import type { MatchResultTopic } from './match-result.topic';
import type { MatchSceneTopic } from '../match-scene.topic';
import { gamesIn } from './match-score.rules';

/** The games of each set, typed by those who played them or by a manager. */
@Component({
  selector: 'app-result-dialog',
  imports: [DialogComponent, FeedbackLinesComponent],
  template: `
    @let texts = scene().uiText();
    <app-dialog
      [eyebrow]="texts.resultEyebrow"
      [heading]="texts.submitResultLabel"
      [closeLabel]="scene().sentences().close"
      [open]="result().resultModalOpen()"
      (closed)="result().closeResultModal()"
    >
      <ng-template>
        <div class="score">
          <h3 class="card-title">{{ texts.scoreSummaryTitle }}</h3>
          <p class="team small">{{ teams()[0] }}</p>
          <p class="team small">{{ teams()[1] }}</p>
          @for (index of result().setIndexes(); track index) {
            @let set = texts.setLabel(index);
            <span class="set">{{ set }}</span>
            <input
              #teamA
              class="input numbers"
              type="number"
              inputmode="numeric"
              min="0"
              max="7"
              [attr.aria-label]="set + ' · ' + texts.teamALabel"
              [disabled]="!canType()"
              [value]="result().getSetTeamAScore(index)"
              (focus)="teamA.select()"
              (input)="tidy(teamA); result().onSetScoreChange(index, 'teamA', $event)"
            />
            <span class="colon" aria-hidden="true">:</span>
            <input
              #teamB
              class="input numbers"
              type="number"
              inputmode="numeric"
              min="0"
              max="7"
              [attr.aria-label]="set + ' · ' + texts.teamBLabel"
              [disabled]="!canType()"
              [value]="result().getSetTeamBScore(index)"
              (focus)="teamB.select()"
              (input)="tidy(teamB); result().onSetScoreChange(index, 'teamB', $event)"
            />
          }
        </div>

        @if (result().unsentResult(); as unsent) {
          @if (!unsent.canSend) {
            <p class="notice warn" role="status">{{ unsent.text }}</p>
          }
        }
        @if (scene().canEditMatch()) {
          <p class="notice small" [class]="hasUnsavedChanges() ? 'warn' : 'good'">
            {{ hasUnsavedChanges() ? texts.unsavedChangesLabel : texts.noUnsavedChangesLabel }}
          </p>
          @if (scene().isCurrentUserInMatch() && !scene().canManageResults()) {
            <p class="hint">{{ texts.adminConfirmNote }}</p>
          }
          <app-feedback-lines [error]="feedback().saveError()" />
          <div class="actions">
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
  styles: `
    .score {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr) auto minmax(0, 1fr);
      gap: var(--space-3);
      align-items: center;
    }

    h3 {
      grid-column: 1 / -1;
    }

    .team {
      align-self: end;
      color: var(--ink-soft);
      font-weight: var(--weight-strong);
      text-align: center;
      overflow-wrap: break-word;
    }

    .team:first-of-type {
      grid-column: 2;
    }

    .team:last-of-type {
      grid-column: 4;
    }

    /* Large letters: no name fits above its numbers. */
    @container (width < 15em) {
      .score > .team {
        grid-column: 1 / -1;
        text-align: left;
      }
    }

    .set,
    .colon {
      font-weight: var(--weight-card);
    }

    .input {
      padding: 0;
      font-size: 22px;
      font-weight: var(--weight-card);
      text-align: center;
      appearance: textfield;
    }

    .input::-webkit-inner-spin-button {
      display: none;
    }

    .actions {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-3);
    }

    .actions > * {
      flex: 1 1 200px;
    }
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
    const [a1, a2, b1, b2] = this.labels()
      .players()
      .map(({ name }) => name);
    return [`${a1} / ${a2}`, `${b1} / ${b2}`];
  });

  /** The field shows what counts: a number of games that a set can have. */
  protected tidy(field: HTMLInputElement): void {
    field.value = String(gamesIn(field.value));
  }
}
