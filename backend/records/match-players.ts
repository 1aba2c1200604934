import { isDeepStrictEqual } from 'node:util';

import { mapDivisionMember, type DivisionMember } from '../../src/app/core/data/competition/division-member.record';
import { mapMatch, type Match } from '../../src/app/core/data/matches/match.record';
import { getSeasonIdFromDivisionId } from '../../src/app/core/names/competition-id.rules';
import { playersOf, withPlayers } from '../../src/app/core/names/match-seats.rules';
import { isPlaceTaken } from '../../src/app/domain/matches/match-players.rules';
import type { DocumentChange, DocumentReader, Draft, StoredDocument } from '../documents/documents';
import { Beginning, Having } from '../documents/search';
import { isFields, maps, storedRecord, text, texts, withoutFields, type Fields } from '../documents/values';
import { clubIdOf } from '../rules/roles';
import { cardNamed } from './account-holders';
import { changesOf, createdIn } from './changes';
import { withPlayerIds, type OlderPlace } from './older/older-matches.rules';

/** A player or substitute with an account, in the form that the access rules read. */
export interface MatchPerson extends Fields {
  /** The same id as `personIdOf` returns. */
  readonly playerId: string;
  /** The partner and the partner's substitutes. */
  readonly partnerIds: readonly string[];
  readonly isReplaced: boolean;
  /** Whether there is a request for a substitute of this player, open or answered. */
  readonly hasAsked: boolean;
  /** Whether the player has left the season. The match still lists the player. */
  readonly hasLeft: boolean;
}

/**
 * Returns the user id of a player. `personId` is usually the id of a card, which must belong to this club. Older data
 * has no cards: then `personId` is the user id itself.
 */
export function accountOf(reader: DocumentReader, personId: string, ownClubId: () => string): string {
  // Unidentified players have ids like "name:…". A slash would change the document path.
  if (!personId || /^name:|\//.test(personId)) return '';
  const card = reader.get(`clubPlayers/${personId}`);
  // A place without any other id identifies its player, who has no account.
  if (!card) return reader.get(`divisionMembers/${personId}`) ? '' : personId;
  return card.fields['clubId'] === ownClubId() ? text(card.fields['userId']) : '';
}

/**
 * Updates `people`, `playerIds` and `playerUserIds` of a match: its players and their substitutes. Also runs for all
 * matches of a card whose account changes.
 */
export function keepMatchPlayers(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { before, after } of changesOf(changes, 'matches')) {
    if (after) keepPeople(draft, after, isDeepStrictEqual(teamsOf(before), teamsOf(after)));
  }

  const linked = changesOf(changes, 'clubPlayers', 'userId').flatMap(({ before, after }) =>
    before && after ? after.id : [],
  );
  // These players' matches may still name them by their accounts.
  const withNewCard = changesOf(changes, 'divisionMembers', 'clubPlayerId').flatMap(({ after }) =>
    after?.fields['clubPlayerId'] ? text(after.fields['userId']) : [],
  );
  const played = draft.find('matches', { playerIds: new Having(new Set([...linked, ...withNewCard])) });
  for (const match of played) keepPeople(draft, match, true, new Set(linked));

  // The event of a message can arrive before that of its match. A new substitute only gets the push as one of its people.
  for (const { fields } of createdIn(changes, 'messages')) {
    if (fields['systemKind'] !== 'substitute_assigned') continue;
    const [, matchId] = /__match__(.+)/.exec(text(fields['channelId'])) ?? [];
    const match = matchId ? draft.get(`matches/${matchId}`) : undefined;
    if (match) keepPeople(draft, match, true);
  }
}

const teamsOf = (match: StoredDocument | undefined) => [match?.fields['teamA'], match?.fields['teamB']];

function keepPeople(
  draft: Draft,
  stored: StoredDocument,
  isSeated: boolean,
  linked: ReadonlySet<string> = new Set(),
): void {
  const known = accountsIn(stored.fields);
  const ownClubId = () => clubIdOf(draft, stored.fields);
  const accountFor = (playerId: string): string =>
    (linked.has(playerId) ? undefined : known.get(playerId)) ?? accountOf(draft, playerId, ownClubId);
  const seated = identified(draft, stored, isSeated);
  const match = withCards(draft, seated, accountFor);
  const active = (match.substitutions ?? []).filter(({ status }) => status !== 'cancelled');
  // The player of each of the four seats, followed by the substitutes: a substitute can be replaced too.
  const places = playersOf(match).map(({ id }) => [id]);
  for (const { status, replacedPlayerId = '', substitutePlayerId = '' } of active) {
    // A player of this match can't also be a substitute in it.
    if (status !== 'assigned' || !substitutePlayerId || places.flat().includes(substitutePlayerId)) continue;
    places.find((ids) => ids.includes(replacedPlayerId))?.push(substitutePlayerId);
  }
  const replacedWhere = (matches: (one: (typeof active)[number]) => boolean) =>
    new Set(active.filter(matches).map(({ replacedPlayerId }) => replacedPlayerId));
  const asked = replacedWhere(() => true);
  const replaced = replacedWhere(isPlaceTaken);
  const left = replacedWhere(({ origin }) => origin === 'season_withdrawal');

  const people: Record<string, MatchPerson> = {};
  // Players come before substitutes: if a player and a substitute share an account, it counts as the player's.
  const playerIds = [...places.map(([id]) => id!), ...places.flatMap(([, ...ids]) => ids)];
  for (const playerId of playerIds) {
    const userId = accountFor(playerId);
    if (!userId || people[userId]) continue;
    people[userId] = {
      playerId,
      partnerIds: places[places.findIndex((ids) => ids.includes(playerId)) ^ 1]!,
      isReplaced: replaced.has(playerId),
      hasAsked: asked.has(playerId),
      hasLeft: left.has(playerId),
    };
  }
  const kept = {
    ...identifiedRequests(stored.fields, match, people),
    ...(match !== seated && { teamA: storedRecord(match.teamA), teamB: storedRecord(match.teamB) }),
    people,
    playerIds,
    playerUserIds: Object.keys(people),
  };
  if (!isDeepStrictEqual(stored.fields, kept)) draft.set(stored.path, kept);
}

