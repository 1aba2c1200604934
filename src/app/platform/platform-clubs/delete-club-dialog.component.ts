import { Component, computed, input } from '@angular/core';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { TranslatedDialogComponent } from '../../shared/translated-dialog.component';
import { ValueDirective } from '../../shared/value.directive';
import type { ClubListTopic } from './club-list.topic';
import type { ClubStatusTopic } from './club-status.topic';
import { holdsData } from './clubs.rules';

@Component({
  selector: 'app-delete-club-dialog',
  imports: [PhrasePipe, FeedbackLinesComponent, TranslatedDialogComponent, ValueDirective],
  template: `
    <app-translated-dialog
      [heading]="'Apagar {0}?' | phrase: club()?.name"
      [open]="status().deleteClub() !== null"
      [locked]="list().saving()"
      (closed)="status().closeDelete()"
    >
      <ng-template>
        @if (club(); as shown) {
          <form class="question" novalidate (submit)="$event.preventDefault(); status().confirmDeleteClub()">
            @if (holdsData(shown)) {
              <p>
                {{
                  'Este clube ainda tem {0} liga(s) e {1} jogador(es).' | phrase: shown.leagueCount : shown.playerCount
                }}
                <span>A eliminação permanente está bloqueada para proteger os dados.</span>
              </p>
            } @else {
              <p>
                Esta ação apaga definitivamente o ambiente vazio do clube. A conta Firebase do Owner é preservada porque
                pode pertencer a outros clubes.
              </p>
              <label class="field">
                <span class="label">{{ 'Escreve {0} para confirmar' | phrase: shown.slug }}</span>
                <input
                  class="input"
                  autocomplete="off"
                  autocapitalize="none"
                  spellcheck="false"
                  [appValue]="status().deleteConfirmation()"
                  (input)="status().onDeleteConfirmationInput($event)"
                />
              </label>
            }
            <app-feedback-lines [error]="list().error()" />
            <div class="app-dialog-foot">
              <button type="button" class="button quiet" (click)="status().closeDelete()">Cancelar</button>
              <button type="submit" class="button danger" [disabled]="!status().canDeleteClub()">
                {{ (list().saving() ? 'A apagar...' : 'Apagar definitivamente') | phrase }}
              </button>
            </div>
          </form>
        }
      </ng-template>
    </app-translated-dialog>
  `,
  styleUrl: './dialog-form.css',
})
export class DeleteClubDialogComponent {
  readonly status = input.required<ClubStatusTopic>();
  readonly list = input.required<ClubListTopic>();

  protected readonly club = computed(() => this.status().deleteClub());
  protected readonly holdsData = holdsData;
}
