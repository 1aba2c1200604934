import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';

import { languageNames, normalizeAppLanguage } from '../../core/language/app-language';
import { AppLanguageService } from '../../core/language/app-language.service';
import { oneAtATime } from '../../core/connection/one-at-a-time';
import { ClubContextService } from '../../core/selection/club-context.service';
import type { League } from '../../core/data/leagues/league.record';
import { clubInitials, leagueInitials } from '../../core/names/initials';
import { isSelectableClub } from '../../core/selection/league-club.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { LiveContextService } from '../../core/start/live-context';
import { whereabouts } from '../../core/tools/whereabouts';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { closedClubsTopic } from '../../shared/closed-clubs.topic';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { LogoComponent } from '../../shared/logo.component';
import { signOutOperation } from '../../shared/sign-out';
import { clubDiscoveryTopic } from './club-discovery.topic';
import { selectLeagueTexts } from './select-league.texts';

/** Lists the user's leagues or, in discovery, the clubs that they can join. */
@Component({
  selector: 'app-select-league',
  imports: [FeedbackLinesComponent, IonContent, LogoComponent],
  templateUrl: './select-league.page.html',
  styleUrl: './select-league.page.css',
})
export class SelectLeaguePage {
  private readonly leagueContext = inject(LeagueContextService);
  private readonly clubContext = inject(ClubContextService);
  private readonly context = inject(LiveContextService);
  private readonly leagueData = inject(LeagueDataSyncService);
  private readonly router = inject(Router);
  private readonly languages = inject(AppLanguageService);
  private readonly leaveAccount = signOutOperation();

  protected readonly texts = computed(() => this.languages.resolve(selectLeagueTexts));
  protected readonly leagues = this.leagueContext.availableLeagues;
  protected readonly discoveryMode = signal(false);
  protected readonly discovery = clubDiscoveryTopic(this.texts);
  protected readonly signingOut = oneAtATime(this.discovery.joinableClubsError);
  protected readonly canReturnToProfile = computed(
    () =>
      this.clubContext.selectedClub() !== null ||
      this.clubContext.availableClubs().some(isSelectableClub) ||
      this.leagues().length > 0,
  );
  protected readonly closedClubs = closedClubsTopic().closedClubs;
  protected readonly error = computed(() => {
    const reason = this.context.failure();
    return reason === undefined ? null : this.texts().loadFailure(reason);
  });
  protected readonly loading = this.context.isReading;
  protected readonly leagueInitials = leagueInitials;
  protected readonly clubInitials = clubInitials;
  protected readonly languageOf = (league: League) => languageNames[normalizeAppLanguage(league.defaultLanguage)];

  constructor() {
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => {
        this.discoveryMode.set(query.get('discover') === '1');
        void this.continue();
      });
  }

  async refreshLeagues(): Promise<void> {
    this.context.readAgain();
    if (this.discoveryMode()) await this.discovery.loadJoinableClubs();
  }

  async enterLeague(league: League): Promise<void> {
    const isHere = whereabouts();
    this.leagueContext.selectLeague(league);
    await this.leagueData.ensureLeagueFresh(league.id);
    if (isHere()) await this.router.navigateByUrl('/app/home');
  }

  /** Opens a club that has admitted the user. */
  async enterClub(clubId: string): Promise<void> {
    if (this.clubContext.selectClubById(clubId)) await this.router.navigateByUrl('/app/home');
  }

  async openDiscovery(): Promise<void> {
    await this.router.navigate(['/select-league'], { queryParams: { discover: 1 } });
  }

  async closeDiscovery(): Promise<void> {
    if (this.canReturnToProfile()) await this.router.navigateByUrl('/app/profile');
  }

  async signOut(): Promise<void> {
    await this.signingOut.run(this.leaveAccount, this.texts().signOutError);
  }

  private async continue(): Promise<void> {
    if (this.discoveryMode()) await this.discovery.loadJoinableClubs();
    else if (this.leagueContext.selectedLeague()) await this.router.navigateByUrl('/app/home');
  }
}
