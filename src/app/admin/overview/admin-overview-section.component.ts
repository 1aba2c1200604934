import { Component, computed, inject, input } from '@angular/core';

import type { League } from '../../core/data/leagues/league.record';
import { AppLanguageService } from '../../core/language/app-language.service';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { AdminWorkService } from '../../shared/admin-work/admin-work.service';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import type { AdminDashboardContext } from '../shared/admin-dashboard-context';
import { DashboardRightsService } from '../shared/dashboard-rights.service';
import { LeagueChoiceComponent } from '../shared/league-choice.component';
import { requestedQueueFilter } from '../shared/matches/requested-queue-filter';
import { HealthCardComponent, type QueueFilter } from './health-card.component';
import { healthTopic } from './league-health.topic';
import { openSubstitutes } from './open-substitutes.topic';
import { overviewMatchesTopic } from './overview-matches.topic';
import { overviewTexts } from './overview.texts';
import { upcomingPublicationTopic } from './upcoming-publication.topic';
import { UpcomingPublicationDialogComponent } from './upcoming-publication-dialog.component';
import { ReviewPanelComponent } from './review-panel.component';
import { seasonsTopic } from './seasons.topic';
import { NextMatchesPanelComponent } from './next-matches-panel.component';
import { WaitingTilesComponent, type WaitingWork } from './waiting-tiles.component';

/** The dashboard's first section: league health, open tasks and upcoming matches. */
@Component({
  selector: 'app-admin-overview-section',
  imports: [
    PhrasePipe,
    HealthCardComponent,
    LeagueChoiceComponent,
    LoadFailedComponent,
    UpcomingPublicationDialogComponent,
    ReviewPanelComponent,
    NextMatchesPanelComponent,
    WaitingTilesComponent,
  ],
  templateUrl: './admin-overview-section.component.html',
  styleUrl: './admin-overview-section.component.css',
})
export class AdminOverviewSectionComponent {
  readonly context = input.required<AdminDashboardContext>();
  readonly league = input.required<League>();

  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => overviewTexts[this.language()]);

  private readonly seasons = seasonsTopic();
  protected readonly health = healthTopic(this.league, this.seasons);

  protected readonly matches = overviewMatchesTopic(this.league, this.seasons);
  protected readonly substitutes = openSubstitutes(this.league, this.seasons);
  protected readonly publication = upcomingPublicationTopic(this.league, this.matches, this.texts);

  private readonly rights = inject(DashboardRightsService);
  protected readonly canOpenMatches = computed(() => this.rights.canAccessAdminSection('matches'));

  /** The section in which this admin can go on preparing a season without matches. */
  protected readonly nextStep = computed(() => {
    const { id } = this.league();
    const season = this.seasons.activeSeasonOf(id);
    const section = season?.rosterLockedAt ? 'matches' : 'players';
    const isWaiting = season && this.health.cardOf(id)?.totalMatches === 0;
    return isWaiting && this.rights.canAccessAdminSection(section) ? section : undefined;
  });

  private readonly work = inject(AdminWorkService);
  protected readonly waitingWork = computed((): readonly WaitingWork[] =>
    this.work.sections().map((section) => {
      const [one, several] = this.texts().tasks[section];
      const count = this.work.counts()[section];
      return { section, label: count === 1 ? one : several, count };
    }),
  );
  /** The number of matches that wait for an admin, but are not in the list of results to review. */
  protected readonly otherMatchCount = computed(() => {
    const waiting = this.waitingWork().find(({ section }) => section === 'matches');
    return (waiting?.count ?? 0) - this.matches.recentPriorityMatches.rows().filter(({ isDone }) => !isDone).length;
  });

  isOverviewLeagueSelected(league: League): boolean {
    return league.id !== '' && league.id === this.league().id;
  }

  selectOverviewLeague(league: League): void {
    if (!this.isOverviewLeagueSelected(league)) this.context().selectAdminLeagueFromOverview(league.id);
  }

  /** Opens the matches that a count refers to. */
  openMatchesValidationFilter(league: League, filter: QueueFilter): void {
    this.selectOverviewLeague(league);
    requestedQueueFilter.leave(filter);
    this.context().selectSection('matches');
  }
}
