import { Component, input } from '@angular/core';

import type { TrainingLevel } from '../../../core/data/training/training-group.record';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { NumberComponent } from '../../../shared/number.component';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import type { TrainingSectionTopic } from '../training-section.topic';
import type { AutomaticClassesTopic } from './automatic-classes.topic';
import { durations, levels } from './class-plan-fields';

@Component({
  selector: 'app-automatic-classes-dialog',
  imports: [PhrasePipe, FeedbackLinesComponent, NumberComponent, TranslatedDialogComponent],
  template: `
    @let saving = automatic().saving();
    @let plan = automatic().plan();
    @let count = automatic().automaticGroupPreviewCount();
    @let coachError = automatic().getAutomaticGroupFieldError('coachId');
    @let capacityError = automatic().getAutomaticGroupFieldError('capacity');
    @let durationError = automatic().getAutomaticGroupFieldError('durationMinutes');
    <app-translated-dialog
      [eyebrow]="'Turmas automáticas' | phrase"
      [heading]="'Preencher horários disponíveis' | phrase"
      [closeLabel]="'Fechar' | phrase"
      [open]="automatic().automaticGroupEditorOpen()"
      [locked]="saving"
      (closed)="automatic().closeAutomaticGroupGenerator()"
    >
      <ng-template>
        <p class="soft">Vamos criar o máximo de turmas que caibam nos períodos livres do treinador.</p>
        <div class="fields">
          <label class="field">
            <span class="label">Treinador</span>
            <select
              #coach
              class="input"
              [attr.aria-invalid]="coachError ? true : null"
              (change)="automatic().change({ coachId: coach.value })"
            >
              @for (person of section().activeCoaches(); track person.id) {
                <option [value]="person.id" [selected]="person.id === plan.coachId">
                  {{ person.name }}
                </option>
              }
            </select>
            <span class="error small">{{ coachError }}</span>
          </label>
          <label class="field">
            <span class="label">Lotação máxima</span>
            <app-number
              #capacity
              [smallest]="1"
              [most]="30"
              [error]="capacityError"
              [value]="plan.capacity"
              (input)="automatic().change({ capacity: capacity.number() })"
            />
          </label>
          <label class="field">
            <span class="label">Duração</span>
            <select
              #duration
              class="input"
              [attr.aria-invalid]="durationError ? true : null"
              (change)="automatic().change({ durationMinutes: +duration.value })"
            >
              @for (minutes of durations; track minutes) {
                <option [value]="minutes" [selected]="minutes === plan.durationMinutes">
                  {{ '{0} minutos' | phrase: minutes }}
                </option>
              }
            </select>
            <span class="error small">{{ durationError }}</span>
          </label>
          <label class="field">
            <span class="label">Nível (opcional)</span>
            <select #level class="input" (change)="automatic().change({ level: toLevel(level.value) })">
              @for (option of levels; track option.value) {
                <option [value]="option.value" [selected]="option.value === plan.level">
                  {{ (option.value === 'all' ? 'Sem nível definido' : option.label) | phrase }}
                </option>
              }
            </select>
          </label>
        </div>
        <div class="notice preview" role="status" [class.warn]="count === 0">
          @if (count === undefined) {
            <strong>A carregar...</strong>
          } @else if (count > 0) {
            <strong>{{ '{0} turma(s) pronta(s) a criar' | phrase: count }}</strong>
            <p class="small">Os horários já ocupados não serão duplicados.</p>
          } @else {
            <strong>Sem períodos livres suficientes</strong>
            <p class="small">Experimenta reduzir a duração ou alterar o treinador.</p>
          }
        </div>
        <app-feedback-lines [error]="automatic().submitError()" />
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="automatic().closeAutomaticGroupGenerator()">
            Cancelar
          </button>
          <button type="button" class="button" [disabled]="!count" (click)="automatic().generateAutomaticGroups()">
            {{ (saving ? 'A criar...' : 'Criar turmas') | phrase }}
          </button>
        </div>
      </ng-template>
    </app-translated-dialog>
  `,
  styleUrl: './class-form.css',
})
export class AutomaticClassesDialogComponent {
  readonly section = input.required<TrainingSectionTopic>();
  readonly automatic = input.required<AutomaticClassesTopic>();

  protected readonly durations = durations;
  protected readonly levels = levels;
  protected readonly toLevel = (value: string): TrainingLevel =>
    levels.find((level) => level.value === value)?.value ?? 'all';
}
