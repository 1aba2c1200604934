import { isDisabledPlace } from '../../src/app/core/data/competition/taken-places.rules';
import { newClubPlayer } from '../../src/app/core/data/people/club-player.record';
import { getLeagueIdFromDivisionId } from '../../src/app/core/names/competition-id.rules';
import { oneOf, optionalInstant } from '../../src/app/core/data/stored-values';
import { userGenders } from '../../src/app/core/data/people/user-profile.record';
import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { Having, joined } from '../documents/search';
import { isFields, isSame, storedRecord, text, texts, type Fields } from '../documents/values';
import { emailOn, isOfClub, leaguesOfChannel, leaguesOfClubs } from '../rules/roles';
import { kindOf, touches } from './changes';
import { completeMessage } from './older-messages';
import { cardOf, clubOf, placesOf } from './place-players';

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

const clubIdOf = ({ clubAccountId, clubId, accountId }: Fields): string =>
  text(clubAccountId) || text(clubId) || text(accountId);

/** The fields that queries, access rules and rows need, by collection. Earlier releases didn't store all of them. */
const needed: Readonly<Record<string, (stored: Fields, before?: Fields) => Fields>> = {
  clubAccounts: ({ status }) => ({ status: filled(status, 'active') }),
  leagues: (league) => ({ ...(clubIdOf(league) && { clubAccountId: clubIdOf(league) }) }),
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
};

/** Adds missing fields to records of earlier releases, and to those that older apps still write. */
export function completeRecords(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, before } of changes) {
    const stored = draft.get(path)?.fields;
    const wanted = stored && needed[kindOf(path)]?.(stored, before?.fields);
    if (wanted && Object.entries(wanted).some(([name, value]) => !isSame(stored[name], value)))
      draft.set(path, { ...stored, ...wanted });
  }
  const isNewPlace = (change: DocumentChange) =>
    kindOf(change.path) === 'divisionMembers' && touches(change, 'userId', 'clubPlayerId', 'playerId');
  linkPlaces(draft, changes.filter(isNewPlace));
  const namesPeople = (change: DocumentChange) =>
    kindOf(change.path) === 'chats' && touches(change, 'allowedUserIds', 'allowedPlayerIds', 'allowedPlayerNames');
  for (const { path } of changes.filter(namesPeople)) sortNames(draft, path);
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

/** Adds the club to leagues that name none: the club of their players' cards, or else of their creator. */
export function addMissingClubs(draft: Draft, leagues: readonly StoredDocument[]): void {
  for (const { id, path, fields } of leagues) {
    if (clubIdOf(fields)) continue;
    const [card] = draft.find('clubPlayers', { activeLeagueIds: new Having([id]) });
    const createdBy = text(fields['createdBy']);
    const [own] = card || !createdBy ? [] : draft.find('clubAccounts', { ownerUserId: createdBy });
    const clubAccountId = text(card?.fields['clubId']) || own?.id;
    if (clubAccountId) draft.update(path, { clubAccountId });
  }
}

/** Copies the name of a card to a profile without one. Access rules compare it with the name that the player signs. */
export function addMissingNames(draft: Draft, people: readonly StoredDocument[]): void {
  for (const { id, path, fields } of people) {
    if (text(fields['name']).trim()) continue;
    const [card] = draft.find('clubPlayers', { userId: id });
    const name = text(card?.fields['displayName']).trim();
    if (name) draft.update(path, { name });
  }
}

/** The account of a place that names no card. Older places store the account in `playerId`, too, or its former id. */
function accountWithoutCard({ userId, clubPlayerId, playerId, seasonPlaceholder }: Fields): string {
  const id = text(playerId);
  const isLinked = text(clubPlayerId) || !(['', text(userId)].includes(id) || id.startsWith('local-player-'));
  return isLinked || isFields(seasonPlaceholder) ? '' : text(userId);
}

