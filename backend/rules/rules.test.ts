import { describe, expect, it } from 'vitest';

import { getChatMessagePreview } from '../../src/app/core/data/chat/chat-payloads';
import { getDefaultLeagueStructureSettings } from '../../src/app/core/data/leagues/league-structure.record';
import { idGroups } from '../../src/app/core/data/record-reader';
import { avatarPresets, buildAvatarPresetDataUrl } from '../../src/app/profile/avatar-presets';
import type { Draft } from '../documents/documents';
import { Timestamp, type Fields } from '../documents/values';
import { hostedProject } from '../testing/hosted-documents';
import { mostReads } from './rules';
import {
  find,
  get,
  groups,
  ids,
  me,
  merge,
  myName,
  openJudges,
  remove,
  store,
  type Person,
  type Question,
  type Work,
} from './rules.fixture';

const judges = openJudges();
const { lay, whoMay, does } = judges;
const { club, league, season, division, channel, card, played, waiting } = ids;
const { everybody, signedIn, members, admins, owners } = groups;
/** As many as one query takes. */
const divisions = Array.from({ length: 30 }, (_, index) => `${season}-division-${index + 1}`);

/** Each line: what somebody wants to do, and who may. */
type Table = readonly (readonly [what: string, question: Question, who: string])[];
const holds = (table: Table) =>
  it.each(table)('%s', async (_, question, who) => {
    expect(await whoMay(question)).toBe(who);
  });

const drawing = buildAvatarPresetDataUrl(avatarPresets[0]!, 'Ana Reis');

describe('people', () => {
  holds([
    ['list profiles with their addresses', find('users'), ''],
    ['change a profile', merge('users/ana', { nickname: 'x' }), 'ana'],
    ['change a profile into one that takes a page', merge('users/ana', { nickname: 'x'.repeat(300) }), ''],
    ['go without a name', merge(`users/${me}`, { name: ' ' }), ''],
    ['take the name of the app', merge(`users/${me}`, { name: 'Sistema' }), ''],
    ['take the name of somebody in the club', merge(`users/${me}`, { name: 'Olga Dias' }), signedIn],
    ['have a name in other letters', merge('users/ana', { name: '李 🎾' }), 'ana'],
    ['choose a drawing of the app', merge('users/ana', { avatarUrl: drawing }), 'ana'],
    [
      'have a picture that takes a phone years to draw',
      merge('users/ana', { avatarUrl: drawing.replaceAll('circle', 'use') }),
      '',
    ],
    [
      'have one that hides its shapes in small letters',
      merge('users/ana', { avatarUrl: drawing.replaceAll('%3Ccircle', '%3cuse') }),
      '',
    ],
    [
      'have one that hides its shapes behind a break, which browsers leave out',
      merge('users/ana', { avatarUrl: drawing.replaceAll('%3Ccircle', '%3\tCuse') }),
      '',
    ],
    ['make oneself an admin', merge(`users/${me}`, { adminRole: 'league_admin' }), ''],
    ['read what somebody may do', get('rights/ana'), ''],
    ['list the own devices', find('users/ana/pushTokens'), 'ana'],
    [
      'store a preference',
      merge('users/ana/chatChannelPreferences/x', { userId: 'ana', channelId: 'x', level: 'muted' }),
      'ana',
    ],
    ['list mails that did not arrive', find('mails', { status: 'failed' }), 'plataforma'],
    ['have a mail sent', merge('mails/x', { to: 'x@clube.test', kind: 'clubInvite', status: 'waiting' }), ''],
    ['forget how often somebody has done something', merge('useCounts/x', { spans: [] }), ''],
    ['keep others from hearing news', merge('toldNews/x', { forgetAt: 1 }), ''],
    ['list the own clubs', find('userClubAccess/ana/clubs'), 'ana'],
    ['give oneself a club', merge(`userClubAccess/${me}/clubs/x`, { role: 'club_owner' }), ''],
    ['list the own inbox', find('userNotifications/ana/items', { 'kind in': ['a', 'b'] }), 'ana'],
    ['list the own marks', find('appNotificationStates', { userId: 'ana' }), 'ana'],
    ['mark a notification', merge(`appNotificationStates/${me}__x`, { userId: me }), signedIn],
    ['mark somebody else’s', merge('appNotificationStates/ana__x', { userId: 'ana' }), 'ana'],
    ['take the place of somebody else’s mark', merge('appNotificationStates/ana__x', { userId: me }), 'ana'],
    ['list the own read states', find('chatReadStates', { userId: 'ana' }), 'ana'],
    ['keep the own place in a channel', merge(`chatReadStates/c__${me}`, { userId: me, channelId: 'c' }), signedIn],
    ['keep somebody else’s', merge('chatReadStates/c__ana', { userId: 'ana', channelId: 'c' }), 'ana'],
    ['take its place', merge('chatReadStates/c__ana', { userId: me, channelId: 'c' }), 'ana'],
    ['keep it where they find it', merge(`chatReadStates/c__${me}`, { userId: 'ana', channelId: 'c' }), 'ana'],
  ]);
});

describe('clubs', () => {
  const staff = `clubAccounts/${club}/members`;
  const settings = `clubAccounts/${club}/settings/adminDashboard`;
  holds([
    ['read a club', get(`clubAccounts/${club}`), members],
    ['list all clubs', find('clubAccounts'), ''],
    ['rename a club', merge(`clubAccounts/${club}`, { name: 'x' }), admins],
    ['open a suspended club', merge(`clubAccounts/${club}`, { status: 'x' }), ''],
    ['list who runs the club', find(staff), admins],
    ['appoint an admin', merge(`${staff}/ana`, { userId: 'ana', role: 'club_admin', status: 'active' }), owners],
    ['appoint another owner', merge(`${staff}/ana`, { role: 'club_owner', status: 'active' }), ''],
    ['appoint somebody of another club', merge(`${staff}/sofia`, { role: 'club_admin' }), ''],
    ['appoint oneself', merge(`${staff}/${me}`, { role: 'club_admin', status: 'active' }), ''],
    ['make an admin an owner', merge(`${staff}/rita`, { userId: 'rita', role: 'club_owner' }), ''],
    ['dismiss an admin', remove(`${staff}/rita`), owners],
    ['dismiss the owner', remove(`${staff}/olga`), ''],
    ['demote the owner', merge(`${staff}/olga`, { role: 'club_admin' }), ''],
    ['read what admins may do', get(settings), members],
    [
      'decide what admins may do',
      merge(settings, { sections: { players: false }, actions: {}, updatedAt: 'x', updatedByUserId: me }),
      owners,
    ],
  ]);
});

