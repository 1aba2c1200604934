import { getSeasonIdFromDivisionId } from '../../src/app/core/names/competition-id.rules';
import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { joined } from '../documents/search';
import { text, type Fields } from '../documents/values';
import { leagueClubId, leagueIdOf } from '../rules/roles';
import { changesOf, keep, versionsOf } from './changes';
import { placesOf } from './place-players';

/**
 * Updates the league memberships of cards. They give players with an account access to the league. Without an account,
 * only a stored membership is updated.
 */
export function keepLeaguePlaces(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, after } of changesOf(changes, 'clubAccounts/members')) if (!after) removeFormerAdmin(draft, path);
  const touched = new Map<string, Set<string>>();
  const touch = (cardId: string, leagueId: string) =>
    touched.set(cardId, (touched.get(cardId) ?? new Set()).add(leagueId));

  for (const { before, after } of changesOf(changes, 'clubPlayers', 'userId', 'accountStatus')) {
    const holder = text(before?.fields['userId']);
    const isParted =
      holder !== '' && (holder !== after?.fields['userId'] || after.fields['accountStatus'] === 'merged');
    // The account may have another card in the same league.
    const others = isParted ? draft.find('clubPlayers', { userId: holder }).filter(({ id }) => id !== after?.id) : [];
    for (const card of after ? [after, ...others] : others) {
      for (const leagueId of leaguesOf(draft, card)) touch(card.id, leagueId);
    }
  }
  const placeFields = ['divisionId', 'leagueStatus', 'clubPlayerId', 'playerId', 'userId'];
  for (const change of changesOf(changes, 'divisionMembers', ...placeFields)) {
    for (const member of versionsOf(change)) {
      for (const card of cardsOf(draft, member)) touch(card.id, leagueIdOf(member));
    }
  }
  for (const [cardId, leagues] of touched) {
    const card = draft.get(`clubPlayers/${cardId}`);
    if (card) for (const leagueId of leagues) keepPlace(draft, card, leagueId);
  }
}

/** Removes a former admin from the club's leagues in which they don't play. The app has made them a player in all. */
function removeFormerAdmin(draft: Draft, path: string): void {
  const [, clubId, , userId = ''] = path.split('/');
  const places = draft.find('clubPlayerLeagueMemberships', { userId, status: 'active' });
  const played = new Set(places.map(({ fields }) => fields['leagueId']));
  for (const { path: row, fields } of draft.find('leagueMembers', { userId })) {
    const leagueId = text(fields['leagueId']);
    if (played.has(leagueId) || leagueClubId(draft, leagueId) !== clubId) continue;
    draft.remove(row);
    draft.remove(`leagueMemberAccess/${leagueId}/members/${userId}`);
  }
}

export function refreshLeaguePlaces(draft: Draft, userId: string): void {
  for (const card of draft.find('clubPlayers', { userId })) {
    for (const leagueId of leaguesOf(draft, card)) keepPlace(draft, card, leagueId);
  }
}

/** Ends memberships that cards without an account have kept, although their places are gone. */
export function refreshLocalPlaces(draft: Draft, cards: readonly StoredDocument[]): void {
  for (const card of cards.filter(({ fields }) => !text(fields['userId']))) {
    for (const leagueId of leaguesOf(draft, card)) keepPlace(draft, card, leagueId);
  }
}

function cardsOf(draft: Draft, { clubPlayerId, userId }: Fields): StoredDocument[] {
  const card = text(clubPlayerId) ? draft.get(`clubPlayers/${text(clubPlayerId)}`) : undefined;
  return joined(card ? [card] : [], text(userId) ? draft.find('clubPlayers', { userId: text(userId) }) : []);
}

/** All places of a card's player, without those of relatives who share the account. */
function membersOf(draft: Draft, { id, fields }: StoredDocument): StoredDocument[] {
  const userId = text(fields['userId']);
  const isOfOther = (place: Fields) => {
    const cardId = text(place['clubPlayerId']);
    const other = cardId === '' || cardId === id ? undefined : draft.get(`clubPlayers/${cardId}`)?.fields;
    return other !== undefined && other['accountStatus'] !== 'merged';
  };
  return joined(
    placesOf(draft, new Set([id])),
    userId ? draft.find('divisionMembers', { userId }).filter((place) => !isOfOther(place.fields)) : [],
  );
}

