import { computed, effect, inject, linkedSignal, untracked } from '@angular/core';

import { CodedError } from '../../../core/connection/failure.rules';
import { failureText } from '../../../core/connection/failure-text';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { defaultLeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';
import { chatRefusals } from '../../../core/data/chat/chat-refusals.texts';
import { ChatService } from '../../../domain/chat/chat.service';
import { filterMentionsPresentInText, hasMentionAll } from '../../../domain/chat/messages/mentions.rules';
import { defaultEmojiOptions } from '../../../domain/chat/messages/quick-emojis';
import type { UnsentMessage } from '../../../domain/chat/messages/unsent-messages.topic';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatNoticesTopic } from '../chat-notices.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import type { ChatViewTopic } from '../chat-view.topic';
import type { LayersTopic } from '../layers.topic';
import {
  applyEmojiShortcuts,
  buildAttachmentRejectedDialog,
  buildAttachmentUploadFailedDialog,
  buildChatMessageReply,
  withEmoji,
  type ChatAttachmentDialog,
} from './composer.rules';
import { attached, rejoined, type Draft } from './draft.rules';
import { draftsTopic } from './drafts.topic';
import { mentionPickerTopic } from './mention-picker.topic';

export type ComposerTopic = ReturnType<typeof composerTopic>;

