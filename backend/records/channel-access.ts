import type { DocumentChange, DocumentReader, Draft, StoredDocument } from '../documents/documents';
import { text, texts, type Fields } from '../documents/values';
import { clubAdmins, leagueClubId } from '../rules/roles';
import { keep, kindOf, touches, versionsOf } from './changes';
import { leagueOfDivision } from './competition-ids';
import { nameKey, readRosters, type LeagueRoster } from './roster';

const accessFields = [
  'leagueId',
  'clubAccountId',
  'sharedGroupId',
  'sharedLeagueIds',
  'clubWideAccess',
  'type',
  'status',
  'accessMode',
  'writeMode',
  'divisionId',
  'allowedDivisionIds',
  'allowedUserIds',
  'allowedPlayerNames',
  'participantUserIds',
  'participantNames',
];
const memberFields = ['divisionId', 'userId', 'leagueStatus', 'displayName', 'nickname', 'email', 'formerNames'];

/** Keeps the rows that open each chat channel to its people. Messages touch none of them. */
export function keepChannelAccess(
  draft: Draft,
  changes: readonly DocumentChange[],
  hasAccount: (userId: string) => boolean,
): void {
  const channels = touchedChannels(draft, changes);
  if (channels.size === 0) return;

  const open = [...channels].flatMap((id) => draft.get(`chats/${id}`) ?? []);
  const rosters = readRosters(draft, new Set(open.flatMap(({ fields }) => leaguesOfChannel(fields))), hasAccount);
  const rows = new Set<string>();
  for (const channel of open) {
    for (const [userId, row] of rowsOf(draft, channel, rosters, hasAccount)) {
      const path = `chatChannelMemberships/${channel.id}__${userId}`;
      rows.add(path);
      keep(draft, path, row);
    }
  }
  for (const { path, fields } of draft.list('chatChannelMemberships')) {
    if (channels.has(text(fields['channelId'])) && !rows.has(path)) draft.remove(path);
  }
}

function touchedChannels(draft: Draft, changes: readonly DocumentChange[]): ReadonlySet<string> {
  const channels = new Set<string>();
  const leagues = new Set<string>();
  const clubs = new Set<string>();
  for (const change of changes) {
    const [, id = ''] = change.path.split('/');
    switch (kindOf(change.path)) {
      case 'chats':
        if (touches(change, ...accessFields)) channels.add(id);
        break;
      case 'leagues':
        if (touches(change, 'clubAccountId', 'clubId', 'accountId')) leagues.add(id);
        break;
      case 'leagueMembers':
        if (touches(change, 'role', 'status')) for (const row of versionsOf(change)) leagues.add(text(row['leagueId']));
        break;
      case 'divisionMembers':
        if (!touches(change, ...memberFields)) break;
        for (const member of versionsOf(change)) leagues.add(leagueOfDivision(text(member['divisionId'])));
        break;
      case 'clubPlayers':
        if (!touches(change, 'clubId', 'userId', 'accountStatus')) break;
        for (const card of versionsOf(change)) clubs.add(text(card['clubId']));
        break;
      case 'clubAccounts':
        if (touches(change, 'ownerUserId')) clubs.add(id);
        break;
      case 'clubAccounts/members':
        if (touches(change, 'role', 'status')) clubs.add(id);
        break;
    }
  }
  if (leagues.size + clubs.size === 0) return channels;
  for (const { id, fields } of draft.list('chats')) {
    if (leaguesOfChannel(fields).some((leagueId) => leagues.has(leagueId)) || clubs.has(clubOfChannel(draft, fields)))
      channels.add(id);
  }
  return channels;
}

export const leaguesOfChannel = ({ leagueId, sharedLeagueIds }: Fields): string[] => [
  ...new Set([text(leagueId), ...texts(sharedLeagueIds)].map((id) => id.trim()).filter(Boolean)),
];

export const clubOfChannel = (reader: DocumentReader, channel: Fields): string =>
  text(channel['clubAccountId']) ||
  /^club:(.+)/.exec(text(channel['sharedGroupId']))?.[1] ||
  leagueClubId(reader, text(channel['leagueId']));

