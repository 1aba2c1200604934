import { documentIds } from '../../../src/app/core/data/collections';
import { seasonStatuses } from '../../../src/app/core/data/competition/season.record';
import { isDisabledPlace } from '../../../src/app/core/data/competition/taken-places.rules';
import { newClubPlayer } from '../../../src/app/core/data/people/club-player.record';
import { oneOf, optionalInstant } from '../../../src/app/core/data/stored-values';
import { userGenders } from '../../../src/app/core/data/people/user-profile.record';
import { seasonNumberOf } from '../../../src/app/core/names/competition-id.rules';
import type { DocumentChange, Draft, StoredDocument } from '../../documents/documents';
import { Having, joined } from '../../documents/search';
import { isFields, isSame, storedRecord, text, texts, type Fields } from '../../documents/values';
import { clubIdOf, emailOn, isOfClub, leagueIdOf, leaguesOfChannel, leaguesOfClubs } from '../../rules/roles';
import { cardsOfHolders, isMerged, cardNamed } from '../account-holders';
import { changesOf, collectionNameOf } from '../changes';
import { completeMessage } from './older-messages';
import { cardOf, placesOf } from '../place-players';

const filled = (value: Fields[string] | undefined, otherwise: string): string => text(value) || otherwise;

const address = (stored: Fields): Fields => ({ ...(emailOn(stored) && { normalizedEmail: emailOn(stored) }) });
const invite = (stored: Fields): Fields => ({
  status: filled(stored['status'], 'pending'),
  ...address(stored),
  ...('expiresAt' in stored && { expiresAt: timeOf(stored['expiresAt']) }),
});

/** The time in the form that access rules can compare, or "" if it isn't one. */
function timeOf(stored: Fields[string] | undefined): string {
  const time = Date.parse(optionalInstant(stored) ?? '');
  return Number.isNaN(time) ? '' : new Date(time).toISOString();
}

/** A card with an account is open, unless the club has disabled or merged it. Older apps can overwrite the status. */
function statusOfCard({ userId, accountStatus }: Fields, before: Fields = {}): string {
  const status = filled(accountStatus, 'local');
  if (!text(userId) || !['local', 'invited'].includes(status)) return status;
  return before['accountStatus'] === 'disabled' ? 'disabled' : 'active';
}

const clubNamedIn = ({ clubAccountId, clubId, accountId }: Fields): string =>
  text(clubAccountId) || text(clubId) || text(accountId);

/** The fields that queries, access rules and rows need, by collection. Earlier releases didn't store all of them. */
const needed: Readonly<Record<string, (stored: Fields, before?: Fields) => Fields>> = {
  clubAccounts: ({ status, joinRequestsEnabled }) => ({
    status: filled(status, 'active'),
    joinRequestsEnabled: joinRequestsEnabled !== false,
  }),
  leagues: (league) => ({ ...(clubNamedIn(league) && { clubAccountId: clubNamedIn(league) }) }),
  leagueMembers: ({ role, status }) => ({ role: filled(role, 'player'), status: filled(status, 'active') }),
  divisionMembers: ({ leagueStatus }) => ({ leagueStatus: filled(leagueStatus, 'active') }),
  clubPlayers: (card, before) => ({ accountStatus: statusOfCard(card, before), ...address(card) }),
  clubInviteCodes: address,
  clubInvites: invite,
  playerInvites: invite,
  chats: (channel) => ({
    status: filled(channel['status'], 'active'),
    chatSchemaVersion: 2,
    counterEpoch: filled(channel['counterEpoch'], 'earlier'),
    messageCount: Number(channel['messageCount'] ?? 0),
    ...(texts(channel['sharedLeagueIds']).length === 0 && { sharedLeagueIds: leaguesOfChannel(channel) }),
  }),
  messages: completeMessage,
  // "" is in the past: the server then synchronises the channel at once.
  clubYouTubeChannels: ({ syncDueAt }) => ({ syncDueAt: text(syncDueAt) }),
};

