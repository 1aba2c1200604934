import { mapChatMessage } from '../../src/app/core/data/chat/chat-message.record';
import { compareChatMessages } from '../../src/app/core/data/chat/chat-order';
import type { ToldStep } from '../../src/app/core/data/chat/told-step.record';
import { mapMatch, type Match } from '../../src/app/core/data/matches/match.record';
import { idNamedIn } from '../../src/app/core/names/match-seats.rules';
import { withNamesOfNow } from '../../src/app/domain/matches/match-players.rules';
import {
  pendingScheduleRequest,
  scheduleRequests,
} from '../../src/app/domain/match-workflow/requests/schedule-requests.rules';
import type { Draft, StoredDocument } from '../documents/documents';
import { text, type Fields } from '../documents/values';
import { leagueClubId, permissionsOf, readsChannel } from '../rules/roles';
import { membersIn, peopleOf } from './match-players';
import { getsStep, isOutdated, isPushed, type PushedStep } from './push-audience';
import { wordsOfStep } from './push-words';
import { levelIn, push } from './pushes';
import type { RecordWorld } from './record-world';
import { Rosters } from './roster';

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
  const happened = pushedStep(draft, match, channelId, messageId, step);
  if (!step || !happened || isOutdated(happened, match.status)) return;
  // A decision can have several messages. The last one closes the match. Older apps post only one.
  if (happened === 'result_final' && message['step'] && systemKind !== 'match_finalized') return;

  const { playerId, playerName, playerUserId, substituteId, substituteName, substituteUserId } = step;
  const people = peopleOf(stored.fields);
  const news = {
    replacedId: playerId ?? idNamedIn(match, [], { userId: playerUserId, name: playerName }),
    substituteId: substituteId ?? idNamedIn(match, [], { userId: substituteUserId, name: substituteName }),
    players: [...people.values()],
  };
  const named = withNamesOfNow(match, membersIn(draft, match.divisionId));
  const rows = draft.find('chatChannelMemberships', { channelId, canRead: true }).map(({ fields }) => fields);
  for (const fields of [...rows, ...adminsWithoutRow(world, draft, { leagueId, channelId }, rows)]) {
    const userId = text(fields['userId']);
    if (userId === message['senderUserId']) continue;
    const player = people.get(userId);
    const may = (...permissions: readonly string[]) =>
      fields['canManage'] === true &&
      permissionsOf(draft, userId, leagueClubId(draft, leagueId)).some((one) => permissions.includes(one));
    if (!getsStep(happened, { level: levelIn(fields), player, may }, news)) continue;
    const target = { kind: text(message['systemKind']), leagueId, channelId, messageId } as const;
    const words = wordsOfStep(named, { ...step, happened }, systemKind, player);
    push(world, draft, userId, { ...target, category: 'match', targetType: 'chat' }, words);
  }
}

/**
 * The admins who have chosen a notification level for the channel of a match, but have no row there any more: the message
 * about the final result archives the channel.
 */
function adminsWithoutRow(
  { accounts }: RecordWorld,
  draft: Draft,
  { leagueId, channelId }: { readonly leagueId: string; readonly channelId: string },
  rows: readonly Fields[],
): Fields[] {
  if (draft.get(`chats/${channelId}`)?.fields['status'] !== 'archived') return [];
  const rosters = new Rosters(draft, accounts);
  const ofClub = rosters.clubAdmins.get(leagueClubId(draft, leagueId));
  const admins = new Set([...ofClub, ...rosters.leagueAdmins.get(leagueId)]);
  for (const { userId } of rows) admins.delete(text(userId));
  return [...admins].flatMap((userId) => {
    const preference = draft.get(`users/${userId}/chatChannelPreferences/${channelId}`)?.fields;
    return preference && readsChannel(draft, channelId, userId) ? { ...preference, userId } : [];
  });
}

/**
 * The step to notify people of. That all players accept another date follows from their approvals: a player could post
 * the message about it too early, or not at all.
 */
function pushedStep(
  draft: Draft,
  match: Match,
  channelId: string,
  messageId: string,
  step: ToldStep | undefined,
): PushedStep | undefined {
  if (step?.happened === 'schedule_approved') {
    return completesApprovals(draft, match, channelId, messageId) ? 'schedule_approved_by_all' : undefined;
  }
  return step && step.happened !== 'schedule_approved_by_all' && isPushed(step.happened) ? step.happened : undefined;
}

/** Whether this message is the last approval that the open request for another date needed. */
function completesApprovals(draft: Draft, match: Match, channelId: string, messageId: string): boolean {
  const members = membersIn(draft, match.divisionId);
  const messages = draft
    .find('messages', { channelId, kind: 'system' })
    .map(({ id, fields }) => mapChatMessage(id, fields))
    .sort(compareChatMessages);
  const isReadyAfter = (count: number): boolean =>
    pendingScheduleRequest({ schedule: scheduleRequests({ match, members, messages: messages.slice(0, count) }) })
      ?.completedBy !== undefined;
  const place = messages.findIndex(({ id }) => id === messageId);
  return isReadyAfter(place + 1) && !isReadyAfter(place);
}
