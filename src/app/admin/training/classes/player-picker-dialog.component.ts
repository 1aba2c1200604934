import { Component, input } from '@angular/core';

import type { TrainingGroup } from '../../../core/data/training/training-group.record';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { PersonComponent } from '../../../shared/person.component';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import { ValueDirective } from '../../../shared/value.directive';
import type { TrainingSectionTopic } from '../training-section.topic';
import type { EnrolmentTopic } from './enrolment.topic';

@Component({
  selector: 'app-player-picker-dialog',
  imports: [PhrasePipe, FeedbackLinesComponent, PersonComponent, TranslatedDialogComponent, ValueDirective],
  template: `
    @let topic = enrolment();
    @let adding = topic.addingPlayerId();
    <app-translated-dialog
      [eyebrow]="'Inscrição manual' | phrase"
      [heading]="'Adicionar jogador' | phrase"
      [closeLabel]="'Fechar' | phrase"
      [open]="topic.manualPlayerPickerOpen()"
      [locked]="adding !== ''"
      (closed)="topic.closeManualPlayerPicker()"
    >
      <ng-template>
        @if (group(); as joined) {
          <p class="soft numbers">
            {{ section().nameOf(joined) }}&ngsp;·&ngsp;<span>{{
              '{0}/{1} jogadores' | phrase: joined.acceptedCount : joined.capacity
            }}</span>
          </p>
          <label class="field">
            <span class="label">Pesquisar jogador</span>
            <input
              class="input"
              type="search"
              autocomplete="off"
              placeholder="Nome ou email"
              [(appValue)]="topic.manualPlayerQuery"
            />
          </label>
          <app-feedback-lines [error]="topic.manualPlayerError()" />
          @if (topic.manualPlayerLoading()) {
            <p class="state" role="status">A carregar jogadores...</p>
          } @else {
            <ul>
              @for (player of topic.manualPlayerCandidates(); track player.id) {
                <li>
                  <button type="button" (click)="topic.addManualPlayer(joined, player)">
                    <app-person
                      [name]="player.displayName"
                      [userId]="player.userId"
                      [initials]="section().getCoachInitials(player.displayName)"
                      [size]="36"
                    />
                    <span class="words">
                      <strong>{{ player.displayName }}</strong>
                      <span class="small soft">{{ player.email || ('Conta ativa' | phrase) }}</span>
                    </span>
                    <span class="add">{{ adding === player.id ? ('A adicionar...' | phrase) : '+' }}</span>
                  </button>
                </li>
              } @empty {
                @if (!topic.havePlayersFailed()) {
                  <li class="state">
                    {{
                      (topic.manualPlayerQuery().trim()
                        ? 'Nenhum jogador corresponde à pesquisa.'
                        : 'Não existem outros jogadores ativos disponíveis.'
                      ) | phrase
                    }}
                  </li>
                }
              }
            </ul>
          }
          <div class="app-dialog-foot">
            <button type="button" class="button quiet" (click)="topic.closeManualPlayerPicker()">Fechar</button>
          </div>
        }
      </ng-template>
    </app-translated-dialog>
  `,
  styles: `
    ul {
      min-height: 220px;
      max-height: 44vh;
      overflow-y: auto;
    }

    li > button {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      width: 100%;
      min-height: 56px;
      padding: 0;
      border: 0;
      border-bottom: 1px solid var(--line);
      background: transparent;
      text-align: left;
    }

    .words {
      display: grid;
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
    }

    .add {
      padding-right: var(--space-2);
      color: var(--primary-deep);
      font-weight: var(--weight-card);
    }

    strong {
      font-weight: var(--weight-card);
    }
  `,
})
export class PlayerPickerDialogComponent {
  readonly section = input.required<TrainingSectionTopic>();
  readonly enrolment = input.required<EnrolmentTopic>();
  readonly group = input.required<TrainingGroup | null>();
}
