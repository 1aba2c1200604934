import type { DocumentChange, Draft } from '../documents/documents';
import { Having, joined } from '../documents/search';
import { text, type Fields } from '../documents/values';
import { leaguesOfClubs } from '../rules/roles';
import { keep, kindOf, touches, versionsOf } from './changes';
import { clubOfChannel, leaguesOfChannel, rowsOf } from './channel-people';
import { getLeagueIdFromDivisionId } from '../../src/app/core/names/competition-id.rules';
import { readClubRoster, readRosters, type ClubRoster } from './roster';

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
const memberFields = [
  'divisionId',
  'userId',
  'leagueStatus',
  'seasonRosterExit',
  'displayName',
  'nickname',
  'email',
  'formerNames',
];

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
  const clubs = new Map<string, ClubRoster>();
  const rows = new Set<string>();
  for (const channel of open) {
    const clubId = clubOfChannel(draft, channel.fields);
    const club = clubs.get(clubId) ?? readClubRoster(draft, clubId);
    clubs.set(clubId, club);
    for (const [userId, row] of rowsOf(channel, rosters, club, hasAccount)) {
      const path = `chatChannelMemberships/${channel.id}__${userId}`;
      rows.add(path);
      const stored = draft.get(path)?.fields;
      keep(draft, path, { ...row, ...levelIn(stored ?? draft.get(wishPath(userId, channel.id))?.fields) });
    }
  }
  for (const { path } of draft.find('chatChannelMemberships', { channelId: channels })) {
    if (!rows.has(path)) draft.remove(path);
  }
}

const wishPath = (userId: string, channelId: string) => `users/${userId}/chatChannelPreferences/${channelId}`;
const levelIn = (fields: Fields | undefined): Fields =>
  text(fields?.['level']) ? { level: text(fields?.['level']) } : {};

/** How much of a channel somebody wants to be told stands in their row too: a message then finds them at one go. */
export function keepWishes(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, after } of changes) {
    if (kindOf(path) !== 'users/chatChannelPreferences') continue;
    const [, userId = '', , channelId = ''] = path.split('/');
    const row = draft.get(`chatChannelMemberships/${channelId}__${userId}`);
    if (!row) continue;
    const { level: _, updatedAt: __, ...fields } = row.fields;
    keep(draft, row.path, { ...fields, ...levelIn(after?.fields) });
  }
}

function touchedChannels(draft: Draft, changes: readonly DocumentChange[]): ReadonlySet<string> {
  const channels = new Set<string>();
  const leagues = new Set<string>();
  /** Whose admins have changed, and whose players: these come into the channels of the whole club only. */
  const clubs = new Set<string>();
  const clubsOfPlayers = new Set<string>();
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
        for (const member of versionsOf(change)) leagues.add(getLeagueIdFromDivisionId(text(member['divisionId'])));
        break;
      case 'clubPlayers':
        if (!touches(change, 'clubId', 'userId', 'accountStatus')) break;
        for (const card of versionsOf(change)) clubsOfPlayers.add(text(card['clubId']));
        break;
      case 'clubAccounts':
        if (touches(change, 'ownerUserId')) clubs.add(id);
        break;
      case 'clubAccounts/members':
        if (touches(change, 'role', 'status')) clubs.add(id);
        break;
    }
  }
  const leaguesOf = (clubIds: ReadonlySet<string>) => leaguesOfClubs(draft, clubIds).map(({ id }) => id);
  for (const leagueId of leaguesOf(clubs)) leagues.add(leagueId);
  const ofClubs = { leagueId: new Set(leaguesOf(clubsOfPlayers)) };
  const found = joined(
    draft.find('chats', { leagueId: leagues }),
    draft.find('chats', { sharedLeagueIds: new Having([...leagues]) }),
    draft.find('chats', { ...ofClubs, type: 'global' }),
    draft.find('chats', { ...ofClubs, clubWideAccess: true }),
    draft.find('chats', { sharedGroupId: new Set([...clubs, ...clubsOfPlayers].map((clubId) => `club:${clubId}`)) }),
  );
  for (const { id } of found) channels.add(id);
  return channels;
}
