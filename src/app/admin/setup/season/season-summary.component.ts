import { Component, computed, inject, input } from '@angular/core';

import type { SeasonTransitionSummary } from '../../../core/data/competition/season-transition.record';
import { AppLanguageService } from '../../../core/language/app-language.service';
import { seasonSummaryTexts } from './season-summary.texts';

@Component({
  selector: 'app-season-summary',
  template: `
    <details>
      <summary>
        <span>{{ texts().title }}</span>
        <span class="chevron" aria-hidden="true">⌄</span>
      </summary>
      @for (division of divisions(); track division.number) {
        <h4>{{ texts().division(division.number) }}</h4>
        @for (way of division.ways; track way.label) {
          <p class="small">
            <span class="soft">{{ way.label }}</span>
            <span>{{ way.names }}</span>
          </p>
        }
      } @empty {
        <p class="small soft">{{ texts().nobody }}</p>
      }
    </details>
  `,
  styles: `
    summary {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      min-height: 44px;
      color: var(--primary-deep);
      font-weight: var(--weight-strong);
      cursor: pointer;
    }

    .chevron {
      font-size: 20px;
      line-height: 1;
      transition: transform var(--time-control);
    }

    [open] .chevron {
      transform: rotate(180deg);
    }

    h4 {
      margin: var(--space-2) 0 0;
      font-size: var(--text-body);
    }

    p {
      display: flex;
      flex-wrap: wrap;
      gap: 0 var(--space-2);
      margin: 0;
    }
  `,
})
export class SeasonSummaryComponent {
  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => seasonSummaryTexts[this.language()]);
  readonly seasonSummary = input.required<SeasonTransitionSummary>();

  protected readonly divisions = computed(() =>
    this.seasonSummary()
      .divisions.map(({ divisionNumber, promoted, relegated }) => ({
        number: divisionNumber,
        ways: [
          { label: this.texts().promoted, names: promoted.map(({ playerName }) => playerName).join(', ') },
          { label: this.texts().relegated, names: relegated.map(({ playerName }) => playerName).join(', ') },
        ].filter(({ names }) => names !== ''),
      }))
      .filter(({ ways }) => ways.length > 0),
  );
}
