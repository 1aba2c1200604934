import { afterRenderEffect, Component, computed, input, viewChild, type ElementRef } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronBackOutline, informationCircleOutline, searchOutline } from 'ionicons/icons';

import { ChannelTileComponent } from '../../../shared/channel-tile.component';
import { channelTile } from '../../../shared/channel-tile.rules';
import { ValueDirective } from '../../../shared/value.directive';
import { getChannelPermissionLabel, isArchived } from '../channels/channel-labels.rules';
import { NotificationMenuComponent } from '../channels/notification-menu.component';
import type { ChatsTopic } from '../chats.topic';

@Component({
  selector: 'app-conversation-header',
  imports: [ChannelTileComponent, IonIcon, NotificationMenuComponent, ValueDirective],
  templateUrl: './conversation-header.component.html',
  styleUrl: './conversation-header.component.css',
})
export class ConversationHeaderComponent {
  readonly chats = input.required<ChatsTopic>();

  private readonly searchField = viewChild<ElementRef<HTMLInputElement>>('searchField');

  protected readonly icons = { back: chevronBackOutline, search: searchOutline, info: informationCircleOutline };
  protected readonly notificationIcons = { all: '🔔', mentions: '@', muted: '🔕' };
  protected readonly shown = computed(() => {
    const { scene, selection } = this.chats();
    const channel = selection.activeChannel();
    if (!channel) return undefined;
    return {
      tile: channelTile(channel),
      title: scene.titleOf(channel),
      subtitle: scene.subtitleOf(channel),
      permission: scene.isAdminUser() && !isArchived(channel) ? getChannelPermissionLabel(channel, scene.texts()) : '',
      isMatch: channel.type === 'match',
      isArchived: isArchived(channel),
    };
  });

  constructor() {
    afterRenderEffect(() => this.searchField()?.nativeElement.focus());
  }

  protected goBack(): void {
    const { conversation } = this.chats();
    if (conversation.messageSearchOpen()) conversation.closeMessageSearch();
    else this.chats().closeMobileConversation();
  }
}
