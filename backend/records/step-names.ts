import { mapToldStep, type ToldStep } from '../../src/app/core/data/chat/told-step.record';
import { instant } from '../../src/app/core/data/stored-values';
import { mapMatch } from '../../src/app/core/data/matches/match.record';
import { idNamedIn, idOfName, playersOf } from '../../src/app/core/names/match-seats.rules';
import type { Draft } from '../documents/documents';
import { isFields, text, type Fields } from '../documents/values';
import { clubIdOf } from '../rules/roles';
import { peopleOf } from './match-players';

/** Events can arrive hours late. Then a player can have left the match, or been deleted. */
const checkedFor = 10 * 60_000;

/**
 * Names the players in the step of a message as on their cards. The chat words its cards from the steps, and access rules
 * can't check names: a player could write any text there.
 */
export function withNamesOfCards(draft: Draft, message: Fields): Fields {
  const { step: stored, channelId, firestoreCreatedAt } = message;
  const step = mapToldStep(stored);
  const [, matchId = ''] = text(channelId).split('__match__');
  const match = step && matchId ? draft.get(`matches/${matchId}`)?.fields : undefined;
  if (!step || !match || !isFields(stored)) return message;
  const isNew = draft.now.getTime() - Date.parse(instant(firestoreCreatedAt) ?? '') < checkedFor;
  return { ...message, step: { ...stored, ...namesIn(draft, match, matchId, step, isNew) } };
}

interface PlayerNames {
  playerName?: string;
  substituteName?: string;
}

/** The names of the players in a step, as on their cards. */
function namesIn(draft: Draft, match: Fields, matchId: string, step: ToldStep, isNew: boolean): Fields & PlayerNames {
  const { substitutions = [], ...seats } = mapMatch(matchId, match);
  const players = [
    ...playersOf(seats),
    ...substitutions.map((one) => ({ id: one.substitutePlayerId, name: one.substitutePlayerName ?? '' })),
  ];
  const nameOf = (playerId: string | undefined, userId = '', name: string): string => {
    const id = playerId ?? peopleOf(match).get(userId)?.playerId ?? idNamedIn(seats, [], { userId, name });
    // The id comes from the sender. A slash would change the document path.
    const card = id && !id.includes('/') ? draft.get(`clubPlayers/${id}`)?.fields : undefined;
    if (card) return card['clubId'] === clubIdOf(draft, match) ? text(card['displayName']) : '';
    const player = players.find((one) => one.id === id || idOfName(one.name) === id);
    // An admin who doesn't play can submit a result. Access rules check this account.
    const isSubmitter = step.happened === 'result_submitted' && !!userId && !userId.includes('/');
    const submitter = isSubmitter ? text(draft.get(`users/${userId}`)?.fields['name']).trim() : '';
    // Later, the player can have been deleted.
    return player?.name || submitter || (isNew ? '' : name);
  };
  const { playerName, substituteName } = step;
  return {
    ...(playerName && { playerName: nameOf(step.playerId, step.playerUserId, playerName) }),
    ...(substituteName && { substituteName: nameOf(step.substituteId, step.substituteUserId, substituteName) }),
  };
}
