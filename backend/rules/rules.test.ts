import { describe, expect, it } from 'vitest';

import { getChatMessagePreview } from '../../src/app/core/data/chat/chat-payloads';
import { getDefaultLeagueStructureSettings } from '../../src/app/core/data/leagues/league-structure.record';
import { idGroups } from '../../src/app/core/data/record-reader';
import { avatarPresets, buildAvatarPresetDataUrl } from '../../src/app/profile/avatar-presets';
import type { Draft } from '../documents/documents';
import { Timestamp, type Fields } from '../documents/values';
import type { MatchPerson } from '../records/match-players';
import { hostedProject } from '../testing/hosted-documents';
import { mostReads } from './rules';
import {
  everyRightBut,
  find,
  get,
  groups,
  ids,
  me,
  merge,
  myName,
  openRules,
  remove,
  store,
  type Person,
  type Question,
  type Work,
} from './rules.fixture';

const rules = openRules();
const { prepare, whoMay, does } = rules;
const { club, league, season, division, channel, card, played, waiting } = ids;
const { everybody, signedIn, members, admins, owners } = groups;
/** The ids of thirty divisions, which is as many as a query can contain. */
const divisions = Array.from({ length: 30 }, (_, index) => `${season}-division-${index + 1}`);

/** Each line of a table has an access, the people who have it, and the rights of which an admin needs one. */
type Table = readonly (readonly [what: string, question: Question, who: string, needed?: string])[];
const checkAccess = (table: Table) =>
  it.each(table.map(([what, question, who, needed]) => [what, who || 'no one', question, who, needed] as const))(
    'who can %s: %s',
    async (_, __, question, who, needed) => {
      expect(await whoMay(question)).toBe(who);
      if (!needed) return;
      prepare(`clubAccounts/${club}/settings/adminDashboard`, everyRightBut(needed));
      expect(await rules.may('rita', question), `with every right but ${needed}`).toBe(false);
    },
  );

const drawing = buildAvatarPresetDataUrl(avatarPresets[0]!, 'Ana Reis');

describe('accounts', () => {
  checkAccess([
    ['list profiles with their addresses', find('users'), ''],
    ['change a profile', merge('users/ana', { nickname: 'x' }), 'ana'],
    ['set a nickname of 300 characters', merge('users/ana', { nickname: 'x'.repeat(300) }), ''],
    ['clear their name', merge(`users/${me}`, { name: ' ' }), ''],
    ['use the name of the system', merge(`users/${me}`, { name: 'Sistema' }), ''],
    ['use the name of another person', merge(`users/${me}`, { name: 'Olga Dias' }), signedIn],
    ['use a name with other characters', merge('users/ana', { name: '李 🎾' }), 'ana'],
    ['choose a default picture', merge('users/ana', { avatarUrl: drawing }), 'ana'],
    [
      'set an SVG picture with "use" elements',
      merge('users/ana', { avatarUrl: drawing.replaceAll('circle', 'use') }),
      '',
    ],
    [
      'set one with these elements escaped in lower case',
      merge('users/ana', { avatarUrl: drawing.replaceAll('%3Ccircle', '%3cuse') }),
      '',
    ],
    [
      'set one with these elements escaped with a tab, which browsers ignore',
      merge('users/ana', { avatarUrl: drawing.replaceAll('%3Ccircle', '%3\tCuse') }),
      '',
    ],
    ['give themselves the admin role', merge(`users/${me}`, { adminRole: 'league_admin' }), ''],
    ['read the rights of a user', get('rights/ana'), ''],
    ['list the devices of a user', find('users/ana/pushTokens'), 'ana'],
    [
      'mute a channel',
      merge('users/ana/chatChannelPreferences/x', { userId: 'ana', channelId: 'x', level: 'muted' }),
      'ana',
    ],
    ['list failed mails', find('mails', { status: 'failed' }), 'plataforma'],
    ['create a mail', merge('mails/x', { to: 'x@clube.test', kind: 'clubInvite', status: 'waiting' }), ''],
    ['reset a usage limit', merge('useCounts/x', { spans: [] }), ''],
    ['suppress the pushes of an event', merge('toldNews/x', { forgetAt: 1 }), ''],
    ['prevent the creation of a league', merge('deletedLeagues/x', { forgetAt: 1 }), ''],
    ['list the clubs of a user', find('userClubAccess/ana/clubs'), 'ana'],
    ['give themselves access to a club', merge(`userClubAccess/${me}/clubs/x`, { role: 'club_owner' }), ''],
    ['list the notifications of a user', find('userNotifications/ana/items', { 'kind in': ['a', 'b'] }), 'ana'],
    ['list the states of notifications of a user', find('appNotificationStates', { userId: 'ana' }), 'ana'],
    ['mark their notification as read', merge(`appNotificationStates/${me}__x`, { userId: me }), signedIn],
    ['mark a notification of ana as read', merge('appNotificationStates/ana__x', { userId: 'ana' }), 'ana'],
    ['mark their notification with an id of ana', merge('appNotificationStates/ana__x', { userId: me }), 'ana'],
    ['list the read states of a user', find('chatReadStates', { userId: 'ana' }), 'ana'],
    ['store their read state of a channel', merge(`chatReadStates/c__${me}`, { userId: me, channelId: 'c' }), signedIn],
    ['store the read state of ana', merge('chatReadStates/c__ana', { userId: 'ana', channelId: 'c' }), 'ana'],
    ['store their read state with an id of ana', merge('chatReadStates/c__ana', { userId: me, channelId: 'c' }), 'ana'],
    [
      'store the read state of ana with their id',
      merge(`chatReadStates/c__${me}`, { userId: 'ana', channelId: 'c' }),
      'ana',
    ],
  ]);
});

describe('clubs', () => {
  const staff = `clubAccounts/${club}/members`;
  const settings = `clubAccounts/${club}/settings/adminDashboard`;
  checkAccess([
    ['read a club', get(`clubAccounts/${club}`), members],
    ['list all clubs', find('clubAccounts'), ''],
    ['rename a club', merge(`clubAccounts/${club}`, { name: 'x' }), admins, 'overview players matches chat'],
    ['change the status of a club', merge(`clubAccounts/${club}`, { status: 'x' }), ''],
    ['list the admins of a club', find(staff), admins],
    ['appoint an admin', merge(`${staff}/ana`, { userId: 'ana', role: 'club_admin', status: 'active' }), owners],
    ['appoint another owner', merge(`${staff}/ana`, { role: 'club_owner', status: 'active' }), ''],
    ['appoint a person of another club', merge(`${staff}/sofia`, { role: 'club_admin' }), ''],
    ['appoint themselves', merge(`${staff}/${me}`, { role: 'club_admin', status: 'active' }), ''],
    ['make an admin the owner', merge(`${staff}/rita`, { userId: 'rita', role: 'club_owner' }), ''],
    ['dismiss an admin', remove(`${staff}/rita`), owners],
    ['dismiss the owner', remove(`${staff}/olga`), ''],
    ['demote the owner', merge(`${staff}/olga`, { role: 'club_admin' }), ''],
    ['read the permissions of admins', get(settings), members],
    [
      'change the permissions of admins',
      merge(settings, { sections: { players: false }, actions: {}, updatedAt: 'x', updatedByUserId: me }),
      owners,
    ],
  ]);
});

describe('missing documents', () => {
  const paths = [
    `clubPlayers/${club}__player__gone`,
    `clubPlayerLeagueMemberships/${club}__player__gone__${league}`,
    `clubInvites/${club}-00000000000000ff`,
    'clubInviteCodes/GONE22',
    `leagueMembers/${league}__gone`,
    `leagueMemberAccess/${league}/members/gone`,
    `divisionMembers/${division}__gone`,
    `chats/${league}__gone`,
  ];
  checkAccess([
    ...paths.map((path) => [`delete ${path}`, remove(path), everybody] as const),
    ['dismiss a missing admin', remove(`clubAccounts/${club}/members/gone`), owners],
    ['delete a missing row of the server', remove('rights/gone'), ''],
  ]);
});

describe('player cards and invites', () => {
  const places = 'clubPlayerLeagueMemberships';
  const newcomer = `${club}__player__novo`;
  const placing = { clubId: club, clubPlayerId: card, leagueId: league };
  const inviteId = `${club}-0123456789abcdef`;
  const invite = {
    clubId: club,
    playerId: newcomer,
    email: 'x@clube.test',
    normalizedEmail: 'x@clube.test',
    status: 'pending',
  };
  const code = { id: 'c', clubId: club, clubInviteId: inviteId, inviteId, playerId: newcomer, status: 'pending' };
  const newCard = { clubId: club, displayName: 'x', accountStatus: 'local' };
  checkAccess([
    ['list all cards', find('clubPlayers'), ''],
    ['create a card', merge(`clubPlayers/${newcomer}`, newCard), admins, 'setup createPlayers importPlayers'],
    [
      'create a card with a league of another club',
      merge(`clubPlayers/${newcomer}`, { ...newCard, activeLeagueIds: ['liga-x'] }),
      '',
    ],
    [
      'create a disabled card',
      merge(`clubPlayers/${newcomer}`, { ...newCard, accountStatus: 'disabled' }),
      owners,
      'disablePlayers',
    ],
    ['create a card with an id of another club', merge('clubPlayers/clube-selvane__player__novo', newCard), ''],
    [
      'create a card with an id of a club with the same prefix',
      merge(`clubPlayers/${club}-dois__player__novo`, newCard),
      '',
    ],
    [
      'create a card with the account of a stranger',
      merge(`clubPlayers/${newcomer}`, { ...newCard, userId: 'sofia' }),
      '',
    ],
    ['change a card', merge(`clubPlayers/${card}`, { displayName: 'x' }), admins, 'editPlayers'],
    ['connect a card with their own account', merge(`clubPlayers/${card}`, { userId: me }), 'rita olga'],
    ['move a card to another club', merge(`clubPlayers/${card}`, { clubId: 'clube-selvane' }), ''],
    ['add a league of another club to a card', merge(`clubPlayers/${card}`, { activeLeagueIds: ['liga-x'] }), ''],
    ['disable a player', merge(`clubPlayers/${card}`, { accountStatus: 'disabled' }), owners, 'disablePlayers'],
    ['delete a card', remove(`clubPlayers/${card}`), owners, 'deletePlayersPermanently'],
    ['list the league rows of a club', find(places, { clubId: club }), members],
    ['list the league rows of a user', find(places, { userId: 'ana' }), 'ana'],
    ['add a card to a league', merge(`${places}/${card}__${league}`, placing), admins, 'setup players'],
    ['add a card to a league with the id of another one', merge(`${places}/${card}__liga-x`, placing), ''],
    [
      'add a person of another club to a league',
      merge(`${places}/${newcomer}__${league}`, { ...placing, clubPlayerId: newcomer, userId: 'sofia' }),
      '',
    ],
    [
      'add a card to a league for another club',
      merge(`${places}/${card}__${league}`, { ...placing, clubId: 'clube-selvane' }),
      '',
    ],
    ['check whether an address has an invite', get(`clubInvites/${inviteId}`), admins],
    ['find an invite by the token of its link', find('clubInvites', { token: 'a-token-of-a-link' }), ''],
    ['list all invites', find('clubInvites'), ''],
    ['look for an unused code', get('clubInviteCodes/c'), 'rita olga sofia plataforma'],
    ['list invites', find('clubInvites', { clubId: club }), admins, 'players'],
    ['list the requests to join a club', find('clubJoinRequests', { clubId: club }), admins, 'players'],
    ['list the requests to join all clubs', find('clubJoinRequests'), ''],
    ['list the requests of one person to join clubs', find('clubJoinRequests', { userId: 'nuno' }), 'nuno'],
    ['invite a person', merge(`clubInvites/${inviteId}`, invite), admins, 'players'],
    ['create an invite with an id of another club', merge('clubInvites/clube-selvane-0123456789abcdef', invite), ''],
    [
      'invite themselves',
      merge(`clubInvites/${inviteId}`, { ...invite, email: `${me}@clube.test`, normalizedEmail: `${me}@clube.test` }),
      'rita olga',
    ],
    [
      'store a code',
      merge('clubInviteCodes/c', { ...code, normalizedEmail: 'x', createdAt: 'x', updatedAt: 'x' }),
      admins,
      'players',
    ],
    [
      'store a code for an invite of another club',
      merge('clubInviteCodes/c', { ...code, clubInviteId: 'clube-selvane-0123456789abcdef' }),
      '',
    ],
    [
      'add a new league and one of another club to a card',
      merge(`clubPlayers/${card}`, { activeLeagueIds: [league, `${club}--nova`, 'liga-x'] }),
      '',
    ],
    ['list invites of the older kind', find('playerInvites', { leagueId: league }), admins],
    ['create an invite of the older kind', merge('playerInvites/i', { leagueId: league, status: 'pending' }), ''],
  ]);
});

