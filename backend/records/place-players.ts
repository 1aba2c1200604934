import { getLeagueIdFromDivisionId } from '../../src/app/core/names/competition-id.rules';
import { mayBeOne } from '../../src/app/core/names/one-person.rules';
import { formerNamesAfter } from '../../src/app/core/names/player-names.rules';
import type { DocumentChange, DocumentReader, Draft, StoredDocument } from '../documents/documents';
import { joined } from '../documents/search';
import { isFields, isSame, text, texts, withField, type Fields } from '../documents/values';
import { isOfClub, leagueClubId } from '../rules/roles';
import { cardsOfHolders, isMerged, namesOf } from './account-holders';
import { kindOf, touches, versionsOf } from './changes';

/** What others see of a player. */
const shown = ['displayName', 'nickname', 'avatarUrl'] as const;
const ofCard = ['displayName', 'nickname', 'userId', 'accountStatus'] as const;

/**
 * Keeps in each place, of whatever season, what follows from its card: the player's account and names, and the picture of
 * the account's owner. Cards and profiles can say different names: the later word counts, so what owners change of theirs
 * is written on their cards.
 */
export function keepPlacePlayers(draft: Draft, changes: readonly DocumentChange[]): void {
  const changed = (kind: string, ...names: readonly string[]) =>
    changes.filter((change) => kindOf(change.path) === kind && change.after && touches(change, ...names));
  const taken = changed('divisionMembers', 'acceptedInviteId').flatMap(({ after }) => takeCard(draft, after!) ?? []);
  const people = changed('users', 'name', 'nickname', 'avatarUrl');
  // Only the holder's card shows the picture of an account: a second card can change which one that is.
  const accounts = changed('clubPlayers', 'userId', 'displayName').flatMap(versionsOf);
  const sharing = draft.find('clubPlayers', {
    userId: new Set(accounts.map(({ userId }) => text(userId)).filter(Boolean)),
  });
  const told = [...sharing, ...changed('clubPlayers', ...ofCard).map(({ after }) => after!)];
  const cards = new Set([...taken, ...told.map(({ id }) => id)]);
  const own = draft.find('divisionMembers', { userId: new Set(people.map(({ after }) => after!.id)) });
  for (const change of people) keepOwnWords(draft, change, own);
  for (const change of changed('clubPlayers', 'displayName')) keepFormerName(draft, change.path, change.before);
  const linked = changed('clubPlayers', 'userId', 'displayName').map(({ after }) => text(after!.fields['userId']));
  const owners = changed('users', 'gender', 'name', 'nickname').map(({ after }) => after!.id);
  for (const card of cardsOfHolders(draft, new Set([...linked, ...owners].filter(Boolean)))) keepGender(draft, card);
  const places = joined(own, placesOf(draft, cards)).map(({ path }) => path);
  const written = changed('divisionMembers', ...shown, 'userId', 'accountStatus', 'clubPlayerId', 'playerId');
  const before = new Map(changes.map((change) => [change.path, change.before]));
  const touched = [...new Set([...places, ...written.map(({ path }) => path)])].flatMap(
    (path) => draft.get(path) ?? [],
  );
  const shownAccounts = touched.map(({ fields }) => text(cardOf(draft, fields)?.fields['userId'])).filter(Boolean);
  const ofHolders = new Set(cardsOfHolders(draft, new Set(shownAccounts)).map(({ id }) => id));
  for (const place of touched) {
    keepPlace(draft, place, before.has(place.path) ? before.get(place.path) : draft.stored.get(place.path), ofHolders);
  }
}

/** Earlier apps wrote what owners changed of their names in their places alone, where it was the later word. */
export function keepEarlierWords(draft: Draft, cards: readonly StoredDocument[]): void {
  const places = placesOf(draft, new Set(cards.map(({ id }) => id)));
  const accounts = cards.map(({ fields }) => text(fields['userId'])).filter(Boolean);
  const ids = new Set(cards.map(({ id }) => id));
  for (const { id, path, fields: card } of cardsOfHolders(draft, new Set(accounts)).filter((card) =>
    ids.has(card.id),
  )) {
    const name = text(ownerOf(draft, card)?.['name']);
    const isBorne = places.some(({ fields }) => cardIdOf(fields) === id && fields['displayName'] === name);
    if (name && isBorne && name !== card['displayName']) draft.update(path, { displayName: name });
  }
}

/** Older places name their card in another field. */
export const placesOf = (reader: DocumentReader, cards: ReadonlySet<string>): StoredDocument[] =>
  joined(reader.find('divisionMembers', { clubPlayerId: cards }), reader.find('divisionMembers', { playerId: cards }));

/** The profile of the account that a card, or a place from before there were cards, belongs to. */
const ownerOf = (draft: Draft, { userId }: Fields): Fields | undefined =>
  text(userId) ? draft.get(`users/${text(userId)}`)?.fields : undefined;

/** A disabled player no longer changes what the club shows of them. */
const isDisabled = ({ accountStatus }: Fields): boolean => accountStatus === 'disabled' || accountStatus === 'inactive';

const cardIdOf = ({ clubPlayerId, playerId }: Fields): string => text(clubPlayerId) || text(playerId);