/** The leagues in which a card has a place, or still has a membership. */
function leaguesOf(draft: Draft, card: StoredDocument): ReadonlySet<string> {
  const memberships = draft.find('clubPlayerLeagueMemberships', { clubPlayerId: card.id });
  const ids = memberships.map(({ fields }) => text(fields['leagueId']));
  return new Set([...membersOf(draft, card).map(({ fields }) => leagueIdOf(fields)), ...ids]);
}

function keepPlace(draft: Draft, card: StoredDocument, leagueId: string): void {
  const userId = text(card.fields['userId']);
  const season = activeSeason(draft, leagueId);
  // Between two seasons, the membership stays as the app wrote it.
  if (!season || leagueClubId(draft, leagueId) !== card.fields['clubId']) return;

  const path = `clubPlayerLeagueMemberships/${card.id}__${leagueId}`;
  const stored = draft.get(path)?.fields;
  const place = placeIn(draft, card, season);
  if (!stored && !(place && userId)) return;

  const now = draft.now.toISOString();
  const isOpen = userId !== '' && card.fields['accountStatus'] === 'active';
  const { placement: _, divisionId: __, userId: ___, removedAt, ...rest } = withoutTime(stored);
  keep(draft, path, {
    ...rest,
    id: `${card.id}__${leagueId}`,
    clubId: text(card.fields['clubId']),
    clubPlayerId: card.id,
    leagueId,
    // The membership of a disabled account stays, but queries by `userId` must not find it.
    ...(isOpen && { userId }),
    joinedAt: stored?.['joinedAt'] ?? now,
    createdAt: stored?.['createdAt'] ?? now,
    ...(place ? { status: 'active', seasonId: season, ...place } : { status: 'removed', removedAt: removedAt ?? now }),
  });
  if (place && isOpen) keepMember(draft, card, leagueId, userId);
}

function activeSeason(draft: Draft, leagueId: string): string | undefined {
  const numberOf = ({ id }: StoredDocument) => Number(/-season-(\d+)$/.exec(id)?.[1] ?? 0);
  const seasons = draft.find('seasons', { leagueId, status: 'active' });
  return [...seasons].sort((a, b) => numberOf(b) - numberOf(a))[0]?.id;
}

function placeIn(draft: Draft, card: StoredDocument, seasonId: string): Fields | undefined {
  const members = membersOf(draft, card)
    .filter(({ fields }) => getSeasonIdFromDivisionId(text(fields['divisionId'])) === seasonId)
    .map(({ fields }) => fields);
  const playing = members.find(
    (member) => placementOf(member) === 'division' && !text(member['divisionId']).endsWith('-player-pool'),
  );
  if (playing) return { placement: 'division', divisionId: text(playing['divisionId']) };
  return members.some((member) => placementOf(member) === 'substitute') ? { placement: 'substitute' } : undefined;
}

/** Whether the player plays in the division or is a substitute. */
export const placementOf = ({ leagueStatus }: Fields): 'division' | 'substitute' | undefined =>
  leagueStatus === 'active' ? 'division' : leagueStatus === 'substitute' ? 'substitute' : undefined;

/** Updates the player's `leagueMembers` row and its copy in `leagueMemberAccess`. Doesn't change the rows of admins. */
function keepMember(draft: Draft, card: StoredDocument, leagueId: string, userId: string): void {
  const id = `${leagueId}__${userId}`;
  const stored = draft.get(`leagueMembers/${id}`)?.fields;
  if ((stored?.['role'] ?? 'player') !== 'player') return;
  const member = {
    leagueId,
    clubId: text(card.fields['clubId']),
    clubPlayerId: card.id,
    playerId: card.id,
    userId,
    role: 'player',
    status: 'active',
  };
  keep(draft, `leagueMembers/${id}`, {
    ...withoutTime(stored),
    id,
    ...member,
    joinedAt: stored?.['joinedAt'] ?? draft.now.toISOString(),
  });
  const mirror = `leagueMemberAccess/${leagueId}/members/${userId}`;
  keep(draft, mirror, { ...withoutTime(draft.get(mirror)?.fields), ...member });
}

const withoutTime = ({ updatedAt: _, ...fields }: Fields = {}): Fields => fields;
