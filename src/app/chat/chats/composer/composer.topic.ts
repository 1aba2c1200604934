import { computed, effect, inject, linkedSignal, untracked } from '@angular/core';

import { CodedError } from '../../../core/connection/failure.rules';
import { failureText } from '../../../core/connection/failure-text';
import type { ChatAttachment, ChatMessage } from '../../../core/data/chat/chat-message.record';
import { defaultLeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';
import { chatRefusals } from '../../../core/data/chat/chat-refusals.texts';
import { saveFile } from '../../../core/files/share-file';
import { uniqueId } from '../../../core/tools/unique-id';
import { ChatService } from '../../../domain/chat/chat.service';
import { filterMentionsPresentInText, hasMentionAll } from '../../../domain/chat/messages/mentions.rules';
import { defaultEmojiOptions } from '../../../domain/chat/messages/quick-emojis';
import { rejoined, type ChosenFile, type MessageDraft } from '../../../domain/chat/messages/draft.rules';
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
import { mentionPickerTopic } from './mention-picker.topic';

export interface UnsentFile {
  readonly id: string;
  readonly name: string;
  /** The local address of an image. */
  readonly url?: string;
}
export interface UnsentContent {
  readonly text: string;
  readonly files: readonly UnsentFile[];
}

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

  const { drafts, files } = chat.unsent;
  const draft = computed(() => drafts.of(activeChannelId()));
  const changeDraft = (part: Partial<MessageDraft>): void => drafts.change(activeChannelId(), part);
  const mentions = mentionPickerTopic(scene, selection, layers, draft, changeDraft);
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
    changeDraft({ text, mentions, mentionAll: hasMentionAll(text, mentions) });
  }

  async function onChatAttachmentSelected(file: File | undefined): Promise<void> {
    if (!file) return;
    layers.close();
    const { attachment, refusal } = chat.validateAttachmentFile(file, settings());
    if (!attachment) {
      changeDraft({ attachment: undefined });
      attachmentRejectedDialog.set(buildAttachmentRejectedDialog(refusal, settings(), scene.texts(), scene.language()));
      return;
    }
    const id = uniqueId();
    changeDraft({ attachment: { id, details: attachment } });
    if ((await files.add(id, file)) === 'full') notices.say(scene.texts().fileNotKept(attachment.name));
  }

  /** Returns a default text for a document without one, because the list of channels shows the text. */
  function textOf({ text, attachment }: MessageDraft): string {
    const said = applyEmojiShortcuts(text).trim();
    return said || (attachment?.details.type === 'document' ? scene.uiText().defaultDocumentMessage : '');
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
      if (isOnDevice) drafts.change(channel.id, {});
    };
    layers.close();
    notices.clear();
    try {
      await chat.sendChannelMessage(channel.id, scene.getCurrentUserDisplayName(), text, {
        leagueId: scene.leagueId() || channel.leagueId,
        ...(attachment && { attachment: attachment.details, file: { id: attachment.id, settings: settings() } }),
        replyTo: reply && buildChatMessageReply(reply, scene.language()),
        mentions,
        mentionAll,
        onKept,
      });
      drafts.change(channel.id, {});
    } catch (error) {
      // The outbox keeps a refused message until `takeBack`.
      if (!isInOutbox && channel.id === activeChannelId()) notices.say(failureText(error));
    }
  }

  const draftOf = ({ id, message, file }: UnsentMessage): MessageDraft => {
    const { text, mentions = [], mentionAll = false, channelId, replyTo, attachment } = message;
    const reply = chat.getMessagesForChannelId(channelId).find((other) => other.id === replyTo?.messageId);
    const isThere = attachment && file && !files.isLost(file.id);
    return {
      ...{ text, mentions, mentionAll, reply, refused: [id] },
      attachment: isThere ? { id: file.id, details: attachment } : undefined,
    };
  };

  function takeBack(refused: readonly UnsentMessage[]): void {
    const lost = refused.filter(({ id }) => !draft().refused?.includes(id)).map(draftOf);
    changeDraft([...lost, draft()].reduce(rejoined));
    for (const { id } of refused) chat.unsent.forget(id);
    // A full device has no room for the draft until now.
    changeDraft({});
    const withFile = refused.find(({ message }) => message.attachment);
    // Without a code, the chat itself has refused the message: the file is not the reason.
    if (!withFile?.code || !draft().attachment) return notices.say(refused[0]?.refusal ?? '');
    const failure = new CodedError(withFile.code);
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
    const { attachment } = draft();
    if (!attachment || !files.isLost(attachment.id) || !view.isConversationVisible()) return;
    untracked(() => {
      changeDraft({ attachment: undefined });
      notices.say(chatRefusals[scene.language()].fileLost(attachment.details.name));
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
    /** The chosen file. An image has a local address. */
    draftAttachment: computed((): ChatAttachment | undefined => {
      const { id, details } = draft().attachment ?? {};
      const url = id && details?.type === 'image' ? files.of(id)?.url : undefined;
      return details && { ...details, url, thumbnailUrl: url };
    }),
    mentions,
    canWriteActiveChannel,
    canSendMessage,
    settings,
    quickEmojiOptions: computed(() => [...new Set([...defaultEmojiOptions, ...settings().customEmojis])]),
    sendShortcutHint: computed(() => {
      const { uploading, sending, sendHint } = scene.texts();
      if (chat.unsent.isUploadingIn(activeChannelId())) return uploading;
      return chat.unsent.waitingIn(activeChannelId()).length > 0 ? sending : sendHint;
    }),
    attachmentRejectedDialog: attachmentRejectedDialog.asReadonly(),
    closeAttachmentRejectedDialog: (): void => attachmentRejectedDialog.set(null),
    /** Stores the typed text in the draft. Returns it with emoji in place of shortcuts. */
    type(typed: string): string {
      // ":P" at the end may become ":Pedro".
      const text = typed.replace(/^.*?(?=(:-?[DP])?$)/s, applyEmojiShortcuts);
      write(text);
      return text;
    },
    /** Returns the position behind the emoji in the text, or undefined if it became a reaction. */
    appendEmojiToComposer(emoji: string, at?: number): number | undefined {
      const target = layers.reactionTargetMessage();
      if (target) return void react(target, emoji);
      const { text, cursor } = withEmoji(draft().text, emoji, at);
      write(text);
      return cursor;
    },
    /** Whether a restart would lose a file. */
    hasUnsentFile: files.areLoose,
    /** The draft and the refused messages, for a conversation in which the user can't write any more. */
    unsentIn(channelId: string): UnsentContent | undefined {
      const unsent = [drafts.of(channelId), ...chat.unsent.refusedIn(channelId).map(draftOf)];
      const text = unsent.flatMap((draft) => draft.text.trim() || []).join('\n');
      const chosen = unsent.flatMap(({ attachment }) => attachment ?? []);
      const urlOf = ({ id, details }: ChosenFile) => (details.type === 'image' ? files.of(id)?.url : undefined);
      return text || chosen.length > 0
        ? { text, files: chosen.map((file) => ({ id: file.id, name: file.details.name, url: urlOf(file) })) }
        : undefined;
    },
    async saveUnsent({ id, name }: UnsentFile): Promise<void> {
      const file = await files.read(id);
      if (!file) return notices.say(chatRefusals[scene.language()].fileLost(name));
      await saveFile(file).catch((error: unknown) => notices.say(failureText(error)));
    },
    // A copy, so that the field gets the focus again if the user chooses the same message a second time.
    replyTo: (message: ChatMessage): void => changeDraft({ reply: { ...message } }),
    clearSelectedReplyMessage: (): void => changeDraft({ reply: undefined }),
    clearDraftAttachment: (): void => changeDraft({ attachment: undefined }),
    onChatAttachmentSelected,
    sendMessage,
  };
}
