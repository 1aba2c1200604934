import type { DocumentChange, Draft } from '../documents/documents';
import { isFields, text, texts, type Fields } from '../documents/values';
import { getLeagueIdFromDivisionId } from '../../src/app/core/names/competition-id.rules';
import { kindOf } from './changes';
import { nameKey } from './roster';

/** What the players have asked for and nobody has answered ends with the official result: the match has been played. */
export function endMatchRequests(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, after } of changes) {
    if (kindOf(path) !== 'matches' || !isWaiting(after?.fields)) continue;
    // News may come late: what the match says by now counts.
    const match = draft.get(path)?.fields;
    if (!match || !isWaiting(match)) continue;
    const { substitutions, rescheduleMeta, workflowMeta } = match;
    const { finalizedAt, finalizedByName } = isFields(workflowMeta) ? workflowMeta : {};
    const resolution = { resolvedAt: text(finalizedAt), resolvedByName: text(finalizedByName) };
    draft.update(path, {
      ...(Array.isArray(substitutions) && {
        substitutions: substitutionsOf(match).map((one) => (isUnanswered(one) ? { ...one, status: 'cancelled' } : one)),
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

const isWaiting = (match: Fields | undefined): boolean =>
  match?.['status'] === 'final' && (asksForDay(match) || substitutionsOf(match).some(isUnanswered));

const asksForDay = ({ rescheduleMeta }: Fields): boolean =>
  isFields(rescheduleMeta) && ['requested', 'waiting_new_date'].includes(text(rescheduleMeta['status']));

const substitutionsOf = ({ substitutions }: Fields): readonly Fields[] =>
  Array.isArray(substitutions) ? substitutions.filter(isFields) : [];

/** Who has left the season does not play, whether or not somebody was found. */
const isUnanswered = ({ status, origin }: Fields): boolean => status === 'requested' && origin !== 'season_withdrawal';

/**
 * Whoever was chosen by mistake has no part in the match any more, and leaves its channel. Their phone hears of it first.
 * Answers the channels that have changed.
 */
export function letSubstitutesGo(draft: Draft, changes: readonly DocumentChange[]): DocumentChange[] {
  const left: string[] = [];
  for (const { path, before, after } of changes) {
    if (kindOf(path) !== 'matches' || !before || !after) continue;
    const chosen = ({ fields }: typeof after) => substitutionsOf(fields).filter(({ status }) => status === 'assigned');
    const standing = chosen(after);
    const gone = chosen(before).filter(
      (one) => !standing.some((other) => other['substitutePlayerName'] === one['substitutePlayerName']),
    );
    if (gone.length === 0) continue;
    const channelPath = `chats/${getLeagueIdFromDivisionId(text(after.fields['divisionId']))}__match__${after.id}`;
    const channel = draft.get(channelPath);
    if (!channel) continue;
    const accounts = gone.map(({ substitutePlayerUserId }) => text(substitutePlayerUserId));
    const names = new Map(
      gone.map((one) => [nameKey(text(one['substitutePlayerName'])), text(one['displayPlaceholderName'])]),
    );
    const { allowedUserIds, allowedPlayerNames, participantNames } = channel.fields;
    draft.update(channelPath, {
      allowedUserIds: texts(allowedUserIds).filter((id) => !accounts.includes(id)),
      allowedPlayerNames: texts(allowedPlayerNames).filter((name) => !names.has(nameKey(name))),
      // Where the player had left the season, the substitute's name stood in the place of "Sub".
      participantNames: texts(participantNames).map((name) => names.get(nameKey(name)) || name),
    });
    left.push(channelPath);
  }
  return draft.changes().filter(({ path }) => left.includes(path));
}
