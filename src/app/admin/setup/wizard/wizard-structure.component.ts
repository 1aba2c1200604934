import { Component, computed, inject, input, output } from '@angular/core';

import {
  leagueNumberNames,
  leagueNumbers,
  leagueSwitches,
  leagueSwitchNames,
  shortestMatch,
  type LeagueNumber,
  type LeagueSwitch,
} from '../../../core/data/leagues/league-settings';
import type { InLanguages } from '../../../core/language/app-language';
import { AppLanguageService } from '../../../core/language/app-language.service';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import type { FixedText } from '../../../i18n/static-ui/phrases';
import { NumberChoiceComponent } from '../../../shared/number-choice.component';
import { NumberComponent } from '../../../shared/number.component';
import { ValueDirective } from '../../../shared/value.directive';
import { MovementNoticeComponent } from '../../shared/movement-notice.component';
import { PartnersNoticeComponent } from '../../shared/partners-notice.component';
import { toggledDay } from '../../shared/weekdays';
import { WeekdaysComponent } from '../../shared/weekdays.component';
import type { SetupInfoKey } from '../setup.texts';
import type { WizardFields } from './wizard-fields';
import { isStructureComplete, naturalOr, preferredDaysOf } from './wizard.rules';

interface Help {
  readonly key: SetupInfoKey;
  readonly label: FixedText;
}

/** A setting of the league has its own caption instead of a label. */
interface FieldRow {
  readonly name: LeagueNumber | 'defaultStartTime' | 'matchDurationMinutes' | 'gapBetweenRoundsDays';
  readonly caption?: InLanguages<string>;
  readonly label?: FixedText;
  readonly type?: 'time';
  readonly min?: number;
  readonly max?: number;
  readonly step?: number;
  readonly choices?: readonly number[];
  readonly help?: Help;
}

const rows: readonly FieldRow[] = [
  ...leagueNumberNames.map((name) => {
    const { caption, smallest: min, most: max, step, choices } = leagueNumbers[name];
    return { name, caption, min, max, step, choices };
  }),
  {
    name: 'defaultStartTime',
    label: 'Hora base',
    type: 'time',
    help: { key: 'defaultStartTime', label: 'Ajuda: Hora base' },
  },
  { name: 'matchDurationMinutes', label: 'Duração do jogo (min.)', min: shortestMatch },
  {
    name: 'gapBetweenRoundsDays',
    label: 'Intervalo entre jornadas (dias)',
    min: 1,
    help: { key: 'gapBetweenRoundsDays', label: 'Ajuda: Intervalo entre jornadas (dias)' },
  },
];

const switchHelp: Partial<Record<LeagueSwitch, Help>> = {
  tieBreakEnabled: { key: 'tieBreak', label: 'Ajuda sobre tie-break' },
  allowAllSetsAfterWinner: { key: 'allowAllSets', label: 'Ajuda sobre jogar todos os sets' },
};
const switches = leagueSwitchNames.map((name) => ({
  name,
  caption: leagueSwitches[name].caption,
  help: switchHelp[name],
}));

@Component({
  selector: 'app-wizard-structure',
  imports: [
    MovementNoticeComponent,
    NumberChoiceComponent,
    NumberComponent,
    PartnersNoticeComponent,
    PhrasePipe,
    ValueDirective,
    WeekdaysComponent,
  ],
  template: `
    <div class="rows">
      @for (row of rows; track row.name) {
        <div class="row">
          <label [for]="'setup-' + row.name">{{ row.caption?.[language()] ?? (row.label | phrase) }}</label>
          @if (row.help; as help) {
            <button
              type="button"
              class="help"
              [attr.aria-label]="help.label | phrase"
              (click)="helpWanted.emit(help.key)"
            >
              i
            </button>
          }
          @if (row.type) {
            <input
              #typed
              class="input numbers"
              autocomplete="off"
              [id]="'setup-' + row.name"
              [type]="row.type"
              [appValue]="fields()[row.name] ?? ''"
              (input)="enter(row.name, typed.value)"
            />
          } @else if (row.choices) {
            <app-number-choice
              #typed
              [fieldId]="'setup-' + row.name"
              [choices]="row.choices"
              [value]="fields()[row.name]"
              (input)="enter(row.name, typed.number())"
            />
          } @else {
            <app-number
              #typed
              [fieldId]="'setup-' + row.name"
              [smallest]="row.min"
              [most]="row.max"
              [step]="row.step ?? 1"
              [value]="fields()[row.name]"
              (input)="enter(row.name, typed.text() ? typed.number() : null)"
            />
          }
        </div>
        @if (row.name === 'setsPerMatch' && complete(); as settings) {
          <app-partners-notice [settings]="settings" />
        }
        @if (row.name === 'relegatedPerDivision' && complete(); as settings) {
          <app-movement-notice [settings]="settings" />
        }
      }
      <div class="row days">
        <span class="label" id="setup-days">Dias preferenciais</span>
        <button
          type="button"
          class="help"
          [attr.aria-label]="'Ajuda: Dias preferenciais' | phrase"
          (click)="helpWanted.emit('preferredDays')"
        >
          i
        </button>
        <app-weekdays aria-labelledby="setup-days" [days]="days()" (toggled)="toggleDay($event)" />
      </div>
    </div>
    @for (row of switches; track row.name) {
      <div class="row">
        <label [for]="'setup-' + row.name">{{ row.caption[language()] }}</label>
        @if (row.help; as help) {
          <button
            type="button"
            class="help"
            [attr.aria-label]="help.label | phrase"
            (click)="helpWanted.emit(help.key)"
          >
            i
          </button>
        }
        <input
          #chosen
          type="checkbox"
          role="switch"
          [id]="'setup-' + row.name"
          [checked]="fields()[row.name]"
          (change)="enter(row.name, chosen.checked)"
        />
      </div>
    }
  `,
  styleUrl: './wizard-structure.component.css',
})
export class WizardStructureComponent {
  readonly fields = input.required<WizardFields>();
  readonly changed = output<Partial<WizardFields>>();
  readonly helpWanted = output<SetupInfoKey>();
  protected readonly language = inject(AppLanguageService).language;
  protected readonly rows = rows;
  protected readonly days = computed(() => preferredDaysOf(this.fields()));
  protected readonly switches = switches;
  /** The numbers that the notices are about. Undefined until all are valid. */
  protected readonly complete = computed(() => {
    const fields = this.fields();
    const { divisionsCount, playersPerDivision, roundsPerSeason, promotedPerDivision, relegatedPerDivision } = fields;
    return isStructureComplete(fields)
      ? {
          divisionsCount: naturalOr(divisionsCount, 1),
          playersPerDivision: naturalOr(playersPerDivision, 1),
          roundsPerSeason: naturalOr(roundsPerSeason, 1),
          promotedPerDivision: naturalOr(promotedPerDivision, 0),
          relegatedPerDivision: naturalOr(relegatedPerDivision, 0),
        }
      : undefined;
  });

  protected toggleDay(day: number): void {
    this.enter('preferredDaysCsv', toggledDay(this.days(), day).join(','));
  }

  protected enter(name: keyof WizardFields, value: string | number | boolean | null): void {
    this.changed.emit({ [name]: value });
  }
}
