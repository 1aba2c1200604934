import { Component, computed, effect, inject, input, output, signal, untracked } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import type { League } from '../../core/data/leagues/league.record';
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
import { setupHelp, type SetupInfoKey } from './setup.texts';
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
  /** The id of an unfinished league, to complete it at once. */
  readonly unfinishedId = input<string>();
  readonly setupCompleted = output();
  readonly sectionRequested = output<'structure' | 'players' | 'matches'>();

  private readonly rights = inject(DashboardRightsService);
  /** Links to other sections are hidden if the user may not open them. */
  protected readonly canOpen = (section: string): boolean =>
    this.launcherOnly() || this.rights.canAccessAdminSection(section);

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

  constructor() {
    let opened: string | undefined;
    effect(() => {
      const item = this.rows.itemOfLeague(this.unfinishedId() ?? null);
      if (item?.setupState !== 'unfinished' || item.league.id === opened) return;
      opened = item.league.id;
      void untracked(() => this.completeSetup(item.league));
    });
  }

  toggleSetupInfo(key: SetupInfoKey): void {
    this.helpKey.update((open) => (open === key ? null : key));
  }

  closeSetupInfo(): void {
    this.helpKey.set(null);
  }

  protected async completeSetup(league: League): Promise<void> {
    this.rows.tell();
    await this.wizard
      .completeSetup(league)
      .catch((failure: unknown) => this.rows.tell({ error: failureText(failure) }));
  }

  completeAndOpenPlayers(): void {
    this.wizard.leave();
    if (this.canOpen('players')) this.setupCompleted.emit();
  }
}
