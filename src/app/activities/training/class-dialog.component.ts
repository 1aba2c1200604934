import { Component, computed, input, output } from '@angular/core';

import type { TrainingGroup } from '../../core/data/training/training-group.record';
import { DialogComponent } from '../../shared/dialog.component';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { PersonComponent } from '../../shared/person.component';
import type { ClassesTopic } from './classes.topic';
import type { JoiningTopic } from './joining.topic';
import { getAvailableSpots } from './training-schedule.rules';

/** The details of a class, with its players and the request to join. */
@Component({
  selector: 'app-class-dialog',
  imports: [DialogComponent, FeedbackLinesComponent, PersonComponent],
  template: `
    @let texts = classes().texts();
    @let shown = group();
    @let sending = !!shown && joining().submittingGroupId() === shown.id;
    <app-dialog
      [eyebrow]="shown ? (classes().getCoach(shown.coachId)?.name ?? shown.coachName) : ''"
      [heading]="shown ? classes().getGroupDisplayName(shown) : ''"
      [closeLabel]="texts.close"
      [open]="shown !== null"
      [locked]="sending"
      (closed)="closed.emit()"
    >
      <ng-template>
        @if (shown) {
          <p>
            <span class="pill numbers" [class]="getAvailableSpots(shown) > 0 ? 'good' : 'plain'">{{
              texts.spotCount(getAvailableSpots(shown))
            }}</span>
          </p>
          @if (shown.description) {
            <p>{{ shown.description }}</p>
          }
          <dl class="facts">
            <dt>{{ texts.weeklySchedule }}</dt>
            <dd>{{ classes().formatGroupSchedule(shown) }}</dd>
            <dt>{{ texts.nextClass }}</dt>
            <dd>{{ classes().getNextSessionLabel(shown) }}</dd>
            <dt>{{ texts.duration }}</dt>
            <dd>{{ shown.durationMinutes }} {{ texts.minutes }}</dd>
            <dt>{{ texts.level }}</dt>
            <dd>{{ classes().getLevelLabel(shown.level) }}</dd>
          </dl>
          <section>
            <h3>{{ texts.enrolledPlayers }}</h3>
            <ul>
              @for (player of shown.participants; track player.userId + player.playerId) {
                <li>
                  <app-person
                    [name]="player.displayName"
                    [userId]="player.userId"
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
          @for (person of classes().people(); track person.playerId) {
            @if (classes().isEnrolled(shown.id, person.playerId)) {
              <p class="notice good">{{ labelFor(texts.enrolled, person.name) }}</p>
            }
          }
          <div class="app-dialog-foot">
            @for (person of classes().people(); track person.playerId) {
              @let request = classes().getRequestForGroup(shown.id, person.playerId);
              @let isSent = sending && joining().submittingPlayerId() === person.playerId;
              @if (classes().isEnrolled(shown.id, person.playerId)) {
                <!-- Shown above. -->
              } @else if (request?.status === 'pending') {
                <button type="button" class="button" disabled>{{ labelFor(texts.requestPending, person.name) }}</button>
              } @else if (getAvailableSpots(shown) > 0) {
                <button
                  type="button"
                  class="button"
                  [disabled]="!classes().isOwnPartKnown() || joining().submittingGroupId() !== ''"
                  (click)="joining().requestJoin(shown, person.playerId)"
                >
                  {{ isSent ? texts.sending : labelFor(request ? texts.requestAgain : texts.requestJoin, person.name) }}
                </button>
              }
            }
          </div>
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
})
export class ClassDialogComponent {
  readonly group = input.required<TrainingGroup | null>();
  readonly classes = input.required<ClassesTopic>();
  readonly joining = input.required<JoiningTopic>();
  readonly closed = output();

  protected readonly labelFor = (label: string, name: string): string => (name ? `${label} · ${name}` : label);
  protected readonly error = computed(() => {
    const message = this.joining().message();
    return message?.tone === 'error' ? message.text : (this.classes().whyOwnPartNotLoaded() ?? null);
  });
  protected readonly getAvailableSpots = getAvailableSpots;
}
