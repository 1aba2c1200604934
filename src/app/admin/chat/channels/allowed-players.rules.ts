import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { foldText } from '../../../core/names/text-keys';
import { cleanedTexts } from '../../../domain/chat/channels/channel.rules';

/** A player of a league's running season, as the search for people to let in shows them. */
export interface AdminChatPlayerDirectoryItem extends Pick<
  DivisionMember,
  'id' | 'userId' | 'displayName' | 'nickname' | 'email' | 'leagueStatus'
> {
  readonly divisionName: string;
}

type KnownPerson = Partial<Pick<DivisionMember, 'userId'>> & Pick<DivisionMember, 'displayName'>;

const mostResults = 8;

const isNamed = (names: readonly string[], name: string): boolean =>
  names.some((known) => foldText(known) === foldText(name));

export const addAdminChatPlayerName = (names: readonly string[], name: string): readonly string[] =>
  isNamed(names, name) ? names : [...names, name];

export const removeAdminChatPlayerName = (names: readonly string[], name: string): readonly string[] =>
  names.filter((known) => foldText(known) !== foldText(name));

export function buildAdminChatPlayerPickerItems(
  players: readonly AdminChatPlayerDirectoryItem[],
  search: string,
  selectedNames: readonly string[],
): AdminChatPlayerDirectoryItem[] {
  const key = foldText(search);
  if (!key) return [];
  return players
    .filter(({ leagueStatus, displayName }) => leagueStatus !== 'disabled' && !isNamed(selectedNames, displayName))
    .filter(({ displayName, nickname, email, divisionName }) =>
      [displayName, nickname, email, divisionName].filter(Boolean).map(String).map(foldText).join(' ').includes(key),
    )
    .slice(0, mostResults);
}

export const getAdminChatAllowedUserIds = (names: readonly string[], people: readonly KnownPerson[]): string[] =>
  cleanedTexts(people.filter(({ displayName }) => isNamed(names, displayName)).map(({ userId }) => userId));

/**
 * Who gets in once `names` stand in place of the stored ones. Whoever was let in stays until their name is removed:
 * players leave the season, and `people` may not know them.
 */
export function changedAllowedUserIds(
  { allowedPlayerNames = [], allowedUserIds = [] }: ChatChannel,
  names: readonly string[],
  people: readonly KnownPerson[],
): string[] {
  const removedNames = allowedPlayerNames.filter((name) => !isNamed(names, name));
  const removedIds = getAdminChatAllowedUserIds(removedNames, people);
  const foundIds = getAdminChatAllowedUserIds(names, people);
  // Somebody removed whom nobody knows any more: only ids that belong to nobody else can be theirs.
  const isUnknownRemoved = removedNames.some((name) => getAdminChatAllowedUserIds([name], people).length === 0);
  const isEverybodyFound = names.every((name) => getAdminChatAllowedUserIds([name], people).length > 0);
  const stays = (id: string) => !removedIds.includes(id) && !(isUnknownRemoved && isEverybodyFound);
  return cleanedTexts([...allowedUserIds.filter(stays), ...foundIds]);
}
