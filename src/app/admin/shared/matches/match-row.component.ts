/*
 * Lays out one match as a row: labels and place on top, then the players, then content and buttons
 * that the parent projects. An element with the attribute `row-action` goes to the footer,
 * anything else to the facts. The row holds no state of its own: it passes the avatars and the
 * language on to `app-match-players` and derives the winner from the score. Its layout follows the
 * width of a container around it, not that of the window, so a parent has to be a size container
 * for the wide forms to apply.
 */
import { Component, computed, input } from '@angular/core';

import type { Match } from '../../../core/data/matches/match.record';
import type { AppLanguage } from '../../../core/language/app-language';
import { winnerOf } from '../../../domain/matches/match-score.rules';
import type { MatchItem } from './match-item';
import { MatchPlayersComponent } from './match-players.component';

/**
 * A match in a list of the dashboard.
 *
 * `<app-match-row [item]="item" chip="Submetido" tone="warn"> <p>…</p> <button row-action>…</button> </app-match-row>`
 */
@Component({
  selector: 'app-match-row',
  imports: [MatchPlayersComponent],
  host: { role: 'group', '[attr.aria-label]': 'item().playersLabel' },
  template: `
    <header>
      @if (chip(); as words) {
        <span class="pill" [class]="tone()">{{ words }}</span>
      }
      @if (ribbon(); as words) {
        <span class="pill good">{{ words }}</span>
      }
      <span class="soft small">
        {{ item().divisionName }} · {{ item().roundName }}
        @if (withCourt() && item().courtName; as court) {
          · <span>{{ court }}</span>
        }
      </span>
    </header>
    <app-match-players [players]="item().avatarItems" [winner]="winner()" [language]="language()" />
    <div class="facts small"><ng-content /></div>
    <footer><ng-content select="[row-action]" /></footer>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-2) var(--space-4);
      padding: var(--space-4) 0;
      border-top: 1px solid var(--line);
      /* Skips rendering of off-screen rows, but doesn't clip the focus ring of a button. */
      content-visibility: auto;
      contain-intrinsic-block-size: auto 140px;
      overflow-clip-margin: 6px;
    }

    header {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-1) var(--space-2);
    }

    .facts {
      display: flex;
      flex-wrap: wrap;
      align-items: baseline;
      gap: 2px var(--space-4);
      overflow-wrap: anywhere;
    }

    .facts:empty,
    footer:empty {
      display: none;
    }

    footer {
      display: flex;
      flex-wrap: wrap;
      justify-content: flex-end;
      gap: var(--space-2);
    }

    /* Places the actions beside the match, the next step on top, to save height. */
    @container (width >= 480px) {
      :host {
        grid-template-columns: minmax(0, 1fr) auto;
        gap: var(--space-1) var(--space-4);
        padding: var(--space-3) 0;
      }

      header,
      app-match-players,
      .facts {
        grid-column: 1;
      }

      footer {
        grid-area: 1 / 2 / span 3;
        flex-flow: column-reverse;
        align-self: center;
        gap: var(--space-1);
      }
    }

    @container (width >= 700px) {
      footer {
        flex-direction: row;
        gap: var(--space-2);
      }
    }

    @container (width < 480px) {
      footer {
        display: grid;
        /* Side by side while their labels fit. */
        grid-template-columns: repeat(auto-fit, minmax(min(100%, 6rem), 1fr));
      }
    }
  `,
})
export class MatchRowComponent {
  /**
   * Its `playersLabel` isn't visible in the row; it is the name of the group for screen readers.
   */
  readonly item = input.required<MatchItem>();
  /**
   * Text of the first label, such as a status. If it is missing or empty, there is no label.
   */
  readonly chip = input<string>();
  /**
   * Used as the CSS class of the chip, so it has no effect without `chip`. The empty default adds
   * no class.
   */
  readonly tone = input<'' | 'good' | 'warn' | 'bad' | 'plain'>('');
  /**
   * Text of a second label, which has the class `good` whatever `tone` says.
   */
  readonly ribbon = input<string>();
  /**
   * Set it to false where the court is shown elsewhere or doesn't matter. An empty court name is
   * left out in any case, together with its dot.
   */
  readonly withCourt = input(true);
  /** The result, to mark the winners. */
  readonly score = input<Match['score']>();
  /** Language of the player details. They don't open without it. */
  readonly language = input<AppLanguage>();

  /**
   * Computed again when `score` changes. Without a score, `winnerOf` receives undefined.
   */
  protected readonly winner = computed(() => winnerOf(this.score()));
}
