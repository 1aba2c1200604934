import { linkedSignal, type Signal } from '@angular/core';

import type { ChatAttachment } from '../../../core/data/chat/chat-message.record';
import type { FriendlyMatch } from '../../../core/data/matches/friendly-match.record';
import { safeAddress } from '../messages/safe-address';

export type PicturesTopic = ReturnType<typeof picturesTopic>;

/** The enlarged image: an attachment, or the image of a friendly match. */
export function picturesTopic(conversation: Signal<string>) {
  const selectedImageAttachment = linkedSignal<string, ChatAttachment | null>({
    source: conversation,
    computation: () => null,
  });
  const friendlyMatchImagePreview = linkedSignal<string, FriendlyMatch | null>({
    source: conversation,
    computation: () => null,
  });

  return {
    selectedImageAttachment: selectedImageAttachment.asReadonly(),
    openImageAttachmentPreview(attachment: ChatAttachment): void {
      if (safeAddress(attachment.url || attachment.thumbnailUrl)) selectedImageAttachment.set(attachment);
    },
    closeImageAttachmentPreview: (): void => selectedImageAttachment.set(null),
    friendlyMatchImagePreview: friendlyMatchImagePreview.asReadonly(),
    openFriendlyMatchImagePreview(match: FriendlyMatch): void {
      if (safeAddress(match.imageUrl?.trim())) friendlyMatchImagePreview.set(match);
    },
    closeFriendlyMatchImagePreview: (): void => friendlyMatchImagePreview.set(null),
  };
}