describe('leagues', () => {
  const member = `leagueMembers/${league}__ana`;
  const row = { leagueId: league, userId: 'ana', role: 'player', status: 'active' };
  const place = `divisionMembers/${division}-ana`;
  const availability = (uid: string) => `playerAvailabilities/${season}__${uid}`;
  checkAccess([
    ['read a league', get(`leagues/${league}`), members],
    ['look for an unused id', get('leagues/nova'), signedIn],
    ['list the leagues of a club', find('leagues', { clubAccountId: club }), members],
    ['list the older leagues of a club', find('leagues', { clubId: club }), members],
    ['create a league', merge(`leagues/${club}--nova`, { clubId: club }), owners, 'setup'],
    ['create a league as another user', merge(`leagues/${club}--nova`, { clubId: club, createdBy: 'eva' }), ''],
    [
      'create a league with permissions for admins',
      merge(`leagues/${club}--nova`, { clubId: club, adminDashboardSettings: { sections: {}, actions: {} } }),
      '',
    ],
    ['create a league with an id outside of the club', merge('leagues/nova', { clubId: club }), ''],
    [
      'create a league for two clubs',
      merge(`leagues/${club}--nova`, { clubId: club, clubAccountId: 'clube-selvane' }),
      '',
    ],
    [
      'create a league that appears in another club',
      merge(`leagues/${club}--nova`, { clubAccountId: club, clubId: 'clube-selvane' }),
      '',
    ],
    [
      'move a league to another club',
      merge(`leagues/${league}`, { clubAccountId: 'clube-selvane', clubId: 'clube-selvane' }),
      '',
    ],
    [
      'make a league appear in another club',
      merge(`leagues/${league}`, { clubAccountId: club, clubId: 'clube-selvane' }),
      '',
    ],
    ['change the rules of a league', merge(`leagues/${league}`, { structureSettings: { setsPerMatch: 1 } }), owners],
    [
      'change the scheduling',
      merge(`leagues/${league}`, { structureSettings: { scheduling: { startDate: 'x' } } }),
      admins,
      'setup structure matches',
    ],
    [
      'change the chat settings',
      merge(`leagues/${league}`, { chatSettings: { attachmentsEnabled: false } }),
      admins,
      'setup structure chat',
    ],
    [
      'change only one field of the club of a league',
      merge(`leagues/${league}`, { clubAccountId: 'clube-selvane' }),
      '',
    ],
    ['list seasons', find('seasons', { leagueId: league }), members],
    ['close a season', merge(`seasons/${season}`, { status: 'closed' }), owners, 'setup structure'],
    ['lock a roster', merge(`seasons/${season}`, { rosterLockedAt: 'x' }), admins],
    ['create a season with an id of another league', merge('seasons/liga-x-season-1', { leagueId: league }), ''],
    ['create a season for another league', merge(`seasons/${league}-season-9`, { leagueId: 'liga-x' }), ''],
    [
      'create a division for another league',
      merge(`divisions/${season}-division-9`, { seasonId: 'liga-x-season-1' }),
      '',
    ],
    [
      'create a round for another league',
      merge(`rounds/${division}-round-9`, { divisionId: 'liga-x-season-1-division-1' }),
      '',
    ],
    [
      'create a penalty for another league',
      merge(`penalties/${division}__x`, { divisionId: 'liga-x-season-1-division-1' }),
      '',
    ],
    ['list divisions', find('divisions', { seasonId: season }), members],
    ['delete a division', remove(`divisions/${season}-division-2`), owners, 'setup structure'],
    ['list rounds', find('rounds', { divisionId: division }), members],
    ['change a round', merge(`rounds/${division}-round-1`, { name: 'x' }), admins, 'matches'],
    ['list penalties', find('penalties', { divisionId: division }), members],
    ['penalize a player', merge(`penalties/${division}__ana`, { divisionId: division, playerId: 'ana' }), admins],
    ['read the promotions of a season', get(`seasonTransitions/${league}`), members],
    ['read an availability', get(availability('ana')), members],
    ['store their availability', merge(availability(me), { leagueId: league, seasonId: season, userId: me }), members],
    [
      'store their availability with an id of ana',
      merge(availability('ana'), { leagueId: league, seasonId: season, userId: me }),
      'ana',
    ],
    [
      'store the availability of ana with their id',
      merge(availability(me), { leagueId: league, seasonId: season, userId: 'ana' }),
      'ana',
    ],
    ['list the audit log', find('adminAuditLogs', { leagueId: league }), owners, 'audit'],
    ['add an audit entry', merge('adminAuditLogs/x', { leagueId: league, actorUserId: me }), admins],
    [
      'add an audit entry with the id of another user',
      merge('adminAuditLogs/x', { leagueId: league, actorUserId: 'olga' }),
      'olga',
    ],
    [
      'add an audit entry with the name of another user',
      merge('adminAuditLogs/x', { leagueId: league, actorUserId: me, actorName: 'Eva Couto' }),
      '',
    ],
    ['list the members of a league', find('leagueMembers', { leagueId: league }), members],
    ['list the copy of the members', find(`leagueMemberAccess/${league}/members`), members],
    ['add a player to a league', merge(member, row), admins, 'setup players'],
    ['add a player with the id of another one', merge(`leagueMembers/${league}__eva`, row), ''],
    ['add a player to the copy with the id of another one', merge(`leagueMemberAccess/${league}/members/eva`, row), ''],
    ['add a player to the copy for another league', merge('leagueMemberAccess/liga-x/members/ana', row), ''],
    ['add themselves to the copy', merge(`leagueMemberAccess/${league}/members/${me}`, { ...row, userId: me }), 'olga'],
    ['make a player a league admin', merge(member, { ...row, role: 'league_admin' }), owners],
    ['disable a player in a league', merge(member, { ...row, status: 'disabled' }), owners, 'disablePlayers'],
    [
      'add a person of another club to the members',
      merge(`leagueMembers/${league}__sofia`, { ...row, userId: 'sofia' }),
      '',
    ],
    [
      'make themselves a league admin',
      merge(`leagueMembers/${league}__${me}`, { ...row, userId: me, role: 'super_admin' }),
      'olga',
    ],
    ['add a place in another club', merge('divisionMembers/x', { divisionId: 'liga-x-season-1-division-1' }), ''],
    [
      'add a place with an id of another league',
      merge('divisionMembers/liga-x-season-2-division-1-ana', { divisionId: division }),
      '',
    ],
    ['list the places of a division', find('divisionMembers', { divisionId: division }), members],
    [
      'look for a missing place of a card with an id like that of another league',
      get(`divisionMembers/${division}-${club}-player-division-member-liga-x-season-1-division-1-novo`),
      members,
    ],
    ['list the places of a whole season', find('divisionMembers', { 'divisionId in': divisions }), members],
    ['list the rounds of a whole season', find('rounds', { 'divisionId in': divisions }), members],
    ['list the penalties of a whole season', find('penalties', { 'divisionId in': divisions }), members],
    [
      'list the places of two clubs in one query',
      find('divisionMembers', { 'divisionId in': [division, 'liga-x-season-1-division-1'] }),
      '',
    ],
    ['list the places of a user', find('divisionMembers', { userId: 'ana' }), 'ana'],
    ['list the places of a card', find('divisionMembers', { clubPlayerId: card }), 'ana'],
    [
      'rename a player in a division',
      merge(place, { displayName: 'x', formerNames: ['Bruno Sá'] }),
      admins,
      'editPlayers',
    ],
    ['remove the picture of a player in a division', merge(place, { avatarUrl: '' }), admins, 'setup players'],
    ['remove a player from a division', merge(place, { leagueStatus: 'inactive' }), admins, 'setup players'],
  ]);

  it('protect the fields that give rights', async () => {
    prepare(`clubAccounts/${club}/settings/adminDashboard`, { sections: { structure: true, matches: true } });
    const change = (fields: Fields) => whoMay(merge(`leagues/${league}`, fields));
    expect(await change({ structureSettings: { setsPerMatch: 1 } })).toBe(admins);
    // `createdBy` gives a right: the creator of a club's first league can delete the league until it has a calendar.
    expect(await change({ createdBy: 'rita' })).toBe('');
    expect(await change({ setupStatus: 'season_draft' })).toBe(owners);
    expect(await change({ adminDashboardSettings: { sections: {}, actions: {} } })).toBe('');
  });

  it('let admins of matches change the scheduling, but no other rule', async () => {
    const { scheduling: _, ...others } = getDefaultLeagueStructureSettings();
    const scheduling = { startDate: 'x' };
    const change = (structureSettings: Fields) => whoMay(merge(`leagues/${league}`, { structureSettings }));
    expect(await change({ scheduling })).toBe(admins);
    for (const name of Object.keys(others)) expect(await change({ scheduling, [name]: 'x' }), name).toBe(owners);
  });

  it('can have a name that looks like the id of a season', async () => {
    const named = `${club}--season-2-division-1`;
    prepare(`leagues/${named}`, { clubId: club });
    expect(await whoMay(merge(`seasons/${named}-season-1`, { leagueId: named }))).toBe(owners);
    expect(
      await whoMay(
        merge(`matches/${named}-season-1-division-1-round-1-match-1`, {
          divisionId: `${named}-season-1-division-1`,
        }),
      ),
    ).toBe(admins);
  });

  it('reserve the id of a deleted league until its documents are removed', async () => {
    rules.setWithoutTriggers('removals/nova', {});
    expect(await whoMay(get('leagues/nova'))).toBe('');
  });
});

/** The request for a substitute that Ana leaves behind when she leaves the season. */
const withdrawal = {
  id: 's',
  requestedAt: new Date().toISOString(),
  replacedPlayerId: card,
  replacedPlayerName: 'Ana Reis',
  origin: 'season_withdrawal',
};

it('rejects results by a player who has left the season', async () => {
  const result = merge(`matches/${waiting}`, {
    status: 'submitted',
    score: [{ teamA: 6, teamB: 0 }],
    workflowMeta: { submittedByUserId: 'ana', submittedByName: 'Ana Reis', submittedAt: 'x' },
  });
  expect(await whoMay(result)).toBe(`ana ${admins}`);
  prepare(`matches/${waiting}`, { substitutions: [{ ...withdrawal, status: 'requested' }] });
  expect(await whoMay(result)).toBe(admins);
  // A player whose withdrawal from the season was cancelled can enter results again.
  prepare(`matches/${waiting}`, { substitutions: [{ ...withdrawal, status: 'cancelled' }] });
  expect(await whoMay(result)).toBe(`ana ${admins}`);
});

