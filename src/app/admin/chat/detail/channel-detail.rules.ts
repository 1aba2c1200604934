import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import type { AppLanguage } from '../../../core/language/app-language';
import { translateNumberedParts } from '../../../core/language/competition-label.rules';
import { truncate } from '../../../core/tools/truncate';
import { normalizeChatChannel } from '../../../domain/chat/channels/channel.rules';
import { channelInLanguage } from '../../../domain/chat/channels/division-subtitle.rules';
import { channelTile, type ChannelTile } from '../../../shared/channel-tile.rules';
import type { AdminChatPermissions } from '../../shared/dashboard-rights.service';
import { formatTimestamp } from '../../shared/timestamps.rules';
import {
  canArchiveAdminChatChannel,
  canConfigureChannelPosts,
  canEditAdminChatChannel,
  canPermanentlyDeleteAdminChatChannel,
} from '../channels/channel-rights.rules';
import {
  getAdminChatAllowedDivisionNames,
  getAdminChatChannelAccessBadges,
  getAdminChatChannelAccessSummary,
  type AdminChatAccessBadge,
} from '../channels/channel-access-labels.rules';
import type { ChannelsTexts } from '../channels/channels.texts';
import { getAdminChatChannelLeagueNames } from '../channels/target-leagues.rules';
import {
  getAdminChatChannelAvatarHint,
  getAdminChatDefaultAvatarOptions,
  type AdminChatDefaultAvatarOption,
} from './channel-avatar.rules';

export interface AdminChatRecentMessageItem {
  readonly id: string;
  readonly senderName: string;
  readonly createdAtValue: string;
  readonly text: string;
}

interface Fact {
  readonly label: string;
  readonly value: string;
}

interface NameList {
  readonly title: string;
  readonly names: readonly string[];
}

export interface AdminChatChannelDetailViewModel {
  readonly title: string;
  readonly tile: ChannelTile;
  readonly body: string;
  readonly facts: readonly Fact[];
  readonly description: string;
  readonly accessBadges: readonly AdminChatAccessBadge[];
  readonly nameLists: readonly NameList[];
  /** The last messages; only set for archived channels. */
  readonly recentMessages?: readonly AdminChatRecentMessageItem[];
  readonly dates: readonly Fact[];
  readonly canEdit: boolean;
  readonly canEditAvatar: boolean;
  readonly avatarHint: string;
  readonly defaultAvatarOptions: readonly AdminChatDefaultAvatarOption[];
  /** Undefined if the channel can't be archived or reactivated. */
  readonly archiveOrReactivateLabel?: string;
  readonly canDeletePermanently: boolean;
}

interface Surroundings {
  /** The title in the list of channels, which tells divisions of several seasons apart. */
  readonly name: string;
  readonly leagues: readonly { readonly id: string; readonly name: string }[];
  readonly divisions: readonly { readonly id: string; readonly name: string }[];
  readonly messages: readonly ChatMessage[];
  readonly permissions: AdminChatPermissions;
  readonly texts: ChannelsTexts;
  readonly language: AppLanguage;
}

export function buildAdminChatChannelDetail(
  stored: ChatChannel,
  { name, leagues, divisions, messages, permissions, texts, language }: Surroundings,
): AdminChatChannelDetailViewModel {
  const { detail, form } = texts;
  const channel = channelInLanguage(stored, language);
  const { type, status } = channel;
  const isArchived = status === 'archived';
  const leagueNames = getAdminChatChannelLeagueNames(channel, leagues);
  const dates = [
    { label: detail.created, value: formatTimestamp(channel.createdAt, language) },
    { label: detail.updated, value: formatTimestamp(channel.updatedAt, language) },
    { label: detail.archived, value: formatTimestamp(channel.archivedAt, language) },
  ];
  const nameLists = [
    { title: leagueNames.length > 1 ? form.leagues : form.league, names: leagueNames },
    { title: detail.divisions, names: divisionNamesOf(channel, divisions) },
    { title: type === 'match' ? detail.matchPlayers : detail.players, names: playerNamesOf(channel) },
  ];
  return {
    title: translateNumberedParts(channelInLanguage({ title: name }, language).title, language),
    tile: channelTile(channel),
    body: detail.bodies[type],
    facts: [
      { label: detail.type, value: texts.types[type] },
      { label: detail.status, value: detail.statuses[status] },
      { label: form.access, value: getAdminChatChannelAccessSummary(channel, divisions, texts) },
      { label: form.write, value: texts.writeModes[normalizeChatChannel(channel).writeMode ?? 'members'] },
    ],
    description: channel.subtitle || detail.noDescription,
    accessBadges: getAdminChatChannelAccessBadges(channel, divisions, texts),
    nameLists: nameLists.filter(({ names }) => names.length > 0),
    recentMessages: isArchived ? getAdminChatRecentMessages(messages, texts, language) : undefined,
    dates: dates.filter(({ value }) => value !== ''),
    canEdit: canEditAdminChatChannel(channel, permissions) && canConfigureChannelPosts(channel),
    canEditAvatar: canEditAdminChatChannel(channel, permissions),
    avatarHint: getAdminChatChannelAvatarHint(channel, texts),
    defaultAvatarOptions: getAdminChatDefaultAvatarOptions(channel, texts),
    archiveOrReactivateLabel: canArchiveAdminChatChannel(channel, permissions)
      ? detail[isArchived ? 'reactivate' : 'archive']
      : undefined,
    canDeletePermanently: canPermanentlyDeleteAdminChatChannel(channel, permissions),
  };
}

function divisionNamesOf(channel: ChatChannel, divisions: Surroundings['divisions']): readonly string[] {
  if (channel.type === 'division') return [channel.title];
  return channel.type === 'custom' ? getAdminChatAllowedDivisionNames(channel, divisions) : [];
}

function playerNamesOf({ type, participantNames = [], allowedPlayerNames = [] }: ChatChannel): readonly string[] {
  if (type === 'match') return participantNames;
  return type === 'custom' ? allowedPlayerNames : [];
}

const mostMessages = 5;
const longestText = 180;

/** The last messages of users, newest first. */
const getAdminChatRecentMessages = (
  messages: readonly ChatMessage[],
  { detail }: ChannelsTexts,
  language: AppLanguage,
): AdminChatRecentMessageItem[] =>
  messages
    .filter(({ kind }) => kind === 'user')
    .slice(-mostMessages)
    .reverse()
    .map((message) => ({
      id: message.id,
      senderName: message.senderName.trim() || detail.unknownSender,
      createdAtValue: formatTimestamp(message.createdAt || message.sentAt, language),
      text: getAdminChatRecentMessageText(message) || detail.noText,
    }));

function getAdminChatRecentMessageText({ text, attachment }: ChatMessage): string {
  const words = text.trim() || (attachment?.name ? `📎 ${attachment.name}` : '');
  const line = words.replace(/\s+/g, ' ').trim();
  return line.length > longestText ? `${truncate(line, longestText - 1)}…` : line;
}