/** The id of another club's card in a place must not tell who that person is. */
function cardOf(draft: Draft, place: Fields): StoredDocument | undefined {
  const card = cardIdOf(place) ? draft.get(`clubPlayers/${cardIdOf(place)}`) : undefined;
  return card && clubOf(draft, place) === card.fields['clubId'] ? card : undefined;
}

const clubOf = (draft: Draft, place: Fields): string =>
  leagueClubId(draft, getLeagueIdFromDivisionId(text(place['divisionId'])));

/** Whether a place from before there were cards is the account's own. An account from outside the club has none. */
const isOwnPlace = (draft: Draft, place: Fields, profiles: readonly (Fields | undefined)[]): boolean =>
  profiles.some((profile) => mayBeOne(text(place['displayName']), namesOf(profile))) &&
  isOfClub(draft, clubOf(draft, place), text(place['userId']));

/** Invites of the older kind are for a place: whoever accepts one is the player on its card. */
function takeCard(draft: Draft, { id, fields }: StoredDocument): string | undefined {
  const invite = text(fields['acceptedInviteId']) && draft.get(`playerInvites/${text(fields['acceptedInviteId'])}`);
  const card = cardOf(draft, fields);
  if (!invite || !card || text(card.fields['userId']) || card.fields['accountStatus'] === 'disabled') return undefined;
  const { divisionMemberId, status, acceptedByUserId: userId = '' } = invite.fields;
  if (divisionMemberId !== id || status !== 'accepted' || userId !== fields['userId']) return undefined;
  draft.update(card.path, { userId, accountStatus: 'active' });
  return card.id;
}

/** Copies a changed name to the account's own cards, and to places from before there were cards. */
function keepOwnWords(draft: Draft, change: DocumentChange, places: readonly StoredDocument[]): void {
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
    const told = touches(change, 'nickname') ? withField(renamed, ['nickname'], nickname || undefined) : renamed;
    if (told['displayName'] !== name || text(told['nickname']) !== text(fields['nickname'])) draft.set(path, told);
    if (kindOf(path) === 'clubPlayers') keepFormerName(draft, path, stored);
  }
}

/** Whoever pastes an older list again means the same people. */
function keepFormerName(draft: Draft, path: string, before: StoredDocument | undefined): void {
  const card = draft.get(path)?.fields;
  const displayName = text(before?.fields['displayName']);
  if (!card || !displayName || displayName === card['displayName']) return;
  const known = { displayName, formerNames: texts(card['formerNames']) };
  const formerNames = (formerNamesAfter(known, text(card['displayName'])) ?? []).slice(-5);
  if (!isSame(formerNames, card['formerNames'])) draft.update(path, { formerNames });
}

/** Lists don't say it, and cards begin with one: what the account's owner says counts. */
function keepGender(draft: Draft, { path, fields }: StoredDocument): void {
  const gender = text(ownerOf(draft, fields)?.['gender']);
  if (gender && gender !== fields['gender']) draft.update(path, { gender });
}

/** `ofHolders` are the cards that belong to the holders of their accounts. */
function keepPlace(
  draft: Draft,
  { path, fields }: StoredDocument,
  before: StoredDocument | undefined,
  ofHolders: ReadonlySet<string>,
): void {
  const named = cardOf(draft, fields);
  if (isFields(fields['seasonPlaceholder']) || (!named && cardIdOf(fields) !== '')) return;
  // A card that went into another one tells nothing any more: its places are their player's own, as before there were cards.
  const card = isMerged(named) ? undefined : named;
  const shownBy = card?.fields ?? fields;
  const owner = isDisabled(shownBy) ? undefined : ownerOf(draft, shownBy);
  const isOwn = card ? ofHolders.has(card.id) : owner !== undefined && isOwnPlace(draft, fields, [owner]);
  const faces = facesOf(shownBy, isOwn ? owner : undefined);
  const displayName = faces.displayName || text(fields['displayName']);
  // Earlier matches know their players by name.
  const known = { displayName: text(before?.fields['displayName']), formerNames: texts(fields['formerNames']) };
  const formerNames = known.displayName && known.displayName !== displayName && formerNamesAfter(known, displayName);
  const wanted: Fields = { ...(card && accountIn(draft, card, fields)), ...faces, displayName };
  const news = Object.entries({ ...wanted, ...(formerNames && { formerNames: firstAndLast(formerNames) }) }).filter(
    ([name, value]) => !isSame(fields[name] ?? '', value),
  );
  if (news.length > 0) draft.set(path, { ...fields, ...Object.fromEntries(news) });
}

/** Who has no account is known by an id all the same. */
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

const facesOf = (card: Fields, holder: Fields | undefined) => ({
  displayName: text(card['displayName']),
  nickname: text(card['nickname']) || text(holder?.['nickname']),
  avatarUrl: text(holder?.['avatarUrl']),
});

/** The oldest names stand in matches from before people had ids, and the latest on devices that don't know a newer one. */
const firstAndLast = (names: readonly string[]): readonly string[] =>
  names.length <= 10 ? names : [...names.slice(0, 5), ...names.slice(-5)];
