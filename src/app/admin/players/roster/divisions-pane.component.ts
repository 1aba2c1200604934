import { Component, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { lockClosedOutline, lockOpenOutline } from 'ionicons/icons';

import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { LoadFailedComponent } from '../../../shared/load-failed.component';
import { growingList, ListEndComponent } from '../../shared/growing-list';
import { LeagueChoiceComponent } from '../../shared/league-choice.component';
import { leagueRankingTexts } from '../../shared/league-ranking.texts';
import { LeagueSizeNoticeComponent } from '../../shared/league-size-notice.component';
import { ShowAllComponent } from '../../../shared/show-all.component';
import type { PlayersHost } from '../players-host';
import { DivisionCardComponent } from './division-card.component';
import type { RosterListsTopic } from './roster-lists.topic';
import type { RosterLockTopic } from './roster-lock.topic';
import type { RosterMovesTopic } from './roster-moves.topic';
import { rosterTexts } from './roster.texts';

/** The divisions of the active season, and the notice with which an admin confirms their rosters. */
@Component({
  selector: 'app-divisions-pane',
  imports: [
    DivisionCardComponent,
    IonIcon,
    LeagueChoiceComponent,
    LeagueSizeNoticeComponent,
    ListEndComponent,
    LoadFailedComponent,
    ShowAllComponent,
  ],
  templateUrl: './divisions-pane.component.html',
  styleUrl: './divisions-pane.component.css',
})
export class DivisionsPaneComponent {
  protected readonly icons = { locked: lockClosedOutline, open: lockOpenOutline };
  readonly host = input.required<PlayersHost>();
  readonly lists = input.required<RosterListsTopic>();
  readonly lock = input.required<RosterLockTopic>();
  readonly moves = input.required<RosterMovesTopic>();
  readonly opened = output<DivisionMember>();
  readonly rankingWanted = output();
  readonly leagueChosen = output<string>();
  readonly readingWanted = output();
  /** Emits if the admin wants to change the size of the league. */
  readonly sizeWanted = output();
  /** Emits if the admin wants to add a player because the league needs more. */
  readonly playerWanted = output();

  protected readonly labels = computed(() => this.host().labels());
  protected readonly rankingTexts = computed(() => leagueRankingTexts[this.host().language()]);
  protected readonly list = growingList(
    computed(() => this.lists().filteredDivisionRosterCards()),
    () => `${this.host().selectedLeague()?.id} ${this.lists().divisionFilter()} ${this.lists().playerSearch()}`,
    3,
    3,
  );
  protected readonly empty = computed(
    () =>
      rosterTexts[this.host().language()].emptyDivisions[
        this.lists().isPlayerSearchActive() ? 'search' : this.lists().divisionFilter()
      ],
  );
}
