import { Component, computed, input } from '@angular/core';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { TranslatedDialogComponent } from '../../shared/translated-dialog.component';
import type { ClubListTopic } from './club-list.topic';
import type { ClubStatusTopic } from './club-status.topic';

@Component({
  selector: 'app-status-dialog',
  imports: [PhrasePipe, FeedbackLinesComponent, TranslatedDialogComponent],
  template: `
    <app-translated-dialog
      [heading]="(reactivating() ? 'Reativar clube?' : 'Suspender clube?') | phrase"
      [open]="status().statusClub() !== null"
      [locked]="list().saving()"
      (closed)="status().closeStatusChange()"
    >
      <ng-template>
        <div class="question">
          @if (reactivating()) {
            <p>{{ '{0} volta a ficar disponível para o Owner, Liga Admins e jogadores.' | phrase: club()?.name }}</p>
          } @else {
            <p>{{ 'O acesso a {0} fica bloqueado, mas nenhum dado será apagado.' | phrase: club()?.name }}</p>
          }
          <app-feedback-lines [error]="list().error()" />
          <div class="app-dialog-foot">
            <button type="button" class="button quiet" (click)="status().closeStatusChange()">Cancelar</button>
            <button
              type="button"
              class="button"
              [class.danger]="!reactivating()"
              (click)="status().confirmStatusChange()"
            >
              {{ (list().saving() ? 'A guardar...' : reactivating() ? 'Reativar' : 'Suspender') | phrase }}
            </button>
          </div>
        </div>
      </ng-template>
    </app-translated-dialog>
  `,
  styleUrl: './dialog-form.css',
})
export class StatusDialogComponent {
  readonly status = input.required<ClubStatusTopic>();
  readonly list = input.required<ClubListTopic>();

  protected readonly club = computed(() => this.status().statusClub());
  protected readonly reactivating = computed(() => this.club()?.status === 'suspended');
}
