import { afterRenderEffect, Component, computed, ElementRef, input, viewChild } from '@angular/core';

import { formatLeagueRankingPoints } from '../../core/language/points.rules';
import { shortTableRows, type StandingViewRow } from './division-table.rules';
import type { LeagueTopic } from './league.topic';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import { LoadingLeagueComponent } from './loading-league.component';
import { RankingTableComponent, type TableColumn } from './ranking-table.component';
import type { StandingsTopic } from './standings.topic';

@Component({
  selector: 'app-standings-card',
  imports: [LoadFailedComponent, LoadingLeagueComponent, RankingTableComponent],
  host: { class: 'card' },
  template: `
    @let texts = league().texts();
    <div class="card-head">
      <h2 class="card-title">{{ texts.standingsTitle }}</h2>
      @if (league().focusedDivision() || !(league().isWaiting() || league().failure())) {
        <span class="pill">
          {{ isOwnDivision() ? texts.myDivisionLabel : league().focusedDivisionName() }}
        </span>
      }
    </div>

    @if (league().divisionFocusItems().length > 1) {
      <div #divisions class="chips" role="group" [attr.aria-label]="texts.standingsTitle">
        @for (item of league().divisionFocusItems(); track item.id) {
          <button
            type="button"
            class="chip"
            [attr.aria-pressed]="item.isFocused"
            (click)="league().selectFocusedDivision(item.id)"
          >
            {{ item.shortName }}
          </button>
        }
      </div>
    }

    @if (league().isWaiting()) {
      <app-loading-league [texts]="texts" [style.min-height.px]="comingHeight()" />
    } @else if (league().failure(); as reason) {
      <app-load-failed [reason]="reason" (retried)="league().retry()" />
    } @else if (standings().visibleStandingRows(); as rows) {
      @if (rows.length > 0) {
        <app-ranking-table
          data-ready
          [rows]="rows"
          [columns]="columns()"
          [rankLabel]="texts.rankColumnLabel"
          [playerLabel]="texts.playerColumnLabel"
          [avatars]="standings().tableSettings()?.showAvatars ?? false"
          [movementTexts]="texts.movements"
        />
        @if (standings().canToggleStandings()) {
          <button
            type="button"
            class="button link"
            [attr.aria-expanded]="league().standingsExpanded()"
            (click)="standings().toggleStandingsExpanded()"
          >
            {{ league().standingsExpanded() ? texts.standingsShowLessLabel : texts.standingsShowAllLabel }}
          </button>
        }
      } @else {
        <p class="state" data-ready>{{ texts.noStandingsLabel }}</p>
      }
    }
  `,
})
export class StandingsCardComponent {
  readonly league = input.required<LeagueTopic>();
  readonly standings = input.required<StandingsTopic>();

  /** Whether the user plays in the shown division. Users without a place in the league see the first division. */
  protected readonly isOwnDivision = computed(
    () => this.league().currentDivisionMembership() !== undefined && this.league().focusedDivisionIsCurrent(),
  );
  /** The height of a full table, to avoid a layout shift. */
  protected readonly comingHeight = computed(() => {
    const players = this.league().selectedLeague()?.structureSettings.playersPerDivision ?? 0;
    return 28 + 48 * Math.min(players, shortTableRows);
  });

  private readonly divisions = viewChild<ElementRef<HTMLElement>>('divisions');

  constructor() {
    let shown: { readonly row?: HTMLElement; readonly place: number } = { place: 0 };
    afterRenderEffect(() => {
      const row = this.divisions()?.nativeElement;
      const place = this.league()
        .divisionFocusItems()
        .findIndex(({ isFocused }) => isFocused);
      const chip = row?.children[place];
      if (!row || !chip) return;
      // A new row isn't scrolled yet, so its first chip is visible. Measuring would force a layout in the first frame.
      const isInView = place === (row === shown.row ? shown.place : 0);
      shown = { row, place };
      if (isInView) return;
      const [outer, inner] = [row.getBoundingClientRect(), chip.getBoundingClientRect()];
      row.scrollBy({ left: inner.left + inner.width / 2 - outer.left - outer.width / 2, behavior: 'smooth' });
    });
  }

  protected readonly columns = computed((): readonly TableColumn[] => {
    const texts = this.league().texts();
    const settings = this.standings().tableSettings();
    const shown = { played: true, wins: settings?.showWins, losses: settings?.showLosses };
    const pointsOf = ({ totalPoints }: StandingViewRow) =>
      formatLeagueRankingPoints(totalPoints, this.league().language());
    const rows = this.standings().visibleStandingRows();
    const longest = Math.max(0, ...rows.map((row) => pointsOf(row).length));
    // The last column also has room on its right.
    const pointsWidth = Math.max(34, 9 * longest + (settings?.showSetDifference ? 0 : 12));
    const columns: readonly TableColumn[] = [
      { id: 'played', label: texts.standingGamesShortLabel, width: 23, valueOf: (row) => row.gamesPlayed },
      { id: 'wins', label: texts.standingWinsShortLabel, width: 23, valueOf: (row) => row.matchWins },
      { id: 'losses', label: texts.standingLossesShortLabel, width: 23, valueOf: (row) => row.matchLosses },
      { id: 'points', label: texts.pointsShortLabel, width: pointsWidth, valueOf: pointsOf },
      { id: 'difference', label: texts.pointDiffShortLabel, width: 35, valueOf: (row) => row.pointDiffLabel },
    ];
    const isShown = { ...shown, points: true, difference: settings?.showSetDifference };
    return columns.filter(({ id }) => isShown[id]);
  });
}
