import { computed, DestroyRef, effect, inject, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { Capacitor } from '@capacitor/core';

import { isElementVisible } from '../../core/tools/visible-element';
import type { FriendlyMatchCreationTopic } from '../../shared/friendly-match/friendly-match-creation.topic';
import type { ChatViewTopic } from './chat-view.topic';
import type { ComposerTopic } from './composer/composer.topic';
import type { ConversationTopic } from './conversation/conversation.topic';
import type { PicturesTopic } from './pictures/pictures.topic';

/** A dialog, menu or view that "back" closes. */
export interface BackStep {
  readonly isOpen: () => boolean;
  readonly close: () => void;
}

interface Parts {
  /** The page's dialogs and menus, from the topmost one. A dialog that is saving stays open. */
  readonly dialogs: readonly BackStep[];
  readonly creation: FriendlyMatchCreationTopic;
  readonly view: ChatViewTopic;
  readonly conversation: ConversationTopic;
  readonly composer: ComposerTopic;
  readonly pictures: PicturesTopic;
  readonly closeMobileConversation: () => void;
}

const modalDialogs = 'dialog:modal';

/** Each press of "back" closes one layer: first the topmost dialog or menu, last the conversation. */
export function backTopic({
  dialogs,
  creation,
  view,
  conversation,
  composer,
  pictures,
  closeMobileConversation,
}: Parts) {
  const router = inject(Router);
  const isChatRouteActive = (): boolean => router.url.includes('/chat');

  const steps: readonly BackStep[] = [
    { isOpen: creation.friendlyMatchModalOpen, close: creation.consumeFriendlyMatchBack },
    ...dialogs,
    { isOpen: () => pictures.friendlyMatchImagePreview() !== null, close: pictures.closeFriendlyMatchImagePreview },
    { isOpen: () => pictures.selectedImageAttachment() !== null, close: pictures.closeImageAttachmentPreview },
    { isOpen: conversation.messageSearchOpen, close: conversation.closeMessageSearch },
    { isOpen: composer.mentions.mentionPickerOpen, close: composer.mentions.closeMentionPicker },
    { isOpen: () => composer.selectedReplyMessage() !== undefined, close: composer.clearSelectedReplyMessage },
    // On a wide screen, the conversation stays open beside the list.
    { isOpen: view.isConversationAlone, close: closeMobileConversation },
  ];
  const canGoBack = computed(() => steps.some(({ isOpen }) => isOpen()));

  /** Whether a dialog of another component is open. Such a dialog handles "back" itself. */
  const isForeignLayerOpen = (): boolean =>
    !dialogs.some(({ isOpen }) => isOpen()) && [...document.querySelectorAll(modalDialogs)].some(isElementVisible);

  /** Closes the topmost layer. Returns false if "back" still has to be handled elsewhere. */
  function handleChatBackNavigation(): boolean {
    if (!isChatRouteActive()) return false;
    // One press of the device's button can cause several events. Only the first one may close something.
    if (!creation.friendlyMatchModalOpen() && creation.shouldConsumeFriendlyMatchBack()) return true;
    if (isForeignLayerOpen()) return false;
    const step = steps.find(({ isOpen }) => isOpen());
    step?.close();
    return step !== undefined;
  }

  if (!Capacitor.isNativePlatform()) followBrowserBack();

  /** While something is open, an additional history entry lets "back" close it instead of leaving the page. */
  function followBrowserBack(): void {
    const isGuard = () => (history.state as { chatLayer?: unknown } | null)?.chatLayer === true;
    let isOwnStep = false;
    const guard = () => history.pushState({ ...(history.state as object | null), chatLayer: true }, '');

    const onPopState = (): void => {
      if (isOwnStep) isOwnStep = false;
      else if (view.chatPageActive() && !isGuard() && handleChatBackNavigation() && canGoBack()) guard();
    };
    window.addEventListener('popstate', onPopState);
    inject(DestroyRef).onDestroy(() => window.removeEventListener('popstate', onPopState));

    effect(() => {
      // A step back would cancel a navigation that has begun, such as to another club when this one is closed.
      if (!view.chatPageActive() || router.currentNavigation()) return;
      const isNeeded = canGoBack();
      untracked(() => {
        if (isNeeded === isGuard() || !isChatRouteActive()) return;
        if (isNeeded) return guard();
        isOwnStep = true;
        history.back();
      });
    });
  }

  return { handleChatBackNavigation };
}
