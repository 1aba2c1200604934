import { Component, computed, input } from '@angular/core';

import { ChannelTileComponent } from '../../../shared/channel-tile.component';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import type { ChatSectionTopic } from '../chat-section.topic';
import { AdminChatChannelFormComponent } from '../form/channel-form.component';
import { channelAvatarTypes, getAdminChatChannelAvatarHint } from './channel-avatar.rules';
import type { ChannelAvatarTopic } from './channel-avatar.topic';
import type { ChannelDetailTopic } from './channel-detail.topic';
import type { ChannelEditTopic } from './channel-edit.topic';

/** The details and actions of one channel, or its form while it is edited. */
@Component({
  selector: 'app-admin-chat-channel-detail-modal',
  imports: [AdminChatChannelFormComponent, ChannelTileComponent, FeedbackLinesComponent, TranslatedDialogComponent],
  templateUrl: './channel-detail-modal.component.html',
  styleUrl: './channel-detail-modal.component.css',
})
export class AdminChatChannelDetailModalComponent {
  readonly section = input.required<ChatSectionTopic>();
  readonly details = input.required<ChannelDetailTopic>();
  readonly editor = input.required<ChannelEditTopic>();
  readonly avatar = input.required<ChannelAvatarTopic>();

  protected readonly accepted = channelAvatarTypes.join(',');
  /** The picture as the form will save it. */
  protected readonly editedPicture = computed(() => {
    const channel = this.editor().edited();
    const shown = this.details().detail();
    if (!channel || !shown) return undefined;
    const staged = this.avatar().staged();
    const tile = { ...shown.tile, url: staged ? staged.preview : shown.tile.url };
    return { tile, hint: getAdminChatChannelAvatarHint(channel, this.section().texts()) };
  });

  protected edit(): void {
    const channel = this.details().shown();
    if (channel) this.editor().openAdminChatEditChannel(channel);
  }

  protected close(): void {
    this.editor().closeAdminChatEditChannel();
    this.details().closeAdminChatChannelDetails();
  }
}