describe('what is gone already', () => {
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
  holds([
    ...paths.map((path) => [`remove ${path} again`, remove(path), everybody] as const),
    ['dismiss an admin again', remove(`clubAccounts/${club}/members/gone`), owners],
    ['remove what only the server keeps', remove('rights/gone'), ''],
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
  holds([
    ['list all cards', find('clubPlayers'), ''],
    ['make a card', merge(`clubPlayers/${newcomer}`, newCard), admins],
    [
      'make a card that opens a league of another club',
      merge(`clubPlayers/${newcomer}`, { ...newCard, activeLeagueIds: ['liga-x'] }),
      '',
    ],
    ['make a disabled card', merge(`clubPlayers/${newcomer}`, { ...newCard, accountStatus: 'disabled' }), owners],
    ['make a card under an id of another club', merge('clubPlayers/clube-selvane__player__novo', newCard), ''],
    [
      'make a card under an id of a club whose name begins alike',
      merge(`clubPlayers/${club}-dois__player__novo`, newCard),
      '',
    ],
    [
      'make a card with the account of somebody else',
      merge(`clubPlayers/${newcomer}`, { ...newCard, userId: 'sofia' }),
      '',
    ],
    ['change a card', merge(`clubPlayers/${card}`, { displayName: 'x' }), admins],
    ['take over a card', merge(`clubPlayers/${card}`, { userId: me }), 'rita olga'],
    ['carry a card into another club', merge(`clubPlayers/${card}`, { clubId: 'clube-selvane' }), ''],
    ['open a league of another club to a card', merge(`clubPlayers/${card}`, { activeLeagueIds: ['liga-x'] }), ''],
    ['disable a player', merge(`clubPlayers/${card}`, { accountStatus: 'disabled' }), owners],
    ['delete a card', remove(`clubPlayers/${card}`), owners],
    ['list places in leagues', find(places, { clubId: club }), members],
    ['list the own places', find(places, { userId: 'ana' }), 'ana'],
    ['place a player', merge(`${places}/${card}__${league}`, placing), admins],
    ['place a player in the row of another league', merge(`${places}/${card}__liga-x`, placing), ''],
    [
      'open a league to somebody of another club',
      merge(`${places}/${newcomer}__${league}`, { ...placing, clubPlayerId: newcomer, userId: 'sofia' }),
      '',
    ],
    [
      'place a player in another club',
      merge(`${places}/${card}__${league}`, { ...placing, clubId: 'clube-selvane' }),
      '',
    ],
    ['find out by an address whether it is invited', get(`clubInvites/${inviteId}`), admins],
    ['find an invite by the token of its link', find('clubInvites', { token: 'a-token-of-a-link' }), ''],
    ['list all invites', find('clubInvites'), ''],
    ['look for a free code', get('clubInviteCodes/c'), 'rita olga sofia plataforma'],
    ['list invites', find('clubInvites', { clubId: club }), admins],
    ['list requests to come in', find('clubJoinRequests', { clubId: club }), admins],
    ['list the requests of all clubs', find('clubJoinRequests'), ''],
    ['invite somebody', merge(`clubInvites/${inviteId}`, invite), admins],
    ['invite somebody under an id of another club', merge('clubInvites/clube-selvane-0123456789abcdef', invite), ''],
    [
      'invite oneself',
      merge(`clubInvites/${inviteId}`, { ...invite, email: `${me}@clube.test`, normalizedEmail: `${me}@clube.test` }),
      'rita olga',
    ],
    [
      'store a code',
      merge('clubInviteCodes/c', { ...code, normalizedEmail: 'x', createdAt: 'x', updatedAt: 'x' }),
      admins,
    ],
    [
      'store a code that leads to another club',
      merge('clubInviteCodes/c', { ...code, clubInviteId: 'clube-selvane-0123456789abcdef' }),
      '',
    ],
    [
      'open a league of another club to a card, beside a new one',
      merge(`clubPlayers/${card}`, { activeLeagueIds: [league, `${club}--nova`, 'liga-x'] }),
      '',
    ],
    ['list older invites', find('playerInvites', { leagueId: league }), admins],
    ['write an older invite', merge('playerInvites/i', { leagueId: league, status: 'pending' }), ''],
  ]);
});

describe('leagues', () => {
  const member = `leagueMembers/${league}__ana`;
  const row = { leagueId: league, userId: 'ana', role: 'player', status: 'active' };
  const place = `divisionMembers/${division}-ana`;
  const availability = (uid: string) => `playerAvailabilities/${season}__${uid}`;
  holds([
    ['read a league', get(`leagues/${league}`), members],
    ['look for a free id', get('leagues/nova'), signedIn],
    ['list the leagues of a club', find('leagues', { clubAccountId: club }), members],
    ['list the older leagues of a club', find('leagues', { clubId: club }), members],
    ['make a league', merge(`leagues/${club}--nova`, { clubId: club }), owners],
    [
      'make a league in the name of another admin',
      merge(`leagues/${club}--nova`, { clubId: club, createdBy: 'eva' }),
      '',
    ],
    [
      'make a league that says what admins may do',
      merge(`leagues/${club}--nova`, { clubId: club, adminDashboardSettings: { sections: {}, actions: {} } }),
      '',
    ],
    ['make a league under an id that others may want', merge('leagues/nova', { clubId: club }), ''],
    [
      'make a league for two clubs',
      merge(`leagues/${club}--nova`, { clubId: club, clubAccountId: 'clube-selvane' }),
      '',
    ],
    [
      'make a league that another club lists',
      merge(`leagues/${club}--nova`, { clubAccountId: club, clubId: 'clube-selvane' }),
      '',
    ],
    [
      'take a league from another club',
      merge(`leagues/${league}`, { clubAccountId: 'clube-selvane', clubId: 'clube-selvane' }),
      '',
    ],
    [
      'have another club list a league',
      merge(`leagues/${league}`, { clubAccountId: club, clubId: 'clube-selvane' }),
      '',
    ],
    ['change the rules of play', merge(`leagues/${league}`, { structureSettings: { setsPerMatch: 1 } }), owners],
    [
      'settle the calendar',
      merge(`leagues/${league}`, { structureSettings: { scheduling: { startDate: 'x' } } }),
      admins,
    ],
    [
      'change what the chat allows',
      merge(`leagues/${league}`, { chatSettings: { attachmentsEnabled: false } }),
      admins,
    ],
    ['give a league to another club', merge(`leagues/${league}`, { clubAccountId: 'clube-selvane' }), ''],
    ['list seasons', find('seasons', { leagueId: league }), members],
    ['close a season', merge(`seasons/${season}`, { status: 'closed' }), owners],
    ['lock a roster', merge(`seasons/${season}`, { rosterLockedAt: 'x' }), admins],
    ['put a season in another league’s place', merge('seasons/liga-x-season-1', { leagueId: league }), ''],
    ['list a season in another league', merge(`seasons/${league}-season-9`, { leagueId: 'liga-x' }), ''],
    ['list a division in it', merge(`divisions/${season}-division-9`, { seasonId: 'liga-x-season-1' }), ''],
    ['list a round in it', merge(`rounds/${division}-round-9`, { divisionId: 'liga-x-season-1-division-1' }), ''],
    ['take points there', merge(`penalties/${division}__x`, { divisionId: 'liga-x-season-1-division-1' }), ''],
    ['list divisions', find('divisions', { seasonId: season }), members],
    ['take a division out of a season', remove(`divisions/${season}-division-2`), owners],
    ['list rounds', find('rounds', { divisionId: division }), members],
    ['change a round', merge(`rounds/${division}-round-1`, { name: 'x' }), admins],
    ['list penalties', find('penalties', { divisionId: division }), members],
    ['penalize a player', merge(`penalties/${division}__ana`, { divisionId: division, playerId: 'ana' }), admins],
    ['read how a season ended', get(`seasonTransitions/${league}`), members],
    ['read an availability', get(availability('ana')), members],
    ['tell the own availability', merge(availability(me), { leagueId: league, seasonId: season, userId: me }), members],
    ['tell somebody else’s', merge(availability('ana'), { leagueId: league, seasonId: season, userId: me }), 'ana'],
    ['tell it for them', merge(availability(me), { leagueId: league, seasonId: season, userId: 'ana' }), 'ana'],
    ['read the trail', find('adminAuditLogs', { leagueId: league }), owners],
    ['leave a trail', merge('adminAuditLogs/x', { leagueId: league, actorUserId: me }), admins],
    ['leave a trail in another’s name', merge('adminAuditLogs/x', { leagueId: league, actorUserId: 'olga' }), 'olga'],
    [
      'leave a trail under another’s name',
      merge('adminAuditLogs/x', { leagueId: league, actorUserId: me, actorName: 'Eva Couto' }),
      '',
    ],
    ['list who is in a league', find('leagueMembers', { leagueId: league }), members],
    ['list the mirror of the members', find(`leagueMemberAccess/${league}/members`), members],
    ['let a player into a league', merge(member, row), admins],
    ['let in somebody else by the same row', merge(`leagueMembers/${league}__eva`, row), ''],
    ['let them in by its mirror', merge(`leagueMemberAccess/${league}/members/eva`, row), ''],
    ['let them into another league by it', merge('leagueMemberAccess/liga-x/members/ana', row), ''],
    ['let oneself in by it', merge(`leagueMemberAccess/${league}/members/${me}`, { ...row, userId: me }), 'olga'],
    ['make a player an admin', merge(member, { ...row, role: 'league_admin' }), owners],
    ['disable a player in a league', merge(member, { ...row, status: 'disabled' }), owners],
    ['let in somebody of another club', merge(`leagueMembers/${league}__sofia`, { ...row, userId: 'sofia' }), ''],
    ['become an admin', merge(`leagueMembers/${league}__${me}`, { ...row, userId: me, role: 'super_admin' }), 'olga'],
    ['place somebody in another club', merge('divisionMembers/x', { divisionId: 'liga-x-season-1-division-1' }), ''],
    [
      'take a place that another league will need',
      merge('divisionMembers/liga-x-season-2-division-1-ana', { divisionId: division }),
      '',
    ],
    ['list places in a division', find('divisionMembers', { divisionId: division }), members],
    [
      'look for a place of somebody whose card came about in another league',
      get(`divisionMembers/${division}-${club}-player-division-member-liga-x-season-1-division-1-novo`),
      members,
    ],
    ['list places in a whole season', find('divisionMembers', { 'divisionId in': divisions }), members],
    ['list rounds of a whole season', find('rounds', { 'divisionId in': divisions }), members],
    ['list penalties of a whole season', find('penalties', { 'divisionId in': divisions }), members],
    [
      'list places in another club with the own ones',
      find('divisionMembers', { 'divisionId in': [division, 'liga-x-season-1-division-1'] }),
      '',
    ],
    ['list the own places', find('divisionMembers', { userId: 'ana' }), 'ana'],
    ['list the places of a card', find('divisionMembers', { clubPlayerId: card }), 'ana'],
    ['call a player otherwise in a division', merge(place, { displayName: 'x', formerNames: ['Bruno Sá'] }), admins],
    ['change the own picture there', merge(place, { avatarUrl: '' }), admins],
    ['take a player out of a division', merge(place, { leagueStatus: 'inactive' }), admins],
  ]);

  it('give nobody a right by what they say of themselves', async () => {
    lay(`clubAccounts/${club}/settings/adminDashboard`, { sections: { structure: true, matches: true } });
    const change = (fields: Fields) => whoMay(merge(`leagues/${league}`, fields));
    expect(await change({ structureSettings: { setsPerMatch: 1 } })).toBe(admins);
    // Whoever has begun the first league of a club may delete it, as long as it has no calendar.
    expect(await change({ createdBy: 'rita' })).toBe('');
    expect(await change({ setupStatus: 'season_draft' })).toBe(owners);
    expect(await change({ adminDashboardSettings: { sections: {}, actions: {} } })).toBe('');
  });

  it('let the calendar of a league be settled without its points, or any other rule of play', async () => {
    const { scheduling: _, ...others } = getDefaultLeagueStructureSettings();
    const scheduling = { startDate: 'x' };
    const change = (structureSettings: Fields) => whoMay(merge(`leagues/${league}`, { structureSettings }));
    expect(await change({ scheduling })).toBe(admins);
    for (const name of Object.keys(others)) expect(await change({ scheduling, [name]: 'x' }), name).toBe(owners);
  });

  it('have seasons, whatever they are called', async () => {
    const named = `${club}--season-2-division-1`;
    lay(`leagues/${named}`, { clubId: club });
    expect(await whoMay(merge(`seasons/${named}-season-1`, { leagueId: named }))).toBe(owners);
    expect(
      await whoMay(
        merge(`matches/${named}-season-1-division-1-round-1-match-1`, {
          divisionId: `${named}-season-1-division-1`,
        }),
      ),
    ).toBe(admins);
  });

  it('keep the id of a deleted one until it is cleared away', async () => {
    judges.leave('removals/nova', {});
    expect(await whoMay(get('leagues/nova'))).toBe('');
  });
});

it('takes no result from who has left the season, though the match still names them', async () => {
  const result = merge(`matches/${waiting}`, {
    status: 'submitted',
    score: [{ teamA: 6, teamB: 0 }],
    workflowMeta: { submittedByUserId: 'ana', submittedByName: 'Ana Reis', submittedAt: 'x' },
  });
  const withdrawal = {
    id: 's',
    requestedAt: new Date().toISOString(),
    replacedPlayerId: card,
    replacedPlayerName: 'Ana Reis',
    origin: 'season_withdrawal',
  };
  expect(await whoMay(result)).toBe(`ana ${admins}`);
  lay(`matches/${waiting}`, { substitutions: [{ ...withdrawal, status: 'requested' }] });
  expect(await whoMay(result)).toBe(admins);
  // Whoever is back plays again.
  lay(`matches/${waiting}`, { substitutions: [{ ...withdrawal, status: 'cancelled' }] });
  expect(await whoMay(result)).toBe(`ana ${admins}`);
});

it('loads no picture from elsewhere, though its address stands in another field already', async () => {
  const avatarUrl = 'https://x.test/a.png';
  lay('users/ana', { language: avatarUrl });
  expect(await whoMay(merge('users/ana', { avatarUrl }))).toBe('');
  lay(`divisionMembers/${division}-ana`, { nickname: avatarUrl });
  expect(await whoMay(merge(`divisionMembers/${division}-ana`, { avatarUrl }))).toBe('');
  lay(`chats/${channel}`, { subtitle: avatarUrl });
  expect(await whoMay(merge(`chats/${channel}`, { avatarUrl }))).toBe('');
  lay(`leagues/${league}`, { slug: avatarUrl });
  for (const name of ['logoUrl', 'bannerUrl', 'clubLogoUrl', 'accountLogoUrl', 'organizationLogoUrl']) {
    expect(await whoMay(merge(`leagues/${league}`, { [name]: avatarUrl }))).toBe('');
  }
  expect(await whoMay(merge(`leagues/${club}--nova`, { clubId: club, logoUrl: avatarUrl }))).toBe('');
  lay(`clubAccounts/${club}`, { slug: avatarUrl });
  expect(await whoMay(merge(`clubAccounts/${club}`, { logoUrl: avatarUrl }))).toBe('');
  // What has been there since before goes on.
  lay(`leagues/${league}`, { logoUrl: avatarUrl });
  expect(await whoMay(merge(`leagues/${league}`, { name: 'x' }))).toBe(owners);
});

it.each([
  ['another bucket', '/../../../../another-bucket/o/a.png'],
  ['another bucket, as browsers read it', '\\..\\..\\..\\..\\another-bucket\\o\\a.png'],
  ['another bucket, behind a break', '/.\t./.\t./.\t./.\t./another-bucket/o/a.png'],
  ['another bucket, behind a name', '%2Fa.png/%2e%2E/%2e./../../another-bucket/o/a.png'],
])('loads no picture from %s', async (_, way) => {
  const at = (folder: string) => `https://firebasestorage.googleapis.com/v0/b/${hostedProject}.appspot.com/o/${folder}`;
  const own = at('profile-avatars%2Fana');
  expect(await whoMay(merge('users/ana', { avatarUrl: `${own}%2Fa.png?alt=media&token=t` }))).toBe('ana');
  expect(await whoMay(merge('users/ana', { avatarUrl: own + way }))).toBe('');
  expect(await whoMay(merge('users/ana', { avatarUrl: own.replaceAll('%2F', '/') + way }))).toBe('');
  const place = `divisionMembers/${division}-ana`;
  expect(await whoMay(merge(place, { avatarUrl: `${at('profile-avatars%2F')}${way}%2Fa.png` }))).toBe('');
  expect(await whoMay(merge(`leagues/${league}`, { logoUrl: `${at('league-branding')}${way}` }))).toBe('');
});

it('lets whoever invites somebody again write nothing but the hash, when they have come in meanwhile', async () => {
  lay(`clubAccounts/${club}/settings/adminDashboard`, { actions: { editPlayers: false } });
  lay(`clubPlayers/${card}`, { email: 'ana@clube.test', accountStatus: 'active' });
  expect(await whoMay(merge(`clubPlayers/${card}`, { emailHash: 'x' }))).toBe(admins);
  expect(await whoMay(merge(`clubPlayers/${card}`, { emailHash: 'x', email: 'x@clube.test' }))).toBe(owners);
});

it('lets people find what they have left in the trail, though it is not theirs to read', async () => {
  lay('adminAuditLogs/x', { leagueId: league, actorUserId: 'rita' });
  expect(await whoMay(get('adminAuditLogs/x'))).toBe('rita');
  lay('chatModerationLogs/x', { leagueId: league, deletedByUserId: 'ana' });
  expect(await whoMay(get('chatModerationLogs/x'))).toBe(`ana ${admins}`);
});

it('opens the league that somebody has just made to cards, before the server has listed it', async () => {
  judges.leave(`leagues/${club}--nova`, { clubId: club });
  const opened = (...activeLeagueIds: string[]) => whoMay(merge(`clubPlayers/${card}`, { activeLeagueIds }));
  expect(await opened(league, `${club}--nova`)).toBe(admins);
  expect(await opened(league, `${club}--nova`, 'liga-x')).toBe('');
});

it('keeps the codes of each club for its own invites', async () => {
  lay('clubInviteCodes/c', { clubId: 'clube-selvane' });
  const code = { clubId: club, clubInviteId: `${club}-0123456789abcdef` };
  expect(await whoMay(merge('clubInviteCodes/d', code))).toBe(admins);
  expect(await whoMay(merge('clubInviteCodes/c', code))).toBe('');
});

it('keeps the cards of other clubs out of a division', async () => {
  lay('clubPlayers/alheio', { clubId: 'clube-selvane' });
  const place = (fields: Fields) => merge(`divisionMembers/${division}-novo`, { divisionId: division, ...fields });
  for (const name of ['clubPlayerId', 'playerId']) {
    expect(await whoMay(place({ [name]: `${club}__player__novo` }))).toBe(admins);
    expect(await whoMay(place({ [name]: 'alheio' }))).toBe('');
  }
  expect(await whoMay(place({ clubPlayerId: `${club}__player__novo`, playerId: 'alheio' }))).toBe('');
  // As places from before there were cards have it.
  expect(await whoMay(place({ playerId: 'ana' }))).toBe(admins);
  expect(await whoMay(place({ playerId: 'local-player-1', userId: 'local-player-1' }))).toBe(admins);
  // Whether it is there or not: its id tells a name.
  expect(await whoMay(place({ playerId: 'clube-selvane__player__ana-reis' }))).toBe('');
});

it('lets nobody take a place along into a league of their own', async () => {
  lay('leagues/liga-selvane', { clubId: 'clube-selvane' });
  const [there, clubPlayerId] = ['liga-selvane-season-1-division-1', 'clube-selvane__player__ana'];
  expect(await whoMay(merge(`divisionMembers/${there}-ana`, { divisionId: there, clubPlayerId }))).toBe('sofia');
  expect(await whoMay(merge(`divisionMembers/${division}-ana`, { divisionId: there, clubPlayerId }))).toBe('');
});

it('opens a season to sixty players in one batch', async () => {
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
    proposedScheduledDate: 'x',
    proposedScheduledStartTime: 'x',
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
  holds([
    ['list the matches of a division', find('matches', { divisionId: division }), members],
    ['list the matches of a whole season', find('matches', { 'divisionId in': divisions }), members],
    [
      'count what waits for an admin',
      find('matches', { 'divisionId in': [division, `${season}-division-2`], 'status in': ['submitted', 'conflict'] }),
      members,
    ],
    ['follow a match', find('matches', { '__name__ in': [waiting] }), members],
    ['ask for another date', match(waiting, { rescheduleMeta: dateRequest(me) }), `ana ${admins}`],
    ['ask for another date as somebody else', match(waiting, { rescheduleMeta: dateRequest('bruno') }), admins],
    ['settle the date', match(waiting, { rescheduleMeta: { ...dateRequest(me), status: 'scheduled' } }), admins],
    ['submit a result', merge(`matches/${waiting}`, submission(me)), `ana ${admins}`],
    ['submit a result as somebody else', match(waiting, submission('bruno')), admins],
    [
      'submit a result that an admin has confirmed',
      match(waiting, {
        ...submission(me),
        workflowMeta: { ...submission(me).workflowMeta, confirmedByUserId: 'olga' },
      }),
      admins,
    ],
    [
      'ask for another date that an admin has settled',
      match(waiting, { rescheduleMeta: { ...dateRequest(me), resolvedByUserId: 'olga' } }),
      admins,
    ],
    ['ask for another date when all is over', match(played, { rescheduleMeta: dateRequest(me) }), admins],
    [
      'change a match so that nobody hears of it',
      { write: (draft) => draft.merge(`matches/${waiting}`, { entryCode: '1', updatedAt: Timestamp.at(new Date(0)) }) },
      '',
    ],
    ['change an open result', match(waiting, { score: [] }), admins],
    ['change a final result', match(played, { score: [] }), admins],
    ['say who plays in it', match(waiting, { playerUserIds: ['eva'] }), ''],
    ['set a door code', match(waiting, { entryCode: '1' }), admins],
    ['carry a match into another division', match(waiting, { divisionId: 'liga-x-season-1-division-1' }), ''],
    ['make a match', match(`${division}-round-9-match-1`, { seasonId: season, divisionId: division }), admins],
    ['make a match in another league', match('liga-x-season-1-division-1-round-1-match-1', { seasonId: season }), ''],
    ['delete a match', remove(`matches/${played}`), admins],
  ]);

  it('are settled by players who agree, each for themselves', async () => {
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
    ['one who agrees three times', [], ['bruno', 'bruno', 'bruno']],
    ['one who speaks for all', [], ['carla', 'duarte', 'bruno']],
    ['one who agrees again', ['bruno', 'carla'], ['bruno', 'carla', 'bruno']],
    ['two and the one who entered it', ['ana', 'carla'], ['ana', 'carla', 'bruno']],
    ['two and one of them again', ['carla', 'carla'], ['carla', 'carla', 'bruno']],
    ['two and somebody who does not play', ['carla', 'eva'], ['carla', 'eva', 'bruno']],
  ])('are not settled by %s', async (_, earlier, approvedByUserIds) => {
    const entered = submission('ana');
    lay(`matches/${waiting}`, { ...entered, workflowMeta: { ...entered.workflowMeta, approvedByUserIds: earlier } });
    const workflowMeta = { ...byPlayers, approvedByUserIds };
    expect(
      await does('bruno', (draft) => store(draft, `matches/${waiting}`, { status: 'final', workflowMeta }, 'bruno')),
    ).toBe(false);
  });

  it('let a request for another date go only with whoever asked, and only while it is open', async () => {
    const let_ = (uid: string, status: string) => {
      lay(`matches/${waiting}`, { rescheduleMeta: { ...dateRequest(uid), status } });
      return whoMay(
        match(waiting, { rescheduleMeta: { status: 'rejected', resolvedByUserId: me, resolvedByName: myName } }),
      );
    };
    expect(await let_('ana', 'requested')).toBe(`ana ${admins}`);
    expect(await let_('carla', 'requested')).toBe(admins);
    expect(await let_('ana', 'scheduled')).toBe(admins);
  });

  it('end an open request for another date with the result, and change nothing else of it', async () => {
    const refusal = { status: 'rejected', resolvedByUserId: me, resolvedByName: myName };
    const enter = (more: Fields) => match(waiting, { ...submission(me), rescheduleMeta: { ...refusal, ...more } });
    lay(`matches/${waiting}`, { rescheduleMeta: dateRequest('carla') });
    expect(await whoMay(enter({}))).toBe(`ana ${admins}`);
    expect(await whoMay(enter({ status: 'scheduled' }))).toBe(admins);
    expect(await whoMay(enter({ requestedByUserId: 'bruno' }))).toBe(admins);
    lay(`matches/${waiting}`, { rescheduleMeta: { ...dateRequest('carla'), status: 'scheduled' } });
    expect(await whoMay(enter({}))).toBe(admins);
  });

  it('take no more from a player than others leave room for', async () => {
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
    expect(await whoMay(enter({ resultPublishedChannelIds: [long] }))).toBe(admins);
    expect(await whoMay(enter({ ...published, a: [channel], b: [channel] }))).toBe(admins);
    // An admin may have told any number of channels of the match.
    const upcomingPublishedChannelIds = Array.from(
      { length: 30 },
      (_, number) => `${channel}-with-a-long-name-${number}`,
    );
    lay(`matches/${waiting}`, { workflowMeta: { upcomingPublishedChannelIds } });
    expect(await whoMay(enter({}))).toBe(`ana ${admins}`);
    const asked = { replacedPlayerId: personOf('ana'), replacedPlayerUserId: 'ana', status: 'requested' };
    expect(await whoMay(substitutions(asked))).toBe(`ana ${admins}`);
    expect(await whoMay(substitutions({ ...asked, requestedAt: long }))).toBe(admins);
  });

  it('take a request for another date after one that was refused', async () => {
    const refusal = { status: 'rejected', resolvedByName: 'Olga Dias', resolvedByUserId: 'olga', resolvedAt: 'x' };
    lay(`matches/${waiting}`, { rescheduleMeta: refusal });
    expect(await whoMay(match(waiting, { rescheduleMeta: dateRequest(me) }))).toBe(`ana ${admins}`);
  });

  it('are agreed with by who plays, and not by whom they replace, nor after an admin has refused the result', async () => {
    const entered = { ...submission('ana'), substitutions: [answer] };
    lay(`matches/${waiting}`, entered);
    const agrees = (uid: Person) => judges.may(uid, match(waiting, { workflowMeta: { approvedByUserIds: [uid] } }));
    expect(await agrees('eva')).toBe(true);
    expect(await agrees('carla')).toBe(false);
    lay(`matches/${waiting}`, { status: 'conflict' });
    expect(await agrees('eva')).toBe(false);
  });

  it('stay closed to whoever takes the name of a player', async () => {
    lay(`divisionMembers/${season}-division-2-eva`, { divisionId: division, nickname: 'Ana Reis' });
    lay(`divisionMembers/${season}-division-2-eva`, { displayName: 'Ana Reis' });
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

  it('take a request for a substitute from who stays away, and the substitute from the partner', async () => {
    const own = {
      ...request,
      replacedPlayerId: personOf('ana'),
      replacedPlayerName: 'Ana Reis',
      replacedPlayerUserId: 'ana',
    };
    expect(await whoMay(substitutions(own))).toBe(`ana ${admins}`);
    // The partner may have no account, and an earlier request may have been taken back.
    const earlier = { ...own, id: 'earlier', status: 'cancelled' };
    lay(`matches/${waiting}`, { substitutions: [earlier] });
    const asked = { ...own, partnerPlayerUserId: 'local-player-x' };
    expect(await whoMay(substitutions(earlier, asked))).toBe(`ana ${admins}`);
    lay(`matches/${waiting}`, { substitutions: [earlier, asked] });
    expect(await whoMay(substitutions(asked, { ...own, id: 'again' }))).toBe(admins);
    lay(`matches/${waiting}`, { substitutions: [] });
    expect(await whoMay(substitutions(request))).toBe(admins);
    expect(await whoMay(substitutions({ ...own, replacedPlayerId: personOf('bruno') }))).toBe(admins);
    expect(await whoMay(substitutions({ ...own, status: 'assigned', substitutePlayerUserId: 'eva' }))).toBe(admins);
    // Nobody could be found for it any more.
    expect(await whoMay(substitutions({ ...own, status: 'assigned' }))).toBe(admins);
    expect(await whoMay(substitutions({ ...own, requestedByName: 'Olga Dias' }))).toBe(admins);
    expect(await whoMay(substitutions({ ...own, requestedByUserId: 'olga' }))).toBe(admins);
    expect(await whoMay(substitutions(own, request))).toBe(admins);
    // Whoever is named as a substitute takes no points from the match.
    expect(await whoMay(substitutions({ ...own, substitutePlayerName: 'Duarte Luz' }))).toBe(admins);
    // Nobody takes the id with which somebody else will ask.
    const idOf = (uid: Person) => `${waiting}__substitution__${personOf(uid).replaceAll('__', '-')}`;
    expect(await whoMay(substitutions({ ...own, id: idOf('ana') }))).toBe(`ana ${admins}`);
    expect(await whoMay(substitutions({ ...own, id: idOf('carla') }))).toBe(admins);

    const place = (uid: Person, ...wanted: Fields[]) =>
      does(uid, (draft) => store(draft, `matches/${waiting}`, { substitutions: wanted }, uid));
    // Who plays after all is not replaced, and nobody's request goes with another one.
    lay(`matches/${waiting}`, { substitutions: [{ ...request, status: 'cancelled' }] });
    expect(await whoMay(substitutions(answer))).toBe(admins);
    const stored = judges.documents().get(`matches/${waiting}`)!.fields;
    const other = { ...request, id: 'other', status: 'cancelled' };
    judges.leave(`matches/${waiting}`, { ...stored, substitutions: [request, other] });
    expect(await whoMay(substitutions(answer))).toBe(admins);
    lay(`matches/${waiting}`, { substitutions: [] });
    expect(await place('carla', request)).toBe(true);
    expect(await whoMay(substitutions(answer))).toBe(`ana ${admins}`);
    // Nobody says for somebody else that they play after all.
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
    lay('divisionMembers/x', {
      ...judges.documents().get(`${'divisionMembers'}/${season}-division-2-eva`)!.fields,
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
    // The substitute would come in vain.
    expect(await place('carla', { ...answer, status: 'cancelled' })).toBe(false);

    // One place brings in one friend: else a team could agree with itself.
    expect(await place('carla', answer, { ...request, id: 'again' })).toBe(false);
    expect(await does('carla', (draft) => store(draft, `matches/${waiting}`, submission('carla'), 'carla'))).toBe(
      false,
    );
    expect(await does('eva', (draft) => store(draft, `matches/${waiting}`, submission('eva'), 'eva'))).toBe(true);
    // Whoever has told a result does not bring in somebody to agree with it.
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

  it("let the partner find somebody else when the substitute can't play either", async () => {
    lay(`matches/${waiting}`, { substitutions: [answer] });
    const eva = { replacedPlayerId: personOf('eva'), replacedPlayerName: 'Eva Couto', replacedPlayerUserId: 'eva' };
    const next = { ...request, id: 's', ...eva };
    const gil = {
      substitutePlayerId: personOf('gil'),
      substitutePlayerName: 'Gil Nunes',
      substitutePlayerUserId: 'gil',
    };
    const named = { ...next, ...gil, status: 'assigned', substituteDivisionMemberId: `${season}-division-2-gil` };
    expect(await whoMay(substitutions(answer, next))).toBe(`eva ${admins}`);
    lay(`matches/${waiting}`, { substitutions: [answer, next] });
    expect(await whoMay(substitutions(answer, named))).toBe(`ana ${admins}`);
  });

  it('let go of a request by whoever asked, and of a substitute by whoever chose, until there is a result', async () => {
    const own = {
      ...request,
      replacedPlayerId: personOf('ana'),
      replacedPlayerName: 'Ana Reis',
      replacedPlayerUserId: 'ana',
    };
    const cancelled = { ...own, status: 'cancelled' };
    lay(`matches/${waiting}`, { substitutions: [own] });
    expect(await whoMay(substitutions(cancelled))).toBe(`ana ${admins}`);
    expect(await whoMay(substitutions({ ...cancelled, replacedPlayerName: 'Carla Pinto' }))).toBe(admins);
    expect(await whoMay(substitutions({ ...own, status: 'assigned' }))).toBe(admins);
    lay(`matches/${waiting}`, { substitutions: [cancelled] });
    expect(await whoMay(substitutions({ ...own, requestedAt: 'later' }))).toBe(`ana ${admins}`);
    lay(`matches/${waiting}`, { substitutions: [request] });
    expect(await whoMay(substitutions({ ...request, status: 'cancelled' }))).toBe(admins);

    lay(`matches/${waiting}`, { substitutions: [answer] });
    expect(await whoMay(substitutions(request))).toBe(`ana ${admins}`);
    expect(await whoMay(substitutions({ ...answer, status: 'cancelled' }))).toBe(admins);
    expect(await whoMay(substitutions({ ...answer, status: 'requested' }))).toBe(admins);
    expect(await whoMay(substitutions({ ...request, replacedPlayerUserId: 'bruno' }))).toBe(admins);
    // Rejected: the players enter it anew, with whoever has played.
    lay(`matches/${waiting}`, { status: 'conflict' });
    expect(await whoMay(substitutions(request))).toBe(`ana ${admins}`);
    for (const status of ['submitted', 'final']) {
      lay(`matches/${waiting}`, { status });
      expect(await whoMay(substitutions(request))).toBe(admins);
    }
    const left = { ...own, origin: 'season_withdrawal' };
    lay(`matches/${waiting}`, { status: 'scheduled', substitutions: [left] });
    expect(await whoMay(substitutions({ ...left, status: 'cancelled' }))).toBe(admins);
  });

  it('let go of a request for another date by whoever asked', async () => {
    const asked = { ...dateRequest('ana'), requestedByName: 'Ana Reis' };
    lay(`matches/${waiting}`, { rescheduleMeta: asked });
    const taken = { status: 'rejected', resolvedByUserId: me, resolvedByName: myName, resolvedAt: 'x' };
    const back = match(waiting, { rescheduleMeta: { ...asked, ...taken } });
    expect(await whoMay(back)).toBe(`ana ${admins}`);
  });

  it('keep their players, whatever somebody has made of the substitutes', async () => {
    lay(`matches/${waiting}`, { substitutions: [{ ...answer, substitutePlayerUserId: 'ana' }] });
    lay(`matches/${waiting}`, { substitutions: [] });
    expect(await whoMay(merge(`matches/${waiting}`, submission(me)))).toBe(`ana ${admins}`);
  });

  it('open to a substitute', async () => {
    lay(`matches/${waiting}`, { substitutions: [answer] });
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
  holds([
    ['list the own rows', find('chatChannelMemberships', { userId: 'ana', canRead: true }), 'ana'],
    [
      'list the own rows in a league',
      find('chatChannelMemberships', { userId: 'ana', canRead: true, 'leagueIds has': league }),
      'ana',
    ],
    ['give oneself a row', merge(`chatChannelMemberships/x__${me}`, { userId: me }), ''],
    ['read a division’s channel', get(`chats/${channel}`), `ana ${admins}`],
    ['look for a channel before making it', get('chats/novo'), signedIn],
    ['list channels by their ids', find('chats', { '__name__ in': [channel, `${club}__global`] }), `ana ${admins}`],
    ['list the channels of a league', find('chats', { leagueId: league }), admins],
    ['list the channels that leagues share', find('chats', { 'sharedLeagueIds has': league }), admins],
    ['list all channels', find('chats'), ''],
    ['make a channel', merge(custom, row), 'rita olga'],
    ['make a channel that cannot count', merge(custom, { ...row, counterEpoch: ' ' }), ''],
    ['make one that counts from elsewhere', merge(custom, { ...row, messageCount: 9_007_199_254_740_991 }), ''],
    ['make one that counts in words', merge(custom, { ...row, messageCount: 'x' }), ''],
    ['make one that counts in another way', merge(custom, { ...row, chatSchemaVersion: 3 }), ''],
    ['make a channel in another league’s place', merge('chats/liga-x__custom__x', row), ''],
    [
      'make a channel under an id that leagues of another club will share',
      merge('chats/shared-global__x', { ...row, type: 'global' }),
      '',
    ],
    [
      'share a channel with another league',
      merge(custom, { ...row, sharedLeagueIds: [league, 'liga-noturna'] }),
      'rita olga',
    ],
    ['share a channel with another club', merge(custom, { ...row, sharedLeagueIds: ['liga-x'] }), ''],
    ['name another club as its group', merge(custom, { ...row, sharedGroupId: 'club:clube-selvane' }), ''],
    ['share one that is there with another club', merge(`chats/${channel}`, { sharedLeagueIds: ['liga-x'] }), ''],
    [
      'make a channel in the place of another match',
      merge(`chats/${league}__match__${played}`, { ...row, type: 'match', matchId: waiting }),
      '',
    ],
    ['rename a channel', merge(`chats/${channel}`, { title: 'x' }), 'rita olga'],
    ['set a counter', merge(`chats/${channel}`, { messageCount: 3 }), ''],
    ['restart a counter', merge(`chats/${channel}`, { counterEpoch: 'x' }), ''],
    ['have a channel count in another way', merge(`chats/${channel}`, { chatSchemaVersion: 3 }), ''],
    ['turn a channel into one for others', merge(`chats/${channel}`, { type: 'global' }), ''],
    ['find out whether there is a channel', find('chats', { '__name__ in': [`${league}__gone`] }), signedIn],
    ['change what was said last', merge(`chats/${channel}`, { lastMessageText: 'x' }), ''],
    ['delete a channel', remove(`chats/${channel}`), 'olga'],
    [
      'read the messages of a channel',
      find('messages', { channelId: channel, countsTowardUnread: true }),
      `ana ${admins}`,
    ],
    [
      'read what happened in several channels',
      find('messages', { 'channelId in': [channel, `${club}__global`], notificationEvent: true }),
      `ana ${admins}`,
    ],
    ['read all messages', find('messages'), ''],
    [
      'tell of a removal',
      merge('chatModerationLogs/x', {
        ...{ leagueId: league, channelId: channel, deletedByUserId: me, deletedByName: myName },
      }),
      'rita olga',
    ],
    ['list reports', find('chatMessageReports', { leagueId: league }), admins],
    ['list what was deleted', find('chatModerationLogs', { leagueId: league }), admins],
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
  holds([
    ['speak in a division', send(), 'ana rita olga'],
    ['speak in the club', send({}, {}, general), 'ana eva rita olga'],
    ['speak as somebody else', send({ senderUserId: 'bruno' }), ''],
    ['sign with the name of somebody else', send({ senderName: 'Olga Dias' }), 'olga'],
    ['list somebody else as the sender', send({}, { lastMessageSenderName: 'Olga Dias' }), 'olga'],
    ['speak for longer than anybody reads', send({ text: 'x'.repeat(4001) }), ''],
    ['send along what others think of it', send({ reactionsByUser: { bruno: { userId: 'bruno', emoji: '👍' } } }), ''],
    [
      'send a file',
      send({ attachment: { name: 'a.png', type: 'image', url: fileAt(hostedProject) } }),
      'ana rita olga',
    ],
    [
      'send a file that tells somebody else who looks',
      send({ attachment: { name: 'a.png', type: 'image', url: 'https://x.test/a.png' } }),
      '',
    ],
    [
      'send a file from another project',
      send({ attachment: { name: 'a.png', type: 'image', url: fileAt('another') } }),
      '',
    ],
    [
      'send a file without words',
      send({ text: '', attachment: { name: 'a.png', type: 'image', url: fileAt(hostedProject) } }),
      'ana rita olga',
    ],
    [
      'list a file as another one',
      send({ text: '', attachment: { name: 'a.png', type: 'image' } }, { lastMessageText: 'b.png' }),
      '',
    ],
    ['call somebody in days to come', send({ firestoreCreatedAt: Timestamp.at(new Date('2099-01-01')) }), ''],
    ['call the own words an event', send({ notificationEvent: true }), ''],
    ['tell something in the place of another channel', send({ id: `${general}__final__x` }), ''],
    ['tell a step in its place', send({ ...toDivision, id: `${general}__begun` }), ''],
    ['list it on another day', send({}, { lastMessageAt: '2020-01-01T00:00:00.000Z' }), ''],
    ['list other words than those that are said', send({}, { lastMessageText: 'Adeus' }), ''],
    [
      'list other words than those that are said, at length',
      send({ text: 'x'.repeat(99) }, { lastMessageText: 'y'.repeat(90) }),
      '',
    ],
    ['count more than there is', send({}, { messageCount: 99 }), ''],
    ['skip a number', send({ sequence: 9 }), ''],
    ['speak in the past', send({ updatedAt: Timestamp.at(new Date(0)) }), ''],
    ['rename the channel with a message', send({}, { title: 'x' }), ''],
    ['mention everybody', send({ mentionAll: true }), 'rita olga'],
    ['speak as the system in the club', send(system, {}, general), 'rita olga'],
    ['speak as the system in a division', send(system), 'rita olga'],
    ['ask a division for a substitute', send(toDivision), 'ana rita olga'],
    [
      'ask it for somebody else',
      send({ ...toDivision, toldByName: 'Olga Dias' }, { lastMessageSenderName: 'Olga Dias' }),
      'olga',
    ],
    ['ask it in the club', send(toDivision, {}, general), 'rita olga'],
    ['ask it as older apps do', { write: withoutTeller(toDivision) }, 'ana rita olga'],
    ['ask it at length', send({ ...toDivision, text: 'x'.repeat(1501) }), 'rita olga'],
    ['ask it with a file', send({ ...toDivision, attachment: { name: 'a.png' } }), ''],
    ['announce a friendly match that is none', send({ friendlyMatchId: 'x' }), ''],
  ]);

  it('counts every message, each in its own channel', async () => {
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

  it('takes nothing for what the app says that it has not said, and nothing in a suspended club', async () => {
    const undeletable = withoutTeller({ kind: 'system', senderName: 'Ana Reis' });
    const write: Work = (draft) => {
      undeletable(draft, 'ana');
      draft.merge(`chats/${channel}`, { lastMessageSenderName: 'Ana Reis' });
    };
    expect(await judges.may('ana', { write })).toBe(false);
    lay(`clubAccounts/${club}`, { status: 'suspended' });
    expect(await whoMay(send())).toBe('');
  });

  it('takes every name that the sender bears or has borne, and no other', async () => {
    const signed = (senderName: string) => judges.may('ana', send({ senderName }));
    lay('users/ana', { name: 'Ana Sol' });
    lay(`clubPlayers/${card}`, { displayName: 'Ana Maria Reis' });
    // The server has yet to hear of the next one.
    judges.leave('users/ana', { ...judges.documents().get('users/ana')!.fields, name: 'Ana Mar' });
    for (const name of ['Ana Reis', 'Ana Sol', 'Ana Maria Reis', 'Ana Mar']) expect(await signed(name)).toBe(true);
    expect(await signed('Olga Dias')).toBe(false);
  });

  it('takes messages of phones that are ahead of their time, and dates them anew', async () => {
    const ahead = new Date(Date.now() + 2 * 86_400_000);
    expect(await whoMay(send({ createdAt: ahead.toISOString() }))).toBe('ana rita olga');
    for (const createdAt of [ahead.toISOString(), Timestamp.at(ahead), ahead.getTime()]) {
      const write: Work = (draft) => sending({ createdAt, sentAt: createdAt })(draft, 'ana');
      for (const [path, name] of [
        ['messages/m', 'createdAt'],
        ['messages/m', 'sentAt'],
        [`chats/${channel}`, 'lastMessageAt'],
      ] as const) {
        expect(Date.parse(String(judges.becomes(write, path)?.[name]))).toBeLessThanOrEqual(Date.now());
      }
    }
  });

  it('says for whom the app speaks, where an older one does not', () => {
    const told = withoutTeller(toDivision);
    const write: Work = (draft) => told(draft, 'ana');
    expect(judges.becomes(write, 'messages/m')).toMatchObject({ toldByName: 'Ana Reis' });
    expect(judges.becomes(write, `chats/${channel}`)).toMatchObject({ lastMessageSenderName: 'Ana Reis' });
    const ofServer: Work = (draft) => withoutTeller({ ...toDivision, friendlyMatchId: 'x' })(draft, 'ana');
    expect(judges.becomes(ofServer, 'messages/m')).not.toHaveProperty('toldByName');
  });

  it.each([
    '👍'.repeat(95),
    `a${'👍'.repeat(95)}`,
    'Campo\u00a01\ufeff\u2028\n às\t 10 ',
    'uma linha\n'.repeat(40),
    `${'x'.repeat(178)} yz`,
    // As copied out of a table of Word.
    'Campo 1\u0007',
  ])('lists a message by the line that the app makes of it: %j', async (text) => {
    const lastMessageText = getChatMessagePreview({ text });
    expect(await judges.may('ana', send({ text }, { lastMessageText }))).toBe(true);
  });

  it('is closed to whoever has flooded it, for a while', async () => {
    const rest = (milliseconds: number) =>
      judges.leave('rights/ana', {
        ...judges.documents().get('rights/ana')!.fields,
        quietUntil: Timestamp.at(new Date(Date.now() + milliseconds)),
      });
    rest(60_000);
    expect(await whoMay(send())).toBe('rita olga');
    rest(-1000);
    expect(await whoMay(send())).toBe('ana rita olga');
  });

  it('lets people react for themselves, report, and take back their own words', async () => {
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
    // Whoever comes back would not hear of it.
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
    // Nobody keeps somebody else from reporting it.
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
    lay('messages/m', { kind: 'system' });
    expect(await whoMay({ write: removing })).toBe('');
    lay('messages/m', { kind: 'user' });
    const listing: Work = (draft, uid) => {
      removing(draft, uid);
      draft.update(`chats/${channel}`, { lastMessageText: 'Idiotas' });
    };
    expect(await whoMay({ write: listing })).toBe('');
    expect(await whoMay(merge(`chats/${channel}`, { lastMessageText: 'Olá\n a todos ' }))).toBe('');
    expect(await does('ana', removing)).toBe(true);
    expect(await whoMay(change(reaction('ana')))).toBe('');
    // The last line stays as it was left.
    expect(await whoMay(merge(`chats/${channel}`, { lastMessageSenderName: 'Olga Dias' }))).toBe('');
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

  it('is closed to whom the own row there says so', async () => {
    const path = `chatChannelMemberships/${channel}__ana`;
    judges.leave(path, { ...judges.documents().get(path)!.fields, canRead: false });
    expect(await whoMay(get(`chats/${channel}`))).toBe(admins);
  });

  it('answers for nine channels at once, and its admins and support for as many as they like', async () => {
    const channels = Array.from({ length: 30 }, (_, number) => `${league}__custom__${number}`);
    for (const id of channels) lay(`chatChannelMemberships/${id}__ana`, { userId: 'ana', canRead: true });
    const news = (count: number) => find('messages', { 'channelId in': channels.slice(0, count), mentionAll: true });
    expect(await whoMay(news(9))).toBe(`ana ${admins}`);
    expect(await whoMay(news(20))).toBe(admins);
    expect(await whoMay(news(30))).toBe(admins);
    // The app leaves as much room again.
    for (const group of idGroups(channels)) {
      const asked = { find: 'messages', where: { 'channelId in': group, mentionAll: true } };
      expect(judges.readsFor('ana', asked)).toBeLessThanOrEqual(mostReads / 2);
    }
  });

  it('opens the channel of a match to its people, from its own league', async () => {
    expect(await whoMay({ write: opening() })).toBe('ana rita olga');
    expect(await whoMay({ write: opening({ accessMode: 'league' }) })).toBe('rita olga');
    // It is made once: nobody else could mend its counter.
    const broken: Fields[] = [
      { counterEpoch: '' },
      { messageCount: -1 },
      { messageCount: 'x' },
      { chatSchemaVersion: 1 },
    ];
    for (const counter of broken) {
      expect(await whoMay({ write: opening(counter) })).toBe('');
    }
    // It begins for all who play, and says nothing yet.
    expect(await whoMay({ write: opening({ writeMode: 'admins' }) })).toBe('rita olga');
    expect(await whoMay({ write: opening({ status: 'archived' }) })).toBe('rita olga');
    expect(await whoMay({ write: opening({ lastMessageText: 'Adeus' }) })).toBe('rita olga');
    const accounts = ['ana', 'bruno', 'carla', 'duarte'];
    // Whoever is called in hears of every step.
    const crowd = [...accounts, ...Array.from({ length: 60 }, (_, number) => `u${number}`)];
    expect(await whoMay({ write: opening({ participantUserIds: crowd }) })).toBe('rita olga');
    lay('leagues/liga-selvane', { clubId: 'clube-selvane' });
    expect(await whoMay({ write: opening({ leagueId: 'liga-selvane' }) })).toBe('');
    // The server would let in whoever runs that club.
    expect(await whoMay({ write: opening({ sharedGroupId: `club:${club}` }) })).toBe('ana rita olga');
    expect(await whoMay({ write: opening({ sharedGroupId: 'club:clube-selvane' }) })).toBe('');
    expect(await whoMay({ write: opening({ sharedGroupId: 'club:clube-selvane\n' }) })).toBe('');
    const elsewhere = `liga-selvane__match__${waiting}`;
    expect(await whoMay(merge(`chats/${elsewhere}`, { ...matchChannel, leagueId: 'liga-selvane' }))).toBe('');
  });

  it('lets players speak in the channel of their match before its rows are there', async () => {
    expect(await whoMay(find('messages', { channelId }))).toBe(`ana ${admins}`);
    await does('ana', opening());
    for (const uid of ['ana', 'rita', 'olga']) judges.drop(`chatChannelMemberships/${channelId}__${uid}`);
    expect(await whoMay(find('messages', { channelId }))).toBe(`ana ${admins}`);
    expect(await whoMay(send({}, {}, channelId))).toBe('ana rita olga');
    // The channel of a match whose player has left is made and opened to the next one at once.
    expect(await whoMay(merge(`chats/${channelId}`, { participantUserIds: ['eva'] }))).toBe('ana rita olga');
    const crowd = Array.from({ length: 60 }, (_, number) => `u${number}`);
    expect(await whoMay(merge(`chats/${channelId}`, { participantUserIds: crowd }))).toBe('');
  });

  it('hears the steps of its match as they were, from those who took them, in any words', async () => {
    await does('ana', opening());
    const told = (happened: string, details: Fields = {}, more: Fields = {}) =>
      send({ ...system, senderName: 'Sistema', step: { happened, ...details }, ...more }, {}, channelId);
    const everybody = 'ana rita olga';
    lay(`matches/${waiting}`, {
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
    // Words without a step would keep the agreement from being told as well.
    expect(await whoMay(send({ ...system, id: `${channelId}__schedule-approved__x__bruno` }, {}, channelId))).toBe('');
    const allAgree = { id: `${channelId}__schedule-approved-by-all__x` };
    expect(await whoMay(told('schedule_approved', {}, allAgree))).toBe('');
    expect(await whoMay(told('schedule_approved_by_all', {}, allAgree))).toBe(everybody);
    // Whoever took the id of a later step would keep it from being told.
    const later = { id: `${channelId}__approved-by-all__x` };
    expect(await whoMay(told('result_approved_by_all', {}, later))).toBe('');
    expect(await whoMay(told('result_submitted', { playerUserId: 'ana' }, later))).toBe('');
    expect(await whoMay(send({ ...system, ...later }, {}, channelId))).toBe('');
    expect(await whoMay(told('result_approved_by_all'))).toBe('');
    expect(await whoMay(told('result_rejected'))).toBe('');
    expect(await whoMay(told('schedule_set'))).toBe('');
    expect(await whoMay(told('substitute_requested', { playerUserId: 'ana' }))).toBe(everybody);
    expect(await whoMay(told('substitute_requested', { playerUserId: 'bruno' }))).toBe('rita olga');
    lay(`matches/${waiting}`, {
      status: 'conflict',
      workflowMeta: { approvedByUserIds: ['bruno', 'carla', 'duarte'] },
      rescheduleMeta: { status: 'rejected' },
    });
    expect(await whoMay(told('result_approved_by_all'))).toBe(everybody);
    expect(await whoMay(told('result_approved_by_all', {}, later))).toBe(everybody);
    expect(await whoMay(told('result_rejected'))).toBe(everybody);
    expect(await whoMay(told('schedule_rejected'))).toBe(everybody);
    expect(await whoMay(send({ step: { happened: 'result_approved' } }, {}, channelId))).toBe('');
  });

  it('is closed by the last message of its match, in one moment, and no earlier', async () => {
    await does('ana', opening());
    const closing = { status: 'archived', archivedByUserId: 'bruno' };
    expect(await does('bruno', sending({}, closing, channelId))).toBe(false);
    lay(`matches/${waiting}`, { status: 'final' });
    expect(await does('bruno', sending({}, { status: 'archived', title: 'y' }, channelId))).toBe(false);
    expect(await does('bruno', sending({}, closing, channelId))).toBe(true);
  });

  it('lets the players of a match look after its channel, and put nobody out, until it is archived', async () => {
    await does('ana', opening({ participantUserIds: ['ana', 'carla', 'bruno'] }));
    const change = (uid: Person, fields: Fields) =>
      does(uid, (draft) => store(draft, `chats/${channelId}`, fields, uid));
    // What it lists is for reading: whoever plays stays in it.
    expect(await change('bruno', { participantUserIds: ['bruno'], participantNames: ['Bruno Sá'] })).toBe(true);
    expect(await judges.may('carla', get(`chats/${channelId}`))).toBe(true);
    expect(await judges.may('eva', get(`chats/${channelId}`))).toBe(false);
    expect(await change('bruno', { allowedUserIds: ['eva'] })).toBe(true);
    expect(await change('eva', { writeMode: 'admins' })).toBe(false);
    const archived = { status: 'archived', archivedByUserId: 'automatic-player-approvals' };
    expect(await change('eva', archived)).toBe(false);
    lay(`matches/${waiting}`, { status: 'final' });
    const crowd = Array.from({ length: 60 }, (_, number) => `u${number}`);
    expect(await change('eva', { participantUserIds: crowd })).toBe(false);
    expect(await change('eva', archived)).toBe(true);
    expect(await change('ana', { status: 'active' })).toBe(false);
    lay(`clubAccounts/${club}/settings/adminDashboard`, {
      actions: { editChatChannels: false, archiveChatChannels: false },
    });
    expect(await change('rita', { participantNames: ['Eva Couto'] })).toBe(true);
    expect(await change('rita', { status: 'active' })).toBe(false);
    lay(`clubAccounts/${club}/settings/adminDashboard`, { actions: { archiveChatChannels: true } });
    expect(await change('rita', { status: 'active' })).toBe(true);
  });
});

describe('friendly matches, lessons and broadcasts', () => {
  const lesson = { clubId: club, userId: 'ana' };
  holds([
    ['list friendly matches', find('friendlyMatches', { leagueId: league }), members],
    ['make a friendly match past the server', merge('friendlyMatches/f', { leagueId: league }), ''],
    ['list coaches', find('trainingCoaches', { clubId: club }), members],
    ['list classes', find('trainingGroups', { clubId: club }), members],
    ['make a class past the server', merge('trainingGroups/g', lesson), ''],
    ['list the own classes', find('trainingEnrollments', { userId: 'ana' }), 'ana'],
    [
      'list the own requests',
      find(`clubAccounts/${club}/trainingJoinRequests`, { clubId: club, userId: 'ana' }),
      `ana ${admins}`,
    ],
    ['list all requests', find(`clubAccounts/${club}/trainingJoinRequests`, { clubId: club }), admins],
    ['read the video channel', get(`clubYouTubeChannels/${club}`), members],
    ['list what is published', find('clubYouTubeVideos', { clubId: club, visibility: 'published' }), members],
    ['list drafts, too', find('clubYouTubeVideos', { clubId: club }), admins],
    ['read support sessions', get('platformSupportSessions/s'), ''],
  ]);
});

it('judges a page of messages, whatever it holds, in less than 5 ms', () => {
  const time = judges.timeOf({ find: 'messages', where: { channelId: channel, countsTowardUnread: true } });
  console.log(`A page of messages is judged in ${time.toFixed(3)} ms.`);
  expect(time).toBeLessThan(5);
});