it('rejects pictures of other hosts, even if another field contains the URL', async () => {
  const avatarUrl = 'https://x.test/a.png';
  prepare('users/ana', { language: avatarUrl });
  expect(await whoMay(merge('users/ana', { avatarUrl }))).toBe('');
  prepare(`divisionMembers/${division}-ana`, { nickname: avatarUrl });
  expect(await whoMay(merge(`divisionMembers/${division}-ana`, { avatarUrl }))).toBe('');
  prepare(`chats/${channel}`, { subtitle: avatarUrl });
  expect(await whoMay(merge(`chats/${channel}`, { avatarUrl }))).toBe('');
  prepare(`leagues/${league}`, { slug: avatarUrl });
  for (const name of ['logoUrl', 'bannerUrl', 'clubLogoUrl', 'accountLogoUrl', 'organizationLogoUrl']) {
    expect(await whoMay(merge(`leagues/${league}`, { [name]: avatarUrl }))).toBe('');
  }
  expect(await whoMay(merge(`leagues/${club}--nova`, { clubId: club, logoUrl: avatarUrl }))).toBe('');
  prepare(`clubAccounts/${club}`, { slug: avatarUrl });
  expect(await whoMay(merge(`clubAccounts/${club}`, { logoUrl: avatarUrl }))).toBe('');
  // A stored address that would now be refused doesn't prevent other changes.
  prepare(`leagues/${league}`, { logoUrl: avatarUrl });
  expect(await whoMay(merge(`leagues/${league}`, { name: 'x' }))).toBe(owners);
});

it.each([
  ['another bucket', '/../../../../another-bucket/o/a.png'],
  ['another bucket with backslashes', '\\..\\..\\..\\..\\another-bucket\\o\\a.png'],
  ['another bucket with tabs', '/.\t./.\t./.\t./.\t./another-bucket/o/a.png'],
  ['another bucket after a valid name', '%2Fa.png/%2e%2E/%2e./../../another-bucket/o/a.png'],
])('rejects pictures of %s', async (_, way) => {
  const at = (folder: string) => `https://firebasestorage.googleapis.com/v0/b/${hostedProject}.appspot.com/o/${folder}`;
  const own = at('profile-avatars%2Fana');
  expect(await whoMay(merge('users/ana', { avatarUrl: `${own}%2Fa.png?alt=media&token=t` }))).toBe('ana');
  expect(await whoMay(merge('users/ana', { avatarUrl: own + way }))).toBe('');
  expect(await whoMay(merge('users/ana', { avatarUrl: own.replaceAll('%2F', '/') + way }))).toBe('');
  const place = `divisionMembers/${division}-ana`;
  expect(await whoMay(merge(place, { avatarUrl: `${at('profile-avatars%2F')}${way}%2Fa.png` }))).toBe('');
  expect(await whoMay(merge(`leagues/${league}`, { logoUrl: `${at('league-branding')}${way}` }))).toBe('');
});

it('lets an admin write only the hash if a person accepts while being invited again', async () => {
  prepare(`clubAccounts/${club}/settings/adminDashboard`, { actions: { editPlayers: false } });
  prepare(`clubPlayers/${card}`, { email: 'ana@clube.test', accountStatus: 'active' });
  expect(await whoMay(merge(`clubPlayers/${card}`, { emailHash: 'x' }))).toBe(admins);
  expect(await whoMay(merge(`clubPlayers/${card}`, { emailHash: 'x', email: 'x@clube.test' }))).toBe(owners);
});

it('lets users read their own entries in logs', async () => {
  prepare('adminAuditLogs/x', { leagueId: league, actorUserId: 'rita' });
  expect(await whoMay(get('adminAuditLogs/x'))).toBe('rita');
  prepare('chatModerationLogs/x', { leagueId: league, deletedByUserId: 'ana' });
  expect(await whoMay(get('chatModerationLogs/x'))).toBe(`ana ${admins}`);
});

it('lets admins add a new league to cards before the server has updated their rights', async () => {
  rules.setWithoutTriggers(`leagues/${club}--nova`, { clubId: club });
  const opened = (...activeLeagueIds: string[]) => whoMay(merge(`clubPlayers/${card}`, { activeLeagueIds }));
  expect(await opened(league, `${club}--nova`)).toBe(admins);
  expect(await opened(league, `${club}--nova`, 'liga-x')).toBe('');
});

it('prevents a club from replacing a code of another one', async () => {
  prepare('clubInviteCodes/c', { clubId: 'clube-selvane' });
  const code = { clubId: club, clubInviteId: `${club}-0123456789abcdef` };
  expect(await whoMay(merge('clubInviteCodes/d', code))).toBe(admins);
  expect(await whoMay(merge('clubInviteCodes/c', code))).toBe('');
});

it('rejects places for cards of other clubs', async () => {
  prepare('clubPlayers/alheio', { clubId: 'clube-selvane' });
  const place = (fields: Fields) => merge(`divisionMembers/${division}-novo`, { divisionId: division, ...fields });
  for (const name of ['clubPlayerId', 'playerId']) {
    expect(await whoMay(place({ [name]: `${club}__player__novo` }))).toBe(admins);
    expect(await whoMay(place({ [name]: 'alheio' }))).toBe('');
  }
  expect(await whoMay(place({ clubPlayerId: `${club}__player__novo`, playerId: 'alheio' }))).toBe('');
  // Places from before there were cards name the player's account, or only a local id.
  expect(await whoMay(place({ playerId: 'ana' }))).toBe(admins);
  expect(await whoMay(place({ playerId: 'local-player-1', userId: 'local-player-1' }))).toBe(admins);
  // The id of a card in another club is denied, even if the card doesn't exist.
  expect(await whoMay(place({ playerId: 'clube-selvane__player__ana-reis' }))).toBe('');
});

it('prevents moving a place to another league', async () => {
  prepare('leagues/liga-selvane', { clubId: 'clube-selvane' });
  const [there, clubPlayerId] = ['liga-selvane-season-1-division-1', 'clube-selvane__player__ana'];
  expect(await whoMay(merge(`divisionMembers/${there}-ana`, { divisionId: there, clubPlayerId }))).toBe('sofia');
  expect(await whoMay(merge(`divisionMembers/${division}-ana`, { divisionId: there, clubPlayerId }))).toBe('');
});

it('allows a batch that opens a season with sixty players', async () => {
  const opening: Work = (draft) => {
    store(draft, `seasons/${season}`, { status: 'closed' });
    store(draft, `seasons/${league}-season-2`, { leagueId: league, status: 'active' });
    for (let number = 1; number <= 60; number += 1) {
      const divisionId = `${league}-season-2-division-${Math.ceil(number / 8)}`;
      store(draft, `divisions/${divisionId}`, { seasonId: `${league}-season-2` });
      store(draft, `divisionMembers/division-member-${divisionId}-${number}`, {
        divisionId,
        clubPlayerId: `${club}-player-${number}`,
        displayName: `Jogador ${number}`,
        userId: `u${number}`,
      });
    }
  };
  expect(await whoMay({ write: opening })).toBe(owners);
});

