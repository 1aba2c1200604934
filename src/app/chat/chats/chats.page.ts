import { Component, computed, DOCUMENT, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';

import { fetchedOnceOpen } from '../../shared/new-release/fetched-once-open';
import { LeagueTopbarComponent } from '../../shared/league-topbar/league-topbar.component';
import { carriedFocus } from './carried-focus';
import { ChannelInfoComponent } from './channels/channel-info.component';
import { ChannelListComponent } from './channels/channel-list.component';
import { chatsTopic } from './chats.topic';
import { UnsentComponent } from './composer/unsent.component';
import { ConversationComponent } from './conversation/conversation.component';
import { FriendlyMatchDialogsComponent } from './friendly/friendly-match-dialogs.component';
import { followKey } from '../../shared/follow-key';
import { isAsking } from '../../shared/layers/open-question';
import { MatchDialogsComponent } from './match-actions/match-dialogs.component';
import { MessageDialogsComponent } from './messages/message-dialogs.component';
import { PicturePreviewComponent } from './pictures/picture-preview.component';

/** A press inside these elements doesn't close menus and pickers. */
const menuRegions = '.chat-composer, dialog';

@Component({
  selector: 'app-chats',
  imports: [
    ChannelInfoComponent,
    ChannelListComponent,
    ConversationComponent,
    IonContent,
    FriendlyMatchDialogsComponent,
    LeagueTopbarComponent,
    MatchDialogsComponent,
    MessageDialogsComponent,
    PicturePreviewComponent,
    UnsentComponent,
  ],
  host: {
    '(document:pointerdown)': 'handleOutsideChatMenuInteraction($event.target)',
    '(window:tovalo-open-chat-notification)': 'chats.requests.onGlobalChatNotificationOpen($event)',
    '(window:tovalo-app-back)': 'onTovaloAppBack($event)',
    // Makes the app ask before it reloads for a new release: a reload restores typed texts, but not selected files.
    '[attr.data-unsaved]': 'chats.composer.hasUnsentFile() || null',
  },
  templateUrl: './chats.page.html',
  styleUrl: './chats.page.css',
})
export class ChatsPage {
  private readonly router = inject(Router);

  readonly chats = chatsTopic();
  /** Names the open conversation, also in the title of the browser. */
  protected readonly heading = computed(() => {
    const { scene, selection, view } = this.chats;
    const { conversations } = scene.texts();
    const channel = view.isListAlone() ? undefined : selection.activeChannel();
    return channel ? `${scene.titleOf(channel)} · ${conversations}` : conversations;
  });

  protected readonly hasMatchDialogs = fetchedOnceOpen(
    () => import('./match-actions/match-dialogs.component'),
    ...this.chats.matchDialogs,
  );
  protected readonly hasFriendlyMatchDialogs = fetchedOnceOpen(
    () => import('./friendly/friendly-match-dialogs.component'),
    ...this.chats.friendlyMatchDialogs,
  );

  constructor() {
    carriedFocus(this.chats.view);
    const { body } = inject(DOCUMENT);
    // Hides the bell, which would cover the header of the conversation.
    followKey(
      () => {
        const { chatPageActive, isConversationAlone, isPhoneInLandscape } = this.chats.view;
        return chatPageActive() && (isConversationAlone() || isPhoneInLandscape()) ? 'conversation-open-alone' : '';
      },
      (name) => {
        body.classList.add(name);
        return () => body.classList.remove(name);
      },
    );
  }

  ionViewWillEnter(): void {
    this.chats.view.chatPageActive.set(true);
    this.chats.requests.readAddress();
  }

  ionViewWillLeave(): void {
    this.chats.view.chatPageActive.set(false);
    this.chats.requests.forget();
  }

  protected onLeagueTopbarLeagueChanged(): void {
    this.chats.requests.ensureSelectedChannel();
  }

  protected onTovaloAppBack(event: Event): void {
    // A question is on top, and handles "back" itself.
    if (!isAsking() && this.chats.back.handleChatBackNavigation()) event.preventDefault();
  }

  protected handleOutsideChatMenuInteraction(target: EventTarget | null): void {
    if (target instanceof Element && !target.closest(menuRegions)) this.closeTransientChatMenus();
  }

  protected closeTransientChatMenus(): void {
    this.chats.layers.close();
    this.chats.composer.mentions.closeMentionPicker();
  }

  protected goToCreateLeague(): void {
    void this.router.navigateByUrl('/app/admin');
  }
}
