import { Component, input, output } from '@angular/core';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { SwitchComponent } from '../shared/switch.component';
import type { WorkingCopyTopic } from './working-copy.topic';

@Component({
  selector: 'app-tables-tab',
  imports: [PhrasePipe, SwitchComponent],
  template: `
    @let settings = copy().currentStructureSettings().tableRankingSettings;
    @let shown = settings.classificationTable;
    <section>
      <h2 class="card-title">Tabela de Classificação</h2>
      <p class="soft">Escolhe que colunas aparecem para os jogadores na página da Liga.</p>
      <app-switch
        [label]="'Mostrar Vitórias' | phrase"
        [value]="shown.showWins"
        (chosen)="copy().setClassificationTableSetting('wins', $event)"
      />
      <app-switch
        [label]="'Mostrar Derrotas' | phrase"
        [value]="shown.showLosses"
        (chosen)="copy().setClassificationTableSetting('losses', $event)"
      />
      <app-switch
        [label]="'Mostrar Diferença de sets ganhos' | phrase"
        [value]="shown.showSetDifference"
        (chosen)="copy().setClassificationTableSetting('setDifference', $event)"
      />
      <app-switch
        [label]="'Mostrar avatares' | phrase"
        [value]="shown.showAvatars"
        (chosen)="copy().setClassificationTableSetting('avatars', $event)"
      />
    </section>
    <section>
      <div class="head">
        <div>
          <h2 class="card-title">Ranking da Liga</h2>
          <p class="soft">Controla se o ranking geral aparece na página da Liga.</p>
        </div>
        <button type="button" class="button quiet" (click)="rankingWanted.emit()">Ver ranking da Liga</button>
      </div>
      <app-switch
        [label]="'Ativar ranking da liga' | phrase"
        [value]="settings.leagueRanking.enabled"
        (chosen)="copy().setLeagueRankingEnabled($event)"
      />
    </section>
  `,
  styleUrl: './structure-tab.css',
  styles: `
    :host {
      gap: var(--space-5);
    }

    section {
      display: grid;
    }

    .soft,
    .head {
      margin-bottom: var(--space-3);
    }

    .head .soft {
      margin: 0;
    }
  `,
})
export class TablesTabComponent {
  readonly copy = input.required<WorkingCopyTopic>();
  readonly rankingWanted = output();
}
