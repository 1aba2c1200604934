import { clock } from '../../../core/tools/clock';
import { Component, computed, input, untracked } from '@angular/core';

import { FriendlyMatchCancelDialogComponent } from '../../../shared/friendly-match/friendly-match-cancel-dialog.component';
import { FriendlyMatchCreateModalComponent } from '../../../shared/friendly-match/friendly-match-create-modal.component';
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
    @if (creationPlace(); as place) {
      <app-friendly-match-create-modal
        [leagueId]="place.leagueId"
        [channels]="place.channels"
        [isAdmin]="place.isAdmin"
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

  /** Where the form was opened. A tapped notification can open a chat of another league meanwhile. */
  protected readonly creationPlace = computed(() => {
    const { friendly, selection, scene } = this.chats();
    if (!friendly.creation.friendlyMatchModalOpen()) return undefined;
    return untracked(() => {
      const channel = selection.activeChannel();
      const leagueId = scene.leagueId() || (channel?.leagueId ?? '');
      return { leagueId, channels: channel ? [channel] : [], isAdmin: scene.isAdminUser() };
    });
  });
  protected readonly picture = computed(() => {
    const { pictures, scene } = this.chats();
    const match = pictures.friendlyMatchImagePreview();
    if (!match?.imageUrl) return undefined;
    const type = getFriendlyMatchTypeLabel(match, scene.texts());
    const label = `${type} · ${getFriendlyMatchDateLabel(match, clock.now(), scene.language(), scene.texts())}`;
    return { address: match.imageUrl, type, label };
  });
}
