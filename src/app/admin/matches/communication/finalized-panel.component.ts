import { Component, computed, input } from '@angular/core';

import type { AppLanguage } from '../../../core/language/app-language';
import { clock } from '../../../core/tools/clock';
import { growingList, ListEndComponent } from '../../shared/growing-list';
import { ShowAllComponent } from '../../../shared/show-all.component';
import { matchKeyOf } from '../../shared/matches/busy-matches';
import type { MatchReviewItem } from '../lists/match-items';
import { MatchRowComponent } from '../../shared/matches/match-row.component';
import { queueTexts } from '../queue/validation-queue.texts';
import { getFinalizedMatchTrackingAgeLabel } from './communication.rules';
import { communicationTexts } from './communication.texts';
import { finalizedTrackingRanges } from './finalized-tracking.rules';
import type { FinalizedTrackingTopic } from './finalized-tracking.topic';
import type { ChannelPublicationTopic } from './channel-publication.topic';

/** Finished matches, to look up or announce their results. */
@Component({
  selector: 'app-finalized-panel',
  imports: [ListEndComponent, MatchRowComponent, ShowAllComponent],
  templateUrl: './finalized-panel.component.html',
  styleUrl: './communication-panel.css',
})
export class FinalizedPanelComponent {
  readonly tracking = input.required<FinalizedTrackingTopic>();
  readonly publication = input.required<ChannelPublicationTopic>();
  readonly language = input.required<AppLanguage>();

  protected readonly ranges = finalizedTrackingRanges;
  protected readonly texts = computed(() => ({
    ...queueTexts[this.language()],
    ...communicationTexts[this.language()],
  }));
  protected readonly list = growingList(
    computed(() => this.tracking().finalizedMatchTrackingCardMatches()),
    () => {
      const tracking = this.tracking();
      return [
        tracking.finalizedTrackingRangeFilter(),
        tracking.finalizedTrackingDivisionId(),
        tracking.finalizedTrackingRoundId(),
      ].join('\n');
    },
  );
  protected readonly keyOf = matchKeyOf;
  protected readonly ageOf = (item: MatchReviewItem) =>
    getFinalizedMatchTrackingAgeLabel(item, clock.now(), this.language());
}