/** Adds `clubPlayerId` to places that have the id of the player's card in `playerId`, or only name the account. */
function linkPlaces(draft: Draft, places: readonly { readonly path: string }[]): void {
  for (const { path } of places) {
    const place = draft.get(path)?.fields;
    const card = place && !text(place['clubPlayerId']) ? cardOf(draft, place) : undefined;
    if (card) draft.update(path, { clubPlayerId: card.id });
  }
  const open = places.flatMap(({ path }) => draft.get(path) ?? []).filter(({ fields }) => accountWithoutCard(fields));
  const accounts = new Set(open.map(({ fields }) => text(fields['userId'])));
  const cards = joined(
    draft.find('clubPlayers', { userId: accounts }),
    draft.find('clubPlayers', { legacyUserIds: new Having(accounts) }),
  ).filter(({ fields }) => fields['accountStatus'] !== 'merged');
  for (const { path, fields } of open) {
    const clubId = clubOf(draft, fields);
    const userId = text(fields['userId']);
    const own = cards.filter((card) => card.fields['clubId'] === clubId);
    const holders = own.filter((card) => card.fields['userId'] === userId);
    const card =
      // Relatives can share an account.
      holders.find((one) => one.fields['displayName'] === fields['displayName']) ??
      holders[0] ??
      own.find((one) => texts(one.fields['legacyUserIds']).includes(userId));
    if (card) draft.update(path, { clubPlayerId: card.id, playerId: card.id });
  }
}

/** Copies the email address of older places to the card, because `hidePrivateFields` removes it from the place. */
export function keepAddresses(draft: Draft, places: readonly StoredDocument[]): void {
  for (const { path } of places) {
    const place = draft.get(path)!.fields;
    const email = emailOn(place);
    const card = email ? cardOf(draft, place) : undefined;
    if (card && !emailOn(card.fields)) draft.update(card.path, { email, normalizedEmail: email });
  }
}

const leaguesWith = (draft: Draft, userId: string, clubId: string): string[] => {
  const places = draft.find('divisionMembers', { userId }).filter(({ fields }) => clubOf(draft, fields) === clubId);
  return [...new Set(places.map(({ fields }) => getLeagueIdFromDivisionId(text(fields['divisionId']))))];
};

/** Creates the missing cards of players whom an earlier release knew only from their places. */
export function addMissingCards(draft: Draft, places: readonly StoredDocument[]): void {
  for (const { path } of places) {
    const place = draft.get(path)!.fields;
    const userId = accountWithoutCard(place);
    const clubId = userId && clubOf(draft, place);
    const isLocal = userId.startsWith('local-player-');
    // A new card would let a disabled player in again.
    if (isDisabledPlace(place)) continue;
    if (!clubId || !(isLocal || isOfClub(draft, clubId, userId))) continue;
    const id = `${clubId}__player__${userId}`;
    const profile = isLocal ? {} : (draft.get(`users/${userId}`)?.fields ?? {});
    if (!draft.get(`clubPlayers/${id}`)) {
      const card = storedRecord(
        newClubPlayer({
          id,
          clubId,
          clubName: text(draft.get(`clubAccounts/${clubId}`)?.fields['name']),
          displayName: text(place['displayName']),
          nickname: text(place['nickname']),
          email: emailOn(place) || emailOn(profile),
          gender: oneOf(userGenders, profile['gender']),
          accountStatus: !isLocal ? 'active' : place['accountStatus'] === 'invited' ? 'invited' : 'local',
          ...(isLocal ? { legacyUserIds: [userId] } : { userId }),
          source: 'earlier_place',
          // All at once: the other places may be in later batches, and only get the link to this card there.
          activeLeagueIds: leaguesWith(draft, userId, clubId),
          createdAt: text(place['createdAt']) || draft.now.toISOString(),
        }),
      );
      draft.set(`clubPlayers/${id}`, card);
    }
    draft.set(path, { ...place, clubPlayerId: id, playerId: id });
  }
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

/** Copies the permissions of admins to the club. Earlier releases stored them in its leagues. */
export function keepAdminSettings(draft: Draft, clubId: string): void {
  const path = `clubAccounts/${clubId}/settings/adminDashboard`;
  const ofLeagues = leaguesOfClubs(draft, new Set([clubId])).map(({ fields }) => fields['adminDashboardSettings']);
  const settings = ofLeagues.find(isFields);
  if (settings && !draft.get(path)) draft.set(path, settings);
}

/**
 * Makes a general channel of one league the channel of the whole club. Earlier, each league had its own. The one that
 * was used last stays. Others with messages become channels of their league, because a list shows one general channel.
 */
export function shareGeneralChannel(draft: Draft, clubId: string): void {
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
