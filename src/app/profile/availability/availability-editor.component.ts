import { Component, input } from '@angular/core';

import { DialogComponent } from '../../shared/dialog.component';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { WeekGridComponent } from '../../shared/week-grid/week-grid.component';
import type { WeekPaintingTopic } from '../../shared/week-grid/week-painting.topic';
import type { AvailabilityTopic } from './availability.topic';
import type { ProfileSceneTopic } from '../profile-scene.topic';

@Component({
  selector: 'app-availability-editor',
  imports: [DialogComponent, FeedbackLinesComponent, WeekGridComponent],
  template: `
    @let texts = scene().texts();
    @let saving = availability().availabilitySaving();
    <app-dialog
      [heading]="texts.availabilityModalTitle"
      [closeLabel]="texts.closeLabel"
      [locked]="saving"
      [open]="availability().availabilityEditorOpen()"
      (closed)="availability().closeAvailabilityEditor()"
    >
      <ng-template>
        <p class="soft small">{{ texts.availabilityGridHelp }}</p>
        <app-week-grid
          [painting]="painting()"
          [label]="texts.availabilityModalTitle"
          [timeLabel]="texts.availabilityGridTimeLabel"
          startsAt="18:00"
        />
        <div class="selected">
          <span class="small" role="status">{{
            texts.availabilityGridSelectedLabel(availability().selection().size)
          }}</span>
          <button
            type="button"
            class="button quiet small"
            [disabled]="availability().selection().size === 0"
            (click)="availability().clearAvailabilityGrid()"
          >
            {{ texts.availabilityGridClearLabel }}
          </button>
        </div>
        <div class="check small">
          <h3>{{ texts.validationTitle }}</h3>
          @for (warning of availability().availabilityWarnings(); track warning) {
            <p class="bad">{{ warning }}</p>
          } @empty {
            <p class="good">{{ texts.validationNoIssues }}</p>
          }
        </div>
        <app-feedback-lines [error]="availability().availabilityError()" />
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="availability().closeAvailabilityEditor()">
            {{ texts.cancelLabel }}
          </button>
          <button
            type="button"
            class="button"
            [disabled]="availability().hasAvailabilityIssues()"
            (click)="availability().saveAvailability()"
          >
            {{ saving ? texts.savingAvailabilityLabel : texts.saveAvailabilityLabel }}
          </button>
        </div>
      </ng-template>
    </app-dialog>
  `,
  styleUrl: '../editor.css',
  styles: `
    /* Keeps the buttons below visible. */
    app-week-grid {
      max-height: max(240px, calc(100dvh - 440px));
    }

    .selected {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-3);
    }

    .check {
      padding: var(--space-3) var(--space-4);
      border-radius: var(--corner-control);
      background: var(--ground);
    }

    h3 {
      font-size: inherit;
      font-weight: var(--weight-card);
    }

    .good {
      color: var(--good);
    }

    .bad {
      color: var(--bad);
    }
  `,
})
export class AvailabilityEditorComponent {
  readonly scene = input.required<ProfileSceneTopic>();
  readonly availability = input.required<AvailabilityTopic>();
  readonly painting = input.required<WeekPaintingTopic>();
}
