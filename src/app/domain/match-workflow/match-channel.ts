import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { Match } from '../../core/data/matches/match.record';
import { matchPlayerFinder } from '../../core/names/player-names.rules';
import { foldText } from '../../core/names/text-keys';
import { playersOf } from '../matches/match-players.rules';
import type { ChatService } from '../chat/chat.service';
import type { WorkflowMessage } from './messages/message-parts.rules';
import { asStep } from './messages/step-identity.rules';
import type { WorkflowPlayer } from './requests/match-scene.rules';

interface Participants {
  readonly participantNames: readonly string[];
  readonly participantUserIds: readonly string[];
}

/** The players of a match, with the accounts that the match or its division knows. */
export function matchParticipants(
  match: Match,
  members: readonly WorkflowPlayer[],
  user: { readonly id: string; readonly name: string } | null,
): Participants {
  const find = matchPlayerFinder(members);
  const players = playersOf(match).map(({ name, userId }) => {
    const placeholder = placeholderOf(match, name);
    if (placeholder !== undefined) return { name: placeholder };
    // Before the division has come, the user's own name tells at least who asks.
    const own = members.length === 0 && foldText(user?.name ?? '') === foldText(name) ? user?.id : undefined;
    return { name, userId: userId ?? find(name, match)?.userId ?? own };
  });
  return {
    participantNames: players.map(({ name }) => name).filter((name) => name.trim() !== ''),
    participantUserIds: [...new Set(players.flatMap(({ userId }) => userId || []))],
  };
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
  await chat.tellOnce(channel, { ...about, ...asStep.begun(channel.id), isFirst: true });
}
