import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

import { formatLeagueRankingPoints } from './division-table.rules';
import type { LeagueTopic } from './league.topic';
import { LoadingLeagueComponent } from './loading-league.component';
import { PlayerTableComponent, type TableColumn } from './player-table.component';
import type { StandingsTopic } from './standings.topic';

@Component({
  selector: 'app-standings-card',
  imports: [LoadingLeagueComponent, PlayerTableComponent],
  host: { class: 'card' },
  template: `
    @let texts = league().texts();
    <div class="card-head">
      <h2 class="card-title">{{ texts.standingsTitle }}</h2>
      <span class="pill">
        {{ league().focusedDivisionIsCurrent() ? texts.myDivisionLabel : league().focusedDivisionName() }}
      </span>
    </div>

    @if (league().divisionFocusItems().length > 1) {
      <div class="chips" role="group" [attr.aria-label]="texts.standingsTitle">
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
      <app-loading-league [texts]="texts" />
    } @else if (standings().visibleStandingRows(); as rows) {
      @if (rows.length > 0) {
        <app-player-table
          data-ready
          [rows]="rows"
          [columns]="columns()"
          [rankLabel]="texts.rankColumnLabel"
          [playerLabel]="texts.playerColumnLabel"
          [avatars]="standings().tableSettings()?.showAvatars ?? false"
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
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class StandingsCardComponent {
  readonly league = input.required<LeagueTopic>();
  readonly standings = input.required<StandingsTopic>();

  protected readonly columns = computed((): readonly TableColumn[] => {
    const texts = this.league().texts();
    const settings = this.standings().tableSettings();
    const shown = { played: true, wins: settings?.showWins, losses: settings?.showLosses };
    const columns: readonly TableColumn[] = [
      { id: 'played', label: texts.standingGamesShortLabel, width: 30, valueOf: (row) => row.gamesPlayed },
      { id: 'wins', label: texts.standingWinsShortLabel, width: 30, valueOf: (row) => row.matchWins },
      { id: 'losses', label: texts.standingLossesShortLabel, width: 30, valueOf: (row) => row.matchLosses },
      {
        id: 'points',
        label: texts.pointsShortLabel,
        width: 44,
        valueOf: (row) => formatLeagueRankingPoints(row.totalPoints),
      },
      { id: 'difference', label: texts.pointDiffShortLabel, width: 44, valueOf: (row) => row.pointDiffLabel },
    ];
    const isShown = { ...shown, points: true, difference: settings?.showSetDifference };
    return columns.filter(({ id }) => isShown[id]);
  });
}