/** Adds missing fields to records of earlier releases, and to those that older apps still write. */
export function completeRecords(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, before, after } of changes) {
    const missingIn = (fields: Fields) =>
      Object.entries(needed[collectionNameOf(path)]?.(fields, before?.fields) ?? {}).filter(
        ([name, value]) => !isSame(fields[name], value),
      );
    // Most documents are complete. They aren't read here, so that the server can skip their events.
    if (!after || missingIn(after.fields).length === 0) continue;
    const stored = draft.get(path);
    const missing = stored ? missingIn(stored.fields) : [];
    if (missing.length > 0) draft.update(path, Object.fromEntries(missing));
  }
  for (const { path, after } of changesOf(changes, 'seasons', 'status')) {
    if (after && !hasStatus(after)) completeSeason(draft, path);
  }
  linkPlaces(draft, changesOf(changes, 'divisionMembers', 'userId', 'clubPlayerId', 'playerId'));
  const listed = changesOf(changes, 'chats', 'allowedUserIds', 'allowedPlayerIds', 'allowedPlayerNames');
  for (const { path } of listed) sortNames(draft, path);
}

const hasStatus = ({ fields }: StoredDocument): boolean => oneOf(seasonStatuses, fields['status']) !== undefined;

/** Gives a season a valid status. Without one, the app would open another season, and no longer show this one. */
function completeSeason(draft: Draft, path: string): void {
  const season = draft.get(path);
  if (!season || hasStatus(season)) return;
  const hasFollower = draft
    .find('seasons', { leagueId: text(season.fields['leagueId']) })
    .some(({ id }) => seasonNumberOf(id) > seasonNumberOf(season.id));
  draft.update(path, { status: hasFollower || text(season.fields['endDate']) ? 'closed' : 'active' });
}

/** Puts the names of a channel's people in the order of their ids. Earlier releases store the lists in any order. */
function sortNames(draft: Draft, path: string): void {
  const channel = draft.get(path)?.fields ?? {};
  const stored = texts(channel['allowedPlayerNames']);
  if (channel['type'] !== 'custom' || stored.length < 2) return;
  const cardNames = ({ displayName, formerNames }: Fields = {}) => [text(displayName), ...texts(formerNames)];
  const people = [
    ...texts(channel['allowedUserIds']).map((id) => texts(draft.get(`rights/${id}`)?.fields['names'])),
    ...texts(channel['allowedPlayerIds']).map((id) => cardNames(draft.get(`clubPlayers/${id}`)?.fields)),
  ];
  const left = [...stored];
  const found = people.map((names) => {
    const place = left.findIndex((name) => names.includes(name.trim()));
    return place < 0 ? undefined : left.splice(place, 1)[0];
  });
  const sorted = [...found.map((name, index) => name ?? left.shift() ?? people[index]![0] ?? ''), ...left];
  if (!isSame(sorted, stored)) draft.update(path, { allowedPlayerNames: sorted });
}

/** Adds the club to a league that names none: the club of its players' cards, or else of its creator. */
export function addMissingClub(draft: Draft, { id, path, fields }: StoredDocument): void {
  if (clubNamedIn(fields)) return;
  const [card] = draft.find('clubPlayers', { activeLeagueIds: new Having([id]) });
  const createdBy = text(fields['createdBy']);
  const [own] = card || !createdBy ? [] : draft.find('clubAccounts', { ownerUserId: createdBy });
  const clubAccountId = text(card?.fields['clubId']) || own?.id;
  if (clubAccountId) draft.update(path, { clubAccountId });
}

/** Copies the name of a card to a profile without one. Access rules compare it with the name that the player signs. */
export function addMissingName(draft: Draft, { id, path, fields }: StoredDocument): void {
  if (text(fields['name']).trim()) return;
  const [card] = draft.find('clubPlayers', { userId: id });
  const name = text(card?.fields['displayName']).trim();
  if (name) draft.update(path, { name });
}

/** The account of a place that names no card. Older places store the account in `playerId`, too, or its former id. */
function accountWithoutCard({ userId, clubPlayerId, playerId, seasonPlaceholder }: Fields): string {
  const id = text(playerId);
  const isLinked = text(clubPlayerId) || !(['', text(userId)].includes(id) || isLocal(id));
  return isLinked || isFields(seasonPlaceholder) ? '' : text(userId);
}

