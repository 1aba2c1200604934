import { Component, computed, input } from '@angular/core';

import { shortestMatch } from '../../core/data/leagues/league-settings';
import { clock } from '../../core/tools/clock';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { SwitchComponent } from '../shared/switch.component';
import { WeekdaysComponent } from '../shared/weekdays.component';
import type { Phrase } from '../../i18n/static-ui/phrase-values';
import { RuleFieldComponent } from './rule-field.component';
import type { WorkingCopyTopic } from './working-copy.topic';

@Component({
  selector: 'app-scheduling-tab',
  imports: [PhrasePipe, SwitchComponent, RuleFieldComponent, WeekdaysComponent],
  template: `
    @let scheduling = copy().currentStructureSettings().scheduling;
    <div class="head">
      <div>
        <h2 class="card-title">Calendarização</h2>
        <p class="soft">Define o calendário base usado para gerar os jogos desta liga.</p>
      </div>
      <span class="pill">{{ leagueName() }}</span>
    </div>
    <div class="field">
      <span class="label" id="preferred-days">Dias preferenciais</span>
      <app-weekdays
        aria-labelledby="preferred-days"
        [days]="scheduling.preferredDaysOfWeek"
        (toggled)="copy().togglePreferredDay($event)"
      />
    </div>
    <div class="fields">
      <app-rule-field
        type="date"
        [label]="'Data de início' | phrase"
        [value]="scheduling.startDate ?? clock.today()"
        (typed)="copy().updateSchedulingStartDate($event)"
      />
      <app-rule-field
        type="time"
        [label]="'Hora base de início' | phrase"
        [value]="scheduling.defaultStartTime"
        (typed)="copy().updateSchedulingTime($event)"
      />
      <app-rule-field
        [label]="'Duração do jogo (minutos)' | phrase"
        [min]="shortestMatch"
        [value]="scheduling.matchDurationMinutes"
        (typed)="copy().updateSchedulingNumberField('matchDurationMinutes', $event)"
      />
      <app-rule-field
        [label]="'Intervalo entre jornadas (dias)' | phrase"
        [min]="1"
        [value]="scheduling.gapBetweenRoundsDays"
        (typed)="copy().updateSchedulingNumberField('gapBetweenRoundsDays', $event)"
      />
    </div>
    <div>
      <app-switch
        [label]="'Gerar automaticamente no arranque da época' | phrase"
        [note]="withoutEffect | phrase"
        [value]="scheduling.autoGenerateOnSeasonStart"
        (chosen)="copy().setSchedulingFlag('autoGenerateOnSeasonStart', $event)"
      />
      <app-switch
        [label]="'Manter divisão no mesmo horário' | phrase"
        [note]="withoutEffect | phrase"
        [value]="scheduling.keepDivisionSameSlot"
        (chosen)="copy().setSchedulingFlag('keepDivisionSameSlot', $event)"
      />
      <app-switch
        [label]="'Usar disponibilidade dos jogadores' | phrase"
        [note]="withoutEffect | phrase"
        [value]="scheduling.usePlayerAvailability"
        (chosen)="copy().setSchedulingFlag('usePlayerAvailability', $event)"
      />
      <app-switch
        [label]="'Evitar repetir duplas' | phrase"
        [note]="avoidRepeatedPartnersStatus() | phrase"
        [disabled]="!copy().canAvoidRepeatedPartners()"
        [value]="scheduling.avoidRepeatedPartners && copy().canAvoidRepeatedPartners()"
        (chosen)="copy().setSchedulingFlag('avoidRepeatedPartners', $event)"
      />
    </div>
    <div class="notice">
      <strong>Estado atual da edição</strong>
      <p>Estas regras definem a base usada quando fores gerar o calendário real da época.</p>
    </div>
  `,
  styleUrl: './structure-tab.css',
  styles: `
    :host {
      gap: var(--space-4);
    }

    .fields {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(180px, 1fr));
      gap: var(--space-4);
    }
  `,
})
export class SchedulingTabComponent {
  readonly copy = input.required<WorkingCopyTopic>();
  readonly leagueName = input.required<string>();
  protected readonly clock = clock;
  /** The calendar doesn't consult some of the options. */
  protected readonly withoutEffect = 'Fica guardado, mas não muda o calendário.';
  protected readonly shortestMatch = shortestMatch;

  protected readonly avoidRepeatedPartnersStatus = computed((): Phrase => {
    const players = this.copy().currentStructureSettings().playersPerDivision;
    if (players < 4 || players % 4 !== 0) return 'Requer um número de jogadores por divisão múltiplo de 4.';
    return this.copy().canAvoidRepeatedPartners()
      ? ['Disponível até {0} jornadas com {1} jogadores por divisão.', players - 1, players]
      : ['{0} jogadores permitem no máximo {1} jornadas sem repetir uma dupla.', players, players - 1];
  });
}
