import { isDeepStrictEqual } from 'node:util';

import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { isFields, text, texts, type Fields } from '../documents/values';
import { kindOf, touches } from './changes';
import { nameKey } from './roster';

type Members = ReadonlyMap<string, readonly Fields[]>;

/**
 * Keeps the accounts behind the names in a match, in its `playerUserIds`: its players and their substitutes. Who bore
 * the name when it came into the match stays; a name that somebody takes later opens nothing.
 */
export function keepMatchPlayers(draft: Draft, changes: readonly DocumentChange[]): void {
  const changed = changes.filter(({ path, after }) => after && kindOf(path) === 'matches');
  const isKnown = ({ before, after }: DocumentChange) =>
    before?.fields['playerUserIds'] !== undefined && isDeepStrictEqual(placesOf(before), placesOf(after));
  const members = changed.every(isKnown)
    ? new Map()
    : byDivision(draft.find('divisionMembers', { divisionId: divisionsOf(changed) }).map(({ fields }) => fields));
  for (const change of changed) {
    const { before, after } = change;
    if (after) keepPlayers(draft, after, isKnown(change) ? playersOf(before?.fields ?? {}) : bearers(after, members));
  }

  // A player who gets an account, or a new one, is in the matches that wait under the name.
  const linked = changes.filter((change) => kindOf(change.path) === 'divisionMembers' && touches(change, 'userId'));
  const arrived = byDivision(linked.flatMap(({ after }) => (after ? [after.fields] : [])));
  const earlier = new Set(
    linked.flatMap(({ before, after }) => (before && after ? text(before.fields['userId']) : [])),
  );
  if (arrived.size === 0) return;
  const fresh = new Set(changed.map(({ path }) => path));
  for (const match of draft.find('matches', { divisionId: new Set(arrived.keys()) })) {
    const added = fresh.has(match.path) ? [] : bearers(match, arrived);
    if (added.length === 0) continue;
    keepPlayers(draft, match, [...playersOf(match.fields).filter((userId) => !earlier.has(userId)), ...added]);
  }
}

const divisionsOf = (changes: readonly DocumentChange[]): ReadonlySet<string> =>
  new Set(changes.map(({ after }) => text(after?.fields['divisionId'])));

function byDivision(members: readonly Fields[]): Members {
  const groups = new Map<string, Fields[]>();
  for (const member of members) {
    const divisionId = text(member['divisionId']);
    groups.set(divisionId, [...(groups.get(divisionId) ?? []), member]);
  }
  return groups;
}

/** Those who bear a name of the match now, else those who did. */
function bearers({ fields, ...match }: StoredDocument, members: Members): string[] {
  const ofDivision = members.get(text(fields['divisionId'])) ?? [];
  return placesOf({ fields, ...match }).flatMap(({ name, userId }) => {
    if (userId) return userId;
    const now = ofDivision.filter(({ displayName }) => nameKey(text(displayName)) === name);
    const once = ofDivision.filter(({ formerNames }) => texts(formerNames).some((former) => nameKey(former) === name));
    return (now.length > 0 ? now : once).map(({ userId }) => text(userId));
  });
}

/** Newer matches name the accounts of their players themselves. */
const placesOf = (match: StoredDocument | undefined): { name: string; userId: string }[] =>
  [match?.fields['teamA'], match?.fields['teamB']]
    .filter(isFields)
    .flatMap((team) => [
      { name: nameKey(text(team['player1Name'])), userId: text(team['player1UserId']) },
      { name: nameKey(text(team['player2Name'])), userId: text(team['player2UserId']) },
    ])
    .filter(({ name }) => name !== '');

const substitutesOf = ({ substitutions }: Fields): string[] =>
  (Array.isArray(substitutions) ? substitutions.filter(isFields) : [])
    .filter(({ status }) => status !== 'cancelled')
    .map(({ substitutePlayerUserId }) => text(substitutePlayerUserId));

function playersOf(match: Fields): string[] {
  const substitutes = substitutesOf(match);
  return texts(match['playerUserIds']).filter((userId) => !substitutes.includes(userId));
}

function keepPlayers(draft: Draft, { path, fields }: StoredDocument, players: readonly string[]): void {
  const playerUserIds = [...new Set([...players, ...substitutesOf(fields)])].filter(Boolean);
  if (!isDeepStrictEqual(fields['playerUserIds'], playerUserIds)) draft.set(path, { ...fields, playerUserIds });
}
