import type { ChatChannel, ChatChannelType } from '../core/data/chat/chat-channel.record';
import { buildInitials } from '../core/names/initials';

/** The colour of a tile: that of the channel's type, or one that an admin has chosen. */
const channelTileColours = ['global', 'division', 'match', 'custom', 'emerald', 'blue', 'violet', 'amber'] as const;
type ChannelTileColour = (typeof channelTileColours)[number];

export interface ChannelTile {
  readonly letters: string;
  readonly colour: ChannelTileColour;
  /** The URL of the picture. Empty if there is none. */
  readonly url: string;
}

type ShownChannel = Pick<ChatChannel, 'type' | 'title' | 'avatarUrl' | 'avatarTemplateKey'>;

const getDefaultChannelAvatarTemplateKey = ({ type }: { readonly type: ChatChannelType }): ChannelTileColour => type;

export const getChannelAvatarTemplateKey = (channel: ShownChannel): string =>
  channel.avatarTemplateKey?.trim() || getDefaultChannelAvatarTemplateKey(channel);

function getChannelAvatarLabel({ type, title }: Pick<ChatChannel, 'type' | 'title'>): string {
  switch (type) {
    case 'global':
      return '#';
    case 'match':
      return 'VS';
    case 'division': {
      const [number] = /\d+/.exec(title) ?? [];
      return number === undefined ? buildInitials(title) : `D${number}`;
    }
    case 'custom':
      return buildInitials(title);
  }
}

export function channelTile(channel: ShownChannel): ChannelTile {
  const key = getChannelAvatarTemplateKey(channel);
  return {
    letters: getChannelAvatarLabel(channel),
    colour: channelTileColours.find((colour) => colour === key) ?? getDefaultChannelAvatarTemplateKey(channel),
    url: channel.avatarUrl?.trim() ?? '',
  };
}
