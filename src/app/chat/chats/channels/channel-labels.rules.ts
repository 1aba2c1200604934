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

/** Keeps the first of names that differ only in case or accents. */
function uniqueNames(names: readonly string[]): string[] {
  const byKey = new Map<string, string>();
  for (const name of names) if (foldText(name) && !byKey.has(foldText(name))) byKey.set(foldText(name), name.trim());
  return [...byKey.values()];
}

export function getChannelInfoParticipants(channel: ChatChannel, texts: ChatTexts): readonly string[] {
  const { type, participantNames = [], allowedPlayerNames = [], allowedDivisionIds = [] } = channel;
  const players = type === 'match' ? uniqueNames([...participantNames, ...allowedPlayerNames]) : participantNames;
  if (players.length > 0) return players;
  switch (type) {
    case 'global':
      return [texts.allUsers, texts.clubAdmins];
    case 'division':
      return [texts.divisionPlayers, texts.leagueAdmins];
    case 'custom': {
      const allowed = [...allowedPlayerNames, ...allowedDivisionIds];
      return allowed.length > 0 ? allowed : [texts.configuredParticipants];
    }
    case 'match':
      return [];
  }
}
