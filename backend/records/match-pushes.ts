import { mapChatMessage } from '../../src/app/core/data/chat/chat-message.record';
import { mapMatch } from '../../src/app/core/data/matches/match.record';
import { idNamedIn, playersOf } from '../../src/app/core/names/match-seats.rules';
import type { Draft, StoredDocument } from '../documents/documents';
import { text, type Fields } from '../documents/values';
import { leagueClubId, permissionsOf } from '../rules/roles';
import { peopleOf } from './match-players';
import { getsStep, isOutdated, isPushed } from './push-audience';
import { wordsOfStep } from './push-words';
import { levelIn, push } from './pushes';
import type { RecordWorld } from './record-world';

/** Sends the pushes for a step of a match, which a system message in the match's channel reports. */
export function pushMatchStep(
  world: RecordWorld,
  draft: Draft,
  stored: StoredDocument,
  messageId: string,
  message: Fields,
): void {
  const { step, systemKind, leagueId, channelId } = mapChatMessage(messageId, message);
  const match = mapMatch(stored.id, stored.fields);
  if (!step || !isPushed(step.happened) || isOutdated(step.happened, match.status)) return;
  // A decision can have several messages. The last one closes the match. Older apps post only one.
  if (step.happened === 'result_final' && message['step'] && systemKind !== 'match_finalized') return;

  const { playerId, playerName, playerUserId, substituteId, substituteName, substituteUserId } = step;
  const people = peopleOf(stored.fields);
  const news = {
    replacedId: playerId ?? idNamedIn(match, [], { userId: playerUserId, name: playerName }),
    substituteId: substituteId ?? idNamedIn(match, [], { userId: substituteUserId, name: substituteName }),
    players: [...people.values()],
  };
  const clubId = leagueClubId(draft, leagueId);
  /** The name on the player's card. The sender could have written any name into the step. */
  const nameOf = (id: string): string | undefined => {
    const card = /^(name:.*)?$|\//.test(id) ? undefined : draft.get(`clubPlayers/${id}`)?.fields;
    return card?.['clubId'] === clubId
      ? text(card['displayName'])
      : playersOf(match).find((one) => one.id === id)?.name;
  };
  const named = { playerName: nameOf(news.replacedId), substituteName: nameOf(news.substituteId) };
  for (const { fields } of draft.find('chatChannelMemberships', { channelId, canRead: true })) {
    const userId = text(fields['userId']);
    if (userId === message['senderUserId']) continue;
    const player = people.get(userId);
    const may = (...permissions: readonly string[]) =>
      fields['canManage'] === true && permissionsOf(draft, userId, clubId).some((one) => permissions.includes(one));
    if (!getsStep(step.happened, { level: levelIn(fields), player, may }, news)) continue;
    const target = { kind: text(message['systemKind']), leagueId, channelId, messageId } as const;
    const words = wordsOfStep(match, { ...step, ...named, happened: step.happened }, systemKind, player);
    push(world, draft, userId, { ...target, category: 'match', targetType: 'chat' }, words);
  }
}
