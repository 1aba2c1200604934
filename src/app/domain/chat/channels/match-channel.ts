import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { Match } from '../../../core/data/matches/match.record';
import { matchNamesOf } from '../../../core/names/player-names.rules';
import { foldText } from '../../../core/names/text-keys';
import { playerNamesOf } from '../../matches/match-players.rules';
import type { ChatService } from '../chat.service';
import { messageIds } from '../workflow/message-identity.rules';
import type { WorkflowMessage, WorkflowPlayer } from '../workflow/match-workflow';

interface Participants {
  readonly participantNames: readonly string[];
  readonly participantUserIds: readonly string[];
}

/** The players of a match, with the accounts that the division knows; the user's own is known in any case. */
export function matchParticipants(
  match: Match,
  members: readonly WorkflowPlayer[],
  user: { readonly id: string; readonly name: string } | null,
): Participants {
  const participantNames = playerNamesOf(match)
    .map((name) => placeholderOf(match, name) ?? name)
    .filter((name) => name.trim() !== '');
  const keys = new Set(participantNames.map(foldText));
  const people = [
    ...members.map((member) => ({ userId: member.userId ?? '', names: matchNamesOf(member) })),
    ...(user ? [{ userId: user.id, names: [user.name] }] : []),
  ];
  const players = people.filter(({ userId, names }) => userId && names.some((name) => keys.has(foldText(name))));
  return { participantNames, participantUserIds: [...new Set(players.map(({ userId }) => userId))] };
}

/** Who has left the season stands in the match still, but has no more part in it. */
const placeholderOf = ({ substitutions = [] }: Match, name: string): string | undefined =>
  substitutions.find(
    ({ origin, status, replacedPlayerName }) =>
      origin === 'season_withdrawal' && status !== 'cancelled' && foldText(replacedPlayerName) === foldText(name),
  )?.displayPlaceholderName;

/** A channel begins with what it is for, unless it turns out that others talk there already. */
export async function beginMatchChannel(
  chat: ChatService,
  channel: ChatChannel,
  about: WorkflowMessage,
): Promise<void> {
  await chat.persistMatchChannel(channel);
  await chat.tellOnce(channel, { ...about, id: messageIds.begun(channel.id), isFirst: true });
}
