import { Component, computed, input, output } from '@angular/core';

import { initialsOf } from '../../../core/names/initials';
import { besideNickname } from '../../../core/names/alike-names.rules';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { PersonComponent } from '../../../shared/person.component';
import { growingList, ListEndComponent } from '../../shared/growing-list';
import {
  isPlayerGloballyDisabled,
  playerDirectoryFilters,
  type PlayerDirectoryFilter,
  type PlayerDirectoryItem,
} from '../people/directory.rules';
import type { DirectoryTopic } from '../people/directory.topic';
import { peopleTexts } from '../people/people.texts';
import type { PlayersHost } from '../players-host';
import { MoveMenuComponent } from './move-menu.component';
import type { RosterListsTopic } from './roster-lists.topic';
import type { RosterMovesTopic } from './roster-moves.topic';
import { rosterTexts } from './roster.texts';
import { ListLoadingComponent } from '../../shared/list-loading.component';
import { RenewingComponent } from '../../shared/renewing.component';
import { ShowAllComponent } from '../../../shared/show-all.component';
import { WantedRowDirective } from '../../shared/wanted-row.directive';

@Component({
  selector: 'app-directory-pane',
  imports: [
    PhrasePipe,
    ListEndComponent,
    ListLoadingComponent,
    MoveMenuComponent,
    PersonComponent,
    RenewingComponent,
    ShowAllComponent,
    WantedRowDirective,
  ],
  templateUrl: './directory-pane.component.html',
  styleUrl: './directory-pane.component.css',
})
export class DirectoryPaneComponent {
  readonly host = input.required<PlayersHost>();
  readonly lists = input.required<RosterListsTopic>();
  readonly directory = input.required<DirectoryTopic>();
  readonly moves = input.required<RosterMovesTopic>();
  /** Hides the list until it is complete, because later rows would move the others just before a tap. */
  readonly loading = input(false);
  /** Whether the list is complete, but may be stale. */
  readonly renewing = input(false);
  /** Whether the places in the leagues are loaded. */
  readonly hasPlaces = input(true);
  readonly opened = output<PlayerDirectoryItem>();
  readonly disabled = output<PlayerDirectoryItem>();

  protected readonly labels = computed(() => this.host().labels());
  private readonly texts = computed(() => rosterTexts[this.host().language()]);
  private readonly reviewPrefix = computed(() => peopleTexts[this.host().language()].reviewPrefix);

  protected readonly filters = computed(() =>
    playerDirectoryFilters
      .filter((filter) => this.isOffered(filter))
      .map((filter) => ({
        filter,
        label: this.labels().getPlayerDirectoryFilterLabel(filter),
        count: this.isCounted(filter) ? this.lists().getPlayerDirectoryFilterCount(filter) : '–',
        isChosen: this.lists().playerFilter() === filter,
      })),
  );

  protected readonly list = growingList(
    computed(() => (this.loading() ? [] : this.lists().filteredPlayerDirectoryItems())),
    () => `${this.lists().playerFilter()} ${this.lists().playerSearch()}`,
    10,
    10,
  );
  protected readonly rows = computed(() => {
    const { manage, review, disabled } = this.texts();
    return this.list.shown().map((item) => {
      const isDisabled = isPlayerGloballyDisabled(item);
      const reasons = this.directory().getPlayerReviewReasonInlineLabel(item);
      return {
        item,
        name: besideNickname(item.called, item.nickname),
        initials: initialsOf(item.displayName, 'P'),
        reasons: reasons && `${this.reviewPrefix()}: ${reasons}`,
        tag: isDisabled ? disabled : this.hasPlaces() ? this.directory().getPlayerDirectoryPlacementTag(item) : '',
        isDisabled,
        places: this.moves().placesForPlayer(item),
        action: isDisabled ? manage : reasons ? review : this.labels().getPlayerDirectoryDetailsLabel,
      };
    });
  });
  protected readonly empty = computed(() => {
    const { emptyDirectory, onlyDisabled } = this.texts();
    const disabled = this.lists().onlyDisabledFound();
    if (disabled.length > 0 && this.lists().playerFilter() !== 'disabled') {
      const names = new Intl.ListFormat(this.host().language()).format(disabled.map(({ called }) => called));
      return { ...onlyDisabled(names), leadsToDisabled: this.host().rights.canManageDisabledPlayers() };
    }
    return {
      ...emptyDirectory[this.lists().isPlayerSearchActive() ? 'search' : this.lists().playerFilter()],
      leadsToDisabled: false,
    };
  });

  private isOffered(filter: PlayerDirectoryFilter): boolean {
    // Only the notice about free places selects this filter.
    if (filter === 'no_division') return this.lists().playerFilter() === filter;
    return filter !== 'disabled' || this.host().rights.canManageDisabledPlayers();
  }

  private isCounted(filter: PlayerDirectoryFilter): boolean {
    return !this.loading() && (this.hasPlaces() || ['all', 'review', 'disabled'].includes(filter));
  }
}
