import { Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';

import { awaitsAnswers } from '../../core/data/until-answered';
import { calledPairs } from '../../core/names/called-names.rules';
import { matchPagePath, type HomeMatchCardItem } from './home-cards.rules';
import type { HomeWords } from './home-cards.texts';
import type { LeagueMatchesTopic } from './league-matches.topic';
import { LoadingPlaceComponent } from './loading-place.component';

@Component({
  selector: 'app-results-card',
  imports: [LoadingPlaceComponent, RouterLink],
  host: { class: 'card', role: 'region', 'aria-labelledby': 'home-results' },
  template: `
    @let texts = words().shared;
    <h2 class="card-title" id="home-results">{{ texts.latestResultsTitle }}</h2>
    @if (coming()) {
      <app-loading-place [lines]="[words().page.loadingTitle]" [height]="84" />
    } @else {
      @for (card of league().latestResultMatches(); track card.id) {
        <a [routerLink]="getMatchRouterLink(card)">
          <span class="what">
            <span class="small soft">{{ card.roundName }}</span>
            <span class="pairs">
              @for (pair of pairsOf(card); track $index) {
                {{ $first ? '' : ' vs ' }}<span [class.won]="pair.hasWon">{{ pair.names }}</span>
              }
            </span>
            <span class="numbers"
              >{{ texts.scoreLabel }}: <span class="score">{{ card.scoreLabel }}</span></span
            >
          </span>
          <span class="pill plain">{{ card.statusLabel }}</span>
        </a>
      } @empty {
        <p class="state">{{ awaitsAnswers() ? words().page.loadingTitle : texts.noResultsTitle }}</p>
      }
    }
  `,
  styles: `
    a {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-3);
      color: inherit;
      text-decoration: none;
    }

    a + a {
      padding-top: var(--space-3);
      border-top: 1px solid var(--line);
    }

    .what {
      display: grid;
      min-width: 0;
    }

    /* Keeps each set on one line. */
    .score {
      display: inline-block;
    }

    .pairs {
      overflow-wrap: break-word;
    }

    .won {
      font-weight: var(--weight-title);
    }

    @container (width < 15em) {
      a {
        flex-wrap: wrap;
      }
    }
  `,
})
export class ResultsCardComponent {
  readonly league = input.required<LeagueMatchesTopic>();
  readonly words = input.required<HomeWords>();
  readonly coming = input(false);

  protected readonly awaitsAnswers = awaitsAnswers;
  protected readonly pairsOf = ({ playersLabel, winner }: HomeMatchCardItem) =>
    calledPairs(playersLabel)
      .split(' vs ')
      .map((names, place) => ({ names, hasWon: winner === (place === 0 ? 'teamA' : 'teamB') }));
  protected readonly getMatchRouterLink = matchPagePath;
}
