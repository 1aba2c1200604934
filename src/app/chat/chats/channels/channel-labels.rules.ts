import type { ChatChannel, ChatChannelType, ChatChannelWriteMode } from '../../../core/data/chat/chat-channel.record';
import type { AppLanguage } from '../../../core/language/app-language';
import { translateRoundAndDivisionLabels } from '../../../core/language/competition-label.rules';
import { calledPairs } from '../../../core/names/called-names.rules';
import { foldText } from '../../../core/names/text-keys';
import { translateChannelSubtitle } from '../../../domain/chat/channels/division-subtitle.rules';
import type { ChatTexts } from '../texts/chat.texts';

/** The title of a match chat has short names. The details of the channel show the full ones. */
export const getChannelTitle = ({ title, type }: ChatChannel, language: AppLanguage): string =>
  type === 'match' ? calledPairs(title) : translateRoundAndDivisionLabels(title, language);

export const isArchived = ({ status }: ChatChannel): boolean => status === 'archived';

export function getChannelSubtitle(channel: ChatChannel, language: AppLanguage, texts: ChatTexts): string {
  if (isArchived(channel)) return texts.archived;
  if (channel.subtitle) return translateChannelSubtitle(channel.subtitle, language);
  const subtitles: Record<ChatChannelType, string> = {
    global: texts.subtitleGlobal,
    division: texts.subtitleDivision,
    custom: texts.subtitleCustom,
    match: texts.subtitleMatch,
  };
  return subtitles[channel.type];
}

export function getChannelTypeLabel({ type }: ChatChannel, texts: ChatTexts): string {
  const labels: Record<ChatChannelType, string> = {
    global: texts.typeGlobal,
    division: texts.typeDivision,
    custom: texts.typeCustom,
    match: texts.typeMatch,
  };
  return labels[type];
}

const getChannelCurrentWriteMode = ({ writeMode, type }: ChatChannel): ChatChannelWriteMode =>
  writeMode ?? (type === 'global' ? 'all' : 'members');

/** Who may write in the channel. */
export function getChannelPermissionLabel(channel: ChatChannel, texts: ChatTexts): string {
  if (isArchived(channel)) return texts.archived;
  const mode = getChannelCurrentWriteMode(channel);
  if (mode === 'admins') return texts.adminsWrite;
  if (mode === 'all') return texts.allWrite;
  const members: Record<ChatChannelType, string> = {
    global: texts.membersWrite,
    division: texts.divisionMembersWrite,
    match: texts.matchPlayersWrite,
    custom: texts.participantsWrite,
  };
  return members[channel.type];
}

export const getReadOnlyComposerLabel = (channel: ChatChannel, texts: ChatTexts): string =>
  isArchived(channel) ? texts.archivedComposer : texts.readOnlyComposer;

export function getChannelInfoBody({ type }: ChatChannel, texts: ChatTexts): string {
  const bodies: Record<ChatChannelType, string> = {
    global: texts.aboutGlobal,
    division: texts.aboutDivision,
    custom: texts.aboutCustom,
    match: texts.aboutMatch,
  };
  return bodies[type];
}

export function getChannelInfoParticipantsTitle({ type }: ChatChannel, texts: ChatTexts): string {
  if (type === 'match') return texts.matchPlayers;
  return type === 'division' ? texts.divisionMembers : texts.participants;
}

export interface ChannelParticipant {
  readonly name: string;
  /** Empty for a group, and for a person without an account. */
  readonly userId: string;
}

const groupOf = (name: string): ChannelParticipant => ({ name, userId: '' });

/** Names are stored in the order of the ids. If one is missing, no name can be matched with an account. */
const peopleOf = (names: readonly string[], userIds: readonly string[], others: readonly string[] = []) =>
  names.map((name, place): ChannelParticipant => {
    const isAligned = names.length === userIds.length + others.length;
    return { name, userId: (isAligned && userIds[place]) || '' };
  });

/** Keeps the first of people whose names differ only in case or accents. */
function uniqueNames(people: readonly ChannelParticipant[]): ChannelParticipant[] {
  const keys = people.map(({ name }) => foldText(name));
  return people.filter((_, place) => keys[place] && keys.indexOf(keys[place]) === place);
}

export function getChannelInfoParticipants(
  channel: ChatChannel,
  texts: ChatTexts,
  divisionNameOf: (divisionId: string) => string,
): readonly ChannelParticipant[] {
  const { type, participantNames = [], participantUserIds = [], allowedDivisionIds = [] } = channel;
  const { allowedPlayerNames = [], allowedUserIds = [], allowedPlayerIds } = channel;
  const listed = peopleOf(participantNames, participantUserIds);
  const allowed = peopleOf(allowedPlayerNames, allowedUserIds, allowedPlayerIds);
  const players = type === 'match' ? uniqueNames([...listed, ...allowed]) : listed;
  if (players.length > 0) return players;
  switch (type) {
    case 'global':
      return [texts.allUsers, texts.clubAdmins].map(groupOf);
    case 'division':
      return [texts.divisionPlayers, texts.leagueAdmins].map(groupOf);
    case 'custom': {
      const all = [...allowed, ...allowedDivisionIds.map(divisionNameOf).map(groupOf)];
      return all.length > 0 ? all : [groupOf(texts.configuredParticipants)];
    }
    case 'match':
      return [];
  }
}
