/*
 * Renders a card with one button per division, showing its short name, its leader and the leader's
 * points. Data enters through the required signal inputs and leaves as the division id emitted on
 * a click, so the parent decides what choosing a division does. While an item is still coming, a
 * skeleton takes the place of the leader and the points.
 */
import { Component, input, output } from '@angular/core';

import type { AppLanguage } from '../../core/language/app-language';
import { formatLeagueRankingPoints } from '../../core/language/points.rules';
import { initialsOf } from '../../core/names/initials';
import { PersonComponent } from '../../shared/person.component';
import type { LeaguePageTexts } from './league.texts';
import type { DivisionLeaderItem } from './standings.topic';

@Component({
  selector: 'app-division-leaders-card',
  imports: [PersonComponent],
  host: { class: 'card' },
  template: `
    <h2 class="card-title">{{ texts().divisionLeadersTitle }}</h2>
    <ul>
      @for (item of leaders(); track item.divisionId) {
        <li>
          <button type="button" [class.own]="item.isCurrentDivision" (click)="divisionChosen.emit(item.divisionId)">
            <span class="division">{{ item.shortName }}</span>
            @if (item.isComing) {
              <span class="skeleton name"></span>
            } @else {
              @if (item.leaderFace; as face) {
                <app-person
                  [name]="item.leaderName"
                  [initials]="initialsOf(item.leaderName, 'P')"
                  [userId]="face.userId"
                  [photoUrl]="face.avatarUrl"
                />
              }
              <span class="name">{{ item.leaderName }}</span>
              <span class="points numbers"
                >{{ written(item.leaderPoints, language()) }} {{ texts().pointsShortLabel }}</span
              >
            }
          </button>
        </li>
      }
    </ul>
  `,
  styles: `
    ul {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 2px;
    }

    button {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      box-sizing: border-box;
      width: 100%;
      min-height: 50px;
      padding: 0 var(--space-3);
      border: 0;
      border-radius: var(--corner-control);
      background: transparent;
      font-weight: var(--weight-strong);
      text-align: left;
    }

    button.own {
      background: var(--primary-wash);
    }

    .division {
      flex: none;
      min-width: 44px;
      color: var(--ink-soft);
      font-size: var(--text-small);
      font-weight: var(--weight-card);
    }

    .name {
      flex: 1;
      min-width: 0;
      line-height: 1.2;
      overflow-wrap: break-word;
    }

    @container (width < 300px) {
      button {
        gap: var(--space-2);
        padding: 0 var(--space-2);
      }
    }

    @container (width < 15em) {
      button {
        flex-wrap: wrap;
        justify-content: space-between;
        gap: 0 var(--space-2);
        padding: var(--space-2);
      }

      app-person {
        display: none;
      }

      /* The name has its own line, below the division and its points. */
      .name {
        flex: 1 0 100%;
        order: 1;
      }
    }

    .points {
      flex: none;
      font-weight: var(--weight-card);
    }
  `,
})
export class DivisionLeadersCardComponent {
  readonly leaders = input.required<readonly DivisionLeaderItem[]>();
  readonly texts = input.required<LeaguePageTexts>();
  readonly language = input.required<AppLanguage>();
  /**
   * Also emits for the current division and for one that is still coming, because the buttons are
   * never disabled.
   */
  readonly divisionChosen = output<string>();

  /**
   * A template reaches only members of its class, so the imported function has to be held in a
   * field.
   */
  protected readonly initialsOf = initialsOf;
  /**
   * The template passes the language with each call, so the points are rewritten when the language
   * changes.
   */
  protected readonly written = formatLeagueRankingPoints;
}
