/*
 * Draws a table of ranked players with numeric columns chosen by the caller, and a legend for the
 * signs beside the ranks. The rows arrive sorted and ranked; this code splits the names, picks the
 * signs and lets the style adapt to the width of the table. Names are worked out for all rows
 * together and matched to them by index, so both lists have to keep the same order.
 */
import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { caretDown, caretUp, exitOutline, trophy } from 'ionicons/icons';

import { withoutMiddleNames } from '../../core/names/called-names.rules';
import { initialsOf } from '../../core/names/initials';
import { PersonComponent } from '../../shared/person.component';
import type { MovementTone, StandingViewRow } from './division-table.rules';

/** A numeric column after the player. */
export interface TableColumn {
  /**
   * Also serves as the CSS class of the column, through which the style narrows or hides it. A new
   * id therefore needs a look at the narrow layouts too.
   */
  readonly id: 'played' | 'wins' | 'losses' | 'points' | 'difference';
  readonly label: string;
  /**
   * In pixels. The narrow layouts override some of these widths with !important, since an inline
   * style would win otherwise.
   */
  readonly width: number;
  readonly valueOf: (row: StandingViewRow) => string | number;
}

/**
 * A symbol with its explanation, used both beside a rank and in the legend. The tone is the CSS
 * class that colours it there.
 */
interface Sign {
  readonly tone: MovementTone;
  readonly icon: string;
  readonly text: string;
}

/** On a phone, longer surnames would be cut off. */
const longestSurname = 13;

/**
 * Splits off the first name, so that the rest can wrap to a second line as one piece: "Ana Maria
 * Souza" gives "Ana" and "Maria Souza".
 */
function nameParts(name: string): readonly string[] {
  const [first = '', ...others] = name.split(/\s+/);
  // A single name gives one part, so no empty second part is rendered.
  return others.length > 0 ? [first, others.join(' ')] : [first];
}

/**
 * The layout follows the width of the table itself, not that of the screen. Below 400px the short
 * form of a name replaces the long one, if there is one; below 280px the avatars go, and below
 * 15em only ranks, names and points remain. The row attribute aria-current is bound to null
 * instead of false, because a value of "false" would still be written and would match the
 * highlighting selector. The legend is hidden from screen readers, as each sign already carries
 * its text in the row.
 */
