import { Component, computed, inject, input } from '@angular/core';

import {
  leagueNumberNames,
  leagueNumbers,
  leagueSwitches,
  leagueSwitchNames,
  type LeagueNumber,
  type LeagueSwitch,
} from '../../core/data/leagues/league-settings';
import { AppLanguageService } from '../../core/language/app-language.service';
import { MovementNoticeComponent } from '../shared/movement-notice.component';
import { PartnersNoticeComponent } from '../shared/partners-notice.component';
import { SwitchComponent } from '../shared/switch.component';
import { RuleFieldComponent } from './rule-field.component';
import type { StructureTexts } from './structure.texts';
import type { WorkingCopyTopic } from './working-copy.topic';

/** Captions in the language of the dashboard. The other fields use the captions of the wizard. */
const captionsHere = (texts: StructureTexts): Partial<Record<LeagueNumber | LeagueSwitch, string>> => ({
  divisionsCount: texts.structureNumberOfDivisionsLabel,
  playersPerDivision: texts.structurePlayersPerDivisionLabel,
  roundsPerSeason: texts.structureRoundsPerSeasonLabel,
  setsPerMatch: texts.structureFormatSetsLabel,
  pointsPerSet: texts.structureScoringPointsPerSetLabel,
  presencePoints: texts.structureScoringPresencePointsLabel,
  promotedPerDivision: texts.structureMovementPromotedLabel,
  relegatedPerDivision: texts.structureMovementRelegatedLabel,
  tieBreakEnabled: texts.structureFormatTieBreakLabel,
  allowAllSetsAfterWinner: texts.playAllSets,
});

/** The match format, the points, and the number of promotions and relegations. */
@Component({
  selector: 'app-format-tab',
  imports: [MovementNoticeComponent, PartnersNoticeComponent, RuleFieldComponent, SwitchComponent],
  template: `
    @let settings = copy().currentStructureSettings();
    @for (field of fields(); track field.name) {
      <app-rule-field
        [label]="field.label"
        [min]="field.min"
        [most]="field.most"
        [step]="field.step"
        [choices]="field.choices"
        [value]="settings[field.name]"
        (focusin)="copy().startTyping()"
        (typed)="copy().updateStructureNumberField(field.name, $event)"
      />
    }
    <app-partners-notice [settings]="settings" />
    <app-movement-notice [settings]="settings" [next]="copy().nextDivisions()" />
    @for (field of switches(); track field.name) {
      <app-switch
        [label]="field.label"
        [state]="settings[field.name] ? texts().structureFormatEnabledLabel : texts().structureFormatDisabledLabel"
        [value]="settings[field.name]"
        (chosen)="copy().toggleSwitch(field.name)"
      />
    }
  `,
  styleUrl: './structure-tab.css',
  styles: `
    :host {
      grid-template-columns: repeat(4, minmax(0, 1fr));
      align-items: end;
      gap: var(--space-4);
    }

    app-partners-notice,
    app-movement-notice {
      grid-column: 1 / -1;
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
})
export class FormatTabComponent {
  readonly copy = input.required<WorkingCopyTopic>();
  readonly texts = input.required<StructureTexts>();
  private readonly language = inject(AppLanguageService).language;

  protected readonly fields = computed(() =>
    leagueNumberNames.map((name) => {
      const { caption, smallest: min, most, step, choices } = leagueNumbers[name];
      return { name, label: captionsHere(this.texts())[name] ?? caption[this.language()], min, most, step, choices };
    }),
  );
  protected readonly switches = computed(() =>
    leagueSwitchNames.map((name) => ({
      name,
      label: captionsHere(this.texts())[name] ?? leagueSwitches[name].caption[this.language()],
    })),
  );
}
