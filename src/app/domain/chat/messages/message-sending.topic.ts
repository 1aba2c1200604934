import { inject, signal, untracked } from '@angular/core';
import { chatRefusals } from '../../../core/data/chat/chat-refusals.texts';
import { Refusal } from '../../../core/connection/refusal';

import { codeOf, CodedError, isAccessRefused } from '../../../core/connection/failure.rules';
import { failureText } from '../../../core/connection/failure-text';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type {
  ChatAttachment,
  ChatMessage,
  ChatMessageMention,
  ChatMessageReply,
} from '../../../core/data/chat/chat-message.record';
import type { SentChatMessage } from '../../../core/data/chat/chat-message.writes';
import type { ChannelNews } from '../../../core/data/matches/match-change.writes';
import type { ChatSystemMessageKind } from '../../../core/data/chat/chat-message-kind';
import type { ToldStep } from '../../../core/data/chat/told-step.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { injectDataService } from '../../../core/data/lazy-data-service';
import { injectFileStorage } from '../../../core/files/lazy-file-storage';
import { withPatience } from '../../../core/connection/patience';
import { isSentAgain, untilFree, untilLoaded } from '../../../core/connection/retries';
import { orPause } from '../../../core/session/pause';
import { clock } from '../../../core/tools/clock';
import { pause } from '../../../core/tools/time';
import { uniqueId } from '../../../core/tools/unique-id';
import type { ChannelPreparationTopic } from '../channels/channel-preparation.topic';
import { getMessageLeagueIdForChannel, normalizeSharedLeagueIds } from '../channels/channel.rules';
import type { ChatChannelsTopic } from '../channels/chat-channels.topic';
import type { ChatSessionTopic } from '../chat-session.topic';
import type { ChatStatusTopic } from '../chat-status.topic';
import type { ConversationsTopic } from './conversations.topic';
import { normalizeMessageMentions } from './mentions.rules';
import type { SentFile, SentMessage, UnsentMessagesTopic } from './unsent-messages.topic';

interface ChatSendOptions {
  /** An id that a retry also has. Without it, each call stores another message. */
  readonly id?: string;
  readonly leagueId?: string;
  readonly kind?: 'user' | 'system';
  readonly systemKind?: ChatSystemMessageKind;
  readonly step?: ToldStep;
  /** A file that is already uploaded, or the details of `file`. It is deleted if the message can't be sent. */
  readonly attachment?: ChatAttachment;
  readonly file?: SentFile;
  readonly replyTo?: ChatMessageReply;
  readonly mentions?: readonly ChatMessageMention[];
  readonly mentionAll?: boolean;
  readonly divisionId?: string;
  readonly matchId?: string;
  readonly matchPublicationKind?: 'upcoming' | 'result';
  /** Called at once when the message is in the outbox. On a full device, a restart loses it. */
  readonly onKept?: (isOnDevice: boolean) => void;
}

export interface ToldOnce extends Pick<ChannelNews, 'isFirst' | 'archivedByUserId'> {
  readonly id: string;
  readonly text: string;
  readonly kind: ChatSystemMessageKind;
  readonly step?: ToldStep;
}

const systemName = 'Sistema';

/** How long a text waits for the upload of a file that was sent before it. */
const patienceMs = 4000;
const pollMs = 100;

/** How long an uploaded file is certainly stored without a message. The server deletes it after a day. */
const storedMs = 12 * 3_600_000;