@Component({
  selector: 'app-ranking-table',
  imports: [IonIcon, PersonComponent],
  template: `
    <table class="numbers">
      <colgroup>
        <col style="width: 34px" />
        <col />
        @for (column of columns(); track column.id) {
          <col [class]="column.id" [style.width.px]="column.width" />
        }
      </colgroup>
      <thead>
        <tr>
          <th scope="col">{{ rankLabel() }}</th>
          <th scope="col" class="player">{{ playerLabel() }}</th>
          @for (column of columns(); track column.id) {
            <th scope="col" [class]="column.id">{{ column.label }}</th>
          }
        </tr>
      </thead>
      <tbody>
        <!-- Tracked by index: another division reuses the rows. -->
        @for (row of rows(); track $index) {
          <tr [class]="row.movementTone + ' ' + row.pointDiffTone" [attr.aria-current]="row.isCurrentUser || null">
            <td class="rank">
              #{{ row.rank }}
              <span class="signs">
                @if (row.leads) {
                  <ion-icon class="trophy" [icon]="trophy" aria-hidden="true" />
                }
                @if (signs()[row.movementTone]; as sign) {
                  <ion-icon [icon]="sign.icon" aria-hidden="true" />
                  <span class="visually-hidden">{{ sign.text }}</span>
                }
              </span>
            </td>
            <th scope="row" class="player">
              <span>
                @if (avatars()) {
                  <app-person
                    [name]="row.displayName"
                    [userId]="row.userId"
                    [initials]="initialsOf(row.displayName, 'P')"
                    [photoUrl]="row.avatarUrl"
                  />
                }
                @for (name of names()[$index]; track $index) {
                  <span class="name">
                    @for (part of name; track $index) {
                      <span class="one-line">{{ part }}&ngsp;</span>
                    }
                  </span>
                }
              </span>
            </th>
            @for (column of columns(); track column.id) {
              <td [class]="column.id">{{ column.valueOf(row) }}</td>
            }
          </tr>
        }
      </tbody>
    </table>
    @if (legend().length > 0) {
      <p class="legend soft small" aria-hidden="true">
        @for (sign of legend(); track sign.text) {
          <span [class]="sign.tone"><ion-icon [icon]="sign.icon" /> {{ sign.text }}</span>
        }
      </p>
    }
  `,
  styles: `
    :host {
      display: block;
      container-type: inline-size;
      margin: 0 calc(-1 * var(--space-1));
    }

    table {
      width: 100%;
      table-layout: fixed;
      border-collapse: separate;
      border-spacing: 0;
    }

    th,
    td {
      padding: 0;
      text-align: center;
      white-space: nowrap;
    }

    thead th {
      height: 28px;
      color: var(--ink-soft);
      font-size: var(--text-tiny);
      font-weight: var(--weight-strong);
    }

    tbody {
      font-weight: var(--weight-strong);
      line-height: 1.2;
    }

    tbody tr > * {
      height: 48px;
    }

    tbody th {
      font-weight: inherit;
    }

    th.player {
      text-align: left;
    }

    th.player > span {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      padding-right: var(--space-1);
    }

    /* The surname wraps if there is no room. */
    .name {
      display: flex;
      flex-wrap: wrap;
      flex: 1;
      min-width: 0;
    }

    .name > span {
      max-width: 100%;
      white-space: pre;
    }

    /* The short form of a long name, for phones. */
    .name + .name {
      display: none;
    }

    tr[aria-current] > * {
      background: var(--primary-wash);
    }

    tr[aria-current] > :first-child {
      border-radius: var(--corner-control) 0 0 var(--corner-control);
    }

    tr[aria-current] > :last-child {
      border-radius: 0 var(--corner-control) var(--corner-control) 0;
    }

    .rank,
    .points {
      font-weight: var(--weight-title);
    }

    /* Right-aligned, to compare the digits. */
    .points:last-child {
      padding-right: var(--space-3);
      text-align: right;
    }

    .signs {
      display: flex;
      justify-content: center;
      margin-top: -2px;
      font-size: 12px;
    }

    /* A table that is copied into a spreadsheet only has ranks, names and numbers. */
    .signs,
    app-person {
      user-select: none;
    }

    .trophy,
    .legend .leader ion-icon {
      color: var(--warn);
    }

    .legend {
      display: flex;
      flex-wrap: wrap;
      gap: 0 var(--space-4);
      padding: var(--space-2) var(--space-2) 0;
    }

    .legend ion-icon {
      vertical-align: -1px;
    }

    .legend .promote ion-icon,
    .leader .rank,
    .promote .rank,
    .positive .difference {
      color: var(--good);
    }

    .legend .relegate ion-icon,
    .relegate .rank,
    .negative .difference {
      color: var(--bad);
    }

    @container (width < 400px) {
      .name:has(+ .name) {
        display: none;
      }

      .name + .name {
        display: flex;
      }

      app-person {
        --size: 30px !important;
      }

      th.player > span {
        gap: 6px;
        padding-right: 2px;
      }
    }

    @container (width < 320px) {
      app-person {
        --size: 26px !important;
      }

      th.player > span {
        gap: 6px;
      }
    }

    /* Hides the avatars, to leave enough room for the names. */
    @container (width < 280px) {
      app-person {
        display: none;
      }

      col:first-child {
        width: 32px !important;
      }

      .played,
      .wins,
      .losses {
        width: 22px !important;
      }

      .difference {
        width: 36px !important;
      }
    }

    /* Large font size: only the names and the points. */
    @container (width < 15em) {
      app-person,
      .played,
      .wins,
      .losses,
      .difference {
        display: none;
      }

      col.points {
        width: 2.2em !important;
      }

      /* Leaves room for more than 1000 points. */
      col.points:last-child {
        width: 3.6em !important;
      }

      col:first-child {
        width: 2em !important;
      }

      tbody tr > * {
        height: 4em;
      }
    }
  `,
})
export class RankingTableComponent {
  readonly rows = input.required<readonly StandingViewRow[]>();
  /**
   * Their order is the order on the page. If the points come last, they are right-aligned and get
   * more room in the narrowest layout.
   */
  readonly columns = input.required<readonly TableColumn[]>();
  readonly rankLabel = input.required<string>();
  readonly playerLabel = input.required<string>();
  /**
   * Off unless the caller asks for avatars.
   */
  readonly avatars = input(false);
  /** Explains the signs: who leads, and what happens to the others at the end of the season. */
  readonly movementTexts = input<Readonly<Record<'leader' | 'promote' | 'relegate' | 'left', string>>>();

  /**
   * A template reaches only members of its class, so the imported function and the icon below are
   * exposed as fields.
   */
  protected readonly initialsOf = initialsOf;
  protected readonly trophy = trophy;
  /**
   * Without texts there are no signs at all, since an icon alone would tell a screen reader
   * nothing. Tones that have no entry here show no icon in the row.
   */
  protected readonly signs = computed((): Partial<Record<MovementTone, Sign>> => {
    const texts = this.movementTexts();
    if (!texts) return {};
    // The leader has no entry: the trophy depends on the leads flag of a row, not on its tone, so
    // a row can show a trophy and a movement sign together.
    return {
      promote: { tone: 'promote', icon: caretUp, text: texts.promote },
      relegate: { tone: 'relegate', icon: caretDown, text: texts.relegate },
      left: { tone: 'left', icon: exitOutline, text: texts.left },
    };
  });
  /**
   * Lists only signs that occur in the rows. With a leader and one relegated player, but nobody
   * promoted, it has the trophy and the downward caret. An empty list removes the whole paragraph.
   */
  protected readonly legend = computed((): readonly Sign[] => {
    const [rows, leader] = [this.rows(), this.movementTexts()?.leader];
    return [
      ...(leader && rows.some(({ leads }) => leads) ? [{ tone: 'leader', icon: trophy, text: leader } as const] : []),
      ...Object.values(this.signs()).filter(({ tone }) => rows.some(({ movementTone }) => movementTone === tone)),
    ];
  });

  /** The first name and the surnames of each player. Long names also have a short form. */
  protected readonly names = computed(() => {
    const names = this.rows().map(({ displayName }) => displayName);
    // Takes all names at once and returns the short forms in the same order, so the index can join
    // the two lists.
    const short = withoutMiddleNames(names, longestSurname);
    // The Set drops a short form that equals the full name, so such a player gets one entry and
    // the style has nothing to switch. Otherwise there are two entries, the full name first, and
    // the style relies on that order to hide one of them.
    return names.map((name, place) => [...new Set([name, short[place]!])].map(nameParts));
  });
}
