/*
 * Connects the selected league, its standings, ranking and matches with the cards of the league
 * page. The league topic holds the focused division; the standings, ranking and matches topics are
 * built on it and on the shared player lookup, so a change of focus reaches them through signals.
 * Ionic's enter and leave hooks switch a signal that decides whether the league topic may load its
 * overview.
 */
import { Component, ElementRef, inject, signal, viewChild } from '@angular/core';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';

import type { LeagueTopbarChange } from '../../shared/league-topbar/league-picker.topic';
import { LeagueTopbarComponent } from '../../shared/league-topbar/league-topbar.component';
import { DivisionLeadersCardComponent } from './division-leaders-card.component';
import { GamesCardComponent } from './games/games-card.component';
import { divisionMatchesTopic } from './games/division-matches.topic';
import { LeagueHeroComponent } from './league-hero.component';
import { LeagueRankingCardComponent } from './ranking/league-ranking-card.component';
import { leagueRankingTopic } from './ranking/league-ranking.topic';
import { leagueTopic } from './league.topic';
import { PerformanceCardComponent } from './performance-card.component';
import { playersTopic } from './players.topic';
import { StandingsCardComponent } from './standings-card.component';
import { standingsTopic, type DivisionLeaderItem } from './standings.topic';

@Component({
  selector: 'app-league',
  imports: [
    DivisionLeadersCardComponent,
    GamesCardComponent,
    IonContent,
    LeagueHeroComponent,
    LeagueRankingCardComponent,
    LeagueTopbarComponent,
    PerformanceCardComponent,
    StandingsCardComponent,
  ],
  templateUrl: './league.page.html',
  styleUrl: './league.page.css',
})
export class LeaguePage {
  private readonly router = inject(Router);
  /**
   * False until the first enter and after each leave. Entering again runs the loading effect of
   * the league topic once more.
   */
  private readonly shown = signal(false);
  private readonly standingsCard = viewChild(StandingsCardComponent, { read: ElementRef<HTMLElement> });

  /**
   * Field initialisers run from top to bottom, so the league and the players have to stay above
   * the topics that receive them.
   */
  protected readonly league = leagueTopic(this.shown);
  private readonly players = playersTopic();
  protected readonly standings = standingsTopic(this.league, this.players);
  protected readonly ranking = leagueRankingTopic(this.league, this.players);
  protected readonly games = divisionMatchesTopic(this.league, this.players);
  protected readonly isKnown = ({ isComing }: DivisionLeaderItem): boolean => !isComing;

  ionViewWillEnter(): void {
    this.shown.set(true);
  }

  ionViewWillLeave(): void {
    this.shown.set(false);
  }

  onLeagueTopbarLeagueChanged({ league }: LeagueTopbarChange): void {
    // The focus may belong to the previous league, so it goes back to the user's own division.
    // Without a league there is nothing to show here, and the user goes home.
    if (league) this.league.returnToOwnDivision();
    else void this.router.navigateByUrl('/app/home');
  }

  goToCreateLeague(): void {
    void this.router.navigateByUrl('/app/admin');
  }

  /** Selects a division, and scrolls up to its table, which is above the list of leaders. */
  protected showDivision(divisionId: string): void {
    this.league.selectFocusedDivision(divisionId);
    // The card is undefined while the template does not render it; then only the focus changes.
    this.standingsCard()?.nativeElement.scrollIntoView({ behavior: 'smooth', block: 'start' });
  }
}
