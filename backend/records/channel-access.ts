import type { DocumentChange, Draft } from '../documents/documents';
import { text } from '../documents/values';
import { keep, kindOf, touches, versionsOf } from './changes';
import { clubOfChannel, leaguesOfChannel, rowsOf } from './channel-people';
import { leagueOfDivision } from './competition-ids';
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
