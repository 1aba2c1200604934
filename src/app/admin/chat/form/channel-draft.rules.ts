import type {
  ChatChannel,
  ChatChannelAccessMode,
  ChatChannelWriteMode,
} from '../../../core/data/chat/chat-channel.record';
import { changedFields } from '../../../core/tools/lists';
import { normalizeChatChannel } from '../../../domain/chat/channels/channel.rules';
import { allowedListsOf, allowedPeopleOf, type AllowedPerson } from '../channels/allowed-players.rules';
import { canEditAdminChatChannelMetadata } from '../channels/channel-rights.rules';
import { buildAdminChatSharedGroupId, type Audience } from '../channels/target-leagues.rules';

export interface ChannelDraft extends Audience {
  readonly title: string;
  readonly subtitle: string;
  readonly accessMode: ChatChannelAccessMode;
  readonly writeMode: ChatChannelWriteMode;
  readonly allowedDivisionIds: readonly string[];
  readonly allowedPeople: readonly AllowedPerson[];
  readonly friendlyMatchesEnabled: boolean;
  readonly matchPublicationsEnabled: boolean;
}

export const emptyDraft: ChannelDraft = {
  title: '',
  subtitle: '',
  accessMode: 'league',
  writeMode: 'all',
  allowedDivisionIds: [],
  allowedPeople: [],
  clubWideAccess: false,
  leagueIds: [],
  friendlyMatchesEnabled: false,
  matchPublicationsEnabled: false,
};

export function draftOf(stored: ChatChannel): ChannelDraft {
  const channel = normalizeChatChannel(stored);
  return {
    title: channel.title,
    subtitle: channel.subtitle ?? '',
    accessMode: channel.accessMode ?? 'custom',
    writeMode: channel.writeMode ?? 'members',
    allowedDivisionIds: channel.allowedDivisionIds ?? [],
    allowedPeople: allowedPeopleOf(channel),
    clubWideAccess: channel.clubWideAccess === true,
    leagueIds: channel.sharedLeagueIds ?? [],
    friendlyMatchesEnabled: channel.friendlyMatchesEnabled === true,
    matchPublicationsEnabled: channel.matchPublicationsEnabled === true,
  };
}

type Audienced = Pick<ChannelDraft, 'accessMode'>;

export const asksForDivisions = ({ accessMode }: Audienced): boolean =>
  accessMode === 'divisions' || accessMode === 'custom';

export const asksForPlayers = ({ accessMode }: Audienced): boolean =>
  accessMode === 'players' || accessMode === 'custom';

/** Whether the draft has a title, and divisions or players if the selected access requires them. */
export function isDraftComplete(draft: ChannelDraft): boolean {
  const asked = [
    asksForDivisions(draft) && draft.allowedDivisionIds,
    asksForPlayers(draft) && draft.allowedPeople,
  ].filter((list) => list !== false);
  return draft.title.trim() !== '' && (asked.length === 0 || asked.some((list) => list.length > 0));
}

export interface ChannelEdit {
  /** The draft when the form opened. Fields that are still the same were not edited. */
  readonly start: ChannelDraft;
  readonly draft: ChannelDraft;
  readonly targetLeagueIds: readonly string[];
  readonly editedAt: number;
}

/** Applies only the edited fields to the current version of the channel. */
export function editedChannel(
  channel: ChatChannel,
  { start, draft, targetLeagueIds, editedAt }: ChannelEdit,
): ChatChannel {
  const { leagueIds, clubWideAccess, allowedPeople, ...changes } = changedFields(start, draft);
  if (!canEditAdminChatChannelMetadata(channel)) return { ...channel, ...changes };
  const isShared = targetLeagueIds.length > 1;
  return {
    ...channel,
    ...changes,
    ...(allowedPeople && allowedListsOf(allowedPeople)),
    ...((leagueIds !== undefined || clubWideAccess !== undefined) && {
      clubWideAccess: draft.clubWideAccess,
      sharedLeagueIds: targetLeagueIds,
      sharedGroupId: isShared
        ? (channel.sharedGroupId ?? buildAdminChatSharedGroupId(draft.title, editedAt))
        : undefined,
    }),
  };
}