/** Sends messages. The outbox has those of the user until they are stored. */
export function messageSendingTopic(
  session: ChatSessionTopic,
  status: ChatStatusTopic,
  channels: ChatChannelsTopic,
  conversations: ConversationsTopic,
  preparation: ChannelPreparationTopic,
  unsent: UnsentMessagesTopic,
) {
  const data = injectDataService();
  const reader = inject(FirebaseReadService);
  const files = injectFileStorage();
  /** Channels in which a reply was sent without its quote, until the sender is notified. */
  const withoutQuote = signal<readonly string[]>([]);
  /** Uploaded files by id, because it can take several attempts to store a message. */
  const uploads = new Map<string, ChatAttachment>();
  /** Messages that no earlier attempt can have stored. */
  const untried = new Set<string>();
  /** Messages with a slow upload. Later texts don't wait for them any more. */
  const overtaken = new Set<string>();

  async function sendChannelMessage(
    channelId: string,
    senderName: string,
    text: string,
    options: ChatSendOptions = {},
  ): Promise<void> {
    try {
      const channel = sendableChannel(channelId);
      const { replyTo } = options;
      const isQuoteGone = !!replyTo && !!conversations.getMessageById(replyTo.messageId)?.deletedAt;
      const sent = isQuoteGone ? { ...options, replyTo: undefined } : options;
      const message = newMessage(channel, senderName, text, sent);
      await postMessage(channel, message, options);
      if (isQuoteGone) reportLostQuote(message);
    } catch (error) {
      // No message refers to it.
      await deleteFile(options.attachment);
      throw error;
    }
  }

  function sendableChannel(channelId: string): ChatChannel {
    const channel = channels.getChannelById(channelId);
    if (!channel) throw new Refusal(chatRefusals, 'channelMissing');
    if (channel.status === 'archived') throw new Refusal(chatRefusals, 'archived');
    return channel;
  }

  function newMessage(channel: ChatChannel, senderName: string, text: string, options: ChatSendOptions): ChatMessage {
    const { kind = 'user', systemKind, step, attachment, replyTo, matchPublicationKind } = options;
    const leagueId = getMessageLeagueIdForChannel(channel, options.leagueId);
    const channelLeagueIds = normalizeSharedLeagueIds(channel.leagueId, channel.sharedLeagueIds);
    const addressed = kind === 'user' ? addressees(channel.id, channelLeagueIds, options) : {};
    const now = clock.now();
    return {
      id: options.id ?? `${leagueId}-${channel.type}-${uniqueId()}`,
      leagueId,
      schemaVersion: 2,
      countsTowardUnread: true,
      notificationEvent: kind === 'system' && !!systemKind,
      channelLeagueIds,
      ...addressed,
      channel: channel.type,
      channelId: channel.id,
      divisionId: options.divisionId ?? channel.divisionId,
      matchId: options.matchId ?? channel.matchId,
      matchPublicationKind,
      senderName,
      senderUserId: session.userId() || undefined,
      toldByName: (senderName === systemName && session.currentUser()?.name.trim()) || undefined,
      text,
      sentAt: `Hoje · ${now.toLocaleTimeString('pt-PT', { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' })}`,
      createdAt: now.toISOString(),
      kind,
      systemKind,
      step,
      attachment,
      replyTo,
      read: true,
    };
  }

  function addressees(
    channelId: string,
    channelLeagueIds: readonly string[],
    options: ChatSendOptions,
  ): Pick<ChatMessage, 'mentions' | 'mentionAll'> {
    const mentions = normalizeMessageMentions(options.mentions ?? [], session.userId(), channelLeagueIds);
    if (!options.mentionAll) return mentions.length > 0 ? { mentions } : {};
    if (mentions.length > 0) throw new Refusal(chatRefusals, 'mentionsMixed');
    if (!channels.getChannelMembership(channelId)?.canManage) {
      throw new Refusal(chatRefusals, 'mentionAllForAdmins');
    }
    return { mentionAll: true };
  }

  async function postMessage(
    channel: ChatChannel,
    message: ChatMessage,
    { id, file, onKept }: ChatSendOptions,
  ): Promise<void> {
    const sent = { message, channel, file };
    if (!id) untried.add(message.id);
    try {
      if (message.kind === 'user') {
        const entry = unsent.add(message.id, sent);
        onKept?.(!entry.isLoose);
        await unsent.deliver(entry, storeMessage);
      } else await conversations.showWhile(message, () => untilFree(() => withPatience(storeMessage(sent))));
      status.clearSaveError(message.leagueId);
    } catch (error) {
      const reason = failureText(error);
      status.setSaveError(message.leagueId, new Refusal(chatRefusals, 'messageNotSaved', reason));
      throw new Error(reason, { cause: error });
    }
  }

  async function storeMessage(sent: SentMessage, isWithdrawn = () => false): Promise<SentChatMessage> {
    const { createChatMessageV2 } = await untilLoaded(data);
    const message = sent.file ? await withUpload(sent, sent.file, isWithdrawn) : sent.message;
    await untilTurn(sent, isWithdrawn);
    try {
      const stored = await createChatMessageV2(message, sent.channel, !untried.delete(message.id), isWithdrawn);
      if (message.replyTo && !stored.message.replyTo) reportLostQuote(message);
      return stored;
    } catch (error) {
      const isRefused = !isSentAgain(error) && !isWithdrawn();
      if (isRefused && uploads.delete(sent.file?.id ?? '')) await deleteFile(message.attachment);
      throw await explained(error, 'text', message.channelId);
    }
  }

  /** Replaces a refusal by its reason, if the channel has ended or the server has paused the user. */
  async function explained(error: unknown, sent: 'text' | 'file', channelId: string): Promise<unknown> {
    const end = isAccessRefused(error) ? await endOf(channelId) : undefined;
    return end ? new Refusal(chatRefusals, end) : orPause(error, sent, session.userId(), reader);
  }

  /** Keeps the order in which the messages of a channel were sent, unless a text would wait for a slow upload. */
  async function untilTurn({ message, file }: SentMessage, isWithdrawn: () => boolean): Promise<void> {
    const before = () => untracked(() => unsent.sentBefore(message)).filter(({ id }) => !overtaken.has(id));
    for (let waited = 0; before().length > 0 && !isWithdrawn(); waited += pollMs) {
      if (!file && waited >= patienceMs) {
        // Without a connection, the upload is not slow.
        if (!navigator.onLine) throw new CodedError('unavailable');
        for (const { id } of before()) overtaken.add(id);
      }
      await pause(pollMs);
    }
  }

  /** Uploads the file of a message. After a restart, the upload of the same file is found and not repeated. */
  async function withUpload(
    { message }: SentMessage,
    { id, settings }: SentFile,
    isWithdrawn: () => boolean,
  ): Promise<ChatMessage> {
    const { leagueId, channelId, senderUserId: uploadedByUserId, attachment: chosen } = message;
    const file = await unsent.files.read(id);
    if (!file) throw new Refusal(chatRefusals, 'fileLost', chosen?.name ?? '');
    const details = { id, leagueId, channelId, file, settings, attachmentType: chosen?.type, uploadedByUserId };
    try {
      const upload = async () => (await files()).uploadChatAttachment({ ...details, isWithdrawn });
      const earlier = uploads.get(id);
      const isStored = Date.parse(earlier?.uploadedAt ?? '') + storedMs > clock.now().getTime();
      const attachment = earlier && isStored ? earlier : await untilLoaded(upload);
      // This upload can have found an earlier file, also of the last run, which the server deletes a day after its own
      // upload. No file is older than its message.
      uploads.set(id, { ...attachment, uploadedAt: message.createdAt });
      return { ...message, attachment };
    } catch (error) {
      // The outbox would upload it again and again.
      throw codeOf(error) === 'storage/quota-exceeded'
        ? new CodedError('no-room-for-files')
        : await explained(error, 'file', channelId);
    }
  }

  /** How a channel has ended, if it has. */
  async function endOf(channelId: string): Promise<'channelNotStored' | 'archived' | undefined> {
    const channel = await reader.getChatChannelById(channelId).catch(() => null);
    if (channel === undefined) return 'channelNotStored';
    return channel?.status === 'archived' ? 'archived' : undefined;
  }

  async function deleteFile({ storagePath }: Partial<ChatAttachment> = {}): Promise<void> {
    if (storagePath) await (await files()).deleteChatAttachment(storagePath).catch(() => undefined);
  }

  function reportLostQuote({ channelId, senderUserId }: ChatMessage): void {
    if (senderUserId === session.userId()) withoutQuote.update((others) => [...others, channelId]);
  }

  /** A system message with a given id, for operations that store it together with the change that it reports. */
  function newsFor(channel: ChatChannel, { id, text, kind: systemKind, step, ...options }: ToldOnce): ChannelNews {
    const message = newMessage(channel, systemName, text, { kind: 'system', systemKind, step });
    return { ...options, channel, message: { ...message, id } };
  }

  /**
   * Sends a system message only once, even if several devices report the same event: `id` is derived from the event. Does
   * nothing if the channel is archived or missing.
   */
  async function tellOnce(channel: ChatChannel, message: ToldOnce): Promise<void> {
    const news = newsFor(channel, message);
    const { tellOnce: tell } = await data();
    await untilFree(() => tell(news));
  }

  const sendSystemMessage = (
    channelId: string,
    text: string,
    systemKind: ChatSystemMessageKind = 'announcement',
    step?: ToldStep,
    id?: string,
  ): Promise<void> => sendChannelMessage(channelId, systemName, text, { id, kind: 'system', systemKind, step });

  /** Posts in the league's general channel. No page calls this. */
  async function sendMessage(
    leagueId: string,
    _channelKind: 'global',
    senderName: string,
    text: string,
    attachment?: ChatAttachment,
  ): Promise<void> {
    const channel = channels.getPreferredGlobalChannelForLeague(leagueId) ?? preparation.ensureLeagueChannel(leagueId);
    await sendChannelMessage(channel.id, senderName, text, { leagueId, attachment });
  }

  return {
    sendChannelMessage,
    sendSystemMessage,
    sendMessage,
    newsFor,
    tellOnce,
    storeMessage,
    hasLostQuote: (channelId: string): boolean => withoutQuote().includes(channelId),
    forgetLostQuote: (channelId: string): void =>
      withoutQuote.update((channelIds) => channelIds.filter((id) => id !== channelId)),
  };
}
