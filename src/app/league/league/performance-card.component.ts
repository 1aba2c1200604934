/*
 * Shows a player's numbers in a division as six labelled cells. The summary comes in already
 * counted; this code chooses the labels and formats the points for the language. While the summary
 * is still coming, the labels stay and a skeleton takes the place of each value, so the card keeps
 * its shape.
 */
import { Component, computed, input } from '@angular/core';

import type { AppLanguage } from '../../core/language/app-language';
import { formatLeagueRankingPoints } from '../../core/language/points.rules';
import type { LeaguePageTexts } from './league.texts';
import type { LeaguePerformanceSummary } from './standings.topic';

/**
 * Each label stands before its value in the markup, as a description list needs, and
 * column-reverse puts the value on top. The six cells fill rows of three, of two in a very narrow
 * card, or a single row of six on medium screens.
 */
@Component({
  selector: 'app-performance-card',
  host: { class: 'card' },
  template: `
    <div class="card-head">
      <h2 class="card-title">{{ texts().performanceTitle }}</h2>
      <span class="pill">{{ summary().divisionName }}</span>
    </div>
    <dl class="numbers">
      @for (cell of cells(); track $index) {
        <div [class.main]="$first">
          <dt>{{ cell.label }}</dt>
          <dd>
            @if (summary().isComing) {
              <span class="visually-hidden">…</span><span class="skeleton" aria-hidden="true"></span>
            } @else {
              {{ cell.value }}
            }
          </dd>
        </div>
      }
    </dl>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      gap: var(--space-2);
    }

    dl > div {
      display: flex;
      flex-direction: column-reverse;
      align-items: center;
      padding: 10px var(--space-1);
      border-radius: var(--corner-control);
      background: var(--ground);
    }

    .main {
      background: var(--primary-wash);
      color: var(--primary-deep);
    }

    dt {
      color: var(--ink-soft);
      font-size: var(--text-tiny);
      font-weight: var(--weight-strong);
    }

    .main dt {
      color: inherit;
    }

    dd {
      font-size: calc(20rem / 15);
      font-weight: var(--weight-title);
      line-height: 1.3;
    }

    .skeleton {
      width: 28px;
      margin: 3px 0;
    }

    @container (width < 15em) {
      dl {
        grid-template-columns: repeat(2, minmax(0, 1fr));
      }
    }

    @media (700px <= width < 1100px) {
      dl {
        grid-template-columns: repeat(6, minmax(0, 1fr));
      }
    }
  `,
})
export class PerformanceCardComponent {
  /**
   * The texts and language are separate inputs, so a change of language rewrites the cells without
   * a new summary.
   */
  readonly summary = input.required<LeaguePerformanceSummary>();
  readonly texts = input.required<LeaguePageTexts>();
  readonly language = input.required<AppLanguage>();

  /**
   * The order matters: the template highlights the first cell as the main one. Cells are tracked
   * by index, so a cell whose label changes between bonus and penalties keeps its element.
   */
  protected readonly cells = computed(() => {
    const [summary, texts] = [this.summary(), this.texts()];
    const written = (points: number) => formatLeagueRankingPoints(points, this.language());
    // The fifth cell depends on the sign of the penalties. A sum of 2 is shown as a bonus with a
    // plus in front, while 0 or a negative sum appears under the penalties label just as the
    // formatter writes it.
    return [
      { label: texts.performancePositionLabel, value: summary.positionLabel },
      { label: texts.performancePlayedLabel, value: summary.gamesPlayed },
      { label: texts.performanceWinsLabel, value: summary.matchWins },
      { label: texts.performanceLossesLabel, value: summary.matchLosses },
      summary.penalties > 0
        ? { label: texts.performanceBonusLabel, value: `+${written(summary.penalties)}` }
        : { label: texts.performancePenaltiesLabel, value: written(summary.penalties) },
      { label: texts.performancePointsLabel, value: written(summary.totalPoints) },
    ];
  });
}
