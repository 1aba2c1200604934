import { isDeepStrictEqual } from 'node:util';

import { mayBeOne } from '../../src/app/core/names/one-person.rules';
import { formerNamesAfter } from '../../src/app/core/names/player-names.rules';
import type { DocumentChange, DocumentReader, Draft, StoredDocument } from '../documents/documents';
import { joined } from '../documents/search';
import { isFields, text, texts, withField, type Fields } from '../documents/values';
import { kindOf, touches } from './changes';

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
  const cards = new Set([...taken, ...changed('clubPlayers', ...ofCard).map(({ after }) => after!.id)]);
  const own = draft.find('divisionMembers', { userId: new Set(people.map(({ after }) => after!.id)) });
  for (const change of people) keepOwnWords(draft, change, own);
  for (const change of changed('clubPlayers', 'displayName')) keepFormerName(draft, change.path, change.before);
  const linked = changed('clubPlayers', 'userId', 'displayName').map(({ after }) => after!);
  const owners = changed('users', 'gender', 'name', 'nickname').map(({ after }) => after!.id);
  const told = draft.find('clubPlayers', { userId: new Set(owners) });
  for (const { path } of joined(linked, told)) keepGender(draft, path);
  const places = joined(own, placesOf(draft, cards)).map(({ path }) => path);
  const written = changed('divisionMembers', ...shown, 'userId', 'accountStatus', 'clubPlayerId', 'playerId');
  const before = new Map(changes.map((change) => [change.path, change.before]));
  for (const path of new Set([...places, ...written.map((change) => change.path)])) {
    const place = draft.get(path);
    if (place) keepPlace(draft, place, before.has(path) ? before.get(path) : draft.stored.get(path));
  }
}

/** Earlier apps wrote what owners changed of their names in their places alone, where it was the later word. */
export function keepEarlierWords(draft: Draft, cards: readonly StoredDocument[]): void {
  const places = placesOf(draft, new Set(cards.map(({ id }) => id)));
  for (const { id, path } of cards) {
    const card = draft.get(path)?.fields ?? {};
    const owner = ownerOf(draft, card);
    const name = text(owner?.['name']);
    const isBorne = places.some(({ fields }) => cardIdOf(fields) === id && fields['displayName'] === name);
    if (name && isBorne && name !== card['displayName'] && mayBeOne(text(card['displayName']), namesOf(owner)))
      draft.update(path, { displayName: name });
  }
}

/** Older places name their card in another field. */
export const placesOf = (reader: DocumentReader, cards: ReadonlySet<string>): StoredDocument[] =>
  joined(reader.find('divisionMembers', { clubPlayerId: cards }), reader.find('divisionMembers', { playerId: cards }));

/** The profile of the account that a card, or a place from before there were cards, belongs to. */
const ownerOf = (draft: Draft, { userId }: Fields): Fields | undefined =>
  text(userId) ? draft.get(`users/${text(userId)}`)?.fields : undefined;

const namesOf = ({ name, nickname }: Fields = {}) => ({ name: text(name), nickname: text(nickname) });

const isMerged = (card: StoredDocument | undefined): boolean => card?.fields['accountStatus'] === 'merged';

const cardIdOf = ({ clubPlayerId, playerId }: Fields): string => text(clubPlayerId) || text(playerId);

/** Invites of the older kind are for a place: whoever accepts one is the player on its card. */
function takeCard(draft: Draft, { id, fields }: StoredDocument): string | undefined {
  const invite = text(fields['acceptedInviteId']) && draft.get(`playerInvites/${text(fields['acceptedInviteId'])}`);
  const card = draft.get(`clubPlayers/${cardIdOf(fields)}`);
  if (!invite || !card || text(card.fields['userId']) || card.fields['accountStatus'] === 'disabled') return undefined;
  const { divisionMemberId, status, acceptedByUserId: userId = '' } = invite.fields;
  if (divisionMemberId !== id || status !== 'accepted' || userId !== fields['userId']) return undefined;
  draft.update(card.path, { userId, accountStatus: 'active' });
  return card.id;
}

/** Lays over somebody's cards, and over places from before there were cards, what they have changed of their names. */
function keepOwnWords(draft: Draft, change: DocumentChange, places: readonly StoredDocument[]): void {
  const { before, after } = change;
  if (!before || !after || !touches(change, 'name', 'nickname')) return;
  const [old, now] = [text(before.fields['name']), text(after.fields['name'])];
  const isRenamed = old !== '' && now !== '' && old !== now;
  const nickname = text(after.fields['nickname']);
  const isOwn = ({ fields }: StoredDocument) =>
    fields['userId'] === after.id && (!cardIdOf(fields) || isMerged(draft.get(`clubPlayers/${cardIdOf(fields)}`)));
  for (const stored of [...draft.find('clubPlayers', { userId: after.id }), ...places.filter(isOwn)]) {
    const { path, fields } = stored;
    const name = text(fields['displayName']);
    if (!mayBeOne(name, namesOf(before.fields)) && !mayBeOne(name, namesOf(after.fields))) continue;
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
  const formerNames = (formerNamesAfter(known, text(card['displayName'])) ?? []).slice(-mostFormerNames);
  if (!isDeepStrictEqual(formerNames, card['formerNames'])) draft.update(path, { formerNames });
}

const mostFormerNames = 5;

/** Lists don't say it, and cards begin with one: what the account's owner says counts. */
function keepGender(draft: Draft, path: string): void {
  const card = draft.get(path)?.fields ?? {};
  const owner = ownerOf(draft, card);
  const gender = text(owner?.['gender']);
  if (gender && gender !== card['gender'] && mayBeOne(text(card['displayName']), namesOf(owner)))
    draft.update(path, { gender });
}

function keepPlace(draft: Draft, { path, fields }: StoredDocument, before: StoredDocument | undefined): void {
  const named = draft.get(`clubPlayers/${cardIdOf(fields)}`);
  if (isFields(fields['seasonPlaceholder']) || (!named && cardIdOf(fields) !== '')) return;
  // A card that went into another one tells nothing any more: its places are their player's own, as before there were cards.
  const card = isMerged(named) ? undefined : named;
  const faces = facesOf(draft, card?.fields ?? fields);
  const displayName = faces.displayName || text(fields['displayName']);
  // Earlier matches know their players by name.
  const known = { displayName: text(before?.fields['displayName']), formerNames: texts(fields['formerNames']) };
  const formerNames = known.displayName && known.displayName !== displayName && formerNamesAfter(known, displayName);
  const wanted: Fields = { ...(card && accountIn(draft, card, fields)), ...faces, displayName };
  const news = Object.entries({ ...wanted, ...(formerNames && { formerNames }) }).filter(
    ([name, value]) => !isDeepStrictEqual(fields[name] ?? '', value),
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

function facesOf(draft: Draft, card: Fields) {
  const name = text(card['displayName']);
  const owner = ownerOf(draft, card);
  const isOwn = owner && mayBeOne(name, namesOf(owner));
  return {
    displayName: name,
    nickname: text(card['nickname']) || (isOwn ? text(owner['nickname']) : ''),
    avatarUrl: isOwn ? text(owner['avatarUrl']) : '',
  };
}
