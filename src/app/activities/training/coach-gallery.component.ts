import { Component, input, output } from '@angular/core';

import type { TrainingCoach } from '../../core/data/training/training-coach.record';
import { PersonComponent } from '../../shared/person.component';
import type { ClassesTopic } from './classes.topic';

/** Coaches with free spots. Choosing one filters the classes below. */
@Component({
  selector: 'app-coach-gallery',
  imports: [PersonComponent],
  template: `
    @let texts = classes().texts();
    <div class="head">
      <div>
        <p class="eyebrow">{{ texts.technicalTeam }}</p>
        <h2 class="card-title">{{ texts.chooseCoach }}</h2>
      </div>
      @if (selectedCoachId()) {
        <button type="button" class="button quiet small" (click)="allWanted.emit()">{{ texts.showAll }}</button>
      }
    </div>
    @if (classes().availableCoaches(); as coaches) {
      @if (coaches.length > 0) {
        <ul>
          @for (coach of coaches; track coach.id) {
            @let selected = coach.id === selectedCoachId();
            <li class="card" [class.selected]="selected">
              <div class="who">
                <app-person
                  [name]="coach.name"
                  [initials]="classes().getCoachInitials(coach.name)"
                  [photoUrl]="coach.photoUrl"
                  [size]="52"
                />
                <div>
                  <strong>{{ coach.name }}</strong>
                  <p class="soft">{{ texts.openGroups(classes().getOpenGroupCount(coach.id)) }}</p>
                </div>
              </div>
              @if (coach.description) {
                <p class="description soft">{{ coach.description }}</p>
              }
              <div class="ways">
                @if (coach.description) {
                  <button type="button" class="button link small" (click)="profileWanted.emit(coach)">
                    {{ texts.viewFullProfile }}
                  </button>
                }
                <button
                  type="button"
                  class="button small"
                  [class.quiet]="!selected"
                  [attr.aria-pressed]="selected"
                  (click)="coachSelected.emit(coach.id)"
                >
                  {{ selected ? texts.selectedSchedules : texts.viewSchedules }} <span aria-hidden="true">›</span>
                </button>
              </div>
            </li>
          }
        </ul>
      } @else {
        <section class="card state">
          <span class="emoji" aria-hidden="true">🗓️</span>
          <h3 class="card-title">{{ texts.noOpenGroupsTitle }}</h3>
          <p>{{ texts.noOpenGroupsBody }}</p>
        </section>
      }
    }
  `,
  styleUrl: './coach-gallery.component.css',
})
export class CoachGalleryComponent {
  readonly classes = input.required<ClassesTopic>();
  readonly selectedCoachId = input.required<string>();
  readonly coachSelected = output<string>();
  readonly allWanted = output();
  readonly profileWanted = output<TrainingCoach>();
}