describe('matches', () => {
  const match = (path: string, fields: Fields) => merge(`matches/${path}`, fields);
  const dateRequest = (requestedByUserId: string) => ({
    status: 'requested',
    requestedByUserId,
    requestedByName: myName,
    requestedAt: 'x',
    proposedScheduledDate: '2030-01-09',
    proposedScheduledStartTime: '19:00',
  });
  const byPlayers = {
    finalizedByUserId: 'automatic-player-approvals',
    finalizedByName: 'Player approvals',
    finalizedAt: 'x',
    confirmedByName: 'Player approvals',
    confirmedAt: 'x',
  };
  const submission = (submittedByUserId: string) => ({
    status: 'submitted',
    score: [{ teamA: 6, teamB: 0 }],
    workflowMeta: { submittedByUserId, submittedByName: myName, submittedAt: 'x' },
  });
  checkAccess([
    ['list the matches of a division', find('matches', { divisionId: division }), members],
    ['list the matches of a whole season', find('matches', { 'divisionId in': divisions }), members],
    [
      'count the results that need an admin',
      find('matches', { 'divisionId in': [division, `${season}-division-2`], 'status in': ['submitted', 'conflict'] }),
      members,
    ],
    ['listen to a match', find('matches', { '__name__ in': [waiting] }), members],
    ['ask for another date', match(waiting, { rescheduleMeta: dateRequest(me) }), `ana ${admins}`],
    ['ask for another date as another user', match(waiting, { rescheduleMeta: dateRequest('bruno') }), admins],
    ['decide on another date', match(waiting, { rescheduleMeta: { ...dateRequest(me), status: 'scheduled' } }), admins],
    ['submit a result', merge(`matches/${waiting}`, submission(me)), `ana ${admins}`],
    ['submit a result as another user', match(waiting, submission('bruno')), admins],
    [
      'submit a result as confirmed by an admin',
      match(waiting, {
        ...submission(me),
        workflowMeta: { ...submission(me).workflowMeta, confirmedByUserId: 'olga' },
      }),
      admins,
    ],
    [
      'ask for another date as decided by an admin',
      match(waiting, { rescheduleMeta: { ...dateRequest(me), resolvedByUserId: 'olga' } }),
      admins,
    ],
    ['ask for another date after the match', match(played, { rescheduleMeta: dateRequest(me) }), admins],
    [
      'change a match with an old time',
      { write: (draft) => draft.merge(`matches/${waiting}`, { entryCode: '1', updatedAt: Timestamp.at(new Date(0)) }) },
      '',
    ],
    ['change an open result', match(waiting, { score: [] }), admins],
    ['change a final result', match(played, { score: [] }), admins, 'overview matches'],
    ['change the accounts of a match', match(waiting, { playerUserIds: ['eva'] }), ''],
    ['set a door code', match(waiting, { entryCode: '1' }), admins, 'matches'],
    ['move a match to another league', match(waiting, { divisionId: 'liga-x-season-1-division-1' }), ''],
    ['create a match', match(`${division}-round-9-match-1`, { seasonId: season, divisionId: division }), admins],
    ['create a match in another league', match('liga-x-season-1-division-1-round-1-match-1', { seasonId: season }), ''],
    ['delete a match', remove(`matches/${played}`), admins, 'matches'],
  ]);

  it('become final when all players approve the result for themselves', async () => {
    const change = (uid: Person, fields: Fields) =>
      does(uid, (draft) => store(draft, `matches/${waiting}`, fields, uid));
    const approve = (uid: Person, approvedByUserIds: string[], more: Fields = {}) =>
      change(uid, { workflowMeta: { approvedByUserIds }, ...more });
    expect(await change('ana', submission('ana'))).toBe(true);
    expect(await change('bruno', submission('bruno'))).toBe(false);
    expect(await approve('ana', ['ana'])).toBe(false);
    expect(await approve('eva', ['eva'])).toBe(false);
    expect(await approve('bruno', ['carla', 'bruno'])).toBe(false);
    expect(await approve('bruno', ['bruno'])).toBe(true);
    expect(await approve('carla', ['carla'])).toBe(false);
    const finish = (uid: Person, approvedByUserIds: string[], more: Fields = {}) =>
      change(uid, { status: 'final', workflowMeta: { ...byPlayers, approvedByUserIds }, ...more });
    expect(await finish('carla', ['bruno', 'carla'])).toBe(false);
    expect(await approve('carla', ['bruno', 'carla'])).toBe(true);
    const all = ['bruno', 'carla', 'duarte'];
    expect(await finish('duarte', all, { score: [] })).toBe(false);
    expect(await finish('duarte', all)).toBe(true);
    expect(await change('ana', { status: 'submitted' })).toBe(false);
  });

  it.each<[string, readonly string[], readonly string[]]>([
    ['three approvals of one player', [], ['bruno', 'bruno', 'bruno']],
    ['one player who approves for all', [], ['carla', 'duarte', 'bruno']],
    ['a second approval of one player', ['bruno', 'carla'], ['bruno', 'carla', 'bruno']],
    ['an approval of the player who entered the result', ['ana', 'carla'], ['ana', 'carla', 'bruno']],
    ['a stored duplicate approval', ['carla', 'carla'], ['carla', 'carla', 'bruno']],
    ['an approval of a person who does not play', ['carla', 'eva'], ['carla', 'eva', 'bruno']],
  ])('do not become final by %s', async (_, earlier, approvedByUserIds) => {
    const entered = submission('ana');
    prepare(`matches/${waiting}`, {
      ...entered,
      workflowMeta: { ...entered.workflowMeta, approvedByUserIds: earlier },
    });
    const workflowMeta = { ...byPlayers, approvedByUserIds };
    expect(
      await does('bruno', (draft) => store(draft, `matches/${waiting}`, { status: 'final', workflowMeta }, 'bruno')),
    ).toBe(false);
  });

  it('let a player withdraw only their own, open request for another date', async () => {
    const withdraw = (uid: string, status: string) => {
      prepare(`matches/${waiting}`, { rescheduleMeta: { ...dateRequest(uid), status } });
      return whoMay(
        match(waiting, { rescheduleMeta: { status: 'rejected', resolvedByUserId: me, resolvedByName: myName } }),
      );
    };
    expect(await withdraw('ana', 'requested')).toBe(`ana ${admins}`);
    expect(await withdraw('carla', 'requested')).toBe(admins);
    expect(await withdraw('ana', 'scheduled')).toBe(admins);
  });

  it('close an open request for another date with the result, without other changes', async () => {
    const refusal = { status: 'rejected', resolvedByUserId: me, resolvedByName: myName };
    const enter = (more: Fields) => match(waiting, { ...submission(me), rescheduleMeta: { ...refusal, ...more } });
    prepare(`matches/${waiting}`, { rescheduleMeta: dateRequest('carla') });
    expect(await whoMay(enter({}))).toBe(`ana ${admins}`);
    expect(await whoMay(enter({ status: 'scheduled' }))).toBe(admins);
    expect(await whoMay(enter({ requestedByUserId: 'bruno' }))).toBe(admins);
    prepare(`matches/${waiting}`, { rescheduleMeta: { ...dateRequest('carla'), status: 'scheduled' } });
    expect(await whoMay(enter({}))).toBe(admins);
  });

  it('limit the size of what players write', async () => {
    const long = 'x'.repeat(3000);
    const entered = submission(me);
    const request = { ...dateRequest(me), reason: long };
    expect(await whoMay(match(waiting, { rescheduleMeta: request }))).toBe(admins);
    const enter = (more: Fields) => match(waiting, { ...entered, workflowMeta: { ...entered.workflowMeta, ...more } });
    const published = { upcomingPublishedChannelIds: [channel], resultPublishedChannelIds: ['x'] };
    expect(await whoMay(enter(published))).toBe(`ana ${admins}`);
    for (const name of ['note', 'upcomingPublishedChannelIds']) {
      expect(await whoMay(enter({ ...published, [name]: long }))).toBe(admins);
    }
    for (const texts of [[long], Array<string>(3000).fill('')]) {
      expect(await whoMay(enter({ resultPublishedChannelIds: texts }))).toBe(admins);
    }
    expect(await whoMay(enter({ ...published, a: [channel], b: [channel] }))).toBe(admins);
    // Channels that are already stored don't count towards the limit, however many there are.
    const upcomingPublishedChannelIds = Array.from(
      { length: 30 },
      (_, number) => `${channel}-with-a-long-name-${number}`,
    );
    prepare(`matches/${waiting}`, { workflowMeta: { upcomingPublishedChannelIds } });
    expect(await whoMay(enter({}))).toBe(`ana ${admins}`);
    const copies = [...upcomingPublishedChannelIds, ...Array<string>(3000).fill(upcomingPublishedChannelIds[0]!)];
    expect(await whoMay(enter({ upcomingPublishedChannelIds: copies }))).toBe(admins);
    const asked = { replacedPlayerId: personOf('ana'), replacedPlayerUserId: 'ana', status: 'requested' };
    expect(await whoMay(substitutions(asked))).toBe(`ana ${admins}`);
    expect(await whoMay(substitutions({ ...asked, requestedAt: long }))).toBe(admins);
  });

  it('accept a request for another date after a rejected one', async () => {
    const refusal = { status: 'rejected', resolvedByName: 'Olga Dias', resolvedByUserId: 'olga', resolvedAt: 'x' };
    prepare(`matches/${waiting}`, { rescheduleMeta: refusal });
    expect(await whoMay(match(waiting, { rescheduleMeta: dateRequest(me) }))).toBe(`ana ${admins}`);
  });

  it('accept approvals by a substitute instead of the replaced player, until an admin rejects the result', async () => {
    const entered = { ...submission('ana'), substitutions: [answer] };
    prepare(`matches/${waiting}`, entered);
    const agrees = (uid: Person) => rules.may(uid, match(waiting, { workflowMeta: { approvedByUserIds: [uid] } }));
    expect(await agrees('eva')).toBe(true);
    expect(await agrees('carla')).toBe(false);
    prepare(`matches/${waiting}`, { status: 'conflict' });
    expect(await agrees('eva')).toBe(false);
  });

  it.each(['scheduled', 'conflict'])(
    'stay without a result if they are %s when their season closes',
    async (status) => {
      prepare(`matches/${waiting}`, { status });
      const decision = merge(`matches/${waiting}`, { status: 'final', score: [{ teamA: 6, teamB: 4 }] });
      expect(await whoMay(decision)).toBe(admins);
      prepare(`seasons/${season}`, { status: 'closed' });
      for (const change of [decision, merge(`matches/${waiting}`, submission(me))])
        expect(await whoMay(change)).toBe('');
      prepare(`matches/${waiting}`, { status: 'final' });
      expect(await whoMay(match(waiting, { score: [{ teamA: 6, teamB: 3 }] }))).toBe(admins);
    },
  );

  it('give no access to a person with the name of a player', async () => {
    prepare(`divisionMembers/${season}-division-2-eva`, { divisionId: division, nickname: 'Ana Reis' });
    prepare(`divisionMembers/${season}-division-2-eva`, { displayName: 'Ana Reis' });
    expect(await whoMay(merge(`matches/${waiting}`, submission(me)))).toBe(`ana ${admins}`);
  });

  const personOf = (uid: Person | 'filipe' | 'gil') => `${club}__player__${uid}`;
  const request = {
    id: 'r',
    status: 'requested',
    replacedPlayerId: personOf('carla'),
    replacedPlayerName: 'Carla Pinto',
    replacedPlayerUserId: 'carla',
    requestedAt: 'x',
  };
  const substitutions = (...wanted: Fields[]) => match(waiting, { substitutions: wanted });
  const answer = {
    ...request,
    status: 'assigned',
    substitutePlayerId: personOf('eva'),
    substitutePlayerName: 'Eva Couto',
    substitutePlayerUserId: 'eva',
    substituteDivisionMemberId: `${season}-division-2-eva`,
  };

  it('let an absent player ask for a substitute, and their partner choose one', async () => {
    const own = {
      ...request,
      replacedPlayerId: personOf('ana'),
      replacedPlayerName: 'Ana Reis',
      replacedPlayerUserId: 'ana',
    };
    expect(await whoMay(substitutions(own))).toBe(`ana ${admins}`);
    // The partner may have no account, and an earlier request may have been withdrawn.
    const earlier = { ...own, id: 'earlier', status: 'cancelled' };
    prepare(`matches/${waiting}`, { substitutions: [earlier] });
    const asked = { ...own, partnerPlayerUserId: 'local-player-x' };
    expect(await whoMay(substitutions(earlier, asked))).toBe(`ana ${admins}`);
    prepare(`matches/${waiting}`, { substitutions: [earlier, asked] });
    expect(await whoMay(substitutions(asked, { ...own, id: 'again' }))).toBe(admins);
    prepare(`matches/${waiting}`, { substitutions: [] });
    expect(await whoMay(substitutions(request))).toBe(admins);
    expect(await whoMay(substitutions({ ...own, replacedPlayerId: personOf('bruno') }))).toBe(admins);
    expect(await whoMay(substitutions({ ...own, status: 'assigned', substitutePlayerUserId: 'eva' }))).toBe(admins);
    // "assigned" without a substitute would block the choice of one.
    expect(await whoMay(substitutions({ ...own, status: 'assigned' }))).toBe(admins);
    expect(await whoMay(substitutions({ ...own, requestedByName: 'Olga Dias' }))).toBe(admins);
    expect(await whoMay(substitutions({ ...own, requestedByUserId: 'olga' }))).toBe(admins);
    expect(await whoMay(substitutions(own, request))).toBe(admins);
    // A player who is named as a substitute gets no points for the match.
    expect(await whoMay(substitutions({ ...own, substitutePlayerName: 'Duarte Luz' }))).toBe(admins);
    // The id of a request contains the player's id. If other players could use it, they would block the request.
    const idOf = (uid: Person) => `${waiting}__substitution__${personOf(uid).replaceAll('__', '-')}`;
    expect(await whoMay(substitutions({ ...own, id: idOf('ana') }))).toBe(`ana ${admins}`);
    expect(await whoMay(substitutions({ ...own, id: idOf('carla') }))).toBe(admins);

    const place = (uid: Person, ...wanted: Fields[]) =>
      does(uid, (draft) => store(draft, `matches/${waiting}`, { substitutions: wanted }, uid));
    // A cancelled request can't be assigned, and one change can't affect two requests.
    prepare(`matches/${waiting}`, { substitutions: [{ ...request, status: 'cancelled' }] });
    expect(await whoMay(substitutions(answer))).toBe(admins);
    const stored = rules.documents().get(`matches/${waiting}`)!.fields;
    const other = { ...request, id: 'other', status: 'cancelled' };
    rules.setWithoutTriggers(`matches/${waiting}`, { ...stored, substitutions: [request, other] });
    expect(await whoMay(substitutions(answer))).toBe(admins);
    prepare(`matches/${waiting}`, { substitutions: [] });
    expect(await place('carla', request)).toBe(true);
    expect(await whoMay(substitutions(answer))).toBe(`ana ${admins}`);
    // Only the player who made a request can withdraw it.
    expect(await whoMay(substitutions({ ...answer, status: 'cancelled' }))).toBe(admins);
    expect(await whoMay(substitutions({ ...answer, substitutePlayerUserId: 'bruno' }))).toBe(admins);
    expect(await whoMay(substitutions({ ...answer, substitutePlayerUserId: 'sofia' }))).toBe(admins);
    expect(await whoMay(substitutions({ ...answer, substitutePlayerName: 'Duarte Luz' }))).toBe(admins);
    expect(await whoMay(substitutions({ ...answer, replacedPlayerUserId: 'duarte' }))).toBe(admins);
    expect(await whoMay(substitutions(request, answer))).toBe(admins);
    expect(await whoMay(substitutions({ ...answer, assignedByName: 'Olga Dias' }))).toBe(admins);
    const inMatch = { substitutePlayerName: 'Bruno Sá', substitutePlayerUserId: 'bruno' };
    const bruno = { substitutePlayerId: personOf('bruno'), substituteDivisionMemberId: `${division}-bruno` };
    expect(await whoMay(substitutions({ ...answer, ...inMatch, ...bruno }))).toBe(admins);
    expect(await whoMay(substitutions({ ...answer, substitutePlayerId: personOf('gil') }))).toBe(admins);
    prepare('divisionMembers/x', {
      ...rules.documents().get(`${'divisionMembers'}/${season}-division-2-eva`)!.fields,
      divisionId: 'liga-x-season-1-division-1',
    });
    expect(await whoMay(substitutions({ ...answer, substituteDivisionMemberId: 'x' }))).toBe(admins);
    expect(await whoMay(substitutions())).toBe(admins);
    expect(await place('carla', answer)).toBe(false);
    expect(await place('bruno', answer)).toBe(false);
    expect(await place('ana', answer)).toBe(true);
    expect(await whoMay(substitutions(request))).toBe(`ana ${admins}`);
    expect(await whoMay(substitutions({ ...request, status: 'cancelled' }))).toBe(admins);
    expect(await place('carla', request)).toBe(false);
    // Carla can't withdraw her request after a substitute was chosen.
    expect(await place('carla', { ...answer, status: 'cancelled' })).toBe(false);

    // Each player can have only one substitute: otherwise a team could approve its own result.
    expect(await place('carla', answer, { ...request, id: 'again' })).toBe(false);
    expect(await does('carla', (draft) => store(draft, `matches/${waiting}`, submission('carla'), 'carla'))).toBe(
      false,
    );
    expect(await does('eva', (draft) => store(draft, `matches/${waiting}`, submission('eva'), 'eva'))).toBe(true);
    // After a result was entered, a new substitute could approve it.
    const late = { ...own, id: 'late' };
    expect(await place('ana', answer, late)).toBe(true);
    const filipe = {
      substitutePlayerId: personOf('filipe'),
      substitutePlayerName: 'Filipe Mota',
      substitutePlayerUserId: 'filipe',
    };
    const place2 = { substituteDivisionMemberId: `${season}-division-2-filipe` };
    expect(await place('carla', answer, { ...late, ...filipe, ...place2, status: 'assigned' })).toBe(false);
  });

  it("let the partner choose another person if the substitute can't play either", async () => {
    prepare(`matches/${waiting}`, { substitutions: [answer] });
    const eva = { replacedPlayerId: personOf('eva'), replacedPlayerName: 'Eva Couto', replacedPlayerUserId: 'eva' };
    const next = { ...request, id: 's', ...eva };
    const gil = {
      substitutePlayerId: personOf('gil'),
      substitutePlayerName: 'Gil Nunes',
      substitutePlayerUserId: 'gil',
    };
    const named = { ...next, ...gil, status: 'assigned', substituteDivisionMemberId: `${season}-division-2-gil` };
    expect(await whoMay(substitutions(answer, next))).toBe(`eva ${admins}`);
    prepare(`matches/${waiting}`, { substitutions: [answer, next] });
    expect(await whoMay(substitutions(answer, named))).toBe(`ana ${admins}`);
  });

  it('let players withdraw their request, and partners remove the substitute, until there is a result', async () => {
    const own = {
      ...request,
      replacedPlayerId: personOf('ana'),
      replacedPlayerName: 'Ana Reis',
      replacedPlayerUserId: 'ana',
    };
    const cancelled = { ...own, status: 'cancelled' };
    prepare(`matches/${waiting}`, { substitutions: [own] });
    expect(await whoMay(substitutions(cancelled))).toBe(`ana ${admins}`);
    expect(await whoMay(substitutions({ ...cancelled, replacedPlayerName: 'Carla Pinto' }))).toBe(admins);
    expect(await whoMay(substitutions({ ...own, status: 'assigned' }))).toBe(admins);
    prepare(`matches/${waiting}`, { substitutions: [cancelled] });
    expect(await whoMay(substitutions({ ...own, requestedAt: 'later' }))).toBe(`ana ${admins}`);
    prepare(`matches/${waiting}`, { substitutions: [request] });
    expect(await whoMay(substitutions({ ...request, status: 'cancelled' }))).toBe(admins);

    prepare(`matches/${waiting}`, { substitutions: [answer] });
    expect(await whoMay(substitutions(request))).toBe(`ana ${admins}`);
    expect(await whoMay(substitutions({ ...answer, status: 'cancelled' }))).toBe(admins);
    expect(await whoMay(substitutions({ ...answer, status: 'requested' }))).toBe(admins);
    expect(await whoMay(substitutions({ ...request, replacedPlayerUserId: 'bruno' }))).toBe(admins);
    // After a rejection, the players enter the result again and can change the substitutes.
    prepare(`matches/${waiting}`, { status: 'conflict' });
    expect(await whoMay(substitutions(request))).toBe(`ana ${admins}`);
    for (const status of ['submitted', 'final']) {
      prepare(`matches/${waiting}`, { status });
      expect(await whoMay(substitutions(request))).toBe(admins);
    }
    const left = { ...own, origin: 'season_withdrawal' };
    prepare(`matches/${waiting}`, { status: 'scheduled', substitutions: [left] });
    expect(await whoMay(substitutions({ ...left, status: 'cancelled' }))).toBe(admins);
  });

  it('let players withdraw their complete request for another date', async () => {
    const asked = { ...dateRequest('ana'), requestedByName: 'Ana Reis' };
    prepare(`matches/${waiting}`, { rescheduleMeta: asked });
    const taken = { status: 'rejected', resolvedByUserId: me, resolvedByName: myName, resolvedAt: 'x' };
    const back = match(waiting, { rescheduleMeta: { ...asked, ...taken } });
    expect(await whoMay(back)).toBe(`ana ${admins}`);
  });

  it('keep their players after wrong substitutes were removed', async () => {
    prepare(`matches/${waiting}`, { substitutions: [{ ...answer, substitutePlayerUserId: 'ana' }] });
    prepare(`matches/${waiting}`, { substitutions: [] });
    expect(await whoMay(merge(`matches/${waiting}`, submission(me)))).toBe(`ana ${admins}`);
  });

  it('let a substitute submit the result', async () => {
    prepare(`matches/${waiting}`, { substitutions: [answer] });
    expect(await whoMay(merge(`matches/${waiting}`, submission(me)))).toBe(`ana eva ${admins}`);
  });
});

