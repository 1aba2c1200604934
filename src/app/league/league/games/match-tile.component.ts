/*
 * Draws one match as a tile: time and court, the two teams with their pictures, and a last line
 * with the score, status or next step. Everything comes from the card built beforehand; the tile
 * only runs the teams through `calledTeams` to get the shown names. The card's tone and the user's
 * part in the match become classes on the host, and the styles take the background, border and
 * score colour from them.
 */
import { Component, computed, input } from '@angular/core';

import { calledTeams } from '../../../core/names/called-names.rules';
import { initialsOf } from '../../../core/names/initials';
import { PersonComponent } from '../../../shared/person.component';
import type { LeagueMatchCard } from './division-games.rules';

/**
 * The first team is compared with 'teamA' and the second with 'teamB', so without a winner neither
 * is marked. A step makes the last line look like a button, but it stays a paragraph: the games
 * card already wraps the tile in a real button, and buttons must not be nested. The `.won` and
 * `.lost` score colours must come after the `:has(.winner)` rule, because both have the same
 * specificity and the later one wins.
 */
@Component({
  selector: 'app-match-tile',
  imports: [PersonComponent],
  host: { '[class]': 'match().tone', '[class.own]': 'match().isCurrentPlayer' },
  template: `
    @let card = match();
    <p class="when">
      <strong>{{ card.scheduleLabel }}</strong>
      <span class="one-line soft">{{ card.courtName }}</span>
    </p>
    <div class="teams">
      @for (team of teams(); track $index; let isFirst = $first) {
        @if (!isFirst) {
          <span class="versus">{{ versus() }}</span>
        }
        <div class="team" [class.winner]="card.winner === (isFirst ? 'teamA' : 'teamB')">
          @for (player of team; track $index) {
            <span class="player" [class.own]="player.isCurrentUser">
              <app-person
                [name]="player.name"
                [userId]="player.userId"
                [initials]="initialsOf(player.name, 'P')"
                [photoUrl]="player.avatarUrl"
                [size]="24"
              />
              <span class="one-line">{{ player.called }}</span>
            </span>
          }
        </div>
      }
    </div>
    <p [class]="card.step ? 'button small' : 'score numbers'">{{ card.scoreLabel }}</p>
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-2);
      box-sizing: border-box;
      padding: var(--space-3);
      border: 1px solid transparent;
      border-radius: var(--corner-control);
      background: var(--ground);
      text-align: left;
    }

    :host(.won) {
      background: var(--good-wash);
    }

    :host(.lost) {
      background: var(--bad-wash);
    }

    :host(.warning) {
      background: var(--warn-wash);
    }

    :host(.own) {
      border-color: var(--primary-line);
    }

    .when {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-between;
      gap: 0 var(--space-3);
      font-size: var(--text-small);
    }

    .when strong {
      flex: none;
      max-width: 100%;
      font-weight: var(--weight-card);
    }

    .teams {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto minmax(0, 1fr);
      align-items: center;
      gap: var(--space-2);
    }

    .team {
      display: grid;
      gap: 6px;
    }

    .player {
      display: flex;
      align-items: center;
      gap: 6px;
      min-width: 0;
      font-size: var(--text-small);
    }

    .winner .player {
      font-weight: var(--weight-card);
    }

    .player.own {
      color: var(--primary-deep);
    }

    .player.own app-person {
      box-shadow: 0 0 0 2px var(--primary-line);
    }

    .versus {
      padding: 2px 7px;
      border-radius: var(--corner-round);
      background: var(--surface);
      color: var(--ink-soft);
      font-size: var(--text-tiny);
      font-weight: var(--weight-card);
    }

    @container (width < 300px) {
      .teams {
        gap: var(--space-1);
      }

      .versus {
        padding-inline: 3px;
      }

      .player {
        gap: var(--space-1);
      }

      app-person {
        --size: 20px !important;
      }
    }

    @container (width < 15em) {
      .when {
        flex-wrap: wrap;
      }

      .teams {
        grid-template-columns: minmax(0, 1fr);
      }

      .versus {
        justify-self: start;
      }
    }

    .score {
      color: var(--ink-soft);
      font-size: var(--text-small);
      font-weight: var(--weight-card);
      text-align: center;
    }

    .score::first-letter {
      text-transform: uppercase;
    }

    :host(:has(.winner)) .score {
      color: var(--ink);
      font-size: var(--text-body);
    }

    :host(.won) .score {
      color: var(--good);
    }

    :host(.lost) .score {
      color: var(--bad);
    }

    :host(.warning) .score {
      color: var(--warn);
    }
  `,
})
export class MatchTileComponent {
  /**
   * The games card reuses tiles for other matches, so this input can change during a tile's life.
   * Derive values from it with `computed` rather than copying them once.
   */
  readonly match = input.required<LeagueMatchCard>();
  /**
   * The word between the teams is passed in, so the tile needs neither the texts nor the language.
   */
  readonly versus = input.required<string>();

  /**
   * Both teams go in with one call, team A first. The template relies on that order, because it
   * tells the sides apart by `$first` alone. Being computed, the names are worked out again only
   * when the card changes.
   */
  protected readonly teams = computed(() => calledTeams([this.match().teamA, this.match().teamB]));
  /**
   * Held in a field because the template cannot call an imported function directly.
   */
  protected readonly initialsOf = initialsOf;
}
