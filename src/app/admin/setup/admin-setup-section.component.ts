import { Component, computed, inject, input, output, signal } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { injectHalfStoredLeagues } from '../../core/selection/club-leagues';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { DashboardRightsService } from '../shared/dashboard-rights.service';
import { ShowAllComponent } from '../../shared/show-all.component';
import { TranslatedDialogComponent } from '../../shared/translated-dialog.component';
import { leagueDeletionTopic } from './leagues/league-deletion.topic';
import { LeagueDetailsDialogComponent } from './leagues/league-details-dialog.component';
import { leagueDetailsTopic } from './leagues/league-details.topic';
import { LeagueRowComponent } from './leagues/league-row.component';
import { leagueRowsTopic } from './leagues/league-rows.topic';
import { SeasonCloseDialogComponent } from './season/season-close-dialog.component';
import { seasonCloseTopic } from './season/season-close.topic';
import { seasonResetTopic } from './season/season-reset.topic';
import { leagueHalfStored, setupHelp, type SetupInfoKey } from './setup.texts';
import { SetupWizardComponent } from './wizard/setup-wizard.component';
import { TypedWordDialogComponent } from './typed-word-dialog.component';
import { wizardTopic } from './wizard/wizard.topic';

/** The leagues of the club. Admins create and delete leagues here, and close and reset seasons. */
@Component({
  selector: 'app-admin-setup-section',
  imports: [
    PhrasePipe,
    FeedbackLinesComponent,
    LeagueDetailsDialogComponent,
    LeagueRowComponent,
    SeasonCloseDialogComponent,
    SetupWizardComponent,
    ShowAllComponent,
    TranslatedDialogComponent,
    TypedWordDialogComponent,
  ],
  templateUrl: './admin-setup-section.component.html',
  styleUrl: './admin-setup-section.component.css',
})
export class AdminSetupSectionComponent {
  /** Renders only the wizard, for a club without leagues. */
  readonly launcherOnly = input(false);
  readonly setupCompleted = output();
  readonly sectionRequested = output<'structure' | 'players' | 'matches'>();

  private readonly rights = inject(DashboardRightsService);
  /** Links to other sections are hidden if the user may not open them. */
  protected readonly canOpen = (section: string): boolean =>
    this.launcherOnly() || this.rights.canAccessAdminSection(section);

  protected readonly halfStored = injectHalfStoredLeagues();
  private readonly language = inject(AppLanguageService).language;
  protected readonly halfStoredText = computed(() => leagueHalfStored[this.language()]);
  protected readonly rows = leagueRowsTopic((section) => this.sectionRequested.emit(section));
  protected readonly wizard = wizardTopic(this.rows.availableLeagues);
  readonly openSetupWizard = this.wizard.openSetupWizard;
  readonly isWizardOpen = this.wizard.setupWizardOpen;

  protected readonly details = leagueDetailsTopic(this.rows);
  protected readonly closing = seasonCloseTopic(this.rows);
  protected readonly resetting = seasonResetTopic(this.rows);
  protected readonly deletion = leagueDeletionTopic(this.rows, () => this.wizard.goToStep('welcome'));

  private readonly helpKey = signal<SetupInfoKey | null>(null);
  protected readonly help = computed(() => {
    const key = this.helpKey();
    return key && setupHelp[key];
  });

  toggleSetupInfo(key: SetupInfoKey): void {
    this.helpKey.update((open) => (open === key ? null : key));
  }

  closeSetupInfo(): void {
    this.helpKey.set(null);
  }

  completeAndOpenPlayers(): void {
    this.wizard.leave();
    if (this.canOpen('players')) this.setupCompleted.emit();
  }
}
