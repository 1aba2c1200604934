import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { Match } from '../../core/data/matches/match.record';
import { onCourtFor } from '../../core/names/match-player-name.rules';
import { playersOf, type NamedPlace } from '../../core/names/match-seats.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import type { ChatService } from '../chat/chat.service';
import type { ToldOnce } from '../chat/messages/message-sending.topic';
import { asStep } from './messages/step-identity.rules';

interface Participants {
  readonly participantNames: readonly string[];
  readonly participantUserIds: readonly string[];
}

/** The names and accounts of a match's players, from its division or else from the match. */
export function matchParticipants(match: Match, members: readonly NamedPlace[]): Participants {
  const players = playersOf(match).map((player) => {
    const present = onCourtFor(match, player);
    // A player who left the season is still named in the match, but gets no access to its channel.
    if (present.id === '') return { name: present.name };
    const place = members.find((member) => personIdOf(member) === player.id);
    return { name: place?.displayName.trim() || player.name, userId: place?.userId };
  });
  const known = players.flatMap(({ userId }) => userId || []);
  // Until the division is loaded, use the accounts that the server has stored in the match.
  const userIds = members.length > 0 ? known : (match.playerUserIds ?? []);
  return {
    participantNames: players.map(({ name }) => name).filter((name) => name.trim() !== ''),
    participantUserIds: [...new Set(userIds)],
  };
}

/** Creates the channel and posts its purpose, unless it already has messages. */
export async function beginMatchChannel(
  chat: ChatService,
  channel: ChatChannel,
  about: Pick<ToldOnce, 'kind' | 'text' | 'step'>,
): Promise<void> {
  await chat.persistMatchChannel(channel);
  const { id, step } = asStep.begun(channel.id);
  await chat.tellOnce(channel, { step, ...about, id, isFirst: true });
}
