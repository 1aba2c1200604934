import { Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';

import type { AppLanguage } from '../../../core/language/app-language';
import { matchKeyOf } from '../../shared/matches/busy-matches';
import type { MatchListsTopic } from '../lists/match-lists.topic';
import { MatchRowComponent } from '../../shared/matches/match-row.component';
import { attentionTexts } from './attention.texts';

/** Matches that lack a day, a time or a court. */
@Component({
  selector: 'app-unscheduled-card',
  imports: [MatchRowComponent, RouterLink],
  host: { id: 'unscheduled-matches-card' },
  template: `
    <section class="card" aria-labelledby="unscheduled-title">
      <header class="card-head">
        <div>
          <p class="eyebrow">{{ texts().unscheduledMatchesEyebrow }}</p>
          <h2 class="card-title" id="unscheduled-title">{{ texts().unscheduledMatchesTitle }}</h2>
          <p class="soft small explains">{{ texts().unscheduledMatchesBody }}</p>
        </div>
        <span class="pill warn">{{ texts().unscheduledMatchesCountLabel(lists().unscheduledMatches().length) }}</span>
      </header>
      <div class="rows">
        @for (item of lists().unscheduledMatchesVisibleItems(); track keyOf(item)) {
          <app-match-row [item]="item" [chip]="texts().unscheduledMatchesTitle" tone="plain" [language]="language()">
            <p>
              <span class="soft">{{ texts().unscheduledMatchesMissingLabel }}:&ngsp;</span>{{ item.missingFieldsLabel }}
            </p>
            <p>
              <span class="soft">{{ texts().unscheduledMatchesSlotLabel }}:&ngsp;</span>{{ item.currentSlotLabel }}
            </p>
            <a
              row-action
              class="button quiet small"
              [routerLink]="['/app/league/division', item.divisionId, 'match', item.matchId]"
              [queryParams]="{ focus: 'scheduling' }"
            >
              {{ texts().unscheduledMatchesOpenLabel }}
            </a>
          </app-match-row>
        }
      </div>
      @if (lists().unscheduledMatchesHiddenCount() > 0 || lists().unscheduledMatchesExpanded()) {
        <footer>
          @if (!lists().unscheduledMatchesExpanded()) {
            <span class="soft small">
              {{ texts().unscheduledMatchesHiddenLabel(lists().unscheduledMatchesHiddenCount()) }}
            </span>
          }
          <button type="button" class="button link" (click)="lists().toggleUnscheduledMatchesExpanded()">
            {{
              lists().unscheduledMatchesExpanded()
                ? texts().unscheduledMatchesShowLessLabel
                : texts().unscheduledMatchesShowAllLabel
            }}
          </button>
        </footer>
      }
    </section>
  `,
  styles: `
    .rows {
      container-type: inline-size;
      margin-bottom: calc(-1 * var(--space-3));
    }

    footer {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: 0 var(--space-4);
    }
  `,
})
export class UnscheduledCardComponent {
  readonly lists = input.required<MatchListsTopic>();
  readonly language = input.required<AppLanguage>();

  protected readonly texts = computed(() => attentionTexts[this.language()]);
  protected readonly keyOf = matchKeyOf;
}
