import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { searchOutline } from 'ionicons/icons';

import { ChannelTileComponent } from '../../../shared/channel-tile.component';
import { LoadFailedComponent } from '../../../shared/load-failed.component';
import { SlowLineComponent } from '../../../shared/slow-line.component';
import { ValueDirective } from '../../../shared/value.directive';
import type { ChatsTopic } from '../chats.topic';
import { channelListFilters } from './channel-rows.rules';

/** The list of channels. Unread ones differ in font weight and a count, not only in colour. */
@Component({
  selector: 'app-channel-list',
  imports: [ChannelTileComponent, IonIcon, LoadFailedComponent, SlowLineComponent, ValueDirective],
  templateUrl: './channel-list.component.html',
  styleUrl: './channel-list.component.css',
})
export class ChannelListComponent {
  readonly chats = input.required<ChatsTopic>();

  protected readonly searchIcon = searchOutline;
  protected readonly placeholders = [1, 2, 3, 4, 5];
  protected readonly isAwaited = computed(() => {
    const { selection } = this.chats();
    return !selection.isFilterKnown(selection.channelListFilter()) && selection.visibleRows().length === 0;
  });
  /** Whether the conversation beside the list already shows the error, with a button to retry. */
  protected readonly isErrorInConversation = computed(() => {
    const { conversation, selection, view } = this.chats();
    return !!selection.activeChannelId() && conversation.isUnknown() && !view.isListAlone();
  });
  protected readonly filters = computed(() => {
    const { scene, selection } = this.chats();
    const texts = scene.texts();
    const labels = { active: texts.filterActive, unread: texts.filterUnread, matches: texts.filterMatches };
    return channelListFilters.map((filter) => ({
      filter,
      label: labels[filter],
      count: selection.getChannelListFilterCount(filter),
    }));
  });
  protected readonly emptyLabel = computed(() => {
    const { scene, selection } = this.chats();
    const texts = scene.texts();
    if (selection.channelSearchTerm().trim()) return texts.noChatFound;
    const labels = { active: texts.emptyActive, unread: texts.emptyUnread, matches: texts.emptyMatches };
    return labels[selection.channelListFilter()];
  });
}
