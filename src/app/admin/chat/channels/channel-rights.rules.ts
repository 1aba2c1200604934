import {
  chatChannelAccessModes,
  type ChatChannel,
  type ChatChannelAccessMode,
  type ChatChannelWriteMode,
} from '../../../core/data/chat/chat-channel.record';
import { writeModeWithin } from '../../../domain/chat/channels/channel.rules';
import type { AdminChatPermissions } from '../../shared/dashboard-rights.service';
import type { ChannelsTexts } from './channels.texts';

type Rights = AdminChatPermissions;

const isArchived = ({ status }: ChatChannel): boolean => status === 'archived';

/** Only custom channels have their own name, description and audience. Others depend on a league or a match. */
export const canEditAdminChatChannelMetadata = ({ type }: ChatChannel): boolean => type === 'custom';

export const canConfigureChannelPosts = ({ type }: ChatChannel): boolean => type !== 'match';

export const canEditAdminChatChannel = (channel: ChatChannel, { canEditChannels }: Rights): boolean =>
  canEditChannels && !isArchived(channel);

export const canArchiveAdminChatChannel = ({ type }: ChatChannel, { canArchiveChannels }: Rights): boolean =>
  canArchiveChannels && (type === 'custom' || type === 'match');

export const canPermanentlyDeleteAdminChatChannel = (channel: ChatChannel, { canDeleteChannels }: Rights): boolean =>
  canDeleteChannels && channel.type === 'custom' && isArchived(channel);

export interface ModeOption<Mode extends string> {
  readonly value: Mode;
  readonly label: string;
}

export const getAdminChatAccessModeOptions = (texts: ChannelsTexts): ModeOption<ChatChannelAccessMode>[] =>
  chatChannelAccessModes.map((value) => ({ value, label: texts.accessModes[value] }));

/** Who may write: either everyone in the audience, or admins only. */
export const getAdminChatWriteModeOptions = (
  accessMode: ChatChannelAccessMode,
  texts: ChannelsTexts,
): ModeOption<ChatChannelWriteMode>[] =>
  [...new Set([writeModeWithin(accessMode), 'admins' as const])].map((value) => ({
    value,
    label: texts.writeModes[value],
  }));
