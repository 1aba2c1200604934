import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { personIdOf } from '../../../core/names/person-id.rules';
import { isFoundIn, searchKey } from '../../../core/names/text-keys';

/** A player of a league's active season, as the player search of a channel's form shows them. */
export interface AdminChatPlayerDirectoryItem extends Pick<
  DivisionMember,
  | 'id'
  | 'clubPlayerId'
  | 'playerId'
  | 'userId'
  | 'accountStatus'
  | 'displayName'
  | 'nickname'
  | 'email'
  | 'leagueStatus'
> {
  readonly divisionName: string;
}

/** A person with access to a channel: by account, or by card if there is no account. */
export interface AllowedPerson {
  readonly id: string;
  readonly name: string;
  readonly hasAccount: boolean;
}

type AllowedLists = Pick<ChatChannel, 'allowedUserIds' | 'allowedPlayerIds' | 'allowedPlayerNames'>;

/**
 * Lists the people with access to a channel. `allowedPlayerNames` has first the names of the accounts, then of the
 * cards.
 */
export const allowedPeopleOf = ({
  allowedUserIds = [],
  allowedPlayerIds = [],
  allowedPlayerNames = [],
}: AllowedLists): AllowedPerson[] =>
  [...allowedUserIds, ...allowedPlayerIds].map((id, place) => ({
    id,
    name: allowedPlayerNames[place] ?? id,
    hasAccount: place < allowedUserIds.length,
  }));

export function allowedListsOf(people: readonly AllowedPerson[]): AllowedLists {
  const accounts = people.filter(({ hasAccount }) => hasAccount);
  const others = people.filter(({ hasAccount }) => !hasAccount);
  return {
    allowedUserIds: accounts.map(({ id }) => id),
    allowedPlayerIds: others.map(({ id }) => id),
    allowedPlayerNames: [...accounts, ...others].map(({ name }) => name),
  };
}

export function allowedPersonOf(player: AdminChatPlayerDirectoryItem): AllowedPerson {
  const hasAccount = player.accountStatus === 'active';
  return { id: hasAccount ? player.userId : personIdOf(player), name: player.displayName, hasAccount };
}

const mostResults = 8;

export function buildAdminChatPlayerPickerItems(
  players: readonly AdminChatPlayerDirectoryItem[],
  search: string,
  selected: readonly AllowedPerson[],
): AdminChatPlayerDirectoryItem[] {
  const key = searchKey(search);
  if (!key) return [];
  // A player who was added by card may have an account now.
  const isSelected = (player: AdminChatPlayerDirectoryItem) =>
    selected.some(({ id }) => id === player.userId || id === personIdOf(player));
  return players
    .filter((player) => player.leagueStatus !== 'disabled' && !isSelected(player))
    .filter(({ displayName, nickname, email, divisionName }) =>
      isFoundIn([displayName, nickname, email, divisionName].filter(Boolean).map(String).map(searchKey).join(' '), key),
    )
    .slice(0, mostResults);
}
