import { Component, computed, input, signal } from '@angular/core';

import type { AppLanguage } from '../../../core/language/app-language';
import type { MatchListsTopic } from '../lists/match-lists.topic';
import { communicationTexts } from './communication.texts';
import { FinalizedPanelComponent } from './finalized-panel.component';
import type { FinalizedTrackingTopic } from './finalized-tracking.topic';
import type { ChannelPublicationTopic } from './channel-publication.topic';
import { UpcomingPanelComponent } from './upcoming-panel.component';

export type CommunicationTab = 'upcoming' | 'closed';

/** Lists upcoming and finished matches, to announce them. */
@Component({
  selector: 'app-communication-card',
  imports: [FinalizedPanelComponent, UpcomingPanelComponent],
  template: `
    <section class="card" aria-labelledby="communication-title">
      <h2 class="card-title" id="communication-title">{{ texts().communicationCardTitle }}</h2>
      <div class="segments" role="tablist" aria-label="Comunicação dos jogos">
        <button
          type="button"
          role="tab"
          [attr.aria-selected]="communicationTab() === 'upcoming'"
          (click)="communicationTab.set('upcoming')"
        >
          {{ texts().communicationUpcomingTabLabel }}
          <span class="numbers">{{ lists().upcomingScheduledMatches().length }}</span>
        </button>
        <button
          type="button"
          role="tab"
          [attr.aria-selected]="communicationTab() === 'closed'"
          (click)="communicationTab.set('closed')"
        >
          {{ texts().communicationClosedTabLabel }}
          <span class="numbers">{{ tracking().finalizedMatchTrackingTotalCount() }}</span>
        </button>
      </div>
      @if (communicationTab() === 'closed') {
        <app-finalized-panel [tracking]="tracking()" [publication]="publication()" [language]="language()" />
      } @else {
        <app-upcoming-panel [lists]="lists()" [publication]="publication()" [language]="language()" />
      }
    </section>
  `,
  styles: `
    app-finalized-panel,
    app-upcoming-panel {
      display: grid;
      gap: var(--space-2);
    }
  `,
})
export class CommunicationCardComponent {
  readonly lists = input.required<MatchListsTopic>();
  readonly tracking = input.required<FinalizedTrackingTopic>();
  readonly publication = input.required<ChannelPublicationTopic>();
  readonly language = input.required<AppLanguage>();

  protected readonly communicationTab = signal<CommunicationTab>('upcoming');
  protected readonly texts = computed(() => communicationTexts[this.language()]);
}
