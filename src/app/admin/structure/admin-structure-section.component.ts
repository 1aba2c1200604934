import { Component, computed, inject, Injector, output, runInInjectionContext, signal, untracked } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { calendarOutline, checkmarkOutline } from 'ionicons/icons';

import { AppLanguageService } from '../../core/language/app-language.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { AdminSectionTabsComponent } from '../../shared/admin-section-tabs.component';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import { LeagueChoiceComponent } from '../shared/league-choice.component';
import { LeagueRankingDialogComponent } from '../shared/ranking/league-ranking-dialog.component';
import { ReadAgainComponent } from '../shared/read-again.component';
import { adviseSize, isSameSize, placesIn } from '../../domain/season-changes/league-size.rules';
import type { WantedInRosters } from '../shared/admin-dashboard-context';
import { DashboardRightsService } from '../shared/dashboard-rights.service';
import { DiscardEditsComponent } from '../shared/discard-edits.component';
import { LeagueSizeNoticeComponent } from '../shared/league-size-notice.component';
import { AdjustmentsTabComponent } from './adjustments-tab.component';
import { AtOnceDialogComponent } from './at-once-dialog.component';
import { CourtsTabComponent } from './courts-tab.component';
import { DeferralDialogComponent } from './deferral-dialog.component';
import { FormatTabComponent } from './format-tab.component';
import { SchedulingTabComponent } from './scheduling-tab.component';
import { structureLeagueTopic } from './structure-league.topic';
import { structureRankingTopic } from './structure-ranking.topic';
import { structureSaveTopic } from './structure-save.topic';
import { structureTexts } from './structure.texts';
import { TablesTabComponent } from './tables-tab.component';
import { workingCopyTopic } from './working-copy.topic';

const tabIds = ['format', 'courts', 'adjustments', 'tableRanking', 'scheduling'] as const;

/** The rules of a league. Once a season has begun, most changes only apply to the next one. */
@Component({
  selector: 'app-admin-structure-section',
  imports: [
    PhrasePipe,
    AdjustmentsTabComponent,
    AdminSectionTabsComponent,
    AtOnceDialogComponent,
    CourtsTabComponent,
    DeferralDialogComponent,
    DiscardEditsComponent,
    FeedbackLinesComponent,
    FormatTabComponent,
    IonIcon,
    LeagueChoiceComponent,
    LeagueRankingDialogComponent,
    LeagueSizeNoticeComponent,
    LoadFailedComponent,
    ReadAgainComponent,
    SchedulingTabComponent,
    TablesTabComponent,
  ],
  templateUrl: './admin-structure-section.component.html',
  styleUrl: './admin-structure-section.component.css',
})
export class AdminStructureSectionComponent {
  protected readonly icons = { live: checkmarkOutline, later: calendarOutline };
  readonly playersSectionRequested = output(); // no control emits this
  readonly rostersRequested = output<WantedInRosters>();

