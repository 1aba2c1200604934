import { mayBeOne } from '../../src/app/core/names/one-person.rules';
import type { DocumentChange, DocumentReader, Draft, StoredDocument } from '../documents/documents';
import { isFields, isSame, text, texts, withField, type Fields } from '../documents/values';
import { clubIdOf, isOfClub } from '../rules/roles';
import { cardsOfHolders, isMerged, namesOf } from './account-holders';
import { changesOf, collectionNameOf, touches, versionsOf } from './changes';

/** The fields that other players see. */
const shown = ['displayName', 'nickname', 'avatarUrl'] as const;
const ofCard = ['displayName', 'nickname', 'userId', 'accountStatus'] as const;

/**
 * Copies account, names and picture to all places of a player, in every season. If card and profile have different
 * names, the latest change counts. So a new name in the profile is also copied to the card.
 */
export function keepPlacePlayers(draft: Draft, changes: readonly DocumentChange[]): void {
  const changed = (...asked: [collection: string, ...names: string[]]) =>
    changesOf(changes, ...asked).flatMap(({ after, ...change }) => (after ? { ...change, after } : []));
  const people = changed('users', 'name', 'nickname', 'avatarUrl', 'gender');
  const cards = changed('clubPlayers', ...ofCard);
  // If relatives share an account, only the card of the account's holder shows its gender and picture. After a change,
  // another card may be the holder's.
  const linked = cards.flatMap(versionsOf).flatMap(({ userId }) => text(userId) || []);
  const accounts = new Set([...people.map(({ after }) => after.id), ...linked]);
  const ownPlaces = draft.find('divisionMembers', { userId: accounts });

  for (const change of people) copyProfileNames(draft, change, ownPlaces);
  for (const { path, before } of changed('clubPlayers', 'displayName')) keepFormerName(draft, path, before);
  for (const card of cardsOfHolders(draft, accounts)) keepGender(draft, card);

  const written = changed('divisionMembers', ...shown, 'userId', 'accountStatus', 'clubPlayerId', 'playerId');
  const paths = [...ownPlaces, ...placesOf(draft, new Set(cards.map(({ after }) => after.id))), ...written];
  const places = [...new Set(paths.map(({ path }) => path))].flatMap((path) => draft.get(path) ?? []);
  const shownAccounts = places.map(({ fields }) => text(cardOf(draft, fields)?.fields['userId'])).filter(Boolean);
  const ofHolders = new Set(cardsOfHolders(draft, new Set(shownAccounts)).map(({ id }) => id));
  const before = new Map(changes.map((change) => [change.path, change.before]));
  for (const place of places) {
    keepPlace(draft, place, before.has(place.path) ? before.get(place.path) : draft.stored.get(place.path), ofHolders);
  }
}

/** Copies a user's new name to the card. Older apps stored it only in the profile and places. */
export function keepNamesFromPlaces(draft: Draft, cards: readonly StoredDocument[]): void {
  const places = placesOf(draft, new Set(cards.map(({ id }) => id)));
  const accounts = cards.map(({ fields }) => text(fields['userId'])).filter(Boolean);
  const holders = cardsOfHolders(draft, new Set(accounts)).filter(({ id }) => cards.some((card) => card.id === id));
  for (const { id, path, fields: card } of holders) {
    const name = text(ownerOf(draft, card)?.['name']);
    const isShown = places.some(({ fields }) => cardIdOf(fields) === id && fields['displayName'] === name);
    if (name && isShown && name !== card['displayName']) draft.update(path, { displayName: name });
  }
}

export const placesOf = (reader: DocumentReader, cards: ReadonlySet<string>): readonly StoredDocument[] =>
  reader.find('divisionMembers', { clubPlayerId: cards });

const ownerOf = (draft: Draft, { userId }: Fields): Fields | undefined =>
  text(userId) ? draft.get(`users/${text(userId)}`)?.fields : undefined;

/** Whether the club has disabled the player. Then a new name or picture in the profile isn't copied to the club. */
const isDisabled = ({ accountStatus }: Fields): boolean => accountStatus === 'disabled' || accountStatus === 'inactive';

const cardIdOf = ({ clubPlayerId, playerId }: Fields): string => text(clubPlayerId) || text(playerId);

/** The card of a place. Cards of other clubs are ignored: their ids must not reveal a player's data. */
export function cardOf(draft: Draft, place: Fields): StoredDocument | undefined {
  const card = cardIdOf(place) ? draft.get(`clubPlayers/${cardIdOf(place)}`) : undefined;
  return card && clubIdOf(draft, place) === card.fields['clubId'] ? card : undefined;
}

/**
 * Whether a place without a card shows the account's holder, not a relative: its name must fit one of these profiles.
 * The account must be in the club.
 */
const isOwnPlace = (draft: Draft, place: Fields, profiles: readonly (Fields | undefined)[]): boolean =>
  profiles.some((profile) => mayBeOne(text(place['displayName']), namesOf(profile))) &&
  isOfClub(draft, clubIdOf(draft, place), text(place['userId']));

/** Older invites are for a place. Accepting one links the account to the place's card. */
export function acceptOlderInvites(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { after } of changesOf(changes, 'divisionMembers', 'acceptedInviteId')) {
    const inviteId = text(after?.fields['acceptedInviteId']);
    const invite = inviteId && draft.get(`playerInvites/${inviteId}`);
    const card = after && invite && cardOf(draft, after.fields);
    if (!card || text(card.fields['userId']) || card.fields['accountStatus'] === 'disabled') continue;
    const { divisionMemberId, status, acceptedByUserId: userId = '' } = invite.fields;
    if (divisionMemberId !== after.id || status !== 'accepted' || userId !== after.fields['userId']) continue;
    draft.update(card.path, { userId, accountStatus: 'active' });
  }
}

