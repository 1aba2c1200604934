import { isDeepStrictEqual } from 'node:util';

import { getSeasonIdFromDivisionId } from '../../src/app/core/names/competition-id.rules';
import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { Having, joined } from '../documents/search';
import { isFields, text, texts, type Fields } from '../documents/values';
import { kindOf, touches } from './changes';
import { nameKey, ownersOf } from './roster';

type Members = ReadonlyMap<string, readonly Fields[]>;

/** Somebody of a match, as the access rules ask for it: the names are those that stand in it. */
interface MatchPerson {
  readonly name: string;
  readonly partnerName: string;
  /** Somebody else has taken the place. */
  readonly isReplaced: boolean;
  readonly isSubstitute: boolean;
}
type People = ReadonlyMap<string, MatchPerson>;

/**
 * Keeps the accounts behind the names in a match, in its `people` and `playerUserIds`: its players and their substitutes.
 * Who bore the name when it came into the match stays, whatever becomes of substitutions; a name that somebody takes
 * later opens nothing.
 */
export function keepMatchPlayers(draft: Draft, changes: readonly DocumentChange[]): void {
  const changed = changes.filter(({ path, after }) => after && kindOf(path) === 'matches');
  const isKnown = ({ before, after }: DocumentChange) =>
    before?.fields['people'] !== undefined && isDeepStrictEqual(placesOf(before), placesOf(after));
  const members = changed.every(isKnown)
    ? new Map()
    : byDivision(draft.find('divisionMembers', { divisionId: divisionsOf(changed) }).map(({ fields }) => fields));
  for (const change of changed) {
    const { before, after } = change;
    if (!after) continue;
    // News may come late: what has been found out since must stay.
    const known = after.fields['people'] === undefined ? before : after;
    keepPeople(draft, after, isKnown(change) ? playersOf(known?.fields ?? {}) : bearers(draft, after, members));
  }

  followAccounts(draft, changes, new Set(changed.map(({ path }) => path)));
}

/** A player who gets an account, or another one, is in the matches that wait under the name. */
function followAccounts(draft: Draft, changes: readonly DocumentChange[], fresh: ReadonlySet<string>): void {
  const linked = changes.filter((change) => kindOf(change.path) === 'divisionMembers' && touches(change, 'userId'));
  const arrived = byDivision(linked.flatMap(({ after }) => (after ? [after.fields] : [])));
  if (arrived.size === 0) return;
  const earlier = new Set(linked.flatMap(({ before }) => text(before?.fields['userId']) || []));
  const moves = linked.flatMap(moveOf);
  const found = joined(
    draft.find('matches', { divisionId: new Set(arrived.keys()) }),
    // Substitutes play in other divisions too.
    draft.find('matches', { playerUserIds: new Having(moves.map(({ from }) => from)) }),
  );
  for (const stored of found) {
    const { divisionId } = stored.fields;
    const season = getSeasonIdFromDivisionId(text(divisionId));
    const accounts = new Map(moves.flatMap(({ seasonId, from, to }) => (seasonId === season ? [[from, to]] : [])));
    const match = withAccounts(stored, accounts);
    const added = fresh.has(match.path) || !arrived.has(text(divisionId)) ? new Map() : bearers(draft, match, arrived);
    if (match === stored && added.size === 0) continue;
    const stayed = [...playersOf(match.fields)].filter(([userId]) => !earlier.has(userId));
    keepPeople(draft, match, new Map([...stayed, ...added]));
  }
}

interface Move {
  readonly seasonId: string;
  readonly from: string;
  readonly to: string;
}

/** A place that somebody else takes is no change of account. */
function moveOf({ before, after }: DocumentChange): Move[] {
  const [from, to] = [text(before?.fields['userId']), text(after?.fields['userId'])];
  const cards = new Set([before, after].map((place) => text(place?.fields['clubPlayerId'])).filter(Boolean));
  if (!from || !to || cards.size > 1) return [];
  return [{ seasonId: getSeasonIdFromDivisionId(text(after?.fields['divisionId'])) ?? '', from, to }];
}

const playerFields = ['player1UserId', 'player2UserId'];
const substitutionFields = ['replacedPlayerUserId', 'partnerPlayerUserId', 'substitutePlayerUserId'];

