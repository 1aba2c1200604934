import { Component, computed, input } from '@angular/core';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { growingList, ListEndComponent } from '../shared/growing-list';
import { ShowAllComponent } from '../../shared/show-all.component';
import { MatchRowComponent } from '../shared/matches/match-row.component';
import type { OverviewMatchesTopic } from './overview-matches.topic';
import type { UpcomingPublicationTopic } from './upcoming-publication.topic';

/** The next matches, and whether each is announced. */
@Component({
  selector: 'app-next-matches-panel',
  imports: [PhrasePipe, ListEndComponent, MatchRowComponent, ShowAllComponent],
  templateUrl: './next-matches-panel.component.html',
  styleUrl: './next-matches-panel.component.css',
})
export class NextMatchesPanelComponent {
  readonly matches = input.required<OverviewMatchesTopic>();
  readonly publication = input.required<UpcomingPublicationTopic>();
  readonly loading = input.required<boolean>();

  protected readonly list = growingList(
    computed(() => this.matches().visibleUpcomingMatches()),
    () => this.matches().selectedUpcomingWindow(),
    6,
  );
}
