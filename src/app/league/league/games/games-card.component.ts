/*
 * Shows the matches of the focused division as a row of scope buttons with counts above a list of
 * rounds, in which each match is a button that opens it. The component keeps no state: it reads
 * the signals of both topics and hands clicks to `games`, whose signals then update the buttons
 * and the list. While the league is waiting, dashes replace the counts and a loading placeholder
 * replaces the list, so no early zero or empty message appears.
 */
import { Component, input } from '@angular/core';

import type { DivisionMatchesTopic } from './division-matches.topic';
import type { LeagueTopic } from '../league.topic';
import { LoadingLeagueComponent } from '../loading-league.component';
import { MatchTileComponent } from './match-tile.component';

/**
 * Because rounds and matches are tracked by index, a tile must take all it shows from its inputs.
 * `--matches` feeds the height estimate: a round of 4 matches is reserved 32 + 4 × 140 = 592px, or
 * 32 + 4 × 80 = 352px from a width of 700px on. The keyword `auto` lets the browser use the real
 * height once it has rendered the section.
 */
@Component({
  selector: 'app-games-card',
  imports: [LoadingLeagueComponent, MatchTileComponent],
  host: { class: 'card' },
  template: `
    @let texts = league().texts();
    <div class="card-head">
      <h2 class="card-title">{{ texts.gamesTitle }}</h2>
      @if (league().focusedDivision() || !league().isWaiting()) {
        <span class="pill plain">{{ league().focusedDivisionName() }}</span>
      }
    </div>

    <div class="segments" role="group" [attr.aria-label]="texts.gamesTitle">
      @for (item of games().matchScopeItems(); track item.id) {
        <button
          type="button"
          [attr.aria-pressed]="item.id === games().shownScope()"
          (click)="games().selectMatchScope(item.id)"
        >
          {{ item.label }}
          <span class="count numbers">{{ league().isWaiting() ? '–' : item.count }}</span>
        </button>
      }
    </div>

    @if (league().isWaiting()) {
      <app-loading-league [texts]="texts" />
    } @else {
      <!-- Tracked by index: another division reuses most of the tiles. -->
      @for (round of games().visibleMatchRoundGroups(); track $index) {
        <section [style.--matches]="round.matches.length">
          <h3>{{ round.roundName }}</h3>
          <div class="matches">
            @for (match of round.matches; track $index) {
              <button type="button" (click)="games().openMatchDetail(match)">
                <app-match-tile [match]="match" [versus]="texts.vsLabel" />
              </button>
            }
          </div>
        </section>
      } @empty {
        <div class="state">
          <strong>{{ texts.noGamesTitle }}</strong>
          <p class="small">{{ games().areAllPlayed() ? texts.allPlayedBody : texts.noGamesBody }}</p>
        </div>
      }
    }
  `,
  styles: `
    .segments > button {
      display: grid;
      justify-items: center;
      align-content: center;
      min-height: 52px;
      font-size: var(--text-small);
      line-height: 1.25;
    }

    .count {
      font-size: var(--text-tiny);
    }

    /* Renders only rounds on the screen, and estimates the height of the others by their number of matches. */
    section {
      content-visibility: auto;
      contain-intrinsic-height: auto calc(32px + var(--matches) * var(--match-height, 140px));
    }

    h3 {
      margin: var(--space-2) 0;
      color: var(--ink-soft);
      font-size: var(--text-small);
      font-weight: var(--weight-card);
    }

    .matches {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 300px), 1fr));
      gap: var(--space-2);
    }

    .matches > button {
      display: grid;
      padding: 0;
      border: 0;
      border-radius: var(--corner-control);
      background: transparent;
    }

    @media (width >= 700px) {
      section {
        --match-height: 80px;
      }
    }

    .state strong {
      color: var(--ink);
    }
  `,
})
export class GamesCardComponent {
  /**
   * Should be the league that `games` was built from, since the card combines the waiting state of
   * one with the counts of the other.
   */
  readonly league = input.required<LeagueTopic>();
  /**
   * If no round is visible, `areAllPlayed` picks the text: one for a division whose matches are
   * all final, another for a scope that is merely empty.
   */
  readonly games = input.required<DivisionMatchesTopic>();
}
