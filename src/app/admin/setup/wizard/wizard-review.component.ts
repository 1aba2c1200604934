import { Component, computed, input } from '@angular/core';

import type { LeagueSetupStatus } from '../../../core/data/leagues/league.record';
import { PartnersNoticeComponent } from '../../shared/partners-notice.component';
import { LeagueSizeNoticeComponent } from '../../shared/league-size-notice.component';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { courtNamesOf, naturalOr } from './wizard.rules';
import type { WizardTopic } from './wizard.topic';

const statusLabels: Partial<Record<LeagueSetupStatus, string>> = {
  players_imported: 'Falta completar as divisões',
  divisions_ready: 'Divisões completas',
};

@Component({
  selector: 'app-wizard-review',
  imports: [LeagueSizeNoticeComponent, PartnersNoticeComponent, PhrasePipe],
  template: `
    <dl>
      @for (fact of facts(); track fact[0]) {
        <div>
          <dt class="soft small">{{ fact[0] | phrase }}</dt>
          <dd>{{ fact[1] || (fact[2] | phrase) }}</dd>
        </div>
      }
    </dl>
    @if (!wizard().isSent() && wizard().sizeAdvice(); as advice) {
      <app-league-size-notice
        [advice]="advice"
        (sizeWanted)="wizard().useSize($event)"
        (substitutesWanted)="wizard().useSize(advice.present)"
        (playersWanted)="wizard().goToStep('players')"
      />
    }
    <app-partners-notice [settings]="pairing()" />
    <div class="notice">
      <b>Importante</b>
      <p>
        A liga pode ser criada mesmo sem divisões completas. Mas a calendarização só pode iniciar quando todas as
        divisões tiverem o número certo de jogadores.
      </p>
    </div>
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-4);
    }

    dl {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      gap: var(--space-3);
    }

    div:not(.notice) {
      padding: var(--space-3) var(--space-4);
      border-radius: var(--corner-control);
      background: var(--ground);
    }

    dl div:last-child {
      grid-column: 1 / -1;
    }

    dd {
      overflow-wrap: anywhere;
      font-size: var(--text-card);
      font-weight: var(--weight-card);
    }

    @media (width <= 900px) {
      dl {
        grid-template-columns: repeat(2, minmax(0, 1fr));
      }

      dd {
        font-size: var(--text-body);
      }
    }
  `,
})
export class WizardReviewComponent {
  readonly wizard = input.required<WizardTopic>();
  protected readonly pairing = computed(() => {
    const { playersPerDivision, roundsPerSeason } = this.wizard().fields();
    return { playersPerDivision: naturalOr(playersPerDivision, 1), roundsPerSeason: naturalOr(roundsPerSeason, 1) };
  });
  protected readonly facts = computed(
    (): readonly (readonly [caption: string, value: string | number, otherwise: string])[] => {
      const { fields, validImportPlayers, setupStatusPreview, sizeAdvice } = this.wizard();
      const { leagueName, clubName, divisionsCount, roundsPerSeason, courtNames } = fields();
      // Full divisions are not complete if their size can't be played.
      const status = sizeAdvice() ? 'players_imported' : setupStatusPreview();
      return [
        ['Liga', leagueName, 'Nova liga'],
        ['Clube', clubName, '—'],
        ['Divisões', divisionsCount ?? '', ''],
        ['Jornadas por época', roundsPerSeason ?? '', ''],
        ['Jogadores importados', validImportPlayers().length, '0'],
        ['Campos', courtNamesOf(courtNames).length, '0'],
        ['Estado inicial', '', statusLabels[status] ?? 'Em preparação'],
      ];
    },
  );
}
