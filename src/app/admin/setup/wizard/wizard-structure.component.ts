import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';

import { weekdays } from '../../shared/weekdays';
import type { SetupInfoKey } from '../setup.texts';
import { typedWeekdays } from './typed-weekdays.rules';
import type { WizardFields } from './wizard-fields';

type NumberField = {
  [Name in keyof WizardFields]: WizardFields[Name] extends number | null ? Name : never;
}[keyof WizardFields];

interface FieldRow {
  readonly name: NumberField | 'defaultStartTime' | 'preferredDaysCsv';
  readonly label: string;
  readonly type?: 'time' | 'text';
  readonly min?: number;
  readonly max?: number;
  readonly step?: number;
  readonly help?: SetupInfoKey;
}

const rows: readonly FieldRow[] = [
  { name: 'divisionsCount', label: 'Número de divisões', min: 1 },
  { name: 'playersPerDivision', label: 'Jogadores por divisão', min: 1 },
  { name: 'roundsPerSeason', label: 'Jornadas por época', min: 1 },
  { name: 'setsPerMatch', label: 'Sets por jogo', min: 1, max: 5 },
  { name: 'pointsPerSet', label: 'Pontos por set', step: 0.5 },
  { name: 'presencePoints', label: 'Pontos de presença', step: 0.5 },
  { name: 'promotedPerDivision', label: 'Promovidos', min: 0 },
  { name: 'relegatedPerDivision', label: 'Despromovidos', min: 0 },
  { name: 'defaultStartTime', label: 'Hora base', type: 'time', help: 'defaultStartTime' },
  { name: 'matchDurationMinutes', label: 'Duração do jogo (min.)', min: 30 },
  { name: 'gapBetweenRoundsDays', label: 'Intervalo entre jornadas (dias)', min: 1, help: 'gapBetweenRoundsDays' },
  { name: 'preferredDaysCsv', label: 'Dias preferenciais', type: 'text', help: 'preferredDays' },
];

const switches = [
  { name: 'tieBreakEnabled', label: 'Tie-break ativo', help: 'tieBreak', helpLabel: 'Ajuda sobre tie-break' },
  {
    name: 'allowAllSetsAfterWinner',
    label: 'Permitir jogar todos os sets',
    help: 'allowAllSets',
    helpLabel: 'Ajuda sobre jogar todos os sets',
  },
] as const;

/** A list of small numbers: what is asked on the left, the answer on the right. */
@Component({
  selector: 'app-wizard-structure',
  template: `
    <div class="rows">
      @for (row of rows; track row.name) {
        <div class="row">
          <label [for]="'setup-' + row.name">{{ row.label }}</label>
          @if (row.help; as help) {
            <button
              type="button"
              class="help"
              [attr.aria-label]="'Ajuda: ' + row.label"
              (click)="helpWanted.emit(help)"
            >
              i
            </button>
          }
          <input
            #typed
            class="input numbers"
            autocomplete="off"
            [id]="'setup-' + row.name"
            [type]="row.type ?? 'number'"
            [attr.min]="row.min"
            [attr.max]="row.max"
            [attr.step]="row.step"
            [attr.placeholder]="row.name === 'preferredDaysCsv' ? '2,4' : null"
            [value]="fields()[row.name] ?? ''"
            (input)="enter(row, typed)"
          />
          @if (row.name === 'preferredDaysCsv') {
            <span class="read soft small" role="status">
              @for (day of days(); track day) {
                <span>{{ day }}</span>
              }
            </span>
          }
        </div>
      }
    </div>
    @for (row of switches; track row.name) {
      <div class="row">
        <label [for]="'setup-' + row.name">{{ row.label }}</label>
        <button type="button" class="help" [attr.aria-label]="row.helpLabel" (click)="helpWanted.emit(row.help)">
          i
        </button>
        <input
          #chosen
          type="checkbox"
          role="switch"
          [id]="'setup-' + row.name"
          [checked]="fields()[row.name]"
          (change)="choose(row.name, chosen.checked)"
        />
      </div>
    }
  `,
  styleUrl: './wizard-structure.component.css',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class WizardStructureComponent {
  readonly fields = input.required<WizardFields>();
  readonly changed = output<Partial<WizardFields>>();
  readonly helpWanted = output<SetupInfoKey>();
  protected readonly rows = rows;
  /** What is understood of the typed days: the week begins at 0, and with Monday for many. */
  protected readonly days = computed(() => {
    const typed = typedWeekdays(this.fields().preferredDaysCsv).days;
    return weekdays.filter(({ day }) => typed.includes(day)).map(({ name }) => name);
  });
  protected readonly switches = switches;

  protected choose(name: (typeof switches)[number]['name'], chosen: boolean): void {
    this.changed.emit({ [name]: chosen });
  }

  protected enter({ name, type }: FieldRow, { value, valueAsNumber }: HTMLInputElement): void {
    const number = Number.isNaN(valueAsNumber) ? null : valueAsNumber;
    this.changed.emit({ [name]: type ? value : number });
  }
}
