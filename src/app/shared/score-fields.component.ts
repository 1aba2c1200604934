import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

type Side = 'teamA' | 'teamB';

interface ScoreFieldSet {
  readonly label: string;
  readonly teamA: number | string;
  readonly teamB: number | string;
}

export interface TypedGames {
  readonly place: number;
  readonly side: Side;
  readonly event: Event;
}

/** The games of each set, to be typed, below those who played them. */
@Component({
  selector: 'app-score-fields',
  template: `
    @for (team of teams(); track $index) {
      <p class="team small">{{ team }}</p>
    }
    @for (set of sets(); track $index; let place = $index) {
      <span class="set">{{ set.label }}</span>
      @for (side of sides; track side; let isFirst = $first) {
        <input
          #games
          class="input numbers"
          type="number"
          inputmode="numeric"
          min="0"
          max="7"
          step="1"
          [attr.aria-label]="set.label + ' · ' + sideLabels()[$index]"
          [disabled]="disabled()"
          [value]="set[side]"
          (focus)="games.select()"
          (input)="typed.emit({ place, side, event: $event })"
        />
        @if (isFirst) {
          <span class="set" aria-hidden="true">{{ between() }}</span>
        }
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr) auto minmax(0, 1fr);
      gap: var(--space-3);
      align-items: center;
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

    /* Large letters: no name fits above its numbers. */
    @container (width < 15em) {
      .team.small {
        grid-column: 1 / -1;
        text-align: left;
      }
    }

    .set {
      font-weight: var(--weight-card);
    }

    .input {
      padding: 0;
      font-size: 22px;
      font-weight: var(--weight-card);
      text-align: center;
      appearance: textfield;
    }

    .input::-webkit-inner-spin-button {
      display: none;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScoreFieldsComponent {
  readonly teams = input.required<readonly string[]>();
  /** How a field names its team to those who don't see it. */
  readonly sideLabels = input.required<readonly string[]>();
  readonly sets = input.required<readonly ScoreFieldSet[]>();
  readonly between = input(':');
  readonly disabled = input(false);
  readonly typed = output<TypedGames>();

  protected readonly sides: readonly Side[] = ['teamA', 'teamB'];
}
