import { Component, input, output } from '@angular/core';

import { mostGames } from '../domain/matches/match-score.rules';
import type { SetProblem } from '../domain/matches/match-score.texts';
import { NumberComponent } from './number.component';

type Side = 'teamA' | 'teamB';

export interface ScoreFieldSet {
  readonly label: string;
  readonly teamA: number | string;
  readonly teamB: number | string;
}

export interface TypedGames {
  readonly place: number;
  readonly side: Side;
  readonly event: Event;
}

/** Fields for the games of each set, below the names of both teams. */
@Component({
  selector: 'app-score-fields',
  imports: [NumberComponent],
  template: `
    @for (team of teams(); track $index) {
      <p class="team small">{{ team }}</p>
    }
    @for (set of sets(); track $index; let place = $index) {
      @let isOpen = !set.teamA && !set.teamB;
      <span class="set">{{ set.label }}</span>
      @for (side of sides; track side; let isFirst = $first) {
        <app-number
          class="large"
          [name]="set.label + ' · ' + teams()[$index]"
          [smallest]="0"
          [most]="mostGames"
          [isRefused]="problem()?.place === place"
          [placeholder]="isOpen ? '0' : ''"
          [disabled]="disabled()"
          [value]="isOpen ? '' : set[side]"
          (input)="typed.emit({ place, side, event: $event })"
        />
        @if (isFirst) {
          <span class="set" aria-hidden="true">-</span>
        }
      }
      @if (problem()?.place === place) {
        <span class="problem small" role="alert">{{ problem()?.text }}</span>
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr) auto minmax(0, 1fr);
      /* Has room for what a field says about its number. */
      gap: calc(1.4 * var(--text-small)) var(--space-3);
      align-items: start;
    }

    .team {
      align-self: end;
      color: var(--ink-soft);
      font-weight: var(--weight-strong);
      text-align: center;
      overflow-wrap: break-word;
    }

    .team:first-of-type {
      grid-column: 2;
    }

    .team:last-of-type {
      grid-column: 4;
    }

    /* With a large font, the name of a set is above its fields, so that each field stays below its team. */
    @container (width < 15em) {
      :host {
        grid-template-columns: minmax(0, 1fr) auto minmax(0, 1fr);
      }

      .team:first-of-type {
        grid-column: 1;
      }

      .team:last-of-type {
        grid-column: 3;
      }

      .set:not([aria-hidden]) {
        grid-column: 1 / -1;
        min-height: 0;
      }
    }

    .problem {
      grid-column: 1 / -1;
      margin-top: calc(-0.9 * var(--text-small));
      color: var(--bad);
      font-weight: var(--weight-strong);
    }

    /* As high as the fields beside it. */
    .set {
      display: grid;
      align-items: center;
      min-height: var(--control-height);
      font-weight: var(--weight-card);
    }

    app-number {
      text-align: center;
    }
  `,
})
export class ScoreFieldsComponent {
  readonly teams = input.required<readonly string[]>();
  readonly sets = input.required<readonly ScoreFieldSet[]>();
  readonly disabled = input(false);
  readonly problem = input<SetProblem>();
  readonly typed = output<TypedGames>();

  protected readonly mostGames = mostGames;
  protected readonly sides: readonly Side[] = ['teamA', 'teamB'];
}
