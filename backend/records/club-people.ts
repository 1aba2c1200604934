import {
  extractSeasonIdFromDivisionId,
  parentsOf,
  seasonNumberOf,
} from '../../src/app/core/names/competition-id.rules';
import { groupedBy } from '../../src/app/core/tools/lists';
import type { DocumentChange, Draft } from '../documents/documents';
import { Having } from '../documents/search';
import { isFields, text, texts, type Fields, type FieldValue } from '../documents/values';
import { clubIdOf, leagueClubId, leagueIdOf, leaguesOfClubs, opensClub, runsClubAs } from '../rules/roles';
import { collectionNameOf, touches, versionsOf } from './changes';
import { withRoom } from './club-people-room';

/** User ids by the path of the `clubPeople` document that lists them. */
export type ClubPeople = ReadonlyMap<string, ReadonlySet<string>>;

export const clubPeople = 'clubPeople';

/** People whose entries in `clubPeople` may have changed. */
export function changedPeople(draft: Draft, changes: readonly DocumentChange[]): ClubPeople {
  const people = new Map<string, Set<string>>();
  const add = (clubId: string, userId: string) => {
    const path = `${clubPeople}/${clubId}`;
    if (clubId && userId) people.set(path, (people.get(path) ?? new Set()).add(userId));
  };
  for (const change of changes) {
    const [, id = '', , innerId = ''] = change.path.split('/');
    const kind = collectionNameOf(change.path);
    if (kind === 'users' && touches(change, 'name', 'nickname', 'avatarUrl')) {
      // Reads the clubs from `rights`. `userClubAccess` doesn't include those of players from older data, who are in a
      // league but have no card.
      for (const clubId of texts(draft.get(`rights/${id}`)?.fields['nearClubIds'])) add(clubId, id);
    } else if (kind === 'clubPlayers' && touches(change, 'userId')) {
      for (const card of versionsOf(change)) add(text(card['clubId']), text(card['userId']));
    } else if (kind === 'userClubAccess/clubs' && touches(change, 'role', 'status')) {
      add(innerId, id);
    } else if (kind === 'leagueMembers' && touches(change, 'role', 'status')) {
      for (const row of versionsOf(change)) add(leagueClubId(draft, text(row['leagueId'])), text(row['userId']));
    } else if (kind === 'divisionMembers' && touches(change, ...placeFields)) {
      for (const place of versionsOf(change)) {
        add(clubIdOf(draft, place), text(place['userId']));
      }
    }
  }
  return people;
}

const placeFields = ['divisionId', 'userId', 'nickname', 'leagueStatus', 'seasonRosterExit', 'seasonPlaceholder'];

/**
 * Writes these people's entries in `clubPeople`, which all members of the club can read: names, picture, roles,
 * divisions and cards. Doesn't read the document first, so that parallel writes don't conflict.
 */
export function writeClubPeople(draft: Draft, path: string, people: ReadonlySet<string>): void {
  const [, clubId = ''] = path.split('/');
  if (people.size > 0 && draft.get(`clubAccounts/${clubId}`)) draft.layOver(path, entriesOf(draft, clubId, people));
}

/** Writes the whole list of a club. */
export function rebuildClubPeople(draft: Draft, clubId: string): void {
  const near = draft.find('rights', { nearClubIds: new Having([clubId]) });
  draft.set(`${clubPeople}/${clubId}`, withRoom(entriesOf(draft, clubId, new Set(near.map(({ id }) => id)))));
}

