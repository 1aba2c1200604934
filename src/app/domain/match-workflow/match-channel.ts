import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { Match } from '../../core/data/matches/match.record';
import { onCourtFor } from '../../core/names/match-player-name.rules';
import { playersOf, type NamedPlace } from '../../core/names/match-seats.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import type { ChatService } from '../chat/chat.service';
import type { WorkflowMessage } from './messages/message-parts.rules';
import { asStep } from './messages/step-identity.rules';

interface Participants {
  readonly participantNames: readonly string[];
  readonly participantUserIds: readonly string[];
}

/** The players of a match, with the accounts that the match or its division knows. */
export function matchParticipants(match: Match, members: readonly NamedPlace[]): Participants {
  const players = playersOf(match).map((player) => {
    const present = onCourtFor(match, player);
    // Who has left the season stands in the match still, but has no more part in it.
    if (present.id === '') return { name: present.name };
    const place = members.find((member) => personIdOf(member) === player.id);
    return { name: place?.displayName.trim() || player.name, userId: place?.userId };
  });
  const known = players.flatMap(({ userId }) => userId || []);
  // Before the division has come, the match tells whom the server knows.
  const userIds = members.length > 0 ? known : (match.playerUserIds ?? []);
  return {
    participantNames: players.map(({ name }) => name).filter((name) => name.trim() !== ''),
    participantUserIds: [...new Set(userIds)],
  };
}

/** A channel begins with what it is for, unless it turns out that others talk there already. */
export async function beginMatchChannel(
  chat: ChatService,
  channel: ChatChannel,
  about: WorkflowMessage,
): Promise<void> {
  await chat.persistMatchChannel(channel);
  await chat.tellOnce(channel, { ...about, ...asStep.begun(channel.id), isFirst: true });
}
