import { ChangeDetectionStrategy, Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';

import { AppLanguageService } from '../../core/language/app-language.service';
import { failureText } from '../../core/connection/failure-text';
import { ClubContextService } from '../../core/selection/club-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { League } from '../../core/data/leagues/league.record';
import { initialsOf } from '../../core/names/initials';
import { isSelectableClub } from '../../core/selection/league-club.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { resolveAccessibleLeague } from '../../core/start/club-and-league-context';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { disabledAccountsTopic } from '../../shared/disabled-accounts.topic';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { LogoComponent } from '../../shared/logo.component';
import { signOutOperation } from '../../shared/sign-out';
import { SlowLineComponent } from '../../shared/slow-line.component';
import { clubDiscoveryTopic } from './club-discovery.topic';
import { selectLeagueTexts } from './select-league.texts';

/** Lists the user's leagues or, in discovery, the clubs that they can join. */
@Component({
  selector: 'app-select-league',
  imports: [FeedbackLinesComponent, IonContent, LogoComponent, SlowLineComponent],
  templateUrl: './select-league.page.html',
  styleUrl: './select-league.page.css',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SelectLeaguePage {
  private readonly leagueContext = inject(LeagueContextService);
  private readonly clubContext = inject(ClubContextService);
  private readonly read = inject(FirebaseReadService);
  private readonly users = inject(CurrentUserService);
  private readonly leagueData = inject(LeagueDataSyncService);
  private readonly router = inject(Router);
  private readonly languages = inject(AppLanguageService);
  private readonly leaveAccount = signOutOperation();

  protected readonly texts = computed(() => this.languages.resolve(selectLeagueTexts));
  protected readonly leagues = this.leagueContext.availableLeagues;
  protected readonly loading = signal(false);
  protected readonly error = signal<string | null>(null);
  protected readonly discoveryMode = signal(false);
  protected readonly signingOut = signal(false);
  protected readonly discovery = clubDiscoveryTopic(this.texts, () => this.loadLeagues());
  protected readonly canReturnToProfile = computed(
    () =>
      this.clubContext.selectedClub() !== null ||
      this.clubContext.availableClubs().some(isSelectableClub) ||
      this.leagues().length > 0,
  );
  protected readonly disabledAccounts = disabledAccountsTopic();
  protected readonly getClubInitials = (name: string) => initialsOf(name, '');
  private left = false;

  constructor() {
    inject(DestroyRef).onDestroy(() => (this.left = true));
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => {
        this.discoveryMode.set(query.get('discover') === '1');
        void this.loadLeaguesAndContinue();
      });
  }

  async refreshLeagues(): Promise<void> {
    await Promise.all([this.loadLeagues(), this.discoveryMode() && this.discovery.loadJoinableClubs()]);
  }

  async enterLeague(league: League): Promise<void> {
    this.leagueContext.selectLeague(league);
    this.clubContext.selectClubForLeague(league);
    await this.leagueData.ensureLeagueFresh(league.id, { maxAgeMs: 180_000 });
    await this.router.navigateByUrl('/app/home');
  }

  /** Opens a club that has admitted the user. Selects one of the user's leagues in it, if there is one. */
  async enterClub(clubId: string): Promise<void> {
    const userId = this.users.currentUser()?.id ?? '';
    try {
      this.clubContext.setAvailableClubs(await this.read.getAccessibleClubAccounts(userId));
      this.clubContext.selectClubById(clubId);
      const league = await resolveAccessibleLeague(this.leagueContext, userId, this.read, clubId);
      if (league) return await this.enterLeague(league);
      await this.router.navigateByUrl('/app/home');
    } catch (failure) {
      this.discovery.joinableClubsError.set(failureText(failure, this.texts().enterError));
    }
  }

  async openDiscovery(): Promise<void> {
    await this.router.navigate(['/select-league'], { queryParams: { discover: 1 } });
  }

  async closeDiscovery(): Promise<void> {
    if (this.canReturnToProfile()) await this.router.navigateByUrl('/app/profile');
  }

  async signOut(): Promise<void> {
    if (this.signingOut()) return;
    this.signingOut.set(true);
    this.discovery.joinableClubsError.set(null);
    try {
      await this.leaveAccount();
    } catch (failure) {
      this.discovery.joinableClubsError.set(failureText(failure, this.texts().signOutError));
    } finally {
      this.signingOut.set(false);
    }
  }

  private async loadLeaguesAndContinue(): Promise<void> {
    await this.loadLeagues();
    if (this.left) return;
    if (this.discoveryMode()) await this.discovery.loadJoinableClubs();
    else if (this.leagueContext.selectedLeague()) await this.router.navigateByUrl('/app/home');
  }

  private async loadLeagues(): Promise<void> {
    this.loading.set(true);
    this.error.set(null);
    try {
      const userId = this.users.currentUser()?.id ?? '';
      this.leagueContext.setAvailableLeagues(await this.read.getAccessibleLeagues(userId));
    } catch (failure) {
      this.leagueContext.setAvailableLeagues([]);
      this.error.set(failureText(failure, this.texts().loadError));
    } finally {
      this.loading.set(false);
    }
  }
}
