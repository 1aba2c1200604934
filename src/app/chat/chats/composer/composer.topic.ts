import { computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import type { ChatAttachmentType, ChatMessage } from '../../../core/data/chat/chat-message.record';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { defaultLeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';
import { injectFileStorage } from '../../../core/files/lazy-file-storage';
import { ChatService } from '../../../domain/chat/chat.service';
import { filterMentionsPresentInText, hasMentionAll } from '../../../domain/chat/messages/mentions.rules';
import { defaultEmojiOptions } from '../../../domain/chat/messages/quick-emojis';
import type { UnsentMessage } from '../../../domain/chat/messages/unsent-messages.topic';
import { refusedMessageQuestion } from '../../../shared/refused-message';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatNoticesTopic } from '../chat-notices.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import type { ChatViewTopic } from '../chat-view.topic';
import type { LayersTopic } from '../layers.topic';
import { isBeingSent } from '../messages/message-rows.rules';
import {
  applyEmojiShortcuts,
  buildAttachmentRejectedDialog,
  buildAttachmentUploadFailedDialog,
  buildChatMessageReply,
  withEmoji,
  type ChatAttachmentDialog,
} from './composer.rules';
import { rejoined, type Draft } from './draft.rules';
import { draftsTopic, forgetPreview } from './drafts.topic';
import { mentionPickerTopic } from './mention-picker.topic';

/** A message that is being sent, but not from the outbox: it has a file, or the device is full. */
interface Sending {
  readonly step: 'uploading' | 'sending';
  readonly sent: Draft;
}

/** After this time, the next text can be sent, even if the previous one is not stored yet. */
const patienceMs = 4000;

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
  const files = injectFileStorage();
  const askAboutRefused = refusedMessageQuestion();
  const { activeChannel, activeChannelId } = selection;

  const drafts = draftsTopic(activeChannelId);
  const { draft } = drafts;
  const sending = linkedSignal<string, ReadonlyMap<string, Sending>>({
    source: () => scene.userId(),
    computation: () => new Map(),
  });
  const activeSending = computed(() => sending().get(activeChannelId()));
  /** The id of the last text, for a moment. The next one can be written, but not sent until this one is stored. */
  const lastText = signal('');
  const composerBusy = computed(
    () =>
      activeSending() !== undefined ||
      chat.getConversation(activeChannelId()).some((message) => message.id === lastText() && isBeingSent(message)),
  );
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
    () => !!activeChannelId() && !composerBusy() && (draft().text.trim() !== '' || draft().attachment !== undefined),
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
    const url = attachment.type === 'image' ? URL.createObjectURL(file) : undefined;
    drafts.change({ attachment: { shown: { ...attachment, url, thumbnailUrl: url }, file } });
  }

  const setSending = (channelId: string, next: Sending | undefined): void =>
    sending.update((running) => {
      const others = new Map(running);
      if (next) others.set(channelId, next);
      else others.delete(channelId);
      return others;
    });

  /** Returns a default text for a document without one, because the list of channels shows the text. */
  function textOf({ text, attachment }: Draft): string {
    const said = applyEmojiShortcuts(text).trim();
    return said || (attachment?.shown.type === 'document' ? scene.uiText().defaultDocumentMessage : '');
  }

  async function post(channel: ChatChannel, sent: Draft, onKept: (messageId: string) => void): Promise<void> {
    const leagueId = scene.leagueId() || channel.leagueId;
    const chosen = sent.attachment;
    const sentBy = scene.userId();
    const attachment = chosen && (await upload(channel.id, leagueId, chosen.file, chosen.shown.type));
    // Another user may have signed in during the upload.
    if (scene.userId() !== sentBy) return;
    setSending(channel.id, { step: 'sending', sent });
    await chat.sendChannelMessage(channel.id, scene.getCurrentUserDisplayName(), textOf(sent), {
      leagueId,
      attachment,
      replyTo: sent.reply && buildChatMessageReply(sent.reply, scene.language()),
      mentions: sent.mentions,
      mentionAll: sent.mentionAll,
      onKept,
    });
  }

  async function upload(channelId: string, leagueId: string, file: File, attachmentType: ChatAttachmentType) {
    const storage = await files();
    return storage.uploadChatAttachment({
      leagueId,
      channelId,
      file,
      attachmentType,
      settings: settings(),
      uploadedByUserId: scene.userId() || undefined,
    });
  }

  async function sendMessage(): Promise<void> {
    const channel = activeChannel();
    if (!channel || !canSendMessage()) return;
    const sentBy = scene.userId();
    const sent = drafts.take(channel.id);
    const release = (): void => {
      if (sending().get(channel.id)?.sent === sent) setSending(channel.id, undefined);
    };
    layers.close();
    notices.clear();
    setSending(channel.id, { step: sent.attachment ? 'uploading' : 'sending', sent });
    let isInOutbox = false;
    const onKept = (messageId: string): void => {
      drafts.release(channel.id, sent);
      if (sent.attachment) return;
      isInOutbox = true;
      release();
      lastText.set(messageId);
      const forget = () => lastText.update((last) => (last === messageId ? '' : last));
      setTimeout(forget, navigator.onLine ? patienceMs : 0);
    };
    try {
      await post(channel, sent, onKept);
      drafts.release(channel.id, sent);
      forgetPreview(sent);
    } catch (error) {
      // The outbox keeps a refused text until `takeBack`.
      if (isInOutbox || scene.userId() !== sentBy) return;
      drafts.restore(channel.id, sent);
      showFailure(channel, sent, error);
    } finally {
      release();
    }
  }

  function showFailure({ id, leagueId }: ChatChannel, { text, attachment }: Draft, error: unknown): void {
    const texts = scene.texts();
    if (id !== activeChannelId() || !view.isConversationVisible()) {
      const unsent = { leagueId, channelId: id, text: text || attachment?.shown.name || '' };
      void askAboutRefused(unsent, failureText(error, texts.uploadFailed));
    } else if (attachment) attachmentRejectedDialog.set(buildAttachmentUploadFailedDialog(error, settings(), texts));
    else notices.say(failureText(error, texts.uploadFailed));
  }

  const draftOf = ({ id, message }: UnsentMessage): Draft => {
    const { text, mentions = [], mentionAll = false, channelId, replyTo } = message;
    const reply = chat.getMessagesForChannelId(channelId).find((other) => other.id === replyTo?.messageId);
    return { text, mentions, mentionAll, reply, refused: [id] };
  };

  function takeBack(refused: readonly UnsentMessage[]): void {
    const lost = refused.filter(({ id }) => !draft().refused?.includes(id)).map(draftOf);
    drafts.change([...lost, draft()].reduce(rejoined));
    for (const { id } of refused) chat.unsent.forget(id);
    // A full device has no room for the draft until now.
    drafts.change({});
    notices.say(refused[0]?.refusal ?? '');
  }

  effect(() => {
    const refused = view.isConversationVisible() ? chat.unsent.refusedIn(activeChannelId()) : [];
    if (refused.length > 0) untracked(() => takeBack(refused));
  });

  effect(() => {
    const { lostFile } = draft();
    if (!lostFile || !view.isConversationVisible()) return;
    untracked(() => {
      drafts.change({ lostFile: undefined });
      notices.say(scene.texts().fileLost(lostFile));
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
    composerBusy,
    composerText: computed(() => draft().text),
    selectedReplyMessage: computed(() => draft().reply),
    draftAttachment: computed(() => (activeSending()?.sent.attachment ?? draft().attachment)?.shown),
    mentions,
    canWriteActiveChannel,
    canSendMessage,
    settings,
    quickEmojiOptions: computed(() => [...new Set([...defaultEmojiOptions, ...settings().customEmojis])]),
    sendShortcutHint: computed(() => {
      const texts = scene.texts();
      if (activeSending()?.step === 'uploading') return texts.uploading;
      return composerBusy() ? texts.sending : texts.sendHint;
    }),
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
    /** Whether the draft of any conversation has a file, or a file is being sent. */
    hasUnsentFile: computed(
      () => drafts.holdsFile() || [...sending().values()].some(({ sent }) => sent.attachment !== undefined),
    ),
    unsentTextOf: (channelId: string): string => drafts.of(channelId).text.trim(),
    replyTo: (message: ChatMessage): void => drafts.change({ reply: message }),
    clearSelectedReplyMessage: (): void => drafts.change({ reply: undefined }),
    clearDraftAttachment: (): void => drafts.change({ attachment: undefined }),
    onChatAttachmentSelected,
    sendMessage,
  };
}
