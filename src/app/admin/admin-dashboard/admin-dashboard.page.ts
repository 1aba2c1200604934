import { Component, computed, effect, inject, input, linkedSignal, signal, untracked, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { menuOutline } from 'ionicons/icons';
import { NgTemplateOutlet } from '@angular/common';
import { IonContent } from '@ionic/angular/ion-content';

import { AppLanguageService } from '../../core/language/app-language.service';
import { initialsOf } from '../../core/names/initials';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { followRights } from '../../core/rights/live-rights';
import { CurrentUserService } from '../../core/session/current-user.service';
import type { KeptInput } from '../../core/session/kept-input';
import { ClubContextService } from '../../core/selection/club-context.service';
import { getLeagueClubId } from '../../core/selection/league-club.rules';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { fetchedOnceOpen } from '../../shared/new-release/fetched-once-open';
import { safeLocalStorage } from '../../core/tools/storage';
import { leagueUiTexts } from '../../i18n/league-ui.texts';
import { StaticUiTranslationDirective } from '../../i18n/static-ui/static-ui-translation.directive';
import { AdminWorkService } from '../../shared/admin-work/admin-work.service';
import { LayerDirective } from '../../shared/layers/layer.directive';
import { LogoComponent } from '../../shared/logo.component';
import { ActionMessagesService } from '../shared/action-messages.service';
import type { AdminDashboardContext } from '../shared/admin-dashboard-context';
import { adminDashboardTexts } from '../shared/admin-dashboard.texts';
import { DashboardRightsService, visualSettingsEnabled } from '../shared/dashboard-rights.service';
import { adminReviewTexts } from '../shared/admin-review.texts';
import { getPlayerAvatarGradient } from '../../shared/player-gradient.rules';
import { MatchReviewService } from '../overview/match-review.service';
import { AdminPlayersSectionComponent } from '../players/admin-players-section.component';
import { getLeagueRankingBrandAssetUrl } from '../players/ranking/ranking-brand.rules';
import { AdminSetupSectionComponent } from '../setup/admin-setup-section.component';
import { AdminTrainingSectionComponent } from '../training/admin-training-section.component';
import { ActionToastComponent } from './action-toast.component';
import { calendarRequestTopic } from './calendar-request.topic';
import { ClubDetailsDialogComponent } from './club-details-dialog.component';
import { clubDetailsTopic } from './club-details.topic';
import { clubIdentity } from './club-identity.rules';
import { FirstLeagueCardComponent } from './first-league-card.component';
import { frameTexts } from './frame.texts';
import { NavigationComponent } from './navigation.component';
import { navigationEntries, type ShownSection } from './navigation.rules';
import { openLeagueTopic } from './open-league.topic';
import { keptLeague, type KeptLeague } from '../shared/kept-league';
import { SectionHostComponent } from './section-host.component';
import { isCodeLoaded } from './section-code';
import { SectionLoadingComponent } from './section-loading.component';
import { sectionsTopic } from './sections.topic';

/** The page from which admins run a club. It shows one section at a time, with only what the user may do. */
@Component({
  selector: 'app-admin-dashboard',
  imports: [
    PhrasePipe,
    ActionToastComponent,
    AdminPlayersSectionComponent,
    AdminSetupSectionComponent,
    AdminTrainingSectionComponent,
    ClubDetailsDialogComponent,
    FirstLeagueCardComponent,
    IonContent,
    IonIcon,
    LayerDirective,
    LogoComponent,
    NavigationComponent,
    NgTemplateOutlet,
    SectionHostComponent,
    SectionLoadingComponent,
    StaticUiTranslationDirective,
  ],
  templateUrl: './admin-dashboard.page.html',
  styleUrl: './admin-dashboard.page.css',
  host: { class: 'ion-page' },
  // Effects of these services pause while the page is hidden, so a message stays until the admin returns.
  providers: [ActionMessagesService, MatchReviewService],
})
export class AdminDashboardPage implements AdminDashboardContext {
  protected readonly menuIcon = menuOutline;
  protected readonly isCodeLoaded = isCodeLoaded;
  /** Query parameter: the open section. */
  readonly section = input<string>();
  readonly requestId = input<string>();
  /** Query parameter in links from emails: the club to select. */
  readonly clubId = input<string>();

  private readonly language = inject(AppLanguageService).language;
  private readonly selectedClub = inject(ClubContextService).selectedClub;
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly userId = computed(() => this.currentUser()?.id);
  private readonly content = viewChild(IonContent);
  // Found by its template name: using the class would load the section's code too early.
  private readonly setup = viewChild<Pick<AdminSetupSectionComponent, 'isWizardOpen' | 'openSetupWizard'>>('setup');
  private readonly wizardWanted = signal(false);

  readonly adminTexts = computed(() => adminDashboardTexts[this.language()]);
  readonly uiText = computed(() => leagueUiTexts[this.language()]);
  protected readonly texts = computed(() => frameTexts[this.language()]);

  protected readonly openLeague = openLeagueTopic();
  readonly selectedLeague = this.openLeague.selectedLeague;
  /** The league that the page shows: none until the wizard for the first one is closed. */
  protected readonly shownLeague = computed(() =>
    this.wizardWanted() || this.setup()?.isWizardOpen() ? null : this.selectedLeague(),
  );
  readonly availableLeagues = this.openLeague.availableLeagues;
  readonly activeSeason = this.openLeague.activeSeason;
  readonly primaryColor = this.openLeague.primaryColor;

  private readonly access = inject(GlobalAdminAccessService);
  private readonly rights = inject(DashboardRightsService);
  readonly canAccessAdminSection = this.rights.canAccessAdminSection;

  protected readonly messages = inject(ActionMessagesService);

  // The wizard sends a new league again if the app has ended before the answer. One that is sent while the dashboard is
  // open has its wizard already, maybe in another tab.
  private readonly firstSection = linkedSignal<KeptInput<KeptLeague>, ShownSection>({
    source: keptLeague(),
    computation: (league, previous) => (untracked(league)?.sent ? 'setup' : (previous?.value ?? 'overview')),
  });
  protected readonly sections = sectionsTopic({
    query: computed(() => ({ section: this.section(), requestId: this.requestId(), clubId: this.clubId() })),
    firstSection: this.firstSection,
    availableLeagues: this.availableLeagues,
    canAccess: this.canAccessAdminSection,
    showRefusal: this.messages.showAccessDenied,
    scrollToTop: () => this.scrollToTop(),
  });
  readonly selectSection = this.sections.selectSection;
  readonly selectAdminSectionFromMenu = this.selectSection;
  readonly selectAdminLeagueFromOverview = this.sections.selectAdminLeagueFromOverview;
  readonly openWaitingWork = this.sections.openWaitingWork;
  readonly openRosters = this.sections.openRosters;
  /** What sections can ask of the dashboard. */
  readonly adminOverviewSectionContext: AdminDashboardContext = this;

  protected readonly club = computed(() => clubIdentity(this.selectedClub(), this.selectedLeague()));
  /** The page stays alive after a sign-out, and when another club opens. Then new sections show no data of the last one. */
  protected readonly ownerOfSections = computed(() => {
    const clubId = getLeagueClubId(this.selectedLeague()) || this.selectedClub()?.id;
    return `${this.userId()} ${clubId}`;
  });
  protected readonly clubDetails = clubDetailsTopic(
    this.club,
    this.availableLeagues,
    () => this.access.role() !== 'player',
  );

  protected readonly calendar = calendarRequestTopic(this.selectSection);

  readonly currentSectionTitle = computed(
    () => this.sectionText(this.adminTexts().sectionTitles) ?? this.adminTexts().sectionTitles.overview,
  );
  readonly currentSectionBody = computed(() => this.sectionText(this.adminTexts().sectionBodies) ?? '');
  /** The section's title in the menu. */
  protected readonly openSectionTitle = computed(() =>
    this.sections.selectedSection() === 'setup' ? this.adminTexts().sidebarSetupTitle : this.currentSectionTitle(),
  );
  protected readonly isPhaseKnown = this.openLeague.isPhaseKnown;
  readonly getSeasonWorkflowPhaseLabel = (): string => this.texts().phases[this.openLeague.seasonWorkflowPhase()];

  private readonly work = inject(AdminWorkService);
  /** Whether a club without leagues has join requests, or had them: the list stays after the last answer. */
  protected readonly hasJoinRequests = linkedSignal<{ clubId?: string; isWaiting: boolean }, boolean>({
    source: () => ({
      clubId: this.selectedClub()?.id,
      isWaiting: this.sections.selectedSection() === 'players' || (this.work.counts().players ?? 0) > 0,
    }),
    computation: ({ clubId, isWaiting }, previous) =>
      isWaiting || (previous?.value === true && previous.source.clubId === clubId),
  });
  protected readonly entries = computed(() =>
    navigationEntries({
      texts: this.adminTexts(),
      selected: this.sections.selectedSection(),
      canAccess: this.canAccessAdminSection,
      visualSettingsEnabled,
      toDo: this.work.counts(),
    }),
  );

  protected readonly hasClubDetails = fetchedOnceOpen(() => import('./club-details-dialog.component'), {
    isOpen: this.clubDetails.adminClubDetailsOpen,
    close: this.clubDetails.closeAdminClubDetails,
  });

  /** No page calls these: sections import what they need. */
  readonly adminPlayersSectionContext: AdminDashboardContext = this;
  readonly adminMatchesSectionContext: AdminDashboardContext = this;
  readonly reviewTexts = computed(() => adminReviewTexts[this.language()]);
  readonly activeSeasonMatches = this.openLeague.activeSeasonMatches;
  readonly getPlayerCreateDivisionOptions = this.openLeague.seasonDivisions;
  readonly canCreatePlayers = this.rights.canCreatePlayers;
  readonly canImportPlayers = this.rights.canImportPlayers;
  readonly canEditPlayers = this.rights.canEditPlayers;
  readonly canMovePlayers = this.rights.canMovePlayers;
  readonly canManageDisabledPlayers = this.rights.canManageDisabledPlayers;
  readonly canPermanentlyDeletePlayers = this.rights.canPermanentlyDeletePlayers;
  readonly canViewLeagueRanking = this.rights.canViewLeagueRanking;
  readonly playerMoveSavingSignal = this.messages.saving;
  readonly playerMoveMessageSignal = this.messages.message;
  readonly playerMoveErrorSignal = this.messages.error;
  readonly playerMoveSaving = this.messages.saving.asReadonly();
  readonly playerMoveMessage = this.messages.message.asReadonly();
  readonly playerMoveError = this.messages.error.asReadonly();
  readonly getAdminSectionAccessDeniedMessage = this.messages.getAdminSectionAccessDeniedMessage;
  private readonly reviews = inject(MatchReviewService);
  readonly isConfirmingMatch = this.reviews.isConfirmingMatch;
  readonly isFinalizingMatch = this.reviews.isFinalizingMatch;
  readonly confirmPendingMatch = this.reviews.confirmPendingMatch;
  readonly finalizeConfirmedMatch = this.reviews.finalizeConfirmedMatch;
  readonly getPlayerInitials = (name: string): string => initialsOf(name, 'P');
  readonly getPlayerAvatarGradient = getPlayerAvatarGradient;
  readonly getLeagueRankingBrandAssetUrl = getLeagueRankingBrandAssetUrl;

  constructor() {
    // The service loads these settings when the club is selected. Try again here, in case that has failed.
    this.access.loadSettings().catch(() => undefined);
    followRights();
    // While the appearance settings are disabled, replace an earlier choice on this device by the light mode.
    if (!visualSettingsEnabled) safeLocalStorage.write('tovalo-admin-appearance', 'light');
    this.selectLinkedClub();
    effect(() => {
      this.sections.selectedSection();
      untracked(() => this.work.recount());
    });
    effect(() => {
      const setup = this.setup();
      if (!setup || !this.wizardWanted()) return;
      untracked(() => setup.openSetupWizard());
      this.wizardWanted.set(false);
    });
  }

  /** Opens the setup section, and its wizard once the section's code is loaded. */
  openSetupFromEmptyState(): void {
    this.sections.openFirstSetup();
    this.wizardWanted.set(true);
  }

  /** Selects the club of a link. Only once for each `clubId`, so that the user can then switch to another club. */
  private selectLinkedClub(): void {
    const clubs = inject(ClubContextService);
    let entered: string | undefined;
    effect(() => {
      const id = this.clubId();
      const isKnown = clubs.availableClubs().some((club) => club.id === id);
      if (id && isKnown && id !== entered && untracked(() => clubs.selectClubById(id))) entered = id;
    });
  }

  private sectionText(texts: Readonly<Partial<Record<string, string>>>): string | undefined {
    return texts[this.sections.selectedSection()];
  }

  private scrollToTop(): void {
    void this.content()?.scrollToTop(180);
  }
}