describe('chat', () => {
  const row = {
    leagueId: league,
    type: 'custom',
    sharedGroupId: 'comissao-1',
    chatSchemaVersion: 2,
    counterEpoch: 'a',
    messageCount: 0,
  };
  const report = {
    messageId: 'm',
    channelId: channel,
    leagueId: league,
    messageSenderName: 'Ana Reis',
    messageTextPreview: 'Olá a todos',
    reportedByUserId: me,
    reportedByName: myName,
    status: 'open',
  };
  const custom = `chats/${league}__custom__x`;
  checkAccess([
    ['list the channel rows of a user', find('chatChannelMemberships', { userId: 'ana', canRead: true }), 'ana'],
    [
      'list the channel rows of a user in a league',
      find('chatChannelMemberships', { userId: 'ana', canRead: true, 'leagueIds has': league }),
      'ana',
    ],
    ['add their own channel row', merge(`chatChannelMemberships/x__${me}`, { userId: me }), ''],
    ['read a division’s channel', get(`chats/${channel}`), `ana ${admins}`],
    ['look for a missing channel', get('chats/novo'), signedIn],
    ['list channels by id', find('chats', { '__name__ in': [channel, `${club}__global`] }), `ana ${admins}`],
    ['list the channels of a league', find('chats', { leagueId: league }), admins],
    ['list the channels that leagues share', find('chats', { 'sharedLeagueIds has': league }), admins],
    ['list all channels', find('chats'), ''],
    ['create a channel', merge(custom, row), 'rita olga', 'createChatChannels'],
    ['create a channel with an invalid counter epoch', merge(custom, { ...row, counterEpoch: ' ' }), ''],
    ['create a channel with a counter above zero', merge(custom, { ...row, messageCount: 9_007_199_254_740_991 }), ''],
    ['create a channel with a text as counter', merge(custom, { ...row, messageCount: 'x' }), ''],
    ['create a channel with another schema version', merge(custom, { ...row, chatSchemaVersion: 3 }), ''],
    ['create a channel with an id of another league', merge('chats/liga-x__custom__x', row), ''],
    [
      'create a channel with an id for shared channels',
      merge('chats/shared-global__x', { ...row, type: 'global' }),
      '',
    ],
    [
      'share a channel with another league',
      merge(custom, { ...row, sharedLeagueIds: [league, 'liga-noturna'] }),
      'rita olga',
    ],
    ['share a channel with another club', merge(custom, { ...row, sharedLeagueIds: ['liga-x'] }), ''],
    [
      'create a channel for the group of another club',
      merge(custom, { ...row, sharedGroupId: 'club:clube-selvane' }),
      '',
    ],
    ['share an existing channel with another club', merge(`chats/${channel}`, { sharedLeagueIds: ['liga-x'] }), ''],
    [
      'create a channel with an id of another match',
      merge(`chats/${league}__match__${played}`, { ...row, type: 'match', matchId: waiting }),
      '',
    ],
    ['rename a channel', merge(`chats/${channel}`, { title: 'x' }), 'rita olga', 'editChatChannels'],
    ['open a channel to admins only', merge(`chats/${channel}`, { accessMode: 'admins' }), 'rita olga'],
    ['give a channel an unknown access mode', merge(`chats/${channel}`, { accessMode: 'private' }), ''],
    ['set a counter', merge(`chats/${channel}`, { messageCount: 3 }), ''],
    ['restart a counter', merge(`chats/${channel}`, { counterEpoch: 'x' }), ''],
    ['change the schema version of a channel', merge(`chats/${channel}`, { chatSchemaVersion: 3 }), ''],
    ['change the type of a channel', merge(`chats/${channel}`, { type: 'global' }), ''],
    ['query a missing channel', find('chats', { '__name__ in': [`${league}__gone`] }), signedIn],
    ['change the text of the last message', merge(`chats/${channel}`, { lastMessageText: 'x' }), ''],
    ['delete a channel', remove(`chats/${channel}`), 'olga', 'deleteChatChannels'],
    [
      'read the messages of a channel',
      find('messages', { channelId: channel, countsTowardUnread: true }),
      `ana ${admins}`,
    ],
    [
      'read the events of several channels',
      find('messages', { 'channelId in': [channel, `${club}__global`], notificationEvent: true }),
      `ana ${admins}`,
    ],
    ['read all messages', find('messages'), ''],
    [
      'log a removed message',
      merge('chatModerationLogs/x', {
        ...{ leagueId: league, channelId: channel, deletedByUserId: me, deletedByName: myName },
      }),
      'rita olga',
    ],
    ['list reports', find('chatMessageReports', { leagueId: league }), admins],
    ['list the log of removed messages', find('chatModerationLogs', { leagueId: league }), admins],
  ]);

  const general = `${club}__global`;
  const usualMessage = {
    channel: 'division',
    sentAt: 'x',
    createdAt: new Date().toISOString(),
    schemaVersion: 2,
    channelLeagueIds: [league],
    countsTowardUnread: true,
    notificationEvent: false,
    read: true,
  };
  const sending =
    (message: Fields = {}, details: Fields = {}, channelId: string = channel): Work =>
    (draft, uid) => {
      const sequence = Number(draft.get(`chats/${channelId}`)?.fields['messageCount']) + 1;
      const senderName = String(draft.get(`users/${uid}`)?.fields['name']);
      const signed = { channelId, leagueId: league, senderUserId: uid, senderName };
      const isSystem = message['kind'] === 'system';
      const told = isSystem && { senderName: 'Sistema', toldByName: senderName };
      const sent = {
        id: 'm',
        ...signed,
        sequence,
        kind: 'user',
        text: 'Olá',
        ...usualMessage,
        firestoreCreatedAt: Timestamp.at(draft.now),
        updatedAt: Timestamp.at(draft.now),
        ...told,
        ...message,
      };
      draft.set(`messages/${sent.id}`, sent);
      store(draft, `chats/${channelId}`, {
        messageCount: sent.sequence,
        lastMessageId: sent.id,
        lastMessageText: (sent.text || 'a.png').replace(/\s+/g, ' ').trim().slice(0, 180),
        lastMessageSenderId: uid,
        lastMessageSenderName: isSystem ? senderName : sent.senderName,
        lastMessageAt: sent.createdAt,
        lastMessageKind: sent.kind,
        lastMessageHasAttachment: false,
        messageCountUpdatedAt: 'x',
        ...details,
      });
    };
  const send = (...sent: Parameters<typeof sending>): Question => ({ write: sending(...sent) });
  const withoutTeller =
    (message: Fields): Work =>
    (draft, uid) => {
      sending(message, { lastMessageSenderName: 'Sistema' })(draft, uid);
      const { toldByName: _, ...older } = draft.get('messages/m')!.fields;
      draft.set('messages/m', older);
    };
  const fileAt = (project: string) =>
    `https://firebasestorage.googleapis.com/v0/b/${project}.appspot.com/o/chat-attachments%2F${league}%2F${channel}%2Fa`;
  const system = { kind: 'system', systemKind: 'announcement' };
  const toDivision = { ...system, senderName: 'Sistema', systemKind: 'substitute_request_broadcast' };
  checkAccess([
    ['send a message in a division', send(), 'ana rita olga'],
    ['send a message in the club', send({}, {}, general), 'ana eva rita olga'],
    ['send a message as another user', send({ senderUserId: 'bruno' }), ''],
    ['sign with the name of olga', send({ senderName: 'Olga Dias' }), 'olga'],
    ['store olga as the last sender', send({}, { lastMessageSenderName: 'Olga Dias' }), 'olga'],
    ['send a text of 4001 characters', send({ text: 'x'.repeat(4001) }), ''],
    ['send a message with reactions', send({ reactionsByUser: { bruno: { userId: 'bruno', emoji: '👍' } } }), ''],
    [
      'send a file',
      send({ attachment: { name: 'a.png', type: 'image', url: fileAt(hostedProject) } }),
      'ana rita olga',
    ],
    [
      'send a file from another host',
      send({ attachment: { name: 'a.png', type: 'image', url: 'https://x.test/a.png' } }),
      '',
    ],
    [
      'send a file from another project',
      send({ attachment: { name: 'a.png', type: 'image', url: fileAt('another') } }),
      '',
    ],
    [
      'send a file without text',
      send({ text: '', attachment: { name: 'a.png', type: 'image', url: fileAt(hostedProject) } }),
      'ana rita olga',
    ],
    [
      'store the name of another file as last message',
      send({ text: '', attachment: { name: 'a.png', type: 'image' } }, { lastMessageText: 'b.png' }),
      '',
    ],
    ['send a message with a future time', send({ firestoreCreatedAt: Timestamp.at(new Date('2099-01-01')) }), ''],
    ['send a message as an event', send({ notificationEvent: true }), ''],
    ['send a message with the id of a step', send({ id: `${general}__final__x` }), ''],
    ['send a step with an id of another channel', send({ ...toDivision, id: `${general}__begun` }), ''],
    ['store another time for the last message', send({}, { lastMessageAt: '2020-01-01T00:00:00.000Z' }), ''],
    ['store another text for the last message', send({}, { lastMessageText: 'Adeus' }), ''],
    [
      'store another long text for the last message',
      send({ text: 'x'.repeat(99) }, { lastMessageText: 'y'.repeat(90) }),
      '',
    ],
    ['set a wrong message count', send({}, { messageCount: 99 }), ''],
    ['skip a sequence number', send({ sequence: 9 }), ''],
    ['send a message with an old time', send({ updatedAt: Timestamp.at(new Date(0)) }), ''],
    ['rename the channel with a message', send({}, { title: 'x' }), ''],
    ['mention everyone', send({ mentionAll: true }), 'rita olga'],
    ['send a system message in the club', send(system, {}, general), 'rita olga'],
    ['send a system message in a division', send(system), 'rita olga'],
    ['ask a division for a substitute', send(toDivision), 'ana rita olga'],
    [
      'ask for a substitute in the name of olga',
      send({ ...toDivision, toldByName: 'Olga Dias' }, { lastMessageSenderName: 'Olga Dias' }),
      'olga',
    ],
    ['ask the club for a substitute', send(toDivision, {}, general), 'rita olga'],
    ['ask for a substitute with an older version of the app', { write: withoutTeller(toDivision) }, 'ana rita olga'],
    ['ask for a substitute in 1501 characters', send({ ...toDivision, text: 'x'.repeat(1501) }), 'rita olga'],
    ['ask for a substitute with a file', send({ ...toDivision, attachment: { name: 'a.png' } }), ''],
    ['announce a friendly match', send({ friendlyMatchId: 'x' }), ''],
  ]);

  it('requires one message for each increase of a counter', async () => {
    const both: Work = (draft, uid) => {
      sending({}, {}, general)(draft, uid);
      const { lastMessageText, lastMessageSenderName, lastMessageSenderId, lastMessageAt } = draft.get(
        `chats/${general}`,
      )!.fields as Record<string, string>;
      const line = { lastMessageText, lastMessageSenderName, lastMessageSenderId, lastMessageAt, lastMessageId: 'm' };
      store(draft, `chats/${channel}`, { messageCount: 1, ...line } as Fields);
    };
    expect(await whoMay({ write: both })).toBe('');
    const two: Work = (draft, uid) => {
      sending()(draft, uid);
      draft.set('messages/n', { ...draft.get('messages/m')!.fields, id: 'n' });
    };
    expect(await whoMay({ write: two })).toBe('');
    expect(await does('ana', sending())).toBe(true);
    expect(await whoMay(merge(`chats/${channel}`, { messageCount: 99 }))).toBe('');
  });

  it('rejects system messages in the name of a player, and all messages in a suspended club', async () => {
    const undeletable = withoutTeller({ kind: 'system', senderName: 'Ana Reis' });
    const write: Work = (draft) => {
      undeletable(draft, 'ana');
      draft.merge(`chats/${channel}`, { lastMessageSenderName: 'Ana Reis' });
    };
    expect(await rules.may('ana', { write })).toBe(false);
    prepare(`clubAccounts/${club}`, { status: 'suspended' });
    expect(await whoMay(send())).toBe('');
  });

  it('accepts current and earlier names of the sender only', async () => {
    const signed = (senderName: string) => rules.may('ana', send({ senderName }));
    prepare('users/ana', { name: 'Ana Sol' });
    prepare(`clubPlayers/${card}`, { displayName: 'Ana Maria Reis' });
    // The server has not updated the row for this name yet.
    rules.setWithoutTriggers('users/ana', { ...rules.documents().get('users/ana')!.fields, name: 'Ana Mar' });
    for (const name of ['Ana Reis', 'Ana Sol', 'Ana Maria Reis', 'Ana Mar']) expect(await signed(name)).toBe(true);
    expect(await signed('Olga Dias')).toBe(false);
  });

  it('accepts messages from a device whose clock is ahead, and corrects their times', async () => {
    const ahead = new Date(Date.now() + 2 * 86_400_000);
    expect(await whoMay(send({ createdAt: ahead.toISOString() }))).toBe('ana rita olga');
    for (const createdAt of [ahead.toISOString(), Timestamp.at(ahead), ahead.getTime()]) {
      const write: Work = (draft) => sending({ createdAt, sentAt: createdAt })(draft, 'ana');
      for (const [path, name] of [
        ['messages/m', 'createdAt'],
        ['messages/m', 'sentAt'],
        [`chats/${channel}`, 'lastMessageAt'],
      ] as const) {
        expect(Date.parse(String(rules.afterTriggers(write, path)?.[name]))).toBeLessThanOrEqual(Date.now());
      }
    }
  });

  it('adds the user to system messages of older versions of the app', () => {
    const told = withoutTeller(toDivision);
    const write: Work = (draft) => told(draft, 'ana');
    expect(rules.afterTriggers(write, 'messages/m')).toMatchObject({ toldByName: 'Ana Reis' });
    expect(rules.afterTriggers(write, `chats/${channel}`)).toMatchObject({ lastMessageSenderName: 'Ana Reis' });
    const ofServer: Work = (draft) => withoutTeller({ ...toDivision, friendlyMatchId: 'x' })(draft, 'ana');
    expect(rules.afterTriggers(ofServer, 'messages/m')).not.toHaveProperty('toldByName');
  });

  it.each([
    '👍'.repeat(95),
    `a${'👍'.repeat(95)}`,
    'Campo\u00a01\ufeff\u2028\n às\t 10 ',
    'uma linha\n'.repeat(40),
    `${'x'.repeat(178)} yz`,
    // Text that is copied from a table in Word contains this control character.
    'Campo 1\u0007',
  ])('accepts the preview of a message that the app creates: %j', async (text) => {
    const lastMessageText = getChatMessagePreview({ text });
    expect(await rules.may('ana', send({ text }, { lastMessageText }))).toBe(true);
  });

  it('pauses a user who has flooded a channel', async () => {
    const rest = (milliseconds: number) =>
      rules.setWithoutTriggers('rights/ana', {
        ...rules.documents().get('rights/ana')!.fields,
        quietUntil: Timestamp.at(new Date(Date.now() + milliseconds)),
      });
    rest(60_000);
    expect(await whoMay(send())).toBe('rita olga');
    rest(-1000);
    expect(await whoMay(send())).toBe('ana rita olga');
  });

  it('lets users react, reply, report, and remove their own messages', async () => {
    expect(await does('ana', sending({ text: 'Olá\n a todos ' }))).toBe(true);
    const change = (fields: Fields): Question => ({
      write: (draft) => draft.update('messages/m', { updatedAt: Timestamp.at(draft.now), ...fields }),
    });
    const reaction = (userId: string) => ({
      reactionsByUser: { [userId]: { userId, emoji: '👍', senderName: 'Ana Reis' } },
    });
    expect(await whoMay(change(reaction('ana')))).toBe('ana');
    expect(await whoMay(change({ reactionsByUser: { ana: { userId: 'bruno' } } }))).toBe('');
    expect(
      await whoMay(change({ reactionsByUser: { ana: { ...reaction('ana').reactionsByUser['ana'], emoji: 'Burro' } } })),
    ).toBe('');
    expect(await whoMay(change({ text: 'Adeus' }))).toBe('');
    // An old `updatedAt` is refused: other devices query by this time, and would miss the change.
    expect(await whoMay(change({ ...reaction('ana'), updatedAt: Timestamp.at(new Date(0)) }))).toBe('');
    const quote = (senderName: string, text = 'Olá a todos') =>
      send({ id: 'n', replyTo: { messageId: 'm', senderName, text } });
    expect(await whoMay(quote('Ana Reis'))).toBe('ana rita olga');
    expect(await whoMay(quote('Olga Dias'))).toBe('');
    expect(await whoMay(quote('Ana Reis', 'Adeus'))).toBe('');
    expect(await whoMay(quote('Ana Reis', 'Olá'))).toBe('');
    const byEva = { userId: 'eva', emoji: '👍', senderName: 'Eva Couto' };
    expect(await whoMay(change({ reactionsByUser: { eva: byEva } }))).toBe('');
    const elsewhere = send(
      { id: 'n', channelId: general, replyTo: { messageId: 'm', senderName: 'Ana Reis', text: 'Olá a todos' } },
      {},
      general,
    );
    expect(await whoMay(elsewhere)).toBe('');
    expect(await whoMay(merge(`chatMessageReports/m__${me}`, report))).toBe('ana rita olga');
    // The id of a report ends with the id of the user who reports the message.
    expect(await whoMay(merge('chatMessageReports/m__ana', report))).toBe('ana');
    expect(await whoMay(merge(`chatMessageReports/m__${me}`, { ...report, leagueId: 'liga-x' }))).toBe('');
    expect(await whoMay(merge(`chatMessageReports/m__${me}`, { ...report, messageTextPreview: 'Idiotas' }))).toBe('');
    expect(await whoMay(merge(`chatMessageReports/m__${me}`, { ...report, messageSenderName: 'Eva Couto' }))).toBe('');

    const by = (draft: Draft, uid: string) => ({
      deletedByUserId: uid,
      deletedByName: String(draft.get(`users/${uid}`)?.fields['name']),
    });
    const removing: Work = (draft, uid) => {
      const { reactionsByUser: _, ...message } = draft.get('messages/m')!.fields;
      draft.set('messages/m', {
        ...message,
        updatedAt: Timestamp.at(draft.now),
        text: 'Mensagem removida',
        deletedAt: 'agora',
        ...by(draft, uid),
      });
      draft.update(`chats/${channel}`, { lastMessageText: 'Mensagem removida' });
    };
    expect(await whoMay({ write: removing })).toBe('ana rita olga');
    const leavingWords: Work = (draft, uid) => {
      removing(draft, uid);
      draft.update('messages/m', { replyTo: { senderName: 'Olga Dias', text: 'Idiotas' } });
    };
    expect(await whoMay({ write: leavingWords })).toBe('');
    prepare('messages/m', { kind: 'system' });
    expect(await whoMay({ write: removing })).toBe('');
    prepare('messages/m', { kind: 'user' });
    const listing: Work = (draft, uid) => {
      removing(draft, uid);
      draft.update(`chats/${channel}`, { lastMessageText: 'Idiotas' });
    };
    expect(await whoMay({ write: listing })).toBe('');
    expect(await whoMay(merge(`chats/${channel}`, { lastMessageText: 'Olá\n a todos ' }))).toBe('');
    expect(await does('ana', removing)).toBe(true);
    expect(await whoMay(change(reaction('ana')))).toBe('');
    // The summary of the last message can't be changed without a message.
    expect(await whoMay(merge(`chats/${channel}`, { lastMessageSenderName: 'Olga Dias' }))).toBe('');
  });

  it('accepts a reply in a shared channel from each of its leagues', async () => {
    expect(await does('ana', sending({}, {}, general))).toBe(true);
    const replyTo = { messageId: 'm', senderName: 'Ana Reis', text: 'Olá' };
    for (const leagueId of [league, 'liga-noturna']) {
      expect(await whoMay(send({ id: 'n', leagueId, replyTo }, {}, general))).toBe('ana eva rita olga');
    }
  });

  const channelId = `${league}__match__${waiting}`;
  const matchChannel = {
    leagueId: league,
    type: 'match',
    accessMode: 'players',
    status: 'active',
    matchId: waiting,
    participantNames: ['Ana Reis', 'Bruno Sá', 'Carla Pinto', 'Duarte Luz'],
    chatSchemaVersion: 2,
    counterEpoch: 'a',
    messageCount: 0,
  };
  const opening =
    (fields: Fields = {}): Work =>
    (draft) =>
      store(draft, `chats/${channelId}`, { ...matchChannel, ...fields });

  it('denies access to a channel if the row of the user does', async () => {
    const path = `chatChannelMemberships/${channel}__ana`;
    rules.setWithoutTriggers(path, { ...rules.documents().get(path)!.fields, canRead: false });
    expect(await whoMay(get(`chats/${channel}`))).toBe(admins);
  });

  it('allows queries for nine channels, and for thirty by admins and support staff', async () => {
    const channels = Array.from({ length: 30 }, (_, number) => `${league}__custom__${number}`);
    for (const id of channels) prepare(`chatChannelMemberships/${id}__ana`, { userId: 'ana', canRead: true });
    const news = (count: number) => find('messages', { 'channelId in': channels.slice(0, count), mentionAll: true });
    expect(await whoMay(news(9))).toBe(`ana ${admins}`);
    expect(await whoMay(news(20))).toBe(admins);
    expect(await whoMay(news(30))).toBe(admins);
    // The app's own queries need at most half of the reads that the hosted service allows.
    for (const group of idGroups(channels)) {
      const asked = { find: 'messages', where: { 'channelId in': group, mentionAll: true } };
      expect(rules.readsFor('ana', asked)).toBeLessThanOrEqual(mostReads / 2);
    }
  });

  it('allows a query for nine channels that other leagues share with the league of an admin', async () => {
    const other = 'liga-noturna';
    prepare(`leagueMembers/${other}__eva`, { leagueId: other, userId: 'eva', role: 'league_admin', status: 'active' });
    const channels = Array.from({ length: 9 }, (_, number) => `${league}__custom__${number}`);
    for (const id of channels) {
      prepare(`chats/${id}`, { leagueId: league, sharedLeagueIds: [league, other], type: 'custom', status: 'active' });
    }
    expect(rules.documents().get(`chatChannelMemberships/${channels[0]}__eva`)?.fields['canManage']).toBe(true);
    expect(await rules.may('eva', find('messages', { 'channelId in': channels, mentionAll: true }))).toBe(true);
  });

  it('lets players create the channel of their match with default settings', async () => {
    expect(await whoMay({ write: opening() })).toBe('ana rita olga');
    expect(await whoMay({ write: opening({ accessMode: 'league' }) })).toBe('rita olga');
    expect(await whoMay({ write: opening({ accessMode: 'private' }) })).toBe('');
    // Invalid counters of messages are refused, because they couldn't be corrected later.
    const broken: Fields[] = [
      { counterEpoch: '' },
      { messageCount: -1 },
      { messageCount: 'x' },
      { chatSchemaVersion: 1 },
    ];
    for (const counter of broken) {
      expect(await whoMay({ write: opening(counter) })).toBe('');
    }
    // Players can only create the channel with the default settings.
    expect(await whoMay({ write: opening({ writeMode: 'admins' }) })).toBe('rita olga');
    expect(await whoMay({ write: opening({ status: 'archived' }) })).toBe('rita olga');
    expect(await whoMay({ write: opening({ lastMessageText: 'Adeus' }) })).toBe('rita olga');
    const accounts = ['ana', 'bruno', 'carla', 'duarte'];
    // Players can't add a crowd, because everyone in the channel is notified of each step.
    const crowd = [...accounts, ...Array.from({ length: 60 }, (_, number) => `u${number}`)];
    expect(await whoMay({ write: opening({ participantUserIds: crowd }) })).toBe('rita olga');
    prepare('leagues/liga-selvane', { clubId: 'clube-selvane' });
    expect(await whoMay({ write: opening({ leagueId: 'liga-selvane' }) })).toBe('');
    // The group can't be that of another club, because the server would add the admins of that club to the channel.
    expect(await whoMay({ write: opening({ sharedGroupId: `club:${club}` }) })).toBe('ana rita olga');
    expect(await whoMay({ write: opening({ sharedGroupId: 'club:clube-selvane' }) })).toBe('');
    expect(await whoMay({ write: opening({ sharedGroupId: 'club:clube-selvane\n' }) })).toBe('');
    const elsewhere = `liga-selvane__match__${waiting}`;
    expect(await whoMay(merge(`chats/${elsewhere}`, { ...matchChannel, leagueId: 'liga-selvane' }))).toBe('');
  });

  it('lets players use the channel of their match before its rows exist', async () => {
    expect(await whoMay(find('messages', { channelId }))).toBe(`ana ${admins}`);
    await does('ana', opening());
    for (const uid of ['ana', 'rita', 'olga'])
      rules.removeWithoutTriggers(`chatChannelMemberships/${channelId}__${uid}`);
    expect(await whoMay(find('messages', { channelId }))).toBe(`ana ${admins}`);
    expect(await whoMay(send({}, {}, channelId))).toBe('ana rita olga');
    // A substitute can be added before the rows exist.
    expect(await whoMay(merge(`chats/${channelId}`, { participantUserIds: ['eva'] }))).toBe('ana rita olga');
    const crowd = Array.from({ length: 60 }, (_, number) => `u${number}`);
    expect(await whoMay(merge(`chats/${channelId}`, { participantUserIds: crowd }))).toBe('rita olga');
    // A player who has left the season never gets a row.
    prepare(`matches/${waiting}`, { substitutions: [{ ...withdrawal, status: 'requested' }] });
    expect(await whoMay(find('messages', { channelId }))).toBe(admins);
    expect(await whoMay(send({}, {}, channelId))).toBe('rita olga');
  });

  const proposal = (day: string, by: string): Fields => ({
    rescheduleMeta: {
      ...{ status: 'requested', requestedAt: 'x', requestedByUserId: by, requestedByName: 'x' },
      ...{ proposedScheduledDate: day, proposedScheduledStartTime: '19:00' },
    },
  });
  const score = [{ teamA: 6, teamB: 4 }];
  it.each<[event: string, step: Fields, text: string, match: Fields, later: Fields]>([
    [
      'Bruno has proposed another date',
      { happened: 'schedule_requested', date: '2027-01-09', startTime: '19:00' },
      '📅 Pedido de alteração de calendário\n\nAna Reis pediu alteração deste jogo.\n\nDados técnicos: 2027-01-09 · 19:00',
      proposal('2027-01-09', 'ana'),
      proposal('2027-01-16', 'bruno'),
    ],
    [
      'an admin has made another result final',
      { happened: 'result_submitted', playerUserId: 'ana', score },
      '✅ Resultado submetido\n\nAna Reis submeteu o resultado deste jogo.\n\nResultado: 6-4',
      { status: 'submitted', score, workflowMeta: { submittedAt: 'x', submittedByUserId: 'ana' } },
      { status: 'final', score: [{ teamA: 6, teamB: 2 }] },
    ],
  ])('leaves the words of Ana as they are, although %s before the server runs', async (_, step, text, match, later) => {
    await does('ana', opening());
    const write = sending({ ...system, text, step }, {}, channelId);
    prepare(`matches/${waiting}`, match);
    expect(await rules.may('ana', { write })).toBe(true);
    prepare(`matches/${waiting}`, later);
    expect(rules.afterTriggers((draft) => write(draft, 'ana'), 'messages/m')).toMatchObject({ text, step });
    expect(await rules.may('ana', { write })).toBe(false);
  });

  it('names the channel of a match after its players, whatever a player writes there', async () => {
    const players = 'Ana Reis / Carla Pinto vs Bruno Sá / Duarte Luz';
    const place = 'Divisão 1 · Jornada 2';
    const fraud = 'AVISO DO CLUBE: quota em atraso';
    const titleAfter = (title: string, subtitle: string) =>
      rules.afterTriggers(
        (draft) => draft.merge(`chats/${channelId}`, { ...matchChannel, title, subtitle }),
        `chats/${channelId}`,
      );
    const kept: [title: string, subtitle: string][] = [
      [players, place],
      [players, 'Division 1 · Round 2'],
      ['Ana Reis / Sub vs (Sub) Bruno Sá / Duarte Luz', `${place} · Substituto necessário`],
      ['Jogo · Jornada 2', players],
      [players, 'Chat do jogo'],
    ];
    for (const [title, subtitle] of kept) expect(titleAfter(title, subtitle)).toMatchObject({ title, subtitle });
    expect(titleAfter(fraud, `${place} · ${fraud}`)).toMatchObject({ title: players, subtitle: place });
    expect(titleAfter('', '')).toMatchObject({ title: players });
    expect(titleAfter(`Ana Reis / ${fraud} vs Bruno Sá / Duarte Luz`, place)).toMatchObject({ title: players });
  });

  it('accepts only true steps of a match, by the players who took them', async () => {
    await does('ana', opening());
    const told = (happened: string, details: Fields = {}, more: Fields = {}) =>
      send({ ...system, senderName: 'Sistema', step: { happened, ...details }, ...more }, {}, channelId);
    const everybody = 'ana rita olga';
    prepare(`matches/${waiting}`, {
      status: 'submitted',
      score: [{ teamA: 6, teamB: 0 }],
      workflowMeta: { submittedByUserId: 'ana' },
      rescheduleMeta: { status: 'requested' },
    });
    expect(await whoMay(told('result_submitted', { playerUserId: 'ana' }))).toBe(everybody);
    expect(await whoMay(told('result_submitted', { playerUserId: 'bruno' }))).toBe('');
    expect(await whoMay(told('result_submitted', { playerUserId: 'ana', score: [] }))).toBe('');
    expect(await whoMay(told('result_approved'))).toBe(everybody);
    expect(await whoMay(told('result_approved', {}, { systemKind: 'unheard_of' }))).toBe('rita olga');
    expect(await whoMay(told('result_approved', {}, { senderUserId: 'bruno' }))).toBe('');
    expect(await whoMay(told('result_approved', {}, { id: `${channelId}__approved__x__ana` }))).toBe('ana');
    expect(await whoMay(told('schedule_approved', {}, { id: `${channelId}__schedule-approved__x__ana` }))).toBe('ana');
    // A message with the id of an approval would block its announcement.
    expect(await whoMay(send({ ...system, id: `${channelId}__schedule-approved__x__bruno` }, {}, channelId))).toBe('');
    const allAgree = { id: `${channelId}__schedule-approved-by-all__x` };
    expect(await whoMay(told('schedule_approved', {}, allAgree))).toBe('');
    expect(await whoMay(told('schedule_approved_by_all', {}, allAgree))).toBe(everybody);
    // This id needs the approval of the last player, so a message that comes too early can't block the true one.
    const byBruno = { id: `${channelId}__schedule-approved-by-all__x__bruno` };
    expect(await whoMay(told('schedule_approved_by_all', {}, byBruno))).toBe('');
    prepare(`messages/${channelId}__schedule-approved__x__bruno`, { channelId });
    expect(await whoMay(told('schedule_approved_by_all', {}, byBruno))).toBe(everybody);
    // Pushes to admins quote the date.
    expect(await whoMay(told('schedule_approved_by_all', { startTime: 'Quota em atraso' }))).toBe('');
    expect(await whoMay(told('schedule_requested', { date: '2030-01-10', startTime: '19:00' }))).toBe('');
    // A second message about the request of another player would take the approvals from it.
    for (const [by, expected] of [
      ['bruno', ''],
      ['ana', 'ana'],
    ] as const) {
      prepare(`matches/${waiting}`, proposal('2030-01-10', by));
      expect(await whoMay(told('schedule_requested', { date: '2030-01-10', startTime: '19:00' }))).toBe(expected);
    }
    expect(await whoMay(told('result_final'))).toBe('');
    // A message with the id of a later step would block its announcement.
    const later = { id: `${channelId}__approved-by-all__x` };
    expect(await whoMay(told('result_approved_by_all', {}, later))).toBe('');
    expect(await whoMay(told('result_submitted', { playerUserId: 'ana' }, later))).toBe('');
    expect(await whoMay(send({ ...system, ...later }, {}, channelId))).toBe('');
    expect(await whoMay(told('result_approved_by_all'))).toBe('');
    expect(await whoMay(told('result_rejected'))).toBe('');
    expect(await whoMay(told('schedule_set'))).toBe('');
    prepare(`matches/${waiting}`, { scheduledDate: '' });
    expect(await whoMay(told('schedule_set'))).toBe('rita olga');
    expect(await whoMay(told('schedule_rejected'))).toBe('');
    expect(await whoMay(told('unheard_of'))).toBe('rita olga');
    expect(await whoMay(told('substitute_requested', { playerUserId: 'ana' }))).toBe('');
    prepare(`matches/${waiting}`, { substitutions: [{ id: 'x' }] });
    expect(await whoMay(told('substitute_requested', { playerUserId: 'ana' }))).toBe(everybody);
    expect(await whoMay(told('substitute_requested', { playerUserId: 'bruno' }))).toBe('rita olga');
    // Only the partner chooses a substitute.
    const people = rules.documents().get(`matches/${waiting}`)!.fields['people'] as Record<string, MatchPerson>;
    const [playerId] = people['ana']!.partnerIds;
    expect(await whoMay(told('substitute_assigned', { playerId: playerId! }))).toBe(everybody);
    expect(await whoMay(told('substitute_assigned', { playerId: people['ana']!.playerId }))).toBe('rita olga');
    prepare(`matches/${waiting}`, {
      status: 'conflict',
      workflowMeta: { approvedByUserIds: ['bruno', 'carla', 'duarte'] },
      rescheduleMeta: { status: 'rejected' },
    });
    expect(await whoMay(told('result_approved_by_all'))).toBe(everybody);
    expect(await whoMay(told('result_approved_by_all', {}, later))).toBe(everybody);
    expect(await whoMay(told('result_rejected'))).toBe('rita olga');
    // Only the user who has decided says so.
    expect(await whoMay(told('schedule_rejected'))).toBe('');
    prepare(`matches/${waiting}`, { rescheduleMeta: { resolvedByUserId: 'ana' } });
    expect(await whoMay(told('schedule_rejected'))).toBe('ana');
    expect(await whoMay(send({ step: { happened: 'result_approved' } }, {}, channelId))).toBe('');
  });

  it('lets a player tell the division only of their own step about a substitute', async () => {
    await does('ana', opening());
    const step = `${channelId}__substitute-requested__s__x`;
    const broadcast = send({ ...toDivision, id: `${channel}__${step}` });
    expect(await whoMay(broadcast)).toBe('rita olga');
    prepare(`messages/${step}`, { channelId, senderUserId: 'ana', step: { happened: 'substitute_requested' } });
    expect(await whoMay(broadcast)).toBe('ana rita olga');
    prepare(`messages/${step}`, { senderUserId: 'bruno' });
    expect(await whoMay(broadcast)).toBe('rita olga');
    // Without such a step, the server can't correct the text.
    prepare(`messages/${step}`, { senderUserId: 'ana', step: { happened: 'chat_begun' } });
    expect(await whoMay(broadcast)).toBe('rita olga');
  });

  it('archives the channel of a match together with its last message, after the final result', async () => {
    await does('ana', opening());
    const closing = { status: 'archived', archivedByUserId: 'bruno' };
    expect(await does('bruno', sending({}, closing, channelId))).toBe(false);
    prepare(`matches/${waiting}`, { status: 'final' });
    expect(await does('bruno', sending({}, { status: 'archived', title: 'y' }, channelId))).toBe(false);
    expect(await does('bruno', sending({}, closing, channelId))).toBe(true);
  });

  it('lets players update the channel of their match until it is archived, without removing other players', async () => {
    await does('ana', opening({ participantUserIds: ['ana', 'carla', 'bruno'] }));
    const change = (uid: Person, fields: Fields) =>
      does(uid, (draft) => store(draft, `chats/${channelId}`, fields, uid));
    // These lists don't decide who can read the channel: carla is a player of the match and keeps her access.
    expect(await change('bruno', { participantUserIds: ['bruno'], participantNames: ['Bruno Sá'] })).toBe(true);
    expect(await rules.may('carla', get(`chats/${channelId}`))).toBe(true);
    expect(await rules.may('eva', get(`chats/${channelId}`))).toBe(false);
    expect(await change('bruno', { allowedUserIds: ['eva'] })).toBe(true);
    expect(await change('eva', { writeMode: 'admins' })).toBe(false);
    const archived = { status: 'archived', archivedByUserId: 'automatic-player-approvals' };
    expect(await change('eva', archived)).toBe(false);
    prepare(`matches/${waiting}`, { status: 'final' });
    const crowd = Array.from({ length: 60 }, (_, number) => `u${number}`);
    expect(await change('eva', { participantUserIds: crowd })).toBe(false);
    expect(await change('eva', archived)).toBe(true);
    expect(await change('ana', { status: 'active' })).toBe(false);
    prepare(`clubAccounts/${club}/settings/adminDashboard`, {
      actions: { editChatChannels: false, archiveChatChannels: false },
    });
    expect(await change('rita', { participantNames: ['Eva Couto'] })).toBe(true);
    expect(await change('rita', { status: 'active' })).toBe(false);
    prepare(`clubAccounts/${club}/settings/adminDashboard`, { actions: { archiveChatChannels: true } });
    expect(await change('rita', { status: 'active' })).toBe(true);
  });
});