/** Adds `clubPlayerId` to places that have the id of the player's card in `playerId`, or only name the account. */
function linkPlaces(draft: Draft, changed: readonly { readonly path: string }[]): void {
  const places = changed
    .flatMap(({ path }) => draft.get(path) ?? [])
    .filter(({ fields }) => !text(fields['clubPlayerId']));
  const accounts = new Set(places.map(({ fields }) => accountWithoutCard(fields)).filter(Boolean));
  const cards = joined(
    draft.find('clubPlayers', { userId: accounts }),
    draft.find('clubPlayers', { legacyUserIds: new Having(accounts) }),
  ).filter((card) => !isMerged(card));
  const cardOfAccount = (place: Fields): StoredDocument | undefined => {
    const userId = accountWithoutCard(place);
    const own = userId ? cards.filter((card) => card.fields['clubId'] === clubIdOf(draft, place)) : [];
    const holders = own.filter((card) => card.fields['userId'] === userId);
    return (
      cardNamed(holders, place['displayName']) ?? own.find((one) => texts(one.fields['legacyUserIds']).includes(userId))
    );
  };
  for (const { path, fields } of places) {
    const card = cardOf(draft, fields) ?? cardOfAccount(fields);
    if (card) draft.update(path, { clubPlayerId: card.id, playerId: card.id });
  }
}

/** Copies the email address of an older place to the card, because `hidePrivateFields` removes it from the place. */
export function keepAddress(draft: Draft, { fields: place }: StoredDocument): void {
  const email = emailOn(place);
  const card = email ? cardOf(draft, place) : undefined;
  if (card && !emailOn(card.fields)) draft.update(card.path, { email, normalizedEmail: email });
}

/** Creates the missing card of a player whom an earlier release knew only from their places. */
export function addMissingCard(draft: Draft, { path, fields: place }: StoredDocument): void {
  const userId = accountWithoutCard(place);
  // A new card would let a disabled player in again.
  if (!userId || isDisabledPlace(place)) return;
  const clubId = clubIdOf(draft, place);
  if (!clubId || !(isLocal(userId) || isOfClub(draft, clubId, userId))) return;
  const id = `${clubId}__player__${userId}`;
  if (!draft.get(`clubPlayers/${id}`)) draft.set(`clubPlayers/${id}`, cardFrom(draft, id, place));
  draft.update(path, { clubPlayerId: id, playerId: id });
}

/** Players without an account have a generated user id. */
const isLocal = (userId: string): boolean => userId.startsWith('local-player-');

function cardFrom(draft: Draft, id: string, place: Fields): Fields {
  const [clubId, userId] = [clubIdOf(draft, place), accountWithoutCard(place)];
  const profile = isLocal(userId) ? {} : (draft.get(`users/${userId}`)?.fields ?? {});
  const localStatus = place['accountStatus'] === 'invited' ? 'invited' : 'local';
  // All at once: the player's other places may be in later batches, and only get the link to this card there.
  const places = draft.find('divisionMembers', { userId }).filter(({ fields }) => clubIdOf(draft, fields) === clubId);
  return storedRecord(
    newClubPlayer({
      id,
      clubId,
      clubName: text(draft.get(`clubAccounts/${clubId}`)?.fields['name']),
      displayName: text(place['displayName']),
      nickname: text(place['nickname']),
      email: emailOn(place) || emailOn(profile),
      gender: oneOf(userGenders, profile['gender']),
      ...(isLocal(userId)
        ? { accountStatus: localStatus, legacyUserIds: [userId] }
        : { accountStatus: 'active', userId }),
      source: 'earlier_place',
      activeLeagueIds: [...new Set(places.map(({ fields }) => leagueIdOf(fields)))],
      createdAt: text(place['createdAt']) || draft.now.toISOString(),
    }),
  );
}

/**
 * Completes cards from the player's places. A card without a valid status is disabled if all places are. An earlier
 * release could store the account only in `legacyUserIds`: a place must still name it, and no other card may have it.
 */
