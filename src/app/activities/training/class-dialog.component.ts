import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';

import type { TrainingGroup } from '../../core/data/training/training-group.record';
import { DialogComponent } from '../../shared/dialog.component';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { lastShown } from '../../shared/last-shown';
import { PersonComponent } from '../../shared/person.component';
import type { ClassesTopic } from './classes.topic';
import type { JoiningTopic } from './joining.topic';
import { getAvailableSpots } from './training-schedule.rules';

/** A class, who is in it, and the way in. */
@Component({
  selector: 'app-class-dialog',
  imports: [DialogComponent, FeedbackLinesComponent, PersonComponent],
  template: `
    @let texts = classes().texts();
    @let group = shown();
    <app-dialog
      [eyebrow]="group ? (classes().getCoach(group.coachId)?.name ?? group.coachName) : ''"
      [heading]="group ? classes().getGroupDisplayName(group) : ''"
      [closeLabel]="texts.close"
      [open]="this.group() !== null"
      (closed)="closed.emit()"
    >
      <ng-template>
        @if (group) {
          <p>
            <span class="pill good numbers">{{ texts.spotCount(getAvailableSpots(group)) }}</span>
          </p>
          @if (group.description) {
            <p>{{ group.description }}</p>
          }
          <dl class="facts">
            <dt>{{ texts.weeklySchedule }}</dt>
            <dd>{{ classes().formatGroupSchedule(group) }}</dd>
            <dt>{{ texts.nextClass }}</dt>
            <dd>{{ classes().getNextSessionLabel(group) }}</dd>
            <dt>{{ texts.duration }}</dt>
            <dd>{{ group.durationMinutes }} {{ texts.minutes }}</dd>
            <dt>{{ texts.level }}</dt>
            <dd>{{ classes().getLevelLabel(group.level) }}</dd>
          </dl>
          <section>
            <h3>{{ texts.enrolledPlayers }}</h3>
            <ul>
              @for (player of group.participants; track player.userId) {
                <li>
                  <app-person
                    [name]="player.displayName"
                    [initials]="classes().getCoachInitials(player.displayName)"
                    [size]="32"
                  />
                  {{ player.displayName }}
                </li>
              } @empty {
                <li class="soft">{{ texts.noEnrolledPlayers }}</li>
              }
            </ul>
          </section>
          <app-feedback-lines [error]="error()" />
          @if (request()?.status === 'pending') {
            <button type="button" class="button wide" disabled>{{ texts.requestPending }}</button>
          } @else {
            @let sending = joining().submittingGroupId() === group.id;
            <button type="button" class="button wide" [disabled]="sending" (click)="joining().requestJoin(group)">
              {{ sending ? texts.sending : request() ? texts.requestAgain : texts.requestJoin }}
            </button>
          }
        }
      </ng-template>
    </app-dialog>
  `,
  styles: `
    section {
      display: grid;
      gap: var(--space-2);
    }

    h3 {
      font-size: var(--text-body);
      font-weight: var(--weight-card);
    }

    ul {
      display: grid;
      gap: var(--space-2);
    }

    li {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      overflow-wrap: anywhere;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ClassDialogComponent {
  readonly group = input.required<TrainingGroup | null>();
  readonly classes = input.required<ClassesTopic>();
  readonly joining = input.required<JoiningTopic>();
  readonly closed = output();

  /** As it was when it was opened, also while it closes. */
  protected readonly shown = lastShown(this.group);
  protected readonly request = computed(() => {
    const group = this.shown();
    return group && this.classes().getRequestForGroup(group.id);
  });
  protected readonly error = computed(() => {
    const message = this.joining().message();
    return message?.tone === 'error' ? message.text : null;
  });
  protected readonly getAvailableSpots = getAvailableSpots;
}
