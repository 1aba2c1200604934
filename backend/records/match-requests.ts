import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { isFields, maps, text, texts, type Fields } from '../documents/values';
import { mapMatch } from '../../src/app/core/data/matches/match.record';
import { substitutionOf } from '../../src/app/core/names/match-player-name.rules';
import { playersOf } from '../../src/app/core/names/match-seats.rules';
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

/** Lists the substitutes of a match in its channel, there also in place of players who have left the season. */
export function keepListedSubstitutes(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, before, after } of changesOf(changes, 'matches')) {
    if (!before || !after) continue;
    const isChanged = substitutesOnlyIn(before, after).length + substitutesOnlyIn(after, before).length > 0;
    // Trigger events may arrive late, so the current match decides.
    const stored = isChanged ? draft.get(path) : undefined;
    const channel = stored && draft.get(channelPathOf(stored));
    if (!channel) continue;
    const match = mapMatch(stored.id, stored.fields);
    const players = playersOf(match);
    const chosen = (match.substitutions ?? []).filter(({ status }) => status === 'assigned');
    draft.update(channel.path, {
      allowedUserIds: chosen.flatMap(({ substitutePlayerUserId }) => substitutePlayerUserId || []),
      allowedPlayerNames: chosen.flatMap(({ substitutePlayerName }) => substitutePlayerName || []),
      participantNames: texts(channel.fields['participantNames']).map((name, place) => {
        const { displayPlaceholderName, substitutePlayerName } = substitutionOf(match, players[place]?.id ?? '') ?? {};
        return displayPlaceholderName ? substitutePlayerName || displayPlaceholderName : name;
      }),
    });
  }
}

export const channelPathOf = ({ id, fields }: StoredDocument): string => `chats/${leagueIdOf(fields)}__match__${id}`;