/** Copies changed names from the profile to the user's cards, and to places without a card. */
function copyProfileNames(draft: Draft, change: DocumentChange, places: readonly StoredDocument[]): void {
  const { before, after } = change;
  if (!before || !after || !touches(change, 'name', 'nickname')) return;
  const [old, now] = [text(before.fields['name']), text(after.fields['name'])];
  const isRenamed = old !== '' && now !== '' && old !== now;
  const nickname = text(after.fields['nickname']);
  const profiles = [before.fields, after.fields];
  const isOwn = ({ fields }: StoredDocument) =>
    fields['userId'] === after.id &&
    (!cardIdOf(fields) || isMerged(draft.get(`clubPlayers/${cardIdOf(fields)}`))) &&
    isOwnPlace(draft, fields, profiles);
  for (const stored of [...cardsOfHolders(draft, new Set([after.id]), () => profiles), ...places.filter(isOwn)]) {
    const { path, fields } = stored;
    if (isDisabled(fields)) continue;
    const name = text(fields['displayName']);
    const renamed = isRenamed ? { ...fields, displayName: now } : fields;
    const updated = touches(change, 'nickname') ? withField(renamed, ['nickname'], nickname || undefined) : renamed;
    if (updated['displayName'] !== name || text(updated['nickname']) !== text(fields['nickname']))
      draft.set(path, updated);
    if (collectionNameOf(path) === 'clubPlayers') keepFormerName(draft, path, stored);
  }
}

/** Stores former names, so that an older pasted list still finds the player. */
function keepFormerName(draft: Draft, path: string, before: StoredDocument | undefined): void {
  const card = draft.get(path)?.fields;
  const displayName = text(before?.fields['displayName']);
  // `forgottenAt`: the person has asked for the deletion of their data.
  if (!card || card['forgottenAt'] || !displayName || displayName === card['displayName']) return;
  const formerNames = formerNamesOf(card, displayName, text(card['displayName'])).slice(-5);
  if (!isSame(formerNames, card['formerNames'])) draft.update(path, { formerNames });
}

/** The former names after a change of name. */
const formerNamesOf = ({ formerNames }: Fields, earlierName: string, name: string): readonly string[] =>
  [...new Set([...texts(formerNames), earlierName])].filter((former) => former !== name);

/** Copies the gender from the profile to the card, which may only have a default. */
function keepGender(draft: Draft, { path, fields }: StoredDocument): void {
  const gender = text(ownerOf(draft, fields)?.['gender']);
  if (gender && gender !== fields['gender']) draft.update(path, { gender });
}

/**
 * Updates the account, names and picture of a place. `ofHolders` contains the ids of cards that show the account's own
 * holder, not a relative.
 */
function keepPlace(
  draft: Draft,
  { path, fields }: StoredDocument,
  before: StoredDocument | undefined,
  ofHolders: ReadonlySet<string>,
): void {
  const named = cardOf(draft, fields);
  if (isFields(fields['seasonPlaceholder']) || (!named && cardIdOf(fields) !== '')) return;
  // Places of a merged card are treated like places without a card.
  const card = isMerged(named) ? undefined : named;
  const shownBy = card?.fields ?? fields;
  const owner = isDisabled(shownBy) ? undefined : ownerOf(draft, shownBy);
  const isOwn = card ? ofHolders.has(card.id) : owner !== undefined && isOwnPlace(draft, fields, [owner]);
  const publicFields = publicFieldsOf(shownBy, isOwn ? owner : undefined);
  const displayName = publicFields.displayName || text(fields['displayName']);
  const earlierName = text(before?.fields['displayName']);
  const wanted: Fields = { ...(card && accountIn(draft, card, fields)), ...publicFields, displayName };
  const differences = Object.entries({
    ...wanted,
    // Older matches identify their players by name.
    ...(earlierName &&
      !card?.fields['forgottenAt'] &&
      earlierName !== displayName && { formerNames: firstAndLast(formerNamesOf(fields, earlierName, displayName)) }),
  }).filter(([name, value]) => !isSame(fields[name] ?? '', value));
  if (differences.length > 0) draft.set(path, { ...fields, ...Object.fromEntries(differences) });
}

/**
 * Returns the ids and the account status for a card's place. If the card has no account, `userId` is a generated id.
 */
function accountIn(draft: Draft, { id, fields }: StoredDocument, place: Fields): Fields {
  const [userId, stored] = [text(fields['userId']), text(place['userId'])];
  const isFree = stored !== '' && (stored.startsWith('local-player-') || !draft.get(`users/${stored}`));
  const withoutAccount = fields['accountStatus'] === 'invited' ? 'invited' : 'local';
  return {
    clubPlayerId: id,
    playerId: id,
    userId: userId || (isFree ? stored : `local-player-${id}`),
    accountStatus: fields['accountStatus'] === 'disabled' ? 'inactive' : userId ? 'active' : withoutAccount,
  };
}

const publicFieldsOf = (card: Fields, holder: Fields | undefined) => ({
  displayName: text(card['displayName']),
  nickname: text(card['nickname']) || text(holder?.['nickname']),
  avatarUrl: text(holder?.['avatarUrl']),
});

/**
 * Limits the list of former names to ten. Matches without player ids use the oldest names, and devices with stale data
 * the latest ones.
 */
const firstAndLast = (names: readonly string[]): readonly string[] =>
  names.length <= 10 ? names : [...names.slice(0, 5), ...names.slice(-5)];