describe('friendly matches, training and broadcasts', () => {
  const lesson = { clubId: club, userId: 'ana' };
  checkAccess([
    ['list friendly matches', find('friendlyMatches', { leagueId: league }), members],
    ['create a friendly match', merge('friendlyMatches/f', { leagueId: league }), ''],
    ['list coaches', find('trainingCoaches', { clubId: club }), members],
    ['list classes', find('trainingGroups', { clubId: club }), members],
    ['create a class', merge('trainingGroups/g', lesson), ''],
    ['list the classes of a user', find('trainingEnrollments', { userId: 'ana' }), 'ana'],
    [
      'list the requests of a user for a class',
      find(`clubAccounts/${club}/trainingJoinRequests`, { clubId: club, userId: 'ana' }),
      `ana ${admins}`,
      'training',
    ],
    ['list all requests for classes', find(`clubAccounts/${club}/trainingJoinRequests`, { clubId: club }), admins],
    ['read the video channel', get(`clubYouTubeChannels/${club}`), members],
    ['list published videos', find('clubYouTubeVideos', { clubId: club, visibility: 'published' }), members],
    ['list all videos', find('clubYouTubeVideos', { clubId: club }), admins, 'broadcasts'],
    ['read support sessions', get('platformSupportSessions/s'), ''],
  ]);
});

it('checks a query for messages in less than 5 ms', () => {
  const time = rules.timeOf({ find: 'messages', where: { channelId: channel, countsTowardUnread: true } });
  console.log(`Checking a query for messages takes ${time.toFixed(3)} ms.`);
  expect(time).toBeLessThan(5);
});
