import { Component, computed, input, output } from '@angular/core';

import { failureOf, known, type Answer } from '../../../core/data/live-records';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { DialogComponent } from '../../../shared/dialog.component';
import { LoadFailedComponent } from '../../../shared/load-failed.component';
import { ListLoadingComponent } from '../list-loading.component';
import type { RankingTable } from './ranking-table.rules';

export interface RankingDialogTexts {
  readonly eyebrow: string;
  readonly title: string;
  readonly body: string;
  /** The heading of the formula, such as "Current criterion". */
  readonly criterion?: string;
  readonly formula: string;
  readonly empty: string;
  readonly spreadsheet: string;
  readonly pdf: string;
  readonly close: string;
}

/** The provisional ranking of the whole league. The parent component makes the exports and reports their results. */
@Component({
  selector: 'app-league-ranking-dialog',
  imports: [DialogComponent, ListLoadingComponent, LoadFailedComponent, PhrasePipe],
  template: `
    @let words = texts();
    <app-dialog
      [wide]="true"
      [eyebrow]="words.eyebrow"
      [heading]="words.title"
      [closeLabel]="words.close"
      [open]="open()"
      (closed)="closed.emit()"
    >
      <ng-template>
        @if (brand(); as league) {
          <div class="brand">
            @if (league.imageUrl) {
              <img [src]="league.imageUrl" [alt]="league.name" />
            } @else {
              <strong>{{ league.name }}</strong>
            }
          </div>
        }
        <p class="soft">{{ words.body }}</p>
        @if (table(); as loaded) {
          <p class="notice small">
            @if (words.criterion; as criterion) {
              <strong class="criterion">{{ criterion }}</strong>
            }
            <span class="formula">{{ words.formula }}</span>
          </p>
          <table>
            <thead>
              <tr>
                @for (column of loaded.columns; track $index) {
                  <th scope="col">{{ column }}</th>
                }
              </tr>
            </thead>
            <tbody>
              @for (row of loaded.rows; track row.ranking) {
                <tr>
                  <td class="numbers">{{ row.ranking }}</td>
                  <td class="name">{{ row.name }}</td>
                  <td class="numbers">{{ row.points }}</td>
                </tr>
              } @empty {
                <tr>
                  <td colspan="3" class="soft">{{ words.empty }}</td>
                </tr>
              }
            </tbody>
          </table>
        } @else if (failure(); as reason) {
          <app-load-failed [reason]="reason" (retried)="retried.emit()" />
        } @else {
          <app-list-loading [label]="'A carregar jogadores...' | phrase" />
        }
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="closed.emit()">{{ words.close }}</button>
          <button type="button" class="button quiet" [disabled]="isEmpty()" (click)="printed.emit()">
            {{ words.pdf }}
          </button>
          <button type="button" class="button" [disabled]="isEmpty()" (click)="downloaded.emit()">
            {{ words.spreadsheet }}
          </button>
        </div>
      </ng-template>
    </app-dialog>
  `,
  styles: `
    .brand {
      display: grid;
      place-items: center;
      min-height: 56px;
      font-size: var(--text-title);
    }

    .brand img {
      max-width: 100%;
      max-height: 110px;
      border-radius: var(--corner-control);
      object-fit: contain;
    }

    .criterion,
    .formula {
      display: block;
    }

    .formula::first-letter {
      text-transform: uppercase;
    }

    table {
      width: 100%;
      border-collapse: collapse;
    }

    th {
      padding: var(--space-2);
      color: var(--ink-soft);
      font-size: var(--text-small);
      text-align: left;
    }

    td {
      padding: 10px var(--space-2);
      border-top: 1px solid var(--line);
      overflow-wrap: anywhere;
    }

    .numbers {
      width: 72px;
      overflow-wrap: normal;
      font-weight: var(--weight-card);
    }

    th:last-child,
    .numbers:last-child {
      text-align: right;
    }
  `,
})
export class LeagueRankingDialogComponent {
  readonly open = input.required<boolean>();
  readonly texts = input.required<RankingDialogTexts>();
  /** Undefined until all players are loaded, because a part of them would get wrong points. */
  readonly answer = input.required<Answer<RankingTable>>();
  readonly brand = input<{ readonly name: string; readonly imageUrl: string }>();
  readonly closed = output();
  readonly downloaded = output();
  readonly printed = output();
  /** The user wants to load the players again after a failure. */
  readonly retried = output();

  protected readonly table = computed(() => known(this.answer()));
  protected readonly failure = computed(() => failureOf(this.answer()));
  protected readonly isEmpty = computed(() => !this.table()?.rows.length);
}
