import { Component, input } from '@angular/core';

import { DialogComponent } from '../dialog.component';
import { FeedbackLinesComponent } from '../feedback-lines.component';
import type { FriendlyMatchActionsTopic } from './friendly-match-actions.topic';
import type { FriendlyMatchTexts } from './friendly-match.texts';

/** Asks the creator for confirmation before a friendly match is cancelled. */
@Component({
  selector: 'app-friendly-match-cancel-dialog',
  imports: [DialogComponent, FeedbackLinesComponent],
  template: `
    @let target = actions().friendlyMatchCancelTarget();
    @let busy = !!target && actions().friendlyMatchActionId() === target.id;
    <app-dialog
      [heading]="texts().cancelMatchTitle"
      [open]="!!target"
      [locked]="busy"
      (closed)="actions().closeFriendlyMatchCancelDialog()"
    >
      <ng-template>
        <p>{{ texts().cancelMatchBody }}</p>
        <app-feedback-lines [error]="target ? actions().getFriendlyMatchActionError(target.id) || null : null" />
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="actions().closeFriendlyMatchCancelDialog()">
            {{ texts().keepMatch }}
          </button>
          <button type="button" class="button danger" (click)="actions().confirmFriendlyMatchCancellation()">
            {{ busy ? '…' : texts().cancelMatch }}
          </button>
        </div>
      </ng-template>
    </app-dialog>
  `,
})
export class FriendlyMatchCancelDialogComponent {
  readonly actions = input.required<FriendlyMatchActionsTopic>();
  readonly texts = input.required<FriendlyMatchTexts>();
}
