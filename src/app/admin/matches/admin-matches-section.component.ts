import { Component, computed, effect, inject, input, output, untracked } from '@angular/core';

import type { League } from '../../core/data/leagues/league.record';
import { AppLanguageService } from '../../core/language/app-language.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import type { AdminDashboardContext } from '../shared/admin-dashboard-context';
import { adminReviewTexts } from '../shared/admin-review.texts';
import { DashboardRightsService } from '../shared/dashboard-rights.service';
import { LeagueChoiceComponent } from '../shared/league-choice.component';
import { ReadAgainComponent } from '../shared/read-again.component';
import { rescheduleTopic } from './attention/reschedule.topic';
import { UnscheduledCardComponent } from './attention/unscheduled-card.component';
import { CalendarDialogComponent } from './calendar/calendar-dialog.component';
import { CalendarStartCardComponent } from './calendar/calendar-start-card.component';
import { calendarTopic } from './calendar/calendar.topic';
import { CommunicationCardComponent } from './communication/communication-card.component';
import { FinalizedDetailDialogComponent } from './communication/finalized-detail-dialog.component';
import { finalizedTrackingTopic } from './communication/finalized-tracking.topic';
import { ChannelPublicationDialogComponent } from './communication/channel-publication-dialog.component';
import { channelPublicationTopic } from './communication/channel-publication.topic';
import { decisionsTopic } from './decisions/decisions.topic';
import { matchListsTopic } from './lists/match-lists.topic';
import { QueuePanelComponent } from './queue/queue-panel.component';
import { queueTopic } from './queue/validation-queue.topic';
import { ValidationDetailDialogComponent } from './queue/validation-detail-dialog.component';
import { matchesSeasonTopic } from './matches-season.topic';

/** The league's matches: start of the season, results to decide, and announcements. */
@Component({
  selector: 'app-admin-matches-section',
  imports: [
    CalendarDialogComponent,
    CalendarStartCardComponent,
    CommunicationCardComponent,
    FinalizedDetailDialogComponent,
    LeagueChoiceComponent,
    LoadFailedComponent,
    ChannelPublicationDialogComponent,
    QueuePanelComponent,
    ReadAgainComponent,
    UnscheduledCardComponent,
    ValidationDetailDialogComponent,
  ],
  templateUrl: './admin-matches-section.component.html',
  styleUrl: './admin-matches-section.component.css',
})
export class AdminMatchesSectionComponent {
  private readonly leagues = inject(LeagueContextService);
  protected readonly rights = inject(DashboardRightsService);

  readonly context = input.required<AdminDashboardContext>();
  /** Whether to open the calendar dialog at once, because the players section has just locked the rosters. */
  readonly openCalendarInitializationOnLoad = input(false);
  readonly calendarInitializationFlowHandled = output();

  protected readonly season = matchesSeasonTopic();
  protected readonly lists = matchListsTopic(this.season);
  protected readonly calendar = calendarTopic(this.season);
  protected readonly queue = queueTopic(this.season, this.lists);
  protected readonly decisions = decisionsTopic(this.season, this.queue);
  protected readonly reschedule = rescheduleTopic(this.season);
  protected readonly tracking = finalizedTrackingTopic(this.season);
  protected readonly publication = channelPublicationTopic(this.season);

  private readonly languages = inject(AppLanguageService);
  protected readonly reviewTexts = computed(() => this.languages.resolve(adminReviewTexts));

  constructor() {
    effect((onCleanup) => {
      const isWanted = this.openCalendarInitializationOnLoad() && this.season.isSeasonRead();
      if (!isWanted || untracked(this.season.hasCalendarStarted)) return;
      // Wait until the section has rendered.
      const opening = setTimeout(() => {
        this.calendar.openCalendarInitializationModal();
        this.calendarInitializationFlowHandled.emit();
      });
      onCleanup(() => clearTimeout(opening));
    });
  }

  isMatchesLeagueSelected(league: League): boolean {
    return league.id === this.season.selectedLeague()?.id;
  }

  selectMatchesLeague(league: League): void {
    if (this.isMatchesLeagueSelected(league)) return;
    this.leagues.selectLeague(league);
    this.resetMatchesSectionFiltersForLeagueChange();
  }

  resetMatchesSectionFiltersForLeagueChange(): void {
    this.queue.resetQueue();
    this.lists.collapseUnscheduledMatches();
    this.tracking.resetFinalizedTracking();
    this.calendar.forgetCalendarError();
  }

  /** Opens the section where an issue can be fixed. */
  protected goToSection(section: string): void {
    this.calendar.closeCalendarInitializationModal();
    if (section === 'players') this.context().openRosters();
    else this.context().selectSection(section);
  }
}
