import { Component, computed, inject } from '@angular/core';

import { appLanguages } from '../../core/language/app-language';
import { AppLanguageService } from '../../core/language/app-language.service';
import { LeagueUiTextService } from '../../i18n/league-ui-text.service';
import { languageLabels } from '../../i18n/page-language';
import { adminDashboardTexts } from '../shared/admin-dashboard.texts';
import { appearanceModes, appearanceModeTopic } from './appearance-mode.topic';
import { appearanceTexts } from './appearance.texts';
import { BrandingPreviewComponent } from './branding-preview.component';
import { visualPresets } from './branding.rules';
import { brandingTopic } from './branding.topic';

/** Appearance of the dashboard and the league. Only available if `visualSettingsEnabled` is true. */
@Component({
  selector: 'app-admin-visual-section',
  imports: [BrandingPreviewComponent],
  templateUrl: './admin-visual-section.component.html',
  styleUrl: './admin-visual-section.component.css',
})
export class AdminVisualSectionComponent {
  private readonly language = inject(AppLanguageService).language;
  private readonly leagueUiTexts = inject(LeagueUiTextService);
  protected readonly adminTexts = computed(() => adminDashboardTexts[this.language()]);
  protected readonly texts = computed(() => appearanceTexts[this.language()]);
  protected readonly leagueTexts = computed(() => this.leagueUiTexts.getTexts(this.language()));
  protected readonly languages = computed(() =>
    appLanguages.map((id) => ({ id, label: this.leagueTexts()[languageLabels[id]] })),
  );

  protected readonly appearance = appearanceModeTopic();
  protected readonly branding = brandingTopic();

  protected readonly modes = appearanceModes;
  protected readonly presets = visualPresets;
}
