import { Component, input } from '@angular/core';

import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { EarlierInputComponent } from '../../../shared/earlier-input.component';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { PersonComponent } from '../../../shared/person.component';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import { ValueDirective } from '../../../shared/value.directive';
import { WeekGridComponent } from '../../../shared/week-grid/week-grid.component';
import type { TrainingSectionTopic } from '../training-section.topic';
import type { CoachEditorTopic } from './coach-editor.topic';

@Component({
  selector: 'app-coach-editor-dialog',
  imports: [
    PhrasePipe,
    EarlierInputComponent,
    FeedbackLinesComponent,
    PersonComponent,
    TranslatedDialogComponent,
    WeekGridComponent,
    ValueDirective,
  ],
  template: `
    @let saving = editor().saving();
    @let selected = editor().coachAvailabilitySelectedCount();
    <app-translated-dialog
      [eyebrow]="'Treinadores' | phrase"
      [closeLabel]="'Fechar' | phrase"
      [wide]="true"
      [kept]="true"
      [heading]="(editor().isNewCoach() ? 'Novo treinador' : 'Editar treinador') | phrase"
      [open]="editor().coachEditorOpen()"
      [locked]="saving"
      (closed)="editor().closeCoachEditor()"
    >
      <ng-template>
        <app-earlier-input [hasInput]="editor().hasEdits()" (discarded)="editor().discard()" />
        <div class="who">
          <label class="photo">
            <app-person
              [name]="editor().coachName()"
              [initials]="section().getCoachInitials(editor().coachName())"
              [photoUrl]="editor().coachPhotoPreview()"
              [size]="84"
            />
            @if (editor().coachPhotoPreview()) {
              <span class="visually-hidden" role="img" aria-label="Pré-visualização do treinador"></span>
            }
            <span class="visually-hidden">Escolher ou alterar fotografia do treinador</span>
            <input
              class="visually-hidden"
              type="file"
              accept="image/jpeg,image/png,image/webp"
              (change)="editor().selectCoachPhoto($event)"
            />
          </label>
          <label class="field">
            <span class="label">Nome</span>
            <input
              class="input"
              autocapitalize="words"
              maxlength="120"
              autocomplete="off"
              [appValue]="editor().coachName()"
              (appValueChange)="editor().edit({ name: $event })"
            />
            <span class="hint">
              Toca na imagem para adicionar ou alterar. Sem fotografia será usado o avatar automático.
            </span>
          </label>
        </div>
        <label class="field">
          <span class="label">Descrição</span>
          <textarea
            class="input"
            rows="5"
            maxlength="1200"
            [appValue]="editor().coachDescription()"
            (appValueChange)="editor().edit({ description: $event })"
          ></textarea>
          <span class="hint counter numbers">{{ editor().coachDescription().length }}/1200</span>
        </label>
        <div class="week">
          <div>
            <h3>Disponibilidade semanal</h3>
            <p class="hint">
              Toca ou arrasta sobre a grelha para marcar os períodos disponíveis. Cada célula representa 30 minutos.
            </p>
          </div>
          <button type="button" class="act" [disabled]="selected === 0" (click)="editor().clearCoachAvailabilityGrid()">
            Limpar seleção
          </button>
        </div>
        <app-week-grid
          [painting]="editor().painting"
          [label]="'Disponibilidade semanal' | phrase"
          [timeLabel]="'Hora' | phrase"
        />
        <app-feedback-lines [error]="editor().coachEditorError()" />
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="editor().cancelCoachEditor()">Cancelar</button>
          <button type="button" class="button" [disabled]="selected === 0" (click)="editor().saveCoach()">
            {{ (saving ? 'A guardar...' : 'Guardar treinador') | phrase }}
          </button>
        </div>
      </ng-template>
    </app-translated-dialog>
  `,
  styles: `
    .who {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr);
      align-items: center;
      gap: var(--space-4);
    }

    .photo {
      border-radius: 50%;
      cursor: pointer;
    }

    .photo:focus-within {
      outline: 3px solid var(--primary-line);
      outline-offset: 2px;
    }

    .counter {
      text-align: right;
    }

    .week {
      display: flex;
      align-items: end;
      justify-content: space-between;
      gap: var(--space-3);
    }

    h3 {
      font-size: var(--text-body);
      font-weight: var(--weight-card);
    }

    app-week-grid {
      max-height: 340px;
    }
  `,
})
export class CoachEditorDialogComponent {
  readonly section = input.required<TrainingSectionTopic>();
  readonly editor = input.required<CoachEditorTopic>();
}
