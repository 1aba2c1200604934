import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

import type { AdminDashboardTexts } from '../shared/admin-dashboard.texts';
import { RuleFieldComponent } from './rule-field.component';
import type { WorkingCopyTopic } from './working-copy.topic';

/** How a match is played, what it brings, and how many move between divisions. */
@Component({
  selector: 'app-format-tab',
  imports: [RuleFieldComponent],
  template: `
    @let settings = copy().currentStructureSettings();
    @for (field of fields(); track field.name) {
      <app-rule-field
        [label]="field.label"
        [min]="field.min"
        [step]="field.step"
        [value]="settings[field.name]"
        (typed)="copy().updateStructureNumberField(field.name, $event)"
      />
      @if (field.name === 'setsPerMatch') {
        <div class="field">
          <span class="label" id="tie-break">{{ adminTexts().structureFormatTieBreakLabel }}</span>
          <button
            type="button"
            class="toggle"
            aria-describedby="tie-break"
            [attr.aria-pressed]="settings.tieBreakEnabled"
            (click)="copy().toggleTieBreak()"
          >
            {{
              settings.tieBreakEnabled
                ? adminTexts().structureFormatEnabledLabel
                : adminTexts().structureFormatDisabledLabel
            }}
          </button>
        </div>
        <div class="field">
          <span class="label" id="all-sets">Jogar todos os sets</span>
          <button
            type="button"
            class="toggle"
            aria-describedby="all-sets"
            [attr.aria-pressed]="settings.allowAllSetsAfterWinner"
            (click)="copy().toggleAllowAllSetsAfterWinner()"
          >
            {{
              settings.allowAllSetsAfterWinner
                ? adminTexts().structureEnabledLabel
                : adminTexts().structureDisabledLabel
            }}
          </button>
        </div>
      }
    }
  `,
  styleUrl: './structure-tab.css',
  styles: `
    :host {
      grid-template-columns: repeat(5, minmax(0, 1fr));
      align-items: end;
      gap: var(--space-4);
    }

    @media (width <= 1240px) {
      :host {
        grid-template-columns: repeat(2, minmax(0, 1fr));
      }
    }

    @media (width <= 720px) {
      :host {
        grid-template-columns: minmax(0, 1fr);
        gap: var(--space-3);
      }

      .field {
        display: flex;
        align-items: center;
        justify-content: space-between;
      }

      .label {
        font-size: var(--text-body);
      }

      .toggle {
        width: 124px;
        padding: 0;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FormatTabComponent {
  readonly copy = input.required<WorkingCopyTopic>();
  readonly adminTexts = input.required<AdminDashboardTexts>();

  protected readonly fields = computed(() => {
    const texts = this.adminTexts();
    return [
      { name: 'divisionsCount', label: texts.structureNumberOfDivisionsLabel, min: 1, step: 1 },
      { name: 'playersPerDivision', label: texts.structurePlayersPerDivisionLabel, min: 1, step: 1 },
      { name: 'roundsPerSeason', label: texts.structureRoundsPerSeasonLabel, min: 1, step: 1 },
      { name: 'setsPerMatch', label: texts.structureFormatSetsLabel, min: 1, step: 1 },
      { name: 'pointsPerSet', label: texts.structureScoringPointsPerSetLabel, min: 0, step: 0.5 },
      { name: 'presencePoints', label: texts.structureScoringPresencePointsLabel, min: 0, step: 0.5 },
      { name: 'promotedPerDivision', label: texts.structureMovementPromotedLabel, min: 0, step: 1 },
      { name: 'relegatedPerDivision', label: texts.structureMovementRelegatedLabel, min: 0, step: 1 },
    ] as const;
  });
}
