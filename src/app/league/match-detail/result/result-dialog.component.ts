import { Component, computed, input } from '@angular/core';

import { ResultSheetComponent, type ResultAction } from '../../../shared/result-sheet.component';
import type { TypedGames } from '../../../shared/score-fields.component';
import type { MatchApprovalsTopic } from './match-approvals.topic';
import type { MatchFeedbackTopic } from '../match-feedback.topic';
import type { MatchLabelsTopic } from '../match-labels.topic';
import type { MatchResultTopic } from './match-result.topic';
import type { MatchSceneTopic } from '../match-scene.topic';

@Component({
  selector: 'app-result-dialog',
  imports: [ResultSheetComponent],
  template: `
    <app-result-sheet
      [language]="scene().language()"
      [open]="result().resultModalOpen()"
      [busy]="feedback().saving()"
      [match]="scene().match()"
      [teams]="labels().teams()"
      [sets]="result().sets()"
      [rules]="scene().selectedLeague()?.structureSettings"
      [isPlayer]="scene().isCurrentUserInMatch() && !scene().canManageResults()"
      [canType]="scene().canEditScoreInputs() && scene().isOpen()"
      [canSubmit]="scene().canSubmitResult()"
      [others]="others()"
      [note]="result().whyTooLate()"
      [unsaved]="scene().canEditMatch() ? hasUnsavedChanges() : undefined"
      [error]="feedback().saveError()"
      (typed)="type($event)"
      (submitted)="result().submitResultFromActions()"
      (closed)="result().closeResultModal()"
    />
  `,
})
export class ResultDialogComponent {
  readonly scene = input.required<MatchSceneTopic>();
  readonly labels = input.required<MatchLabelsTopic>();
  readonly feedback = input.required<MatchFeedbackTopic>();
  readonly result = input.required<MatchResultTopic>();
  readonly approvals = input.required<MatchApprovalsTopic>();
  readonly hasUnsavedChanges = input.required<boolean>();

  protected readonly others = computed((): readonly ResultAction[] => {
    const scene = this.scene();
    const run = this.approvals().validateTypedResult;
    return [
      ...(scene.canConfirmResult() ? [{ label: scene.uiText().confirmResultLabel, run }] : []),
      ...(scene.canFinalizeResult() ? [{ label: scene.uiText().finalizeResultLabel, run }] : []),
    ];
  });

  protected type({ place, side, event }: TypedGames): void {
    this.result().onSetScoreChange(place, side, event);
  }
}
