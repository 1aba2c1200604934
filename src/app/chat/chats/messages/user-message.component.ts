import { Component, computed, inject, input } from '@angular/core';

import { buildInitials } from '../../../core/names/initials';
import { PersonComponent } from '../../../shared/person.component';
import { getMessageTimeLabel } from '../chat-dates.rules';
import type { ChatsTopic } from '../chats.topic';
import { ChatPlayerAvatarService } from '../people/chat-player-avatar.service';
import { AttachmentCardComponent } from './attachment-card.component';
import { LinkedTextComponent } from './linked-text.component';
import { isBeingSent, type MessageRow } from './message-rows.rules';
import { MessageMenuComponent } from './message-menu.component';
import { getMessageReactionGroups, mostReactionGroups } from './reactions.rules';
import { SendingMarkComponent } from './sending-mark.component';

/** A message of a user, or the note that it was removed. */
@Component({
  selector: 'app-user-message',
  imports: [AttachmentCardComponent, LinkedTextComponent, MessageMenuComponent, PersonComponent, SendingMarkComponent],
  host: { '[class.mine]': 'isMine()', '[class.removed]': 'isRemoved()' },
  templateUrl: './user-message.component.html',
  styleUrl: './user-message.component.css',
})
export class UserMessageComponent {
  private readonly avatars = inject(ChatPlayerAvatarService);

  readonly chats = input.required<ChatsTopic>();
  readonly row = input.required<MessageRow>();

  protected readonly message = computed(() => this.row().message);
  protected readonly texts = computed(() => this.chats().scene.texts());
  protected readonly isMine = computed(() => this.chats().actions.isOwnMessage(this.message()));
  protected readonly isRemoved = computed(() => this.row().face === 'removed');
  protected readonly hasActions = computed(
    () => !this.isRemoved() && this.chats().actions.canOpenMessageActions(this.message()),
  );
  protected readonly isMenuOpen = computed(() => this.chats().layers.openMessageActionsId() === this.row().id);
  protected readonly time = computed(() => getMessageTimeLabel(this.message()));
  protected readonly isSending = computed(() => isBeingSent(this.message()));
  protected readonly sender = computed(() => {
    const { senderName, senderUserId } = this.message();
    return this.chats().names.nameOf(senderUserId, senderName);
  });
  protected readonly initials = computed(() => buildInitials(this.message().senderName));
  protected readonly avatarUrl = computed(() => {
    const { senderUserId, senderName } = this.message();
    return this.avatars.getAvatarUrl({ userId: senderUserId, displayName: senderName });
  });
  protected readonly reactions = computed(() => {
    const groups = getMessageReactionGroups(this.message());
    return { shown: groups.slice(0, mostReactionGroups), hasHidden: groups.length > mostReactionGroups };
  });

  protected onPlayerAvatarLoadError(url: string): void {
    this.avatars.markAvatarLoadFailed(url);
  }

  protected openPicture(): void {
    const { attachment } = this.message();
    if (attachment) this.chats().pictures.openImageAttachmentPreview(attachment);
  }
}
