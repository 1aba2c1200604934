import { Component, computed, input } from '@angular/core';

import type { Match } from '../../../core/data/matches/match.record';
import type { AppLanguage } from '../../../core/language/app-language';
import { matchSlotLabel } from './match-labels.rules';
import { matchLabelTexts } from './match-labels.texts';
import type { Approvals } from './result-approvals';

/** What an admin should know before a result becomes final: the match day, and whether the players agree. */
@Component({
  selector: 'app-result-basis',
  template: `
    <p>
      <span class="soft">{{ texts().playedOn }}:&ngsp;</span>{{ day() }}
    </p>
    @if (approvals(); as count) {
      <p class="pill" [class.plain]="!isAgreed()" [class.good]="isAgreed()">
        {{ texts().playersAccepted(count.approvals, count.required) }}
      </p>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class ResultBasisComponent {
  readonly match = input.required<Pick<Match, 'scheduledDate' | 'scheduledStartTime' | 'scheduledEndTime'>>();
  readonly approvals = input<Approvals>();
  readonly language = input.required<AppLanguage>();

  protected readonly texts = computed(() => matchLabelTexts[this.language()]);
  protected readonly day = computed(() => matchSlotLabel(this.match(), this.language(), false));
  protected readonly isAgreed = computed(() => {
    const { approvals = 0, required = 0 } = this.approvals() ?? {};
    return approvals >= required;
  });
}
