import { isDeepStrictEqual } from 'node:util';

import { mapMatch, type Match } from '../../src/app/core/data/matches/match.record';
import { getLeagueIdFromDivisionId, getSeasonIdFromDivisionId } from '../../src/app/core/names/competition-id.rules';
import { playersOf, withPlayerIds, type NamedPlace } from '../../src/app/core/names/match-seats.rules';
import { isPlaceTaken } from '../../src/app/domain/matches/match-players.rules';
import type { DocumentChange, DocumentReader, Draft, StoredDocument } from '../documents/documents';
import { Beginning, Having } from '../documents/search';
import { isFields, text, texts, withoutFields, type Fields, type FieldValue } from '../documents/values';
import { leagueClubId } from '../rules/roles';
import { kindOf, touches } from './changes';

/** Somebody with an account in a match, as the access rules ask for it. */
interface MatchPerson extends Fields {
  /** As `personIdOf` has it. */
  readonly playerId: string;
  /** Who plays beside them, or would: also whoever has come for the partner. */
  readonly partnerIds: readonly string[];
  /** Somebody else has taken the place. */
  readonly isReplaced: boolean;
  /** A substitute is looked for, or found. */
  readonly hasAsked: boolean;
  /** Gone from the season, though the match still names them. */
  readonly hasLeft: boolean;
}

/**
 * The account behind a person's id: that of the card, if it is one of the own club. People of before there were cards are
 * known by their accounts.
 */
export function accountOf(reader: DocumentReader, personId: string, ownClubId: () => string): string {
  // A name stands for whom nobody knows, and no id may lead anywhere else.
  if (!personId || /^name:|\//.test(personId)) return '';
  const card = reader.get(`clubPlayers/${personId}`);
  if (!card) return personId;
  return card.fields['clubId'] === ownClubId() ? text(card.fields['userId']) : '';
}

/**
 * Keeps who is in a match, in its `people`, `playerIds` and `playerUserIds`: its players and their substitutes. Whoever
 * gets an account, or another one, is in their matches with it.
 */
export function keepMatchPlayers(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, before, after } of changes) {
    if (after && kindOf(path) === 'matches')
      keepPeople(draft, after, isDeepStrictEqual(teamsOf(before), teamsOf(after)));
  }

  const isLinked = (change: DocumentChange) =>
    kindOf(change.path) === 'clubPlayers' && change.before && change.after && touches(change, 'userId');
  const cards = new Set(changes.filter(isLinked).map(({ after }) => after!.id));
  for (const match of draft.find('matches', { playerIds: new Having(cards) })) keepPeople(draft, match, true, cards);
}

const teamsOf = (match: StoredDocument | undefined) => [match?.fields['teamA'], match?.fields['teamB']];

function keepPeople(
  draft: Draft,
  stored: StoredDocument,
  isSeated: boolean,
  linked: ReadonlySet<string> = new Set(),
): void {
  const match = identified(draft, stored, isSeated);
  const standing = (match.substitutions ?? []).filter(({ status }) => status !== 'cancelled');
  // Who plays in each of the four places, one after the other: a substitute may be replaced as well.
  const places = playersOf(match).map(({ id }) => [id]);
  for (const { status, replacedPlayerId = '', substitutePlayerId = '' } of standing) {
    // Nobody becomes a substitute of a match in which they play.
    if (status !== 'assigned' || !substitutePlayerId || places.flat().includes(substitutePlayerId)) continue;
    places.find((ids) => ids.includes(replacedPlayerId))?.push(substitutePlayerId);
  }
  const whereAway = (isSo: (one: (typeof standing)[number]) => boolean) =>
    new Set(standing.filter(isSo).map(({ replacedPlayerId }) => replacedPlayerId));
  const asked = whereAway(() => true);
  const replaced = whereAway(isPlaceTaken);
  const left = whereAway(({ origin }) => origin === 'season_withdrawal');

  const known = accountsIn(stored.fields);
  const ownClubId = () => leagueClubId(draft, getLeagueIdFromDivisionId(match.divisionId));
  const people: Record<string, MatchPerson> = {};
  // The players first, then their substitutes.
  const playerIds = [...places.map(([id]) => id!), ...places.flatMap(([, ...ids]) => ids)];
  for (const playerId of playerIds) {
    const userId = (linked.has(playerId) ? undefined : known.get(playerId)) ?? accountOf(draft, playerId, ownClubId);
    if (!userId || people[userId]) continue;
    people[userId] = {
      playerId,
      partnerIds: places[places.findIndex((ids) => ids.includes(playerId)) ^ 1]!,
      isReplaced: replaced.has(playerId),
      hasAsked: asked.has(playerId),
      hasLeft: left.has(playerId),
    };
  }
  const kept = { ...identifiedRequests(stored.fields, match), people, playerIds, playerUserIds: Object.keys(people) };
  if (!isDeepStrictEqual(stored.fields, kept)) draft.set(stored.path, kept);
}

/** Older requests for substitutes know people by name alone, and the access rules ask for their ids. */
function identifiedRequests(fields: Fields, { substitutions = [] }: Match): Fields {
  const known = new Map(substitutions.map((one) => [one.id, one]));
  const stored = fields['substitutions'];
  if (!Array.isArray(stored)) return fields;
  const identify = (request: FieldValue): FieldValue => {
    const { replacedPlayerId, substitutePlayerId } = (isFields(request) && known.get(text(request['id']))) || {};
    const ids = { ...(replacedPlayerId && { replacedPlayerId }), ...(substitutePlayerId && { substitutePlayerId }) };
    return isFields(request) ? { ...request, ...ids } : request;
  };
  return { ...fields, substitutions: stored.map(identify) };
}

/** What is kept of a match tells who has which account, or none: cards are read for new people alone. */
function accountsIn({ people, playerIds }: Fields): ReadonlyMap<string, string> {
  if (!isFields(people)) return new Map();
  const accounts = new Map(texts(playerIds).map((id) => [id, '']));
  for (const [userId, person] of Object.entries(people)) {
    if (isFields(person)) accounts.set(text(person['playerId']), userId);
  }
  return accounts;
}

/**
 * Older matches know their people by name alone: those of their division, or of the season. Whoever has once been found in
 * a place stays there, until it is somebody else's.
 */
function identified(draft: Draft, { id, fields }: StoredDocument, isSeated: boolean): Match {
  const match = mapMatch(id, isSeated ? fields : withoutFields(fields, 'playerIds'));
  if (withPlayerIds(match, []) === match) return match;
  const among = (divisionId: string | Beginning) =>
    withPlayerIds(
      match,
      draft.find('divisionMembers', { divisionId }).map((place) => place.fields as unknown as NamedPlace),
    );
  const near = match.substitutions ? undefined : among(match.divisionId);
  const isKnown = near && playersOf(near).every((player) => !player.id.startsWith('name:'));
  return isKnown ? near : among(new Beginning(`${getSeasonIdFromDivisionId(match.divisionId)}-`));
}

/** Who talks in the channel of a match. */
export const readersOfMatch = ({ people }: Fields): string[] =>
  Object.entries(isFields(people) ? people : {}).flatMap(([userId, person]) =>
    isFields(person) && person['hasLeft'] !== true ? userId : [],
  );
