import {
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';

import { fetchedOnceOpen } from '../../shared/new-release/fetched-once-open';
import { firstScreenStands } from '../../core/tools/first-screen';
import { clock } from '../../core/tools/clock';
import { homeTexts } from '../../i18n/home.texts';
import { leagueUiTexts } from '../../i18n/league-ui.texts';
import { chatAfterAction } from '../../domain/chat/chat-opening';
import { DialogsService } from '../../shared/dialogs.service';
import { FriendlyMatchCreateModalComponent } from '../../shared/friendly-match/friendly-match-create-modal.component';
import { friendlyMatchCreationTopic } from '../../shared/friendly-match/friendly-match-creation.topic';
import { LeagueTopbarComponent } from '../../shared/league-topbar/league-topbar.component';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import { slowLineText } from '../../shared/slow-line.component';
import { playerTopic } from '../../shared/player/player.topic';
import { activitiesTopic } from './activities.topic';
import { AttentionCardComponent } from './attention-card.component';
import { ClubLobbyComponent } from './club-lobby.component';
import { FeatureTilesComponent } from './feature-tiles.component';
import { FirstLeagueComponent } from './first-league.component';
import { formerLeagueTopic } from './former-league.topic';
import { homePageTexts, type HomeWords } from './home-cards.texts';
import { leagueMatchesTopic } from './league-matches.topic';
import { LoadingPlaceComponent } from './loading-place.component';
import { MatchDetailsDialogComponent } from './match-details-dialog.component';
import { matchDetailsTopic } from './match-details.topic';
import { OpenGamesModalComponent } from './open-games/open-games-modal.component';
import { openGamesTopic } from './open-games/open-games.topic';
import { ResultsCardComponent } from './results-card.component';
import { SummaryStripComponent } from './summary-strip.component';
import { UpcomingMatchComponent } from './upcoming-match.component';

const longestPatience = 12_000;

/** The player's start page: the next matches, open tasks and the club's activities. */
@Component({
  selector: 'app-home',
  imports: [
    AttentionCardComponent,
    ClubLobbyComponent,
    FeatureTilesComponent,
    FirstLeagueComponent,
    FriendlyMatchCreateModalComponent,
    IonContent,
    LeagueTopbarComponent,
    LoadFailedComponent,
    LoadingPlaceComponent,
    MatchDetailsDialogComponent,
    OpenGamesModalComponent,
    ResultsCardComponent,
    RouterLink,
    SummaryStripComponent,
    UpcomingMatchComponent,
  ],
  templateUrl: './home.page.html',
  styles: `
    /* Leaves room for the first open task on the screen of a phone. */
    @media (width < 600px) {
      section.card {
        gap: var(--space-2);
        padding-block: var(--space-3);
      }
    }

    @media (width < 600px) and (height < 700px) {
      .page {
        gap: var(--space-2);
        padding-top: var(--space-2);
      }

      section.card {
        gap: var(--space-1);
        padding-block: var(--space-2);
      }
    }
  `,
})
export class HomePage {
  private readonly dialogs = inject(DialogsService);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly content = viewChild(IonContent, { read: ElementRef<HTMLIonContentElement> });

  protected readonly player = playerTopic();

  readonly homeText = computed(() => homeTexts[this.player.language()]);
  protected readonly pageTitle = computed(() => leagueUiTexts[this.player.language()].homePageTitle);
  private readonly shown = signal(false);
  protected readonly hasBegun = firstScreenStands();
  protected readonly words = computed((): HomeWords => {
    const language = this.player.language();
    return { language, today: clock.today(), shared: this.homeText(), page: homePageTexts[language] };
  });

  protected readonly league = leagueMatchesTopic(this.player, this.words);
  protected readonly activities = activitiesTopic(this.player, this.league, this.words);
  protected readonly former = formerLeagueTopic(this.player);
  protected readonly details = matchDetailsTopic(this.player, this.words, this.league.cardOf);
  protected readonly openGames = openGamesTopic(this.activities.accessibleOpenGames);

  /** While true, the page reserves space for content that would shift the layout. */
  protected readonly patient = signal(true);
  /** Broadcasts that load late stay hidden until the next visit: their tile would shift the layout. */
  protected readonly hidesBroadcasts = signal(false);
  protected readonly areMatchesComing = computed(
    () => this.league.isHomeDataLoading() || (this.patient() && this.activities.areCardsComing()),
  );
  /**
   * Whether the card of open tasks is still loading. It also waits for the matches above it, which would push it down.
   */
  protected readonly isAttentionComing = computed(
    () => this.areMatchesComing() || (this.patient() && this.player.unreadMessages() === undefined),
  );

  /** How often the user has tapped "create match" since the channels began to load. Then the form opens. */
  private readonly earlyTaps = signal(0);
  private readonly slowLoad = slowLineText(() => (this.earlyTaps() > 0 ? `${this.earlyTaps()}` : ''));
  protected readonly creation = friendlyMatchCreationTopic({
    canCreate: () => this.activities.friendlyMatchChannels().length > 0,
    failureText: () => this.words().page.createFailed,
    submitted: chatAfterAction(),
  });

  /** Why the user can't create a match. Undefined if they can, and while that is unknown. */
  protected readonly whyNoMatch = computed((): string | undefined => {
    if (!this.activities.cannotCreateMatch()) return undefined;
    const { cannotCreate, cannotCreateAdmin, leagueFirst, notInLeague } = this.words().page;
    const [forPlayer, forAdmin] = this.player.selectedLeague()
      ? [cannotCreate, cannotCreateAdmin]
      : [notInLeague, leagueFirst];
    return this.player.canAccessAdmin() ? forAdmin : forPlayer;
  });

  protected readonly createFormLanguage = computed(
    () => this.player.currentUser()?.language || this.player.selectedLeague()?.defaultLanguage || 'pt-PT',
  );
  protected readonly playerDisplayName = computed(
    () =>
      this.player.currentDivisionMembership()?.displayName ||
      this.player.currentUser()?.name ||
      this.homeText().fallbackPlayerName,
  );
  protected readonly usesFemaleClubWelcomeImage = computed(() => this.player.currentUser()?.gender === 'female');

  protected readonly hasDetails = fetchedOnceOpen(
    () => Promise.all([import('./match-details-dialog.component'), this.details.loadMessages()]),
    { isOpen: this.details.selectedUpcomingMatch, close: this.details.closeUpcomingMatchDetails },
  );
  protected readonly hasOpenGames = fetchedOnceOpen(() => import('./open-games/open-games-modal.component'), {
    isOpen: this.openGames.openGamesModalOpen,
    close: this.openGames.closeOpenGamesModal,
  });
  protected readonly hasCreation = fetchedOnceOpen(
    () => import('../../shared/friendly-match/friendly-match-create-modal.component'),
    { isOpen: this.creation.friendlyMatchModalOpen, close: this.creation.closeFriendlyMatchCreateModal },
  );

  constructor() {
    effect((onCleanup) => {
      if (this.league.isHomeDataLoading()) return;
      const timer = setTimeout(() => {
        this.patient.set(false);
        this.hidesBroadcasts.set(this.activities.showBroadcastsFeature() === undefined);
      }, longestPatience);
      onCleanup(() => clearTimeout(timer));
    });
    effect(() => {
      const isKnown = this.activities.friendlyMatchChannels().length > 0 || this.activities.cannotCreateMatch();
      if (this.earlyTaps() === 0 || !isKnown) return;
      this.earlyTaps.set(0);
      untracked(() => this.createMatch());
    });
    // Each tap gets an answer.
    effect(() => {
      const why = this.earlyTaps() > 0 ? (this.player.channelsFailure() ?? this.slowLoad()) : undefined;
      if (why) void this.dialogs.toast(why);
    });
    const listening = new AbortController();
    const listen = (name: string, hear: (event: Event) => void) =>
      window.addEventListener(name, hear, { signal: listening.signal });
    listen('tovalo:resetHomeView', () => this.resetHomeView());
    listen('tovalo-app-back', (event) => {
      if (!this.shown() || !this.creation.shouldConsumeFriendlyMatchBack()) return;
      event.preventDefault();
      this.creation.consumeFriendlyMatchBack();
    });
    inject(DestroyRef).onDestroy(() => listening.abort());
  }

  ionViewWillEnter(): void {
    this.shown.set(true);
    this.hidesBroadcasts.set(false);
    this.resetHomeView();
  }

  ionViewWillLeave(): void {
    this.shown.set(false);
    this.earlyTaps.set(0);
  }

  resetHomeView(): void {
    this.details.closeUpcomingMatchDetails();
    this.creation.reset();
    this.openGames.reset();
    requestAnimationFrame(() => void this.content()?.nativeElement.scrollToTop(0));
  }

  /** Opens the form for a friendly match. If no channel allows such matches, shows a toast that explains it. */
  protected createMatch(): void {
    if (this.activities.friendlyMatchChannels().length > 0) return this.creation.openFriendlyMatchCreateModal();
    const why = this.whyNoMatch();
    if (!why) return this.earlyTaps.update((taps) => taps + 1);
    void this.dialogs.toast(why);
  }

  protected createOpenGame(): void {
    this.openGames.closeOpenGamesModal();
    this.createMatch();
  }

  openUnreadChats(): void {
    void this.router.navigate(['/app/chats'], { queryParams: { filter: 'unread' } });
  }

  openTraining(): void {
    void this.navigation.navigateForward('/app/aulas');
  }

  openBroadcasts(): void {
    void this.navigation.navigateForward('/app/transmissoes');
  }

  goToCreateLeague(): void {
    void this.router.navigateByUrl('/app/admin');
  }
}