  protected readonly rights = inject(DashboardRightsService);
  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => structureTexts[this.language()]);

  private readonly injector = inject(Injector);
  private readonly selectedLeague = inject(LeagueContextService).selectedLeague;
  private readonly leagueId = computed(() => this.selectedLeague()?.id);
  /** Each league has its own topics, so that a running save goes on while another league is selected. */
  private readonly topicsOfLeagues = new Map<string | undefined, ReturnType<typeof this.createTopics>>();
  private readonly topics = computed(() => {
    const id = this.leagueId();
    const topics = this.topicsOfLeagues.get(id) ?? untracked(() => this.createTopics());
    this.topicsOfLeagues.set(id, topics);
    return topics;
  });

  private readonly openTab = signal<(typeof tabIds)[number] | undefined>(undefined);
  /** With locked rosters, the calendar's dialog sends admins here, and courts are what they can still change. */
  readonly selectedTab = computed(() => this.openTab() ?? (this.league.takesCalendarAtOnce() ? 'courts' : 'format'));
  /** Says that the rules in this tab apply to the active season. */
  protected readonly appliesAtOnce = computed(() => {
    if (this.league.takesRulesAtOnce()) return this.texts().atOnce;
    const isCalendar = this.selectedTab() === 'courts' || this.selectedTab() === 'scheduling';
    return isCalendar && this.league.takesCalendarAtOnce() ? this.texts().calendarAtOnce : undefined;
  });
  protected readonly structureTabItems = computed(() => [
    { id: 'format', label: this.texts().tabs.format },
    { id: 'courts', label: this.texts().tabs.courts },
    { id: 'adjustments', label: this.texts().structureTabAdjustmentsLabel },
    { id: 'tableRanking', label: this.texts().tabs.tableRanking },
    { id: 'scheduling', label: this.texts().tabs.scheduling },
  ]);

  readonly structureCapacity = computed(() => placesIn(this.copy.currentStructureSettings()));
  readonly structureIsOverCapacity = computed(() => this.league.activePlayerCount() > this.structureCapacity());
  /** Suggests a league size that fits the number of players. */
  protected readonly sizeAdvice = computed(() => {
    const { league, copy } = this;
    if (!league.takesRulesAtOnce() || !league.isCounted()) return undefined;
    const advice = adviseSize(copy.currentStructureSettings(), league.divisionCounts(), league.substituteCount());
    // Substitutes can only fill a new size once it is saved.
    return advice?.canFill && !this.isSizeSaved() ? undefined : advice;
  });
  /** If not, a save already makes substitutes of the players who are too many. */
  protected readonly isSizeSaved = computed(() =>
    isSameSize(this.copy.currentStructureSettings(), this.copy.baseline()),
  );
  readonly structureRosterStatusCopy = computed(() => {
    const free = this.structureCapacity() - this.league.activePlayerCount();
    if (free === 0) return this.texts().aligned;
    return free > 0 ? this.texts().freeSlots(free) : this.texts().overCapacity(-free);
  });
  protected readonly summary = computed(() => {
    const texts = this.texts();
    // The numbers are wrong until the players are loaded.
    const isCounted = this.league.isCounted();
    const isUnsaved = this.copy.hasStructureChanges() || this.copy.structureNeedsBootstrap();
    return [
      {
        label: texts.structureSummaryActiveDivisionsLabel,
        value: isCounted ? this.league.activeDivisionCount() : '…',
        body: texts.structureSummaryActiveDivisionsBody,
        tone: '',
      },
      {
        label: texts.structureSummaryAssignedPlayersLabel,
        value: isCounted ? this.league.activePlayerCount() : '…',
        body: texts.structureSummaryAssignedPlayersBody,
        tone: '',
      },
      {
        label: texts.structureSummaryTotalCapacityLabel,
        value: this.structureCapacity(),
        body: isCounted ? this.structureRosterStatusCopy() : '…',
        tone: isCounted ? (this.structureIsOverCapacity() ? 'warn' : 'good') : '',
      },
      {
        label: texts.structureSummaryUnsavedChangesLabel,
        value: isUnsaved ? texts.structureUnsavedYesLabel : texts.structureUnsavedNoLabel,
        body: texts.structureSummaryUnsavedChangesBody,
        tone: isUnsaved ? 'warn' : 'good',
      },
    ];
  });

  protected get league() {
    return this.topics().league;
  }
  protected get copy() {
    return this.topics().copy;
  }
  protected get save() {
    return this.topics().save;
  }
  protected get ranking() {
    return this.topics().ranking;
  }

  private createTopics() {
    return runInInjectionContext(this.injector, () => {
      const league = structureLeagueTopic();
      const copy = workingCopyTopic(league, (number) => this.texts().courtName(number));
      return {
        league,
        copy,
        save: structureSaveTopic(league, copy, this.texts),
        ranking: structureRankingTopic(league),
      };
    });
  }

  selectStructureTabFromTabs(id: string): void {
    const tab = tabIds.find((known) => known === id);
    if (tab) this.openTab.set(tab);
  }
}