/** The match itself, unless it names one of the accounts. */
function withAccounts(match: StoredDocument, accounts: ReadonlyMap<string, string>): StoredDocument {
  const renamed = (part: Fields, names: readonly string[]): Fields => {
    const found = names.flatMap((name) => {
      const account = accounts.get(text(part[name]));
      return account === undefined ? [] : [[name, account] as const];
    });
    return { ...part, ...Object.fromEntries(found) };
  };
  const { teamA, teamB, substitutions } = match.fields;
  const fields = {
    ...match.fields,
    ...(isFields(teamA) && { teamA: renamed(teamA, playerFields) }),
    ...(isFields(teamB) && { teamB: renamed(teamB, playerFields) }),
    ...(Array.isArray(substitutions) && {
      substitutions: substitutions.filter(isFields).map((one) => renamed(one, substitutionFields)),
    }),
  };
  return isDeepStrictEqual(fields, match.fields) ? match : { ...match, fields };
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
function bearers(draft: Draft, match: StoredDocument, members: Members): People {
  const ofDivision = members.get(text(match.fields['divisionId'])) ?? [];
  const bearersOf = ({ name, userId }: Place): string[] => {
    if (userId) return [userId];
    const key = nameKey(name);
    const now = ofDivision.filter(({ displayName }) => nameKey(text(displayName)) === key);
    const once = ofDivision.filter(({ formerNames }) => texts(formerNames).some((former) => nameKey(former) === key));
    return ownersOf(draft, name, now.length > 0 ? now : once).map(({ userId }) => text(userId));
  };
  return new Map(
    placesOf(match).flatMap((place) =>
      bearersOf(place).map((userId) => [userId, personAt(place.name, place.partnerName)] as const),
    ),
  );
}

const personAt = (name: string, partnerName: string, isSubstitute = false): MatchPerson => ({
  name,
  partnerName,
  isReplaced: false,
  isSubstitute,
});

interface Place {
  readonly name: string;
  readonly partnerName: string;
  /** Newer matches name the accounts of their players themselves. */
  readonly userId: string;
}

const placesOf = (match: StoredDocument | undefined): readonly Place[] =>
  [match?.fields['teamA'], match?.fields['teamB']]
    .filter(isFields)
    .flatMap((team) => {
      const [first, second] = [text(team['player1Name']), text(team['player2Name'])];
      return [
        { name: first, partnerName: second, userId: text(team['player1UserId']) },
        { name: second, partnerName: first, userId: text(team['player2UserId']) },
      ];
    })
    .filter(({ name }) => nameKey(name) !== '');

const playersOf = ({ people }: Fields): People =>
  new Map(
    Object.entries(isFields(people) ? people : {}).flatMap(([userId, person]) =>
      isFields(person) && person['isSubstitute'] !== true
        ? [[userId, personAt(text(person['name']), text(person['partnerName']))] as const]
        : [],
    ),
  );

/** Who stays away. The account tells: a substitute may be called like an opponent. */
function awayIn(
  people: readonly (readonly [userId: string, person: MatchPerson])[],
  { replacedPlayerUserId, replacedPlayerName }: Fields,
): MatchPerson | undefined {
  const known = people.find(([userId]) => userId !== '' && userId === replacedPlayerUserId);
  const called = people.find(([, { name }]) => nameKey(name) === nameKey(text(replacedPlayerName)));
  return (known ?? called)?.[1];
}

function keepPeople(draft: Draft, { path, fields }: StoredDocument, players: People): void {
  const { substitutions } = fields;
  const standing = (Array.isArray(substitutions) ? substitutions.filter(isFields) : []).filter(
    ({ status }) => status !== 'cancelled',
  );
  // In the order in which they were asked for: a substitute may be replaced as well, and has the same partner.
  const substitutes: [string, MatchPerson][] = [];
  for (const substitution of standing) {
    const partnerName = awayIn([...players, ...substitutes], substitution)?.partnerName ?? '';
    const { substitutePlayerName, substitutePlayerUserId } = substitution;
    substitutes.push([text(substitutePlayerUserId), personAt(text(substitutePlayerName), partnerName, true)]);
  }
  // Nobody becomes a substitute of a match in which they play.
  const all = [...new Map([...players, ...substitutes.filter(([userId]) => !players.has(userId))])].filter(
    ([userId]) => userId !== '',
  );
  // Who has left the season stands in the match until somebody plays for them.
  const isAway = ({ status, origin }: Fields) => status === 'assigned' || origin === 'season_withdrawal';
  const away = standing.filter(isAway).flatMap((one) => awayIn(all, one) ?? []);
  const isReplaced = ({ name, partnerName, isSubstitute }: MatchPerson) =>
    away.some(
      (one) =>
        nameKey(one.name) === nameKey(name) && one.partnerName === partnerName && one.isSubstitute === isSubstitute,
    );
  const people = Object.fromEntries(
    all.map(([userId, person]) => [userId, { ...person, isReplaced: isReplaced(person) }]),
  );
  const kept = { people, playerUserIds: all.map(([userId]) => userId) };
  if (isDeepStrictEqual({ people: fields['people'], playerUserIds: fields['playerUserIds'] }, kept)) return;
  draft.set(path, { ...fields, ...kept });
}
