import { Component, computed, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';

import type { AppLanguage } from '../../../core/language/app-language';
import { byWhomAndWhen } from '../../shared/timestamps.rules';
import type { PendingRescheduleItem } from '../lists/match-items';
import { matchLabelTexts } from '../../shared/matches/match-labels.texts';
import { MatchRowComponent } from '../../shared/matches/match-row.component';
import type { Approvals } from '../../shared/matches/result-approvals';
import { attentionTexts } from './attention.texts';

/** A reschedule request. The admin rejects it, or sets a new date on the match's page. */
@Component({
  selector: 'app-reschedule-request',
  imports: [MatchRowComponent, RouterLink],
  template: `
    @let request = item();
    <app-match-row [item]="request" [chip]="request.statusLabel" tone="warn" [language]="language()">
      <p>
        <span class="soft">{{ texts().pendingRescheduleCurrentSlotLabel }}:&ngsp;</span>{{ request.currentSlotLabel }}
      </p>
      @if (request.proposedSlotLabel; as slot) {
        <p>
          <span class="soft">{{ texts().pendingRescheduleProposedSlotLabel }}:&ngsp;</span><strong>{{ slot }}</strong>
          @if (accepted(); as count) {
            · {{ count }}
          }
        </p>
      }
      <p>
        <span class="soft">{{ texts().pendingRescheduleRequestedByLabel }}:&ngsp;</span>{{ requestedBy() }}
      </p>
      @if (request.reason; as reason) {
        <p>
          <span class="soft">{{ texts().pendingRescheduleReasonLabel }}:&ngsp;</span>{{ reason }}
        </p>
      }
      <button row-action type="button" class="act" [disabled]="rejecting()" (click)="rejected.emit()">
        {{ rejecting() ? texts().pendingRescheduleRejectingLabel : texts().pendingRescheduleRejectLabel }}
      </button>
      <a
        row-action
        class="button small"
        [routerLink]="['/app/league/division', request.divisionId, 'match', request.matchId]"
        [queryParams]="{ focus: 'scheduling' }"
      >
        {{ texts().pendingRescheduleOpenLabel }}
      </a>
    </app-match-row>
  `,
})
export class RescheduleRequestComponent {
  readonly item = input.required<PendingRescheduleItem>();
  readonly language = input.required<AppLanguage>();
  /** How many of the other players agree. Undefined if the match's chat isn't loaded. */
  readonly approvals = input<Approvals>();
  readonly rejecting = input(false);
  readonly rejected = output();

  protected readonly texts = computed(() => attentionTexts[this.language()]);
  protected readonly accepted = computed(() => {
    const count = this.approvals();
    return count && matchLabelTexts[this.language()].playersAccepted(count.approvals, count.required);
  });
  protected readonly requestedBy = computed(() =>
    byWhomAndWhen(this.item().requestedByName, this.item().requestedAt, this.language()),
  );
}
