import { clock } from '../../../core/tools/clock';
import { Component, computed, input } from '@angular/core';

import { FriendlyMatchCancelDialogComponent } from '../../../shared/friendly-match/friendly-match-cancel-dialog.component';
import {
  FriendlyMatchCreateModalComponent,
  type FriendlyMatchChannelOption,
} from '../../../shared/friendly-match/friendly-match-create-modal.component';
import type { ChatsTopic } from '../chats.topic';
import { PicturePreviewComponent } from '../pictures/picture-preview.component';
import {
  getFriendlyMatchDateLabel,
  getFriendlyMatchTypeLabel,
} from '../../../shared/friendly-match/friendly-match-labels.rules';

@Component({
  selector: 'app-friendly-match-dialogs',
  imports: [FriendlyMatchCancelDialogComponent, FriendlyMatchCreateModalComponent, PicturePreviewComponent],
  template: `
    @let friendly = chats().friendly;
    @let scene = chats().scene;
    @let texts = scene.texts();
    @if (friendly.creation.friendlyMatchModalOpen()) {
      <app-friendly-match-create-modal
        [leagueId]="scene.leagueId() || (chats().selection.activeChannel()?.leagueId ?? '')"
        [channels]="channels()"
        [isAdmin]="scene.isAdminUser()"
        [language]="scene.currentUser()?.language || scene.selectedLeague()?.defaultLanguage || 'pt-PT'"
        [submitting]="friendly.creation.friendlyMatchSubmitting()"
        [externalError]="friendly.creation.friendlyMatchError()"
        (cancelled)="friendly.creation.closeFriendlyMatchCreateModal()"
        (submitted)="friendly.creation.submitFriendlyMatch($event)"
      />
    }
    <app-friendly-match-cancel-dialog [actions]="friendly" [texts]="texts" />
    @if (picture(); as shown) {
      <app-picture-preview
        [address]="shown.address"
        [alt]="shown.type"
        [label]="shown.label"
        [closeLabel]="texts.closeImage"
        (closed)="chats().pictures.closeFriendlyMatchImagePreview()"
      />
    }
  `,
})
export class FriendlyMatchDialogsComponent {
  readonly chats = input.required<ChatsTopic>();

  /**
   * The open channel, as the only option of the form. Compared by content, because every message updates the channel
   * and a new list would reset the form.
   */
  protected readonly channels = computed(
    (): readonly FriendlyMatchChannelOption[] => {
      const channel = this.chats().selection.activeChannel();
      return channel ? [{ id: channel.id, title: channel.title, subtitle: channel.subtitle }] : [];
    },
    { equal: ([a], [b]) => a?.id === b?.id && a?.title === b?.title && a?.subtitle === b?.subtitle },
  );
  protected readonly picture = computed(() => {
    const { pictures, scene } = this.chats();
    const match = pictures.friendlyMatchImagePreview();
    if (!match?.imageUrl) return undefined;
    const type = getFriendlyMatchTypeLabel(match, scene.texts());
    const label = `${type} · ${getFriendlyMatchDateLabel(match, clock.now(), scene.language(), scene.texts())}`;
    return { address: match.imageUrl, type, label };
  });
}
