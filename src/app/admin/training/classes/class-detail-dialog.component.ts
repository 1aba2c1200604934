import { Component, computed, input } from '@angular/core';

import type { TrainingGroup } from '../../../core/data/training/training-group.record';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { PersonComponent } from '../../../shared/person.component';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import type { TrainingSectionTopic } from '../training-section.topic';
import type { ClassEditorTopic } from './class-editor.topic';
import { isFull, type EnrolmentTopic } from './enrolment.topic';
import { PlayerPickerDialogComponent } from './player-picker-dialog.component';

const tones = { open: 'good', full: '', closed: 'plain', archived: 'plain' } as const;

/** A class and its players. */
@Component({
  selector: 'app-class-detail-dialog',
  imports: [PhrasePipe, PersonComponent, PlayerPickerDialogComponent, TranslatedDialogComponent],
  template: `
    @let group = shown();
    <app-translated-dialog
      [closeLabel]="'Fechar' | phrase"
      [eyebrow]="group ? section().getCoachName(group.coachId) : ''"
      [heading]="group ? section().nameOf(group) : ''"
      [open]="enrolment().selectedGroupDetail() !== null"
      (closed)="enrolment().closeGroupDetails()"
    >
      <ng-template>
        @if (group) {
          @let schedule = section().formatSchedule(group);
          @if (schedule !== section().nameOf(group)) {
            <p class="soft">{{ schedule }}</p>
          }
          <p class="marks">
            <span class="pill" [class]="tones[group.status]">{{ section().getStatusLabel(group.status) }}</span>
            <span class="pill plain">{{ section().texts().levels[group.level] }}</span>
            <span class="pill plain numbers">{{ group.durationMinutes }} min</span>
            <span class="pill plain numbers">{{
              '{0}/{1} jogadores' | phrase: group.acceptedCount : group.capacity
            }}</span>
          </p>
          @if (group.description) {
            <p translate="no">{{ group.description }}</p>
          }
          <div class="head">
            <h3>Jogadores inscritos</h3>
            <button
              type="button"
              class="icon-button"
              aria-label="Adicionar jogador à turma"
              [disabled]="isFull(group)"
              (click)="enrolment().openManualPlayerPicker(group)"
            >
              +
            </button>
          </div>
          <ul>
            @for (player of enrolment().selectedGroupParticipants(); track player.userId + player.playerId) {
              <li>
                <app-person
                  [name]="player.displayName"
                  [userId]="player.userId"
                  [initials]="section().getCoachInitials(player.displayName)"
                  [size]="32"
                />
                <span class="name">
                  {{ player.displayName }}
                  @if (player.email) {
                    <span class="small soft">{{ player.email }}</span>
                  }
                  @if (player.isDisabled) {
                    <span class="pill warn">{{ section().texts().accountDisabled }}</span>
                  }
                </span>
                <button
                  type="button"
                  class="act"
                  [attr.aria-label]="section().texts().removePlayer(player.displayName)"
                  (click)="enrolment().removePlayer(group, player)"
                >
                  {{ section().texts().remove }}
                </button>
              </li>
            } @empty {
              <li class="soft">Ainda sem jogadores inscritos.</li>
            }
          </ul>
          <div class="app-dialog-foot">
            <button type="button" class="button quiet danger" (click)="enrolment().archiveGroup(group)">
              Arquivar
            </button>
            <button type="button" class="button quiet" (click)="enrolment().closeGroupDetails()">Fechar</button>
            <button type="button" class="button" (click)="editGroupFromDetails(group)">Editar turma</button>
          </div>
        }
      </ng-template>
    </app-translated-dialog>
    <app-player-picker-dialog [section]="section()" [enrolment]="enrolment()" [group]="group" />
  `,
  styles: `
    .marks {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-1);
    }

    .head {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }

    .head > .icon-button {
      background: var(--primary-wash);
      color: var(--primary-deep);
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
    }

    .name {
      display: grid;
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
    }

    .name > .pill {
      justify-self: start;
    }
  `,
})
export class ClassDetailDialogComponent {
  readonly section = input.required<TrainingSectionTopic>();
  readonly enrolment = input.required<EnrolmentTopic>();
  readonly editor = input.required<ClassEditorTopic>();

  protected readonly tones = tones;
  protected readonly isFull = isFull;
  protected readonly shown = computed(() => this.enrolment().selectedGroupDetail());

  protected editGroupFromDetails(group: TrainingGroup): void {
    this.enrolment().closeGroupDetails();
    this.editor().editGroup(group);
  }
}
