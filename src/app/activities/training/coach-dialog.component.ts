import { Component, input, output } from '@angular/core';

import type { TrainingCoach } from '../../core/data/training/training-coach.record';
import { DialogComponent } from '../../shared/dialog.component';
import { PersonComponent } from '../../shared/person.component';
import type { ClassesTopic } from './classes.topic';

@Component({
  selector: 'app-coach-dialog',
  imports: [DialogComponent, PersonComponent],
  template: `
    @let texts = classes().texts();
    <app-dialog
      [eyebrow]="texts.coach"
      [heading]="coach()?.name ?? ''"
      [closeLabel]="texts.close"
      [open]="coach() !== null"
      (closed)="closed.emit()"
    >
      <ng-template>
        @if (coach(); as person) {
          <div class="who">
            <app-person
              [name]="person.name"
              [initials]="classes().getCoachInitials(person.name)"
              [photoUrl]="person.photoUrl"
              [size]="96"
            />
            <span class="pill good">{{ texts.openGroups(classes().getOpenGroupCount(person.id)) }}</span>
          </div>
          <p class="description">{{ person.description }}</p>
        }
      </ng-template>
    </app-dialog>
  `,
  styles: `
    .who {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-3) var(--space-4);
    }

    .description {
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
  `,
})
export class CoachDialogComponent {
  readonly coach = input.required<TrainingCoach | null>();
  readonly classes = input.required<ClassesTopic>();
  readonly closed = output();
}
