import { Component, input } from '@angular/core';

import { DialogComponent } from '../../shared/dialog.component';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { ValueDirective } from '../../shared/value.directive';
import type { MatchFeedbackTopic } from './match-feedback.topic';
import type { MatchScheduleTopic } from './schedule/match-schedule.topic';
import type { MatchSceneTopic } from './match-scene.topic';

@Component({
  selector: 'app-door-code-dialog',
  imports: [DialogComponent, FeedbackLinesComponent, ValueDirective],
  template: `
    @let texts = scene().uiText();
    <app-dialog
      [eyebrow]="texts.adminToolsEyebrow"
      [heading]="texts.editEntryCodeLabel"
      [closeLabel]="scene().sentences().close"
      [open]="schedule().entryCodeModalOpen() && scene().canManageMatch()"
      [locked]="feedback().saving()"
      (closed)="schedule().closeEntryCodeModal()"
    >
      <ng-template>
        <form novalidate (submit)="$event.preventDefault(); schedule().saveEntryCodeFromActions()">
          <label class="field">
            <span class="label">{{ texts.scheduleEntryCodeInputLabel }}</span>
            <input
              class="input"
              type="text"
              autocomplete="off"
              [placeholder]="texts.entryCodePlaceholder"
              [appValue]="schedule().editableEntryCode()"
              (input)="schedule().onEntryCodeInput($event)"
            />
            <span class="hint">{{ texts.entryCodeHelp }}</span>
          </label>
          <app-feedback-lines [message]="feedback().saveMessage()" [error]="feedback().saveError()" />
          <div class="app-dialog-foot">
            <button type="button" class="button quiet" (click)="schedule().closeEntryCodeModal()">
              {{ texts.cancelLabel }}
            </button>
            <button class="button">
              {{ feedback().saving() ? texts.savingMatchLabel : texts.saveMatchLabel }}
            </button>
          </div>
        </form>
      </ng-template>
    </app-dialog>
  `,
  styles: `
    form {
      display: contents;
    }
  `,
})
export class DoorCodeDialogComponent {
  readonly scene = input.required<MatchSceneTopic>();
  readonly feedback = input.required<MatchFeedbackTopic>();
  readonly schedule = input.required<MatchScheduleTopic>();
}
