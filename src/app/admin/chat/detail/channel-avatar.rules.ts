import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { channelTile, getChannelAvatarTemplateKey, type ChannelTile } from '../../../shared/channel-tile.rules';
import type { ChannelsTexts } from '../channels/channels.texts';

export const channelAvatarTypes: readonly string[] = ['image/jpeg', 'image/png', 'image/webp'];
const largestAvatar = 512 * 1024;

/** Returns what is wrong with the file, if anything. */
export function channelAvatarProblem(
  { type, size }: Pick<File, 'type' | 'size'>,
  { avatar }: ChannelsTexts,
): string | undefined {
  if (!channelAvatarTypes.includes(type)) return avatar.wrongType;
  return size > largestAvatar ? avatar.tooLarge : undefined;
}

export const getAdminChatChannelAvatarHint = ({ type }: ChatChannel, { avatar }: ChannelsTexts): string =>
  type === 'match' ? `${avatar.hint} ${avatar.matchHint}` : avatar.hint;

const styleKeys = ['default', 'emerald', 'blue', 'violet', 'amber'] as const;
type StyleKey = (typeof styleKeys)[number];

export interface AdminChatDefaultAvatarOption {
  readonly key: StyleKey;
  readonly label: string;
  readonly tile: ChannelTile;
  readonly active: boolean;
}

const storedKey = (key: StyleKey): string | undefined => (key === 'default' ? undefined : key);

/** The predefined styles of a channel's picture. None is active if the channel has an uploaded picture. */
export function getAdminChatDefaultAvatarOptions(
  channel: ChatChannel,
  { avatar }: ChannelsTexts,
): AdminChatDefaultAvatarOption[] {
  const styled = (key: StyleKey) => ({ ...channel, avatarUrl: undefined, avatarTemplateKey: storedKey(key) });
  const present = channel.avatarUrl?.trim() ? '' : getChannelAvatarTemplateKey(channel);
  return styleKeys.map((key) => ({
    key,
    label: avatar.styleNames[key],
    tile: channelTile(styled(key)),
    active: getChannelAvatarTemplateKey(styled(key)) === present,
  }));
}

/** The stored key of a style. Match channels also store a key for the default style. */
export const normalizeAdminChatDefaultAvatarTemplateKey = ({ type }: ChatChannel, key: StyleKey): string | undefined =>
  storedKey(key) ?? (type === 'match' ? 'match' : undefined);
