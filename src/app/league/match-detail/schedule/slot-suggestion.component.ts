import { Component, computed, input, output } from '@angular/core';

import type { AppLanguage } from '../../../core/language/app-language';
import { dayOfStart } from '../../../domain/matches/match-night.rules';
import { dayLabelOf } from '../../../domain/matches/match-words.rules';
import type { SuggestedScheduleGroup } from './slot-suggestions.rules';

/** A suggested slot, which one tap fills into the fields. */
@Component({
  selector: 'app-slot-suggestion',
  host: { '[class]': 'group().tone', '[class.recommended]': 'group().recommended' },
  template: `
    @let slot = group();
    <div>
      <p class="about">
        <span class="small">{{ slot.label }}</span>
        @if (slot.recommended) {
          <span class="pill good">{{ recommendedLabel() }}</span>
        }
      </p>
      <p class="when numbers">{{ day() }} · {{ slot.startTime }} - {{ slot.endTime }}</p>
      <p class="small">{{ slot.note }}</p>
    </div>
    <button type="button" class="button quiet small" (click)="applied.emit()">{{ applyLabel() }}</button>
  `,
  styles: `
    :host {
      display: flex;
      gap: var(--space-3);
      align-items: center;
      flex-wrap: wrap;
      justify-content: space-between;
      padding: var(--space-3);
      border: 1px solid transparent;
      border-radius: var(--corner-control);
      background: var(--good-wash);
    }

    div {
      flex: 1 1 8em;
    }

    :host(.warning) {
      background: var(--warn-wash);
    }

    :host(.recommended.success) {
      border-color: var(--good);
    }

    :host(.recommended.warning) {
      border-color: var(--warn);
    }

    .about {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-1) var(--space-2);
      align-items: center;
    }

    .pill {
      background: var(--surface);
    }

    .when {
      font-weight: var(--weight-card);
    }
  `,
})
export class SlotSuggestionComponent {
  readonly group = input.required<SuggestedScheduleGroup>();
  readonly recommendedLabel = input('');
  readonly applyLabel = input.required<string>();
  readonly language = input.required<AppLanguage>();
  readonly applied = output();

  protected readonly day = computed(() => {
    const { date, startTime } = this.group();
    return dayOfStart(dayLabelOf(date, this.language()), startTime, this.language());
  });
}