const typeOf = ({ type }: Fields): string =>
  type === 'division' || type === 'match' || type === 'custom' ? type : 'global';

const accessModes: Readonly<Record<string, string>> = {
  global: 'league',
  division: 'divisions',
  match: 'players',
  custom: 'custom',
};

function rowsOf(
  draft: Draft,
  { id, fields }: StoredDocument,
  rosters: ReadonlyMap<string, LeagueRoster>,
  hasAccount: (userId: string) => boolean,
): Map<string, Fields> {
  const leagueIds = leaguesOfChannel(fields).sort();
  const leagues = leagueIds.flatMap((leagueId) => rosters.get(leagueId) ?? []);
  const clubId = clubOfChannel(draft, fields);
  const runClub = clubAdmins(draft, clubId);
  const admins = new Set([...runClub, ...leagues.flatMap((league) => [...league.admins])]);
  const isClubWide = fields['clubWideAccess'] === true || fields['type'] === 'global';
  const isActive = fields['status'] !== 'archived';

  const readers = readersOf(fields, leagues);
  if (isClubWide && accessModeOf(fields) === 'league') readers.push(...playersOfClub(draft, clubId));

  const rows = new Map<string, Fields>();
  for (const userId of new Set([...admins, ...readers])) {
    if (!hasAccount(userId)) continue;
    const own = leagueIds.filter((leagueId) => rosters.get(leagueId)?.people.has(userId));
    const reachesAll = isClubWide || own.length === 0 || runClub.includes(userId);
    rows.set(userId, {
      version: 1,
      channelId: id,
      userId,
      leagueIds: reachesAll ? leagueIds : own,
      canRead: true,
      canWrite: isActive && (admins.has(userId) || fields['writeMode'] !== 'admins'),
      canManage: admins.has(userId),
      channelType: typeOf(fields),
      channelStatus: isActive ? 'active' : 'archived',
    });
  }
  return rows;
}

const accessModeOf = (channel: Fields): string => text(channel['accessMode']) || accessModes[typeOf(channel)]!;

/** Who reads the channel besides the admins. */
function readersOf(channel: Fields, leagues: readonly LeagueRoster[]): string[] {
  const people = new Set(leagues.flatMap((league) => [...league.people]));
  const inDivisions = [text(channel['divisionId']), ...texts(channel['allowedDivisionIds'])].flatMap((divisionId) =>
    leagues.flatMap((league) => [...(league.byDivision.get(divisionId) ?? [])]),
  );
  const named = (...fields: readonly string[]) =>
    fields.flatMap((field) => texts(channel[field])).flatMap((name) => onlyBearer(name, leagues));

  switch (accessModeOf(channel)) {
    case 'admins':
      return [];
    case 'divisions':
      return inDivisions;
    case 'players': {
      const players = [
        ...texts(channel['participantUserIds']),
        ...texts(channel['allowedUserIds']),
        ...named('participantNames', 'allowedPlayerNames'),
      ];
      return typeOf(channel) === 'custom' ? players : players.filter((userId) => people.has(userId));
    }
    case 'custom': {
      const isOpen = ['allowedDivisionIds', 'allowedUserIds', 'allowedPlayerNames'].every(
        (field) => texts(channel[field]).length === 0,
      );
      return isOpen
        ? [...people]
        : [...inDivisions, ...texts(channel['allowedUserIds']), ...named('allowedPlayerNames')];
    }
    default:
      return [...people];
  }
}

/** A name that two people bear opens the channel to neither. */
function onlyBearer(name: string, leagues: readonly LeagueRoster[]): string[] {
  const bearers = new Set(leagues.flatMap((league) => [...(league.byName.get(nameKey(name)) ?? [])]));
  return bearers.size === 1 ? [...bearers] : [];
}

const playersOfClub = (draft: Draft, clubId: string): string[] =>
  draft
    .list('clubPlayers')
    .filter(({ fields }) => fields['clubId'] === clubId && fields['accountStatus'] === 'active')
    .map(({ fields }) => text(fields['userId']));
