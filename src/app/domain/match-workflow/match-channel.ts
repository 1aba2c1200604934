import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { Match } from '../../core/data/matches/match.record';
import { getLeagueIdFromDivisionId } from '../../core/names/competition-id.rules';
import { onCourtFor, substitutionOf, withoutSubstituteMark } from '../../core/names/match-player-name.rules';
import { playersOf, type NamedPlace } from '../../core/names/match-seats.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import type { MatchChannelRequest } from '../chat/channels/channel-preparation.topic';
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
    // A player who left the season is still named in the match, but gets no access to its channel.
    if (substitutionOf(match, player.id)?.origin === 'season_withdrawal')
      return { name: withoutSubstituteMark(onCourtFor(match, player).name) };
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

/** "Ana / Sub vs Rui / Eva" */
export function matchChannelTitle(names: readonly string[]): string {
  const [a1, a2, b1, b2] = [0, 1, 2, 3].map((place) => names[place] || 'Jogador');
  return `${a1} / ${a2} vs ${b1} / ${b2}`;
}

/** The channel of a match, named after its players, for `ChatService.ensureMatchChannel`. */
export function matchChannelRequest(match: Match, members: readonly NamedPlace[], subtitle: string) {
  const { id: matchId, divisionId } = match;
  const participants = matchParticipants(match, members);
  const title = matchChannelTitle(participants.participantNames);
  const leagueId = getLeagueIdFromDivisionId(divisionId);
  return { leagueId, matchId, divisionId, title, subtitle, ...participants } satisfies MatchChannelRequest;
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
