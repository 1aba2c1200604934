import { Component, computed, input } from '@angular/core';

import { calledPair, calledTeams } from '../core/names/called-names.rules';
import { winnerOf } from '../domain/matches/match-score.rules';
import { PersonComponent } from './person.component';
import { WinnerMarkComponent } from './winner-mark.component';

export interface BoardPlayer {
  readonly name: string;
  readonly userId?: string;
  readonly avatarUrl: string;
  readonly initials: string;
}

export interface BoardSet {
  readonly label: string;
  readonly teamA: number;
  readonly teamB: number;
}

const unplayed = '—';

/** A result like on a scoreboard: each pair with its games. */
@Component({
  selector: 'app-score-board',
  imports: [PersonComponent, WinnerMarkComponent],
  host: { '[class.long]': 'sets().length > 3', '[style.--sets]': 'sets().length' },
  template: `
    <table class="numbers">
      <thead>
        <tr>
          <td></td>
          @for (set of sets(); track $index) {
            <th scope="col" class="small">{{ set.label }}</th>
          }
        </tr>
      </thead>
      <tbody>
        @for (row of rows(); track $index) {
          <tr [class.winner]="row.hasWon">
            <th scope="row">
              <span class="pair">
                <span class="faces" aria-hidden="true">
                  @for (player of row.team; track $index) {
                    <app-person
                      [name]="player.name"
                      [userId]="player.userId"
                      [initials]="player.initials"
                      [photoUrl]="player.avatarUrl"
                      [size]="28"
                    />
                  }
                </span>
                @if (row.hasWon) {
                  <app-winner-mark [iconOnly]="true" />
                }
                {{ row.pair }}
              </span>
            </th>
            @for (set of row.sets; track $index) {
              <td [class.won]="set.isWon">{{ set.games }}</td>
            }
          </tr>
        }
      </tbody>
    </table>
  `,
  styles: `
    :host {
      display: block;
      container-type: inline-size;
    }

    table {
      width: 100%;
      border-collapse: collapse;
    }

    th {
      color: var(--ink-soft);
      font-weight: var(--weight-strong);
    }

    tbody th {
      color: var(--ink);
      text-align: left;
    }

    tbody tr + tr > * {
      border-top: 1px solid var(--line);
    }

    tbody tr > * {
      height: 44px;
      padding: 0;
    }

    td {
      color: var(--ink-soft);
      font-size: var(--text-card);
      text-align: center;
    }

    /* The columns of the sets are as wide as their headings need. The names get the rest. */
    td + td,
    td + th,
    th + td {
      width: 46px;
    }

    .won,
    .winner > th {
      color: var(--ink);
      font-weight: var(--weight-title);
    }

    .pair {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      overflow-wrap: anywhere;
      line-height: 1.2;
    }

    .faces {
      display: flex;
      flex: none;
      gap: 2px;
    }

    /* At the corner of the photos, to leave the width to the names. */
    app-winner-mark {
      flex: none;
      align-self: end;
      margin: 0 -8px -4px -16px;
      padding: 2px;
      border-radius: 50%;
      background: var(--surface);
      font-size: 12px;
      line-height: 0;
    }

    /* Many sets on a phone: the names get their own line. */
    @container (width < 26em) {
      :host(.long) :is(thead, tbody) {
        display: block;
      }

      :host(.long) tr {
        display: grid;
        grid-template-columns: repeat(var(--sets), minmax(0, 1fr));
      }

      :host(.long) thead td {
        display: none;
      }

      :host(.long) tbody th {
        grid-column: 1 / -1;
        height: auto;
        padding-top: var(--space-2);
      }

      :host(.long) tbody tr > td {
        height: 36px;
        border: 0;
        line-height: 36px;
      }

      :host(.long) :is(td, th) {
        width: auto;
      }
    }

    /* With a large font, hide the photos, so that the names have enough space. */
    @container (width < 17em) {
      .faces {
        display: none;
      }

      app-winner-mark {
        align-self: center;
        margin: 0;
      }
    }
  `,
})
export class ScoreBoardComponent {
  /** The four players: team A, then team B. */
  readonly players = input.required<readonly BoardPlayer[]>();
  readonly sets = input.required<readonly BoardSet[]>();

  protected readonly rows = computed(() => {
    const players = this.players();
    return calledTeams([players.slice(0, 2), players.slice(2, 4)]).map((team, place) => ({
      team,
      pair: calledPair(team),
      hasWon: winnerOf(this.sets()) === (place === 0 ? 'teamA' : 'teamB'),
      sets: this.sets().map(({ teamA, teamB }) => {
        const [own, other] = place === 0 ? [teamA, teamB] : [teamB, teamA];
        return { games: own || other ? own : unplayed, isWon: own > other };
      }),
    }));
  });
}
