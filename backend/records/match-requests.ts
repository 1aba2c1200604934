import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { isFields, maps, text, texts, type Fields } from '../documents/values';
import { groupedBy } from '../../src/app/core/tools/lists';
import { leagueIdOf } from '../rules/roles';
import { changesOf } from './changes';

/** Closes open requests for a substitute or another date once the result is official. */
export function endMatchRequests(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, after } of changesOf(changes, 'matches')) {
    if (!isWaiting(after?.fields)) continue;
    // Trigger events may arrive late, so the current match decides.
    const match = draft.get(path)?.fields;
    if (!match || !isWaiting(match)) continue;
    const { substitutions, rescheduleMeta, workflowMeta } = match;
    const { finalizedAt, finalizedByName } = isFields(workflowMeta) ? workflowMeta : {};
    const resolution = { resolvedAt: text(finalizedAt), resolvedByName: text(finalizedByName) };
    draft.update(path, {
      ...(Array.isArray(substitutions) && {
        substitutions: maps(substitutions).map((one) => (isUnanswered(one) ? { ...one, status: 'cancelled' } : one)),
      }),
      ...(asksForDay(match) &&
        isFields(rescheduleMeta) && {
          rescheduleMeta: {
            ...rescheduleMeta,
            ...resolution,
            status: 'rejected',
            resolutionNote: 'Played as scheduled.',
          },
        }),
    });
  }
}

/** The longest score to store, in characters of JSON. A score of three sets has about 100. */
const longestScore = 500;

/**
 * Prevents one player from filling the match document up to its size limit. Keeps one request for a substitute per
 * player (older apps leave cancelled ones behind) and reverts a score that is too long.
 */
export function limitMatchSize(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, before, after } of changesOf(changes, 'matches')) {
    const match = after && draft.get(path);
    if (!match) continue;
    const requests = maps(match.fields['substitutions']);
    const ofEach = groupedBy(requests, ({ replacedPlayerId }) => text(replacedPlayerId));
    const left = [...ofEach].flatMap(([playerId, own]) =>
      playerId ? (own.find(({ status }) => status !== 'cancelled') ?? own.at(-1)!) : own,
    );
    if (left.length < requests.length)
      draft.update(path, { substitutions: requests.filter((one) => left.includes(one)) });
    if (JSON.stringify(match.fields['score'] ?? null).length > longestScore)
      draft.update(path, { score: before?.fields['score'] ?? [] });
  }
}

const isWaiting = (match: Fields | undefined): boolean =>
  match?.['status'] === 'final' && (asksForDay(match) || maps(match['substitutions']).some(isUnanswered));

const asksForDay = ({ rescheduleMeta }: Fields): boolean =>
  isFields(rescheduleMeta) && ['requested', 'waiting_new_date'].includes(text(rescheduleMeta['status']));

/**
 * Whether a request for a substitute is closed with the result. Requests for players who have left the season stay
 * open: these players don't play in any case.
 */
const isUnanswered = ({ status, origin }: Fields): boolean => status === 'requested' && origin !== 'season_withdrawal';

/**
 * The substitutes of `match` who aren't in `other`, the same match before or after a change. An older match may name them
 * only by their accounts, until the server adds the ids of their cards.
 */
export function substitutesOnlyIn(match: StoredDocument, other: StoredDocument): Fields[] {
  const chosen = ({ fields }: StoredDocument) =>
    maps(fields['substitutions']).filter(({ status }) => status === 'assigned');
  const idsOf = ({ substitutePlayerId, substitutePlayerUserId }: Fields) =>
    [text(substitutePlayerId), text(substitutePlayerUserId)].filter(Boolean);
  const others = new Set(chosen(other).flatMap(idsOf));
  return chosen(match).filter((one) => !idsOf(one).some((id) => others.has(id)));
}

/** Removes former substitutes of a match from the lists of people in the match's channel. */
export function removeFormerSubstitutes(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { before, after } of changesOf(changes, 'matches')) {
    if (!before || !after) continue;
    const gone = substitutesOnlyIn(before, after);
    const channel = gone.length > 0 ? draft.get(channelPathOf(after)) : undefined;
    if (!channel) continue;
    const accounts = gone.map(({ substitutePlayerUserId }) => substitutePlayerUserId);
    const placeholders = new Map(
      gone.map((one) => [text(one['substitutePlayerName']), text(one['displayPlaceholderName'])]),
    );
    const { allowedUserIds, allowedPlayerNames, participantNames } = channel.fields;
    draft.update(channel.path, {
      allowedUserIds: texts(allowedUserIds).filter((id) => !accounts.includes(id)),
      allowedPlayerNames: texts(allowedPlayerNames).filter((name) => !placeholders.has(name)),
      // Restore the placeholder "Sub" of a player who has left the season. The substitute's name had replaced it.
      participantNames: texts(participantNames).map((name) => placeholders.get(name) || name),
    });
  }
}

export const channelPathOf = ({ id, fields }: StoredDocument): string => `chats/${leagueIdOf(fields)}__match__${id}`;
