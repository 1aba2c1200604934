import { Component, computed, inject, input } from '@angular/core';

import { leagueNumbers } from '../../../core/data/leagues/league-settings';
import type { LeagueSetupStatus } from '../../../core/data/leagues/league.record';
import { AppLanguageService } from '../../../core/language/app-language.service';
import { naturalOrder } from '../../../core/language/text-order';
import { groupedBy } from '../../../core/tools/lists';
import { ListReadingComponent } from '../../shared/list-reading.component';
import { PartnersNoticeComponent } from '../../shared/partners-notice.component';
import { LeagueSizeNoticeComponent } from '../../shared/league-size-notice.component';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import type { FixedText } from '../../../i18n/static-ui/phrases';
import { shownIn, textIn } from '../../../i18n/static-ui/translations';
import { courtNamesOf, naturalOr } from './wizard.rules';
import { wizardTexts } from './wizard.texts';
import type { WizardTopic } from './wizard.topic';

const statusLabels: Partial<Record<LeagueSetupStatus, FixedText>> = {
  players_imported: 'Falta completar as divisões',
  divisions_ready: 'Divisões completas',
};

@Component({
  selector: 'app-wizard-review',
  imports: [LeagueSizeNoticeComponent, ListReadingComponent, PartnersNoticeComponent, PhrasePipe],
  template: `
    @if (!wizard().isSent()) {
      @let advice = wizard().sizeAdvice();
      @if (wizard().leftOutCount(); as leftOut) {
        <!-- The buttons below remove from the text what does not count. -->
        <app-list-reading [text]="wizard().fields().playersImportText" [hasSeveral]="true" />
        <div class="notice">
          <p>{{ texts().unplaced(leftOut) }} {{ wizard().hasOtherDivisions() ? texts().divisionNames : '' }}</p>
          @if (wizard().unplacedCount() > 0) {
            <button
              type="button"
              class="button small"
              [class.quiet]="!placesNamesFirst()"
              (click)="wizard().placePlayers()"
            >
              {{ texts().placeInOrder }}
            </button>
          }
        </div>
      }
      @if (advice) {
        <app-league-size-notice
          [advice]="advice"
          (sizeWanted)="wizard().useSize($event)"
          (substitutesWanted)="wizard().useSize(advice.present)"
          (playersWanted)="wizard().goToStep('players')"
        />
      }
      @if (wizard().unevenAdvice(); as moves) {
        <div class="notice">
          <p>{{ moves }}</p>
          @if (!wizard().hasOtherDivisions()) {
            <button type="button" class="button quiet small" (click)="wizard().evenOut()">
              {{ texts().evenOut }}
            </button>
          }
        </div>
      }
    }
    <app-partners-notice [settings]="pairing()" />
    <ul>
      @for (place of places(); track place.label) {
        <li>
          <span class="soft small">{{ place.label }}</span>
          <p>{{ place.names }}</p>
        </li>
      }
    </ul>
    <dl>
      @for (fact of facts(); track fact[0]) {
        <div>
          <dt class="soft small">{{ fact[0] }}</dt>
          <dd>{{ fact[1] || (fact[2] | phrase) || '—' }}</dd>
        </div>
      }
    </dl>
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

    dl,
    ul {
      display: grid;
      gap: var(--space-3);
    }

    dl {
      grid-template-columns: repeat(3, minmax(0, 1fr));
    }

    li,
    div:not(.notice) {
      overflow-wrap: anywhere;
      padding: var(--space-3) var(--space-4);
      border-radius: var(--corner-control);
      background: var(--ground);
    }

    dl div:last-child {
      grid-column: 1 / -1;
    }

    .notice button {
      margin-top: var(--space-2);
    }

    dd {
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
  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => wizardTexts[this.language()]);
  /** Highlights the button that places names alone, unless a button for the size is highlighted. */
  protected readonly placesNamesFirst = computed(() => {
    const [first] = this.wizard().sizeAdvice()?.ways ?? [];
    return this.wizard().hasOnlyNames() && (!first || first.missing + first.moving > 0);
  });
  /** Who plays where, so that a misread line is seen before it is stored. */
  protected readonly places = computed(() =>
    [...groupedBy(this.wizard().validImportPlayers(), ({ divisionLabel }) => divisionLabel)]
      .sort(([a], [b]) => naturalOrder(a, b))
      .map(([label, inPlace]) => ({
        label: `${textIn(this.language(), label)} · ${inPlace.length}`,
        names: inPlace.map(({ displayName, meant }) => meant.person?.displayName ?? displayName).join(', '),
      })),
  );
  protected readonly pairing = computed(() => {
    const { playersPerDivision, roundsPerSeason } = this.wizard().fields();
    return { playersPerDivision: naturalOr(playersPerDivision, 1), roundsPerSeason: naturalOr(roundsPerSeason, 1) };
  });
  protected readonly facts = computed(
    (): readonly (readonly [caption: string, value: string | number, otherwise?: FixedText])[] => {
      const { fields, validImportPlayers, setupStatusPreview, sizeAdvice } = this.wizard();
      const { leagueName, clubName, divisionsCount, roundsPerSeason, courtNames } = fields();
      // Full divisions are not complete if their size can't be played.
      const status = sizeAdvice() ? 'players_imported' : setupStatusPreview();
      const phrase = (text: FixedText) => shownIn(this.language(), text);
      return [
        [phrase('Liga'), leagueName, 'Nova liga'],
        [phrase('Clube'), clubName],
        [phrase('Divisões'), divisionsCount ?? ''],
        [leagueNumbers.roundsPerSeason.caption[this.language()], roundsPerSeason ?? ''],
        [phrase('Jogadores importados'), String(validImportPlayers().length)],
        [phrase('Campos'), String(courtNamesOf(courtNames).length)],
        [phrase('Estado inicial'), '', statusLabels[status] ?? 'Em preparação'],
      ];
    },
  );
}
