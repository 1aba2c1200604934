import { computed, DestroyRef, DOCUMENT, inject, linkedSignal, signal } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { ChatService } from '../../../domain/chat/chat.service';
import { isRemovedChatMessage } from '../../../domain/chat/messages/removed-message.rules';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import { isArchived } from '../channels/channel-labels.rules';
import type { ChatNoticesTopic } from '../chat-notices.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import { getMessageTextForReply } from '../composer/composer.rules';
import type { ComposerTopic } from '../composer/composer.topic';
import type { LayersTopic } from '../layers.topic';
import { copyTextToClipboard } from './clipboard';
import { isOwnMessage } from './message-rows.rules';
import { getMessageReactions } from './reactions.rules';

const copiedShownForMs = 1400;

/** The height of the menu plus the space below it, in pixels. */
const menuRoom = { narrow: 210 + 136, wide: 190 + 96 };

export interface ReactionDetailsEntry {
  readonly id: string;
  readonly emoji: string;
  readonly userId: string;
  readonly senderName: string;
}

export function messageActionsTopic(
  scene: ChatSceneTopic,
  selection: ChannelSelectionTopic,
  layers: LayersTopic,
  composer: ComposerTopic,
  notices: ChatNoticesTopic,
) {
  const chat = inject(ChatService);
  const window = inject(DOCUMENT).defaultView;
  const { activeChannelId } = selection;

  const forConversation = <T>(initial: T) =>
    linkedSignal<string, T>({ source: activeChannelId, computation: () => initial });
  const isOpen = computed(() => {
    const channel = selection.activeChannel();
    return !!channel && !isArchived(channel);
  });
  /** An archived chat keeps its messages, so the question closes when the chat is archived. */
  const pendingDeleteMessage = linkedSignal<string, ChatMessage | null>({
    source: () => `${activeChannelId()} ${isOpen()}`,
    computation: () => null,
  });
  const pendingReportMessage = forConversation<ChatMessage | null>(null);
  const reactionDetailsDialog = forConversation<readonly ReactionDetailsEntry[] | null>(null);
  const deletion = oneAtATime(notices.showError, activeChannelId);
  const report = oneAtATime(notices.showError, activeChannelId);
  const copiedMessageId = signal('');
  let timer: ReturnType<typeof setTimeout> | undefined;
  inject(DestroyRef).onDestroy(() => clearTimeout(timer));

  const isMessageOwnedByCurrentUser = ({ senderUserId }: ChatMessage): boolean =>
    scene.userId() !== '' && senderUserId === scene.userId();

  const canOpenMessageActions = (message: ChatMessage): boolean => isOpen() && !isRemovedChatMessage(message);
  const canReplyToMessage = (message: ChatMessage): boolean =>
    message.kind !== 'system' && composer.canWriteActiveChannel() && canOpenMessageActions(message);
  const canDeleteMessage = (message: ChatMessage): boolean =>
    message.kind !== 'system' &&
    (isMessageOwnedByCurrentUser(message) || scene.chatRights().moderates) &&
    canOpenMessageActions(message);
  const canReportMessage = (message: ChatMessage): boolean =>
    scene.userId() !== '' &&
    message.kind !== 'system' &&
    !report.busy() &&
    !isMessageOwnedByCurrentUser(message) &&
    !isRemovedChatMessage(message);

  function toggleMessageActions(message: ChatMessage, button: Element): void {
    if (!canOpenMessageActions(message)) return layers.close();
    const isNarrow = window?.matchMedia('(max-width: 820px)').matches;
    const below = (window?.innerHeight ?? Infinity) - button.getBoundingClientRect().bottom;
    layers.toggleMessageMenu(message.id, below < (isNarrow ? menuRoom.narrow : menuRoom.wide));
  }

  function reactToMessage(message: ChatMessage): void {
    if (!canReplyToMessage(message)) return;
    composer.clearSelectedReplyMessage();
    layers.open({ kind: 'emoji', target: message });
  }

  function replyToMessage(message: ChatMessage): void {
    if (!canReplyToMessage(message)) return;
    layers.close();
    composer.replyTo(message);
  }

  async function copyMessageText(message: ChatMessage): Promise<void> {
    if (!canOpenMessageActions(message)) return layers.close();
    if (message.text.trim() === '') return;
    try {
      await copyTextToClipboard(message.text);
    } catch {
      copiedMessageId.set('');
      return;
    }
    layers.close();
    copiedMessageId.set(message.id);
    clearTimeout(timer);
    timer = setTimeout(() => copiedMessageId.set(''), copiedShownForMs);
  }

  function openMessageReactionDetails(message: ChatMessage): void {
    const entries = getMessageReactions(message)
      .sort((a, b) => (a.createdAt < b.createdAt ? -1 : Number(a.createdAt > b.createdAt)))
      .map(({ userId, emoji, senderName }, index) => ({
        id: `${userId}-${index}`,
        userId,
        emoji,
        senderName: senderName || scene.getCurrentUserDisplayName(),
      }));
    if (entries.length === 0) return;
    layers.close();
    reactionDetailsDialog.set(entries);
  }

  function openDeleteMessageDialog(message: ChatMessage): void {
    if (!canDeleteMessage(message) || deletion.busy()) return;
    notices.clear();
    layers.close();
    pendingDeleteMessage.set(message);
  }

  function openReportMessageDialog(message: ChatMessage): void {
    if (!canReportMessage(message)) return;
    notices.clear();
    layers.close();
    pendingReportMessage.set(message);
  }

  const actor = () => ({ userId: scene.userId(), name: scene.getCurrentUserDisplayName() });

  async function confirmDeleteMessage(): Promise<void> {
    const message = pendingDeleteMessage();
    if (!message || !canDeleteMessage(message)) return;
    const remove = () => chat.deleteChannelMessage(message.id, actor());
    if (!(await deletion.run(remove, scene.texts().deleteFailed, message.id))) return;
    if (composer.selectedReplyMessage()?.id === message.id) composer.clearSelectedReplyMessage();
    pendingDeleteMessage.set(null);
  }

  async function confirmReportMessage(): Promise<void> {
    const message = pendingReportMessage();
    if (!message || !canReportMessage(message)) return;
    const send = () => chat.reportChannelMessage(message.id, actor());
    if (!(await report.run(send, scene.texts().reportFailed, message.id))) return;
    pendingReportMessage.set(null);
    notices.succeed(scene.texts().reported);
  }

  return {
    isOwnMessage: (message: ChatMessage): boolean =>
      isOwnMessage(message, { id: scene.userId(), name: scene.currentUser()?.name ?? '' }),
    canOpenMessageActions,
    canReplyToMessage,
    canReactToMessage: canReplyToMessage,
    canDeleteMessage,
    canReportMessage,
    toggleMessageActions,
    reactToMessage,
    replyToMessage,
    copyMessageText,
    copiedMessageId: copiedMessageId.asReadonly(),

    reactionDetailsDialog: reactionDetailsDialog.asReadonly(),
    openMessageReactionDetails,
    closeReactionDetailsDialog: (): void => reactionDetailsDialog.set(null),

    deletingMessageId: deletion.busyWith,
    messageDeleteDialog: computed(() => {
      const message = pendingDeleteMessage();
      const texts = scene.texts();
      return message && { body: isMessageOwnedByCurrentUser(message) ? texts.deleteOwnBody : texts.deleteOtherBody };
    }),
    openDeleteMessageDialog,
    closeDeleteMessageDialog(): void {
      if (!deletion.busy()) pendingDeleteMessage.set(null);
    },
    confirmDeleteMessage,

    reportingMessageId: report.busyWith,
    messageReportDialog: computed(() => {
      const message = pendingReportMessage();
      return message && { messagePreview: getMessageTextForReply(message, scene.language()) };
    }),
    openReportMessageDialog,
    closeReportMessageDialog(): void {
      if (!report.busy()) pendingReportMessage.set(null);
    },
    confirmReportMessage,
  };
}