/** Returns null for people who are not in the club. */
function entriesOf(draft: Draft, clubId: string, people: ReadonlySet<string>): Fields {
  const ofClub = new Set(leaguesOfClubs(draft, new Set([clubId])).map(({ id }) => id));
  const ofEach = (collection: string) =>
    groupedBy(
      draft.find(collection, { userId: people }).map(({ fields }) => fields),
      ({ userId }) => text(userId),
    );
  const [rows, places] = [ofEach('leagueMembers'), ofEach('divisionMembers')];
  const cards = draft.find('clubPlayers', { clubId, userId: people });
  const entryOf = (userId: string): Fields | null => {
    const user = draft.get(`users/${userId}`)?.fields;
    const access = draft.get(`userClubAccess/${userId}/clubs/${clubId}`)?.fields;
    const active = (rows.get(userId) ?? []).filter(
      ({ leagueId, status }) => ofClub.has(text(leagueId)) && status === 'active',
    );
    const isOut = access ? !opensClub(access) : active.length === 0;
    if (!user || isOut) return null;
    const leagueIds = active.map(({ leagueId }) => text(leagueId));
    const played = (places.get(userId) ?? []).filter(
      (place) => isPlaying(place) && leagueIds.includes(leagueIdOf(place)),
    );
    const url = text(user['avatarUrl']);
    return filled({
      name: text(user['name']),
      nickname: text(user['nickname']) || text(played[0]?.['nickname']),
      avatarUrl: url.length <= longestUrl ? url : '',
      leagueIds,
      runsLeagueIds: active.filter(({ role }) => role !== 'player').map(({ leagueId }) => text(leagueId)),
      runsClub: runsClubAs(text(access?.['role'])),
      divisionIds: latestOf(played.map(({ divisionId }) => text(divisionId))),
      cardIds: cards.filter(({ fields }) => fields['userId'] === userId).map(({ id }) => id),
    });
  };
  return Object.fromEntries([...people].map((userId) => [userId, entryOf(userId)]));
}

/** Removes deleted leagues from `clubPeople`, and people who were in the club only through such a league. */
export function removeDeletedLeagues(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, before, after } of changes) {
    if (collectionNameOf(path) !== 'leagues' || !before || after) continue;
    const clubId = text(before.fields['clubAccountId']);
    const known = draft.get(`${clubPeople}/${clubId}`);
    const others = (ids: FieldValue | undefined, leagueOf: (id: string) => string | undefined) =>
      texts(ids).filter((id) => leagueOf(id) !== before.id);
    const left = Object.entries(known?.fields ?? {}).flatMap(([userId, entry]) => {
      if (!isFields(entry) || !texts(entry['leagueIds']).includes(before.id)) return [];
      const leagueIds = others(entry['leagueIds'], (id) => id);
      const isIn = leagueIds.length > 0 || draft.get(`userClubAccess/${userId}/clubs/${clubId}`);
      const runsLeagueIds = others(entry['runsLeagueIds'], (id) => id);
      const divisionIds = others(entry['divisionIds'], (id) => parentsOf(id)?.leagueId);
      const { leagueIds: _, runsLeagueIds: __, divisionIds: ___, ...person } = entry;
      return [[userId, isIn ? { ...person, ...filled({ leagueIds, runsLeagueIds, divisionIds }) } : null]];
    });
    if (left.length > 0) draft.layOver(`${clubPeople}/${clubId}`, Object.fromEntries(left) as Fields);
  }
}

/**
 * The longest picture URL to store, so that the document stays below 1 MB. Longer URLs contain drawn initials, which
 * the app can draw itself.
 */
const longestUrl = 500;

const isPlaying = ({ seasonPlaceholder, seasonRosterExit, leagueStatus }: Fields): boolean =>
  !isFields(seasonPlaceholder) && !isFields(seasonRosterExit) && ['active', 'substitute'].includes(text(leagueStatus));

/** Returns only the divisions of each league's newest season. */
function latestOf(divisionIds: readonly string[]): string[] {
  const numberOf = (id: string) => seasonNumberOf(extractSeasonIdFromDivisionId(id) ?? '');
  const leagueOf = (id: string) => parentsOf(id)?.leagueId;
  return divisionIds.filter(
    (id) =>
      numberOf(id) > 0 &&
      divisionIds.every((other) => leagueOf(other) !== leagueOf(id) || numberOf(other) <= numberOf(id)),
  );
}

const filled = (fields: Fields): Fields =>
  Object.fromEntries(
    Object.entries(fields).filter(([, value]) => (Array.isArray(value) ? value.length > 0 : Boolean(value))),
  );