export function completeCards(draft: Draft, cards: readonly StoredDocument[]): void {
  const open = cards.filter(({ fields }) => !['disabled', 'merged'].includes(text(fields['accountStatus'])));
  const places = placesOf(draft, new Set(open.map(({ id }) => id))).map(({ fields }) => fields);
  for (const { id, path, fields } of open) {
    const own = places.filter(({ clubPlayerId }) => clubPlayerId === id);
    if (text(fields['userId'])) {
      const isOut = fields['accountStatus'] !== 'active' && own.length > 0 && own.every(isDisabledPlace);
      if (isOut) draft.update(path, { accountStatus: 'disabled' });
      continue;
    }
    const clubId = text(fields['clubId']);
    const userId = texts(fields['legacyUserIds']).find((one) => own.some((place) => place['userId'] === one));
    const isFree = userId && draft.get(`users/${userId}`) && draft.find('clubPlayers', { clubId, userId }).length === 0;
    if (isFree && isOfClub(draft, clubId, userId)) draft.update(path, { userId, accountStatus: 'active' });
  }
}

/** Moves points that an earlier release has stored under an account to the player's card. */
export function movePenalty(draft: Draft, { path, fields }: StoredDocument): void {
  const [divisionId, playerId] = [text(fields['divisionId']), text(fields['playerId'])];
  const players = new Set(draft.find('divisionMembers', { divisionId }).map((place) => place.fields['clubPlayerId']));
  if (players.has(playerId)) return;
  const accounts = new Set([playerId]);
  const card = [
    // Relatives can share an account.
    ...cardsOfHolders(draft, accounts),
    ...draft.find('clubPlayers', { userId: accounts }),
    ...draft.find('clubPlayers', { legacyUserIds: new Having(accounts) }),
  ].find(({ id }) => players.has(id));
  if (!card) return;
  const id = documentIds.penalty(divisionId, card.id);
  draft.remove(path);
  if (!draft.get(`penalties/${id}`)) draft.set(`penalties/${id}`, { ...fields, id, playerId: card.id });
}

/** Copies the permissions of admins to the club. Earlier releases stored them in its leagues. */
export function keepAdminSettings(draft: Draft, { id: clubId }: StoredDocument): void {
  const path = `clubAccounts/${clubId}/settings/adminDashboard`;
  const ofLeagues = leaguesOfClubs(draft, new Set([clubId])).map(({ fields }) => fields['adminDashboardSettings']);
  const settings = ofLeagues.find(isFields);
  if (settings && !draft.get(path)) draft.set(path, settings);
}

/** Removes leagues that were deleted in the console from the channels that they shared with others. */
export function removeDeletedLeaguesFromChannel(draft: Draft, { path, fields }: StoredDocument): void {
  const named = leaguesOfChannel(fields);
  const left = named.filter((id) => draft.get(`leagues/${id}`));
  if (left.length === 0 || left.length === named.length) return;
  const leagueId = text(fields['leagueId']);
  draft.update(path, { leagueId: left.includes(leagueId) ? leagueId : left[0]!, sharedLeagueIds: left.sort() });
}

/**
 * Makes a general channel of one league the channel of the whole club. Earlier, each league had its own. The one that
 * was used last stays. Others with messages become channels of their league, because a list shows one general channel.
 */
export function shareGeneralChannel(draft: Draft, { id: clubId }: StoredDocument): void {
  const sharedLeagueIds = leaguesOfClubs(draft, new Set([clubId])).map(({ id }) => id);
  const channels = draft.find('chats', { leagueId: new Set(sharedLeagueIds), type: 'global' });
  const sharedGroupId = `club:${clubId}`;
  if (channels.some(({ fields }) => fields['sharedGroupId'] === sharedGroupId)) return;
  const lastUse = ({ fields }: StoredDocument) => text(fields['lastMessageAt']);
  const [latest] = channels
    .filter(({ fields }) => fields['status'] !== 'archived')
    .sort((a, b) => lastUse(b).localeCompare(lastUse(a)));
  const general = channels.find(({ id }) => id === `${clubId}__global`) ?? latest;
  if (!general) return;
  draft.update(general.path, { sharedGroupId, sharedLeagueIds, clubWideAccess: true });
  for (const channel of channels.filter((one) => one !== general && lastUse(one))) {
    const league = draft.get(`leagues/${text(channel.fields['leagueId'])}`);
    const title = `Geral · ${text(league?.fields['name'])}`;
    draft.update(channel.path, { type: 'custom', accessMode: 'league', title });
  }
}
