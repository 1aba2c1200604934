import type { DocumentReader, StoredDocument } from '../documents/documents';
import { text, texts, type Fields } from '../documents/values';
import { leagueClubId } from '../rules/roles';
import { nameKey, type ClubRoster, type LeagueRoster } from './roster';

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

/** The rows of a channel, by user. */
export function rowsOf(
  { id, fields }: StoredDocument,
  rosters: ReadonlyMap<string, LeagueRoster>,
  club: ClubRoster,
  hasAccount: (userId: string) => boolean,
): Map<string, Fields> {
  const leagueIds = leaguesOfChannel(fields).sort();
  const leagues = leagueIds.flatMap((leagueId) => rosters.get(leagueId) ?? []);
  const admins = new Set([...club.admins, ...leagues.flatMap((league) => [...league.admins])]);
  const isClubWide = fields['clubWideAccess'] === true || fields['type'] === 'global';
  const isActive = fields['status'] !== 'archived';

  const readers = readersOf(fields, leagues);
  if (isClubWide && accessModeOf(fields) === 'league') readers.push(...club.players);

  const rows = new Map<string, Fields>();
  for (const userId of new Set([...admins, ...readers])) {
    if (!hasAccount(userId)) continue;
    const own = leagueIds.filter((leagueId) => rosters.get(leagueId)?.people.has(userId));
    const reachesAll = isClubWide || own.length === 0 || club.admins.includes(userId);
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
  const everybody = () => leagues.flatMap((league) => [...league.people]);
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
      return typeOf(channel) === 'custom'
        ? players
        : players.filter((userId) => leagues.some(({ people }) => people.has(userId)));
    }
    case 'custom': {
      const isOpen = ['allowedDivisionIds', 'allowedUserIds', 'allowedPlayerNames'].every(
        (field) => texts(channel[field]).length === 0,
      );
      return isOpen
        ? everybody()
        : [...inDivisions, ...texts(channel['allowedUserIds']), ...named('allowedPlayerNames')];
    }
    default:
      return everybody();
  }
}

/** A name that two people bear opens the channel to neither. */
function onlyBearer(name: string, leagues: readonly LeagueRoster[]): string[] {
  const bearers = new Set(leagues.flatMap((league) => [...(league.byName.get(nameKey(name)) ?? [])]));
  return bearers.size === 1 ? [...bearers] : [];
}