/** Writes and sends messages. Each conversation has its own draft. */
export function composerTopic(
  scene: ChatSceneTopic,
  view: ChatViewTopic,
  selection: ChannelSelectionTopic,
  layers: LayersTopic,
  notices: ChatNoticesTopic,
) {
  const chat = inject(ChatService);
  const { activeChannel, activeChannelId } = selection;

  const drafts = draftsTopic(activeChannelId);
  const { draft } = drafts;
  const mentions = mentionPickerTopic(scene, selection, layers, drafts);
  const attachmentRejectedDialog = linkedSignal<string, ChatAttachmentDialog | null>({
    source: activeChannelId,
    computation: () => null,
  });

  const settings = computed(() => scene.selectedLeague()?.chatSettings ?? defaultLeagueChatSettings);
  const canWriteActiveChannel = computed(() => {
    const channel = activeChannel();
    return !!channel && chat.canUserSendToChannel(channel);
  });
  const canSendMessage = computed(
    () => !!activeChannelId() && (draft().text.trim() !== '' || draft().attachment !== undefined),
  );

  function write(text: string): void {
    const mentions = filterMentionsPresentInText(text, draft().mentions);
    drafts.change({ text, mentions, mentionAll: hasMentionAll(text, mentions) });
  }

  function onChatAttachmentSelected(file: File | undefined): void {
    if (!file) return;
    layers.close();
    const { attachment, ...refused } = chat.validateAttachmentFile(file, settings());
    if (!attachment) {
      drafts.change({ attachment: undefined });
      attachmentRejectedDialog.set(buildAttachmentRejectedDialog(refused, settings(), scene.texts()));
      return;
    }
    drafts.change({ attachment: attached(attachment, file) });
  }

  /** Returns a default text for a document without one, because the list of channels shows the text. */
  function textOf({ text, attachment }: Draft): string {
    const said = applyEmojiShortcuts(text).trim();
    return said || (attachment?.shown.type === 'document' ? scene.uiText().defaultDocumentMessage : '');
  }

  async function sendMessage(): Promise<void> {
    const channel = activeChannel();
    if (!channel || !canSendMessage()) return;
    const { attachment, reply, mentions, mentionAll } = draft();
    const text = textOf(draft());
    let isInOutbox = false;
    const onKept = (isOnDevice: boolean): void => {
      isInOutbox = true;
      drafts.clear(channel.id);
      if (isOnDevice) drafts.store(channel.id);
    };
    layers.close();
    notices.clear();
    try {
      await chat.sendChannelMessage(channel.id, scene.getCurrentUserDisplayName(), text, {
        leagueId: scene.leagueId() || channel.leagueId,
        ...(attachment && { attachment: attachment.details, file: attachment.file, settings: settings() }),
        replyTo: reply && buildChatMessageReply(reply, scene.language()),
        mentions,
        mentionAll,
        onKept,
      });
      drafts.store(channel.id);
    } catch (error) {
      // The outbox keeps a refused message until `takeBack`.
      if (!isInOutbox) notices.say(failureText(error));
    }
  }

  const draftOf = ({ id, message }: UnsentMessage): Draft => {
    const { text, mentions = [], mentionAll = false, channelId, replyTo, attachment } = message;
    const reply = chat.getMessagesForChannelId(channelId).find((other) => other.id === replyTo?.messageId);
    const file = chat.unsent.files.of(id)?.file;
    return {
      ...{ text, mentions, mentionAll, reply, refused: [id] },
      attachment: attachment && file && attached(attachment, file),
    };
  };

  function takeBack(refused: readonly UnsentMessage[]): void {
    const lost = refused.filter(({ id }) => !draft().refused?.includes(id)).map(draftOf);
    drafts.change([...lost, draft()].reduce(rejoined));
    for (const { id } of refused) chat.unsent.forget(id);
    // A full device has no room for the draft until now.
    drafts.change({});
    const withFile = refused.find(({ message }) => message.attachment);
    if (!withFile || !draft().attachment) return notices.say(refused[0]?.refusal ?? '');
    const failure = new CodedError(withFile.code ?? '');
    attachmentRejectedDialog.set(buildAttachmentUploadFailedDialog(failure, settings(), scene.texts()));
  }

  effect(() => {
    const refused = view.isConversationVisible() ? chat.unsent.refusedIn(activeChannelId()) : [];
    // The field holds one file. The next message with a file comes back once it is sent or removed.
    const files = refused.filter(({ message }) => message.attachment);
    const next = files[draft().attachment ? 0 : 1];
    const fitting = next ? refused.slice(0, refused.indexOf(next)) : refused;
    const later = refused.slice(fitting.length).filter(({ isRead }) => !isRead);
    untracked(() => {
      // The user is already told about the first one.
      later.forEach(chat.unsent.markAsRead);
      if (fitting.length > 0) takeBack(fitting);
    });
  });

  effect(() => {
    const { lostFile } = draft();
    if (!lostFile || !view.isConversationVisible()) return;
    untracked(() => {
      drafts.change({ lostFile: undefined });
      notices.say(chatRefusals[scene.language()].fileLost(lostFile));
    });
  });

  effect(() => {
    const channelId = activeChannelId();
    if (!chat.hasLostQuote(channelId)) return;
    untracked(() => {
      chat.forgetLostQuote(channelId);
      notices.succeed(scene.texts().sentWithoutQuote);
    });
  });

  function react(target: ChatMessage, emoji: string): void {
    layers.close();
    const actor = { userId: scene.userId(), name: scene.getCurrentUserDisplayName() };
    // The chat service undoes a reaction that could not be stored.
    void chat.setMessageReaction(target.id, emoji, actor).catch((error: unknown) => {
      if (target.channelId === activeChannelId()) notices.say(failureText(error));
    });
  }

  return {
    composerText: computed(() => draft().text),
    selectedReplyMessage: computed(() => draft().reply),
    draftAttachment: computed(() => draft().attachment?.shown),
    mentions,
    canWriteActiveChannel,
    canSendMessage,
    settings,
    quickEmojiOptions: computed(() => [...new Set([...defaultEmojiOptions, ...settings().customEmojis])]),
    sendShortcutHint: computed(() => scene.texts().sendHint),
    attachmentRejectedDialog: attachmentRejectedDialog.asReadonly(),
    closeAttachmentRejectedDialog: (): void => attachmentRejectedDialog.set(null),
    /** Stores the typed text in the draft. Returns it with emoji in place of shortcuts. */
    type(typed: string): string {
      const text = applyEmojiShortcuts(typed);
      write(text);
      return text;
    },
    /** Returns false if the emoji became a reaction. */
    appendEmojiToComposer(emoji: string): boolean {
      const target = layers.reactionTargetMessage();
      if (target) react(target, emoji);
      else write(withEmoji(draft().text, emoji));
      return !target;
    },
    /** Whether a restart would lose a file. */
    hasUnsentFile: computed(() => drafts.holdsFile() || chat.unsent.files.areLoose()),
    unsentTextOf: (channelId: string): string => drafts.of(channelId).text.trim(),
    replyTo: (message: ChatMessage): void => drafts.change({ reply: message }),
    clearSelectedReplyMessage: (): void => drafts.change({ reply: undefined }),
    clearDraftAttachment: (): void => drafts.change({ attachment: undefined }),
    onChatAttachmentSelected,
    sendMessage,
  };
}
