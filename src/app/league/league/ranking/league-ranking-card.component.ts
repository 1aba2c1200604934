import { Component, computed, input } from '@angular/core';

import { formatLeagueRankingPoints } from '../../../core/language/points.rules';
import { DialogComponent } from '../../../shared/dialog.component';
import type { LeagueRankingTopic } from './league-ranking.topic';
import type { LeaguePageTexts } from '../league.texts';
import { RankingTableComponent, type TableColumn } from '../ranking-table.component';

/** The ranks around the user. A dialog shows the whole ranking. */
@Component({
  selector: 'app-league-ranking-card',
  imports: [DialogComponent, RankingTableComponent],
  template: `
    @if (ranking().allLeagueRankingRows().length > 0) {
      <section class="card">
        <div class="card-head">
          <h2 class="card-title">{{ ranking().getLeagueRankingTitle() }}</h2>
          <button type="button" class="button quiet small" (click)="ranking().openLeagueRankingModal()">
            {{ texts().viewRankingLabel }}
          </button>
        </div>
        <app-ranking-table
          [rows]="ranking().overallRankingRows()"
          [columns]="columns()"
          [rankLabel]="texts().rankColumnLabel"
          [playerLabel]="texts().playerColumnLabel"
          [avatars]="avatars()"
        />
      </section>
    }
    <app-dialog
      [heading]="ranking().getLeagueRankingTitle()"
      [logo]="{ initials: ranking().getLeagueRankingInitials(), url: ranking().getLeagueRankingLogoUrl() }"
      [closeLabel]="texts().closeRankingLabel"
      [open]="ranking().modalOpen()"
      (closed)="ranking().closeLeagueRankingModal()"
    >
      <ng-template>
        <app-ranking-table
          [rows]="ranking().allLeagueRankingRows()"
          [columns]="formattedColumns()"
          [rankLabel]="texts().rankColumnLabel"
          [playerLabel]="texts().playerColumnLabel"
          [avatars]="avatars()"
        />
      </ng-template>
    </app-dialog>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class LeagueRankingCardComponent {
  readonly ranking = input.required<LeagueRankingTopic>();
  readonly texts = input.required<LeaguePageTexts>();
  readonly avatars = input.required<boolean>();

  protected readonly columns = computed(() => this.pointsColumn(String));
  protected readonly formattedColumns = computed(() =>
    this.pointsColumn((points) => formatLeagueRankingPoints(points)),
  );

  private pointsColumn(format: (points: number) => string): readonly TableColumn[] {
    const label = this.texts().pointsShortLabel;
    return [{ id: 'points', label, width: 72, valueOf: ({ totalPoints }) => format(totalPoints) }];
  }
}
