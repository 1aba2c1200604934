import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

import type { AdminDashboardTexts } from '../shared/admin-dashboard.texts';
import { SwitchComponent } from '../shared/switch.component';
import { RuleFieldComponent } from './rule-field.component';
import type { WorkingCopyTopic } from './working-copy.topic';

/** How a match is played, what it brings, and how many move between divisions. */
@Component({
  selector: 'app-format-tab',
  imports: [RuleFieldComponent, SwitchComponent],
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
    }
    <app-switch
      [label]="adminTexts().structureFormatTieBreakLabel"
      [state]="
        settings.tieBreakEnabled ? adminTexts().structureFormatEnabledLabel : adminTexts().structureFormatDisabledLabel
      "
      [value]="settings.tieBreakEnabled"
      (chosen)="copy().toggleTieBreak()"
    />
    <app-switch
      label="Jogar todos os sets"
      [state]="
        settings.allowAllSetsAfterWinner ? adminTexts().structureEnabledLabel : adminTexts().structureDisabledLabel
      "
      [value]="settings.allowAllSetsAfterWinner"
      (chosen)="copy().toggleAllowAllSetsAfterWinner()"
    />
  `,
  styleUrl: './structure-tab.css',
  styles: `
    :host {
      grid-template-columns: repeat(4, minmax(0, 1fr));
      align-items: end;
      gap: var(--space-4);
    }

    app-switch {
      grid-column: span 2;
    }

    @media (width <= 1240px) {
      app-switch {
        grid-column: auto;
      }

      :host {
        grid-template-columns: repeat(2, minmax(0, 1fr));
      }
    }

    @media (width <= 720px) {
      :host {
        grid-template-columns: minmax(0, 1fr);
        gap: var(--space-3);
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