/** Replaces the ids of accounts by those of the cards that the players' places have got since. */
function withCards(draft: Draft, match: Match, accountFor: (playerId: string) => string): Match {
  const { substitutions = [] } = match;
  const players = [
    ...playersOf(match).map(({ id }) => id),
    ...substitutions.map(({ substitutePlayerId = '' }) => substitutePlayerId),
  ];
  const accounts = new Set(players.filter((id) => id && accountFor(id) === id));
  const seasonId = getSeasonIdFromDivisionId(match.divisionId);
  const places = draft
    .find('divisionMembers', { userId: accounts })
    .filter(
      ({ fields }) => fields['clubPlayerId'] && getSeasonIdFromDivisionId(text(fields['divisionId'])) === seasonId,
    );
  if (places.length === 0) return match;
  const cardOf = (id = '', name = ''): string => {
    const own = places.filter(({ fields }) => fields['userId'] === id);
    return text(cardNamed(own, name)?.fields['clubPlayerId']) || id;
  };
  return {
    ...withPlayers(match, ({ id, name }) => ({ id: cardOf(id, name), name })),
    substitutions: substitutions.map((one) => ({
      ...one,
      replacedPlayerId: cardOf(one.replacedPlayerId, one.replacedPlayerName),
      substitutePlayerId: cardOf(one.substitutePlayerId, one.substitutePlayerName),
    })),
  };
}

/**
 * Adds missing player ids to older requests for substitutes, because access rules compare ids, not names. Also updates
 * the substitutes' accounts, because a player can be chosen before they have one.
 */
function identifiedRequests(
  fields: Fields,
  { substitutions = [] }: Match,
  people: Readonly<Record<string, MatchPerson>>,
): Fields {
  if (!Array.isArray(fields['substitutions'])) return fields;
  const requests = maps(fields['substitutions']).map((request) => {
    const known = substitutions.find(({ id }) => id === text(request['id']));
    const { replacedPlayerId, substitutePlayerId } = known ?? {};
    const account = substitutePlayerId && Object.keys(people).find((id) => people[id]?.playerId === substitutePlayerId);
    return {
      ...request,
      ...(replacedPlayerId && { replacedPlayerId }),
      ...(substitutePlayerId && { substitutePlayerId }),
      ...(account && { substitutePlayerUserId: account }),
    };
  });
  return { ...fields, substitutions: requests };
}

/**
 * Returns the stored user id for each player id of the match, or '' if there is none. So only the cards of new players
 * must be read.
 */
function accountsIn({ people, playerIds }: Fields): ReadonlyMap<string, string> {
  if (!isFields(people)) return new Map();
  const accounts = new Map(texts(playerIds).map((id) => [id, '']));
  for (const [userId, person] of Object.entries(people)) {
    if (isFields(person)) accounts.set(text(person['playerId']), userId);
  }
  return accounts;
}

/**
 * Adds player ids to older matches that store only names, by looking for the names in the division, then in the season.
 * A player who was identified once keeps the seat until the teams change.
 */
function identified(draft: Draft, { id, fields }: StoredDocument, isSeated: boolean): Match {
  const match = mapMatch(id, isSeated ? fields : withoutFields(fields, 'playerIds'));
  if (withPlayerIds(match, []) === match) return match;
  const among = (divisionId: string | Beginning) =>
    withPlayerIds(
      match,
      draft
        .find('divisionMembers', { divisionId })
        .map(({ id, fields }) => ({ ...fields, id }) as unknown as OlderPlace),
    );
  const near = match.substitutions ? undefined : among(match.divisionId);
  const isKnown = near && playersOf(near).every((player) => !player.id.startsWith('name:'));
  return isKnown ? near : among(new Beginning(`${getSeasonIdFromDivisionId(match.divisionId)}-`));
}

/** The players of a division, as the app reads them. */
export const membersIn = (draft: Draft, divisionId: string): DivisionMember[] =>
  draft.find('divisionMembers', { divisionId }).map(({ id, fields }) => mapDivisionMember(id, fields));

/** The players and substitutes of a match, by their accounts. */
export const peopleOf = ({ people }: Fields): ReadonlyMap<string, MatchPerson> =>
  new Map(Object.entries((isFields(people) ? people : {}) as Record<string, MatchPerson>));

/** The accounts that can read the match's channel. */
export const readersOfMatch = (match: Fields): string[] =>
  [...peopleOf(match)].flatMap(([userId, { hasLeft }]) => (hasLeft ? [] : userId));
