import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

import type { AppLanguage } from '../../../core/language/app-language';
import { matchKeyOf } from '../../shared/matches/busy-matches';
import type { PendingRescheduleItem } from '../lists/match-items';
import { attentionTexts } from './attention.texts';
import { RescheduleRequestComponent } from './reschedule-request.component';
import type { RescheduleTopic } from './reschedule.topic';

/** Whoever can't play on the day that is set. */
@Component({
  selector: 'app-reschedules-card',
  imports: [RescheduleRequestComponent],
  host: { id: 'pending-reschedules-card' },
  template: `
    <section class="card" aria-labelledby="reschedules-title">
      <header class="card-head">
        <div>
          <p class="eyebrow">{{ texts().pendingReschedulesEyebrow }}</p>
          <h2 class="card-title" id="reschedules-title">{{ texts().pendingReschedulesTitle }}</h2>
          <p class="soft small">{{ texts().pendingReschedulesBody }}</p>
        </div>
        <span class="pill warn">{{ texts().pendingRescheduleCountLabel(items().length) }}</span>
      </header>
      <div class="rows">
        @for (item of items(); track keyOf(item)) {
          <app-reschedule-request
            [item]="item"
            [language]="language()"
            [withNames]="true"
            [rejecting]="reschedule().isRejectingPendingReschedule(item)"
            (rejected)="reschedule().rejectPendingMatchReschedule(item)"
          />
        }
      </div>
    </section>
  `,
  styles: `
    .rows {
      container-type: inline-size;
      margin-bottom: calc(-1 * var(--space-3));
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ReschedulesCardComponent {
  readonly items = input.required<readonly PendingRescheduleItem[]>();
  readonly reschedule = input.required<RescheduleTopic>();
  readonly language = input.required<AppLanguage>();

  protected readonly texts = computed(() => attentionTexts[this.language()]);
  protected readonly keyOf = matchKeyOf;
}
