import { Component, input } from '@angular/core';

import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import type { SeasonCloseTopic } from './season-close.topic';

@Component({
  selector: 'app-season-close-dialog',
  imports: [PhrasePipe, TranslatedDialogComponent],
  template: `
    @let close = closing();
    @let item = close.pendingSeasonCloseItem();
    <app-translated-dialog
      [eyebrow]="'Fechar Época' | phrase"
      [heading]="item ? close.getCloseSeasonDialogTitle(item) : ''"
      [closeLabel]="'Fechar janela da época' | phrase"
      [open]="item !== null"
      [locked]="item !== null && close.isSeasonActionSaving(item.league.id)"
      (closed)="close.cancelCloseSeasonModal()"
    >
      <ng-template>
        @if (item) {
          <p>Encerrar a Época vai aplicar todas as subidas, descidas e atualizar o ranking Geral da Liga.</p>
          <section>
            <h3 class="eyebrow">Campeões por divisão</h3>
            <ul>
              @for (champion of item.champions; track $index) {
                <li>
                  <span class="soft">{{ champion.divisionName }}</span>
                  <strong>{{ champion.playerName || ('Sem campeão definido' | phrase) }}</strong>
                  <span class="numbers">{{ close.writtenPoints(champion.points) }} pts</span>
                </li>
              } @empty {
                <li>Sem classificação suficiente para listar campeões.</li>
              }
            </ul>
          </section>
          @for (warning of close.warnings(); track warning.heading) {
            <div class="notice warn">
              <p>{{ warning.heading }}</p>
              <ul class="small">
                @for (row of warning.rows; track $index) {
                  <li class="pair">
                    <span>{{ row.about }}</span>
                    <strong>{{ row.names }}</strong>
                  </li>
                }
              </ul>
              <p>{{ warning.note }}</p>
            </div>
          }
          @for (notice of close.notices(); track $index) {
            <p class="notice warn">{{ notice }}</p>
          }
          @if (error(); as problem) {
            <p class="notice bad" role="alert">{{ problem }}</p>
          }
          <div class="app-dialog-foot">
            <button type="button" class="button quiet" (click)="close.cancelCloseSeasonModal()">Cancelar</button>
            <button type="button" class="button" (click)="close.confirmCloseSeason()">
              {{ close.getCloseSeasonButtonLabel(item) | phrase }}
            </button>
          </div>
        }
      </ng-template>
    </app-translated-dialog>
  `,
  styles: `
    section {
      padding: var(--space-4);
      border-radius: var(--corner-control);
      background: var(--ground);
    }

    li {
      display: grid;
      grid-template-columns: 1fr 1.4fr auto;
      gap: var(--space-3);
      padding: var(--space-2) 0;
    }

    .pair {
      grid-template-columns: 1fr 1.4fr;
    }

    li + li {
      border-top: 1px solid var(--line);
    }
  `,
})
export class SeasonCloseDialogComponent {
  readonly closing = input.required<SeasonCloseTopic>();
  readonly error = input<string | null>(null);
}
