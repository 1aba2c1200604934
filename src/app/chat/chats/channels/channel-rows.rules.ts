import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ChatSystemMessageKind } from '../../../core/data/chat/chat-message-kind';
import { speakerOf, type ChatMessage } from '../../../core/data/chat/chat-message.record';
import { searchKey } from '../../../core/names/text-keys';
import { shouldUseLoadedMessageForChannelSummary } from '../../../domain/chat/channels/channel-summary.rules';
import { asStep } from '../../../domain/match-workflow/messages/step-identity.rules';
import { workflowTexts } from '../../../domain/match-workflow/messages/workflow.texts';
import { channelTile, type ChannelTile } from '../../../shared/channel-tile.rules';
import { formatShortDate } from '../chat-dates.rules';
import type { ChatTexts } from '../texts/chat.texts';

export const channelListFilters = ['active', 'unread', 'matches'] as const;
export type ChannelListFilter = (typeof channelListFilters)[number];

export interface RowScene {
  readonly titleOf: (channel: ChatChannel) => string;
  readonly texts: ChatTexts;
  readonly now: Date;
  readonly lastMessage: (channelId: string) => ChatMessage | undefined;
  readonly unread: (channelId: string) => number;
}

export interface ChannelRow {
  readonly id: string;
  readonly channel: ChatChannel;
  readonly title: string;
  readonly tile: ChannelTile;
  readonly time: string;
  readonly preview: string;
  readonly unread: number;
}

function formatChannelPreviewWithSender(sender: string, text: string, step?: ChatSystemMessageKind): string {
  const [name, said] = [sender.trim(), text.trim()];
  if (!said || !name) return said;
  return step ? stepPreview(name, said, step) : `${name}: ${said}`;
}

/** A step of a match in one line, which names its player only once and has room for the score. */
function stepPreview(name: string, text: string, step: ChatSystemMessageKind): string {
  const [sign = ''] = text.split(/\s/, 1);
  const result = stepsWithResult.includes(step) && resultLine.exec(text)?.[0];
  // The match page writes "6-4 / 6-3", the chat "6-4 · 6-3".
  if (result) return `${name}: ${sign} ${result.replaceAll(' / ', ' · ')}`;
  const title = text.split(name, 1).join('').trim();
  if (title === sign) return text;
  // After a colon or a slash, the name is in a list of players.
  return `${name}: ${/[:/]$/.test(title) ? text : title}`;
}
const stepsWithResult: readonly ChatSystemMessageKind[] = ['match_result_submitted', 'match_finalized'];
const resultWords = Object.values(workflowTexts).flatMap(({ result, officialResult }) => [
  result(''),
  officialResult(''),
]);
const resultLine = new RegExp(`(${resultWords.join('|')})\\d+-\\d+( [·/] \\d+-\\d+)*`);

/** The last loaded message, unless the channel's summary has a newer one. */
function summaryMessage(channel: ChatChannel, { lastMessage }: RowScene): ChatMessage | undefined {
  const message = lastMessage(channel.id);
  return message && shouldUseLoadedMessageForChannelSummary(channel, message) ? message : undefined;
}

/** The first message of a match's chat repeats the date, which may have changed since. So only its title is shown. */
const withoutDate = (channel: ChatChannel, messageId: string | undefined, text: string): string =>
  (messageId === asStep.begun(channel.id).id && firstTitles.find((title) => text.startsWith(title))) || text;
const firstTitles = Object.values(workflowTexts).map(({ chatCreatedTitle }) => `💬 ${chatCreatedTitle}`);

function getChannelLastMessagePreview(channel: ChatChannel, scene: RowScene): string {
  const { texts } = scene;
  const message = summaryMessage(channel, scene);
  const attached = message?.attachment && (message.attachment.type === 'image' ? texts.image : texts.document);
  const said = message?.text.trim() || attached;
  if (message && said) {
    return formatChannelPreviewWithSender(
      speakerOf(message),
      withoutDate(channel, message.id, said),
      message.systemKind,
    );
  }
  const { lastMessageId, lastMessageSenderName = '', lastMessageText = '', lastMessageSystemKind } = channel;
  const preview = withoutDate(channel, lastMessageId, lastMessageText);
  return formatChannelPreviewWithSender(lastMessageSenderName, preview, lastMessageSystemKind) || texts.noMessagesYet;
}

function getChannelLastMessageTime(channel: ChatChannel, scene: RowScene): string {
  const used = summaryMessage(channel, scene) ?? (channel.lastMessageAt ? undefined : scene.lastMessage(channel.id));
  // `sentAt` can be a text for users, such as "Hoje · 20:44".
  const time = used ? used.createdAt || used.sentAt : channel.lastMessageAt;
  return time ? formatShortDate(time, scene.now, scene.texts) : '';
}

export const channelRow = (channel: ChatChannel, scene: RowScene): ChannelRow => ({
  id: channel.id,
  channel,
  title: scene.titleOf(channel),
  tile: channelTile(channel),
  time: getChannelLastMessageTime(channel, scene),
  preview: getChannelLastMessagePreview(channel, scene),
  unread: scene.unread(channel.id),
});

export const getChannelSearchBlob = (channel: ChatChannel, preview: string): string =>
  searchKey(
    [
      channel.title,
      channel.subtitle,
      channel.type,
      channel.status,
      ...(channel.participantNames ?? []),
      ...(channel.allowedPlayerNames ?? []),
      preview,
    ]
      .filter(Boolean)
      .join(' '),
  );
