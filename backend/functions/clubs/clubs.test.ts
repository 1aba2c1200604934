import { describe, expect, it } from 'vitest';

import { Draft } from '../../documents/documents';
import { rebuildRows } from '../../records/rebuild-rows.fixture';
import { openWorld } from '../calls.fixture';

const marlume = 'clube-marlume';
const card = (fields: object) => ({ clubId: marlume, displayName: 'Nuno', accountStatus: 'local', ...fields });
const nunosCard = card({ email: 'nuno@clube.test', normalizedEmail: 'nuno@clube.test' });
const invite = (fields: object = {}) => ({
  clubId: marlume,
  playerId: 'card',
  normalizedEmail: 'nuno@clube.test',
  status: 'pending',
  expiresAt: '2999-01-01T00:00:00.000Z',
  shortCode: 'TVO-ABCDE',
  token: 'secret',
  ...fields,
});

describe('a request to join a club', () => {
  const request = `clubJoinRequests/${marlume}__nuno`;

  it('is renewed when it is sent again, and shows its status', () => {
    const { world, call, fields, refuses } = openWorld();
    const listed = () => call('nuno', 'listJoinableClubs').clubs.find(({ id }: { id: string }) => id === marlume);
    expect(listed()).toMatchObject({ action: 'request_join', invitation: null, canRequest: true });
    call('nuno', 'requestClubJoin', { clubId: marlume });
    call('nuno', 'requestClubJoin', { clubId: marlume });
    expect(fields(request)).toMatchObject({ status: 'pending', requestCount: 2, displayName: 'Nuno Lima' });
    expect(world.mails.map(({ to }) => to)).toEqual(['olga@clube.test']);
    expect(listed()).toMatchObject({ action: 'request_pending', request: { status: 'pending' } });

    call('olga', 'updateClubJoinSettings', { clubId: marlume, enabled: false });
    expect(listed()).toBeUndefined();
    refuses('failed-precondition', ['nuno'], 'requestClubJoin', { clubId: marlume });
    refuses('failed-precondition', ['ana'], 'requestClubJoin', { clubId: marlume });
    expect(call('ana', 'listJoinableClubs').clubs.map(({ id }: { id: string }) => id)).toEqual(['clube-selvane']);
  });

  it('can only be accepted by an admin, and with the matching card', () => {
    const { world, call, fields, put, refuses } = openWorld();
    call('nuno', 'requestClubJoin', { clubId: marlume });
    const requestId = `${marlume}__nuno`;
    const accept = { requestId, decision: 'accepted' };
    for (const name of ['previewClubJoinRequest', 'resolveClubJoinRequest']) {
      refuses('permission-denied', ['nuno', 'ana', 'sofia'], name, accept);
    }
    refuses('permission-denied', ['ana', 'sofia'], 'listClubJoinRequests', { clubId: marlume });
    expect(call('olga', 'listClubJoinRequests', { clubId: marlume }).requests).toMatchObject([{ id: requestId }]);

    expect(call('olga', 'previewClubJoinRequest', { requestId })).toEqual({ candidates: [], canCreate: true });
    put('clubPlayers/card', nunosCard);
    put('divisionMembers/member', { divisionId: 'liga-de-verao-season-1-division-1', clubPlayerId: 'card' });
    expect(call('olga', 'previewClubJoinRequest', { requestId })).toMatchObject({
      requiredPlayerId: 'card',
      canCreate: false,
    });
    refuses('failed-precondition', ['olga'], 'resolveClubJoinRequest', { ...accept, resolutionMode: 'create' });
    const other = { ...accept, resolutionMode: 'associate', playerId: `${marlume}__player__ana` };
    refuses('failed-precondition', ['olga'], 'resolveClubJoinRequest', other);

    call('olga', 'resolveClubJoinRequest', { ...other, playerId: 'card' });
    expect(fields('clubPlayers/card')).toMatchObject({ userId: 'nuno', accountStatus: 'active' });
    expect(fields('divisionMembers/member')).toMatchObject({ userId: 'nuno' });
    expect(fields(`userClubAccess/nuno/clubs/${marlume}`)).toMatchObject({ role: 'member' });
    expect(fields(`clubPeople/${marlume}`)).toMatchObject({ nuno: { cardIds: ['card'] } });
    expect(fields('clubPlayerLeagueMemberships/card__liga-de-verao')).toMatchObject({ userId: 'nuno' });
    expect(fields(request)).toMatchObject({ status: 'accepted' });
    expect(world.mails.at(-1)).toMatchObject({ to: 'nuno@clube.test', kind: 'clubJoinAccepted' });
    const mails = world.mails.length;
    call('olga', 'resolveClubJoinRequest', { ...other, playerId: 'card' });
    expect(world.mails).toHaveLength(mails);
    refuses('failed-precondition', ['olga'], 'resolveClubJoinRequest', { requestId, decision: 'rejected' });
    expect(call('olga', 'previewClubJoinRequest', { requestId })).toMatchObject({ blockedBy: 'requestAnswered' });
  });

  it('lets the admin choose between two cards with the same address', () => {
    const { call, put, fields, refuses } = openWorld();
    call('nuno', 'requestClubJoin', { clubId: marlume });
    for (const id of ['pai', 'filho']) put(`clubPlayers/${id}`, { ...nunosCard, displayName: id });
    const requestId = `${marlume}__nuno`;
    const { candidates } = call('olga', 'previewClubJoinRequest', { requestId });
    expect(candidates).toMatchObject([{ id: 'filho' }, { id: 'pai' }]);
    const accept = { requestId, decision: 'accepted', resolutionMode: 'associate' };
    call('olga', 'resolveClubJoinRequest', { ...accept, playerId: 'pai' });
    expect(fields('clubPlayers/pai')).toMatchObject({ userId: 'nuno' });
    // Another admin has chosen at the same time.
    refuses('failed-precondition', ['rita'], 'resolveClubJoinRequest', { ...accept, playerId: 'filho' });
    refuses('failed-precondition', ['rita'], 'resolveClubJoinRequest', { ...accept, resolutionMode: 'create' });
    expect(fields('clubPlayers/filho')).not.toHaveProperty('userId');
    // A disabled card doesn't affect the account of another card with the same address.
    put('clubPlayers/filho', { accountStatus: 'disabled' });
    expect(fields('rights/nuno')).toMatchObject({ clubIds: [marlume], disabledClubIds: [] });
  });

  it('doesn’t match a parent with the card of a child that has the same address', () => {
    const { call, put } = openWorld();
    call('nuno', 'requestClubJoin', { clubId: marlume });
    put('clubPlayers/child', { ...nunosCard, displayName: 'Eva Lima' });
    put('clubPlayers/own', card({ displayName: 'Nuno Lima' }));
    const preview = () => call('olga', 'previewClubJoinRequest', { requestId: `${marlume}__nuno` });
    const either = { candidates: [{ id: 'child' }, { id: 'own', matchLabel: 'Mesmo nome' }], canCreate: true };
    expect(preview()).toMatchObject(either);
    expect(preview()).not.toHaveProperty('requiredPlayerId');
    put('clubPlayers/child', { userId: 'sofia' });
    expect(preview()).toMatchObject({ candidates: [{ id: 'own' }], canCreate: true });
  });

  it('is blocked when the card belongs to another account', () => {
    const { call, put, refuses } = openWorld();
    call('nuno', 'requestClubJoin', { clubId: marlume });
    put('clubPlayers/card', { ...nunosCard, userId: 'sofia', accountStatus: 'active' });
    const requestId = `${marlume}__nuno`;
    expect(call('olga', 'previewClubJoinRequest', { requestId }).blockedReason).toContain('outra conta');
    const accept = { requestId, decision: 'accepted', resolutionMode: 'create' };
    refuses('failed-precondition', ['olga'], 'resolveClubJoinRequest', accept);
  });
});

describe('a card that is linked to the wrong account', () => {
  const [card, place] = ['clubPlayers/card', 'divisionMembers/liga-de-verao-season-1-division-1-card'];
  const match = 'matches/liga-de-verao-season-1-division-1-round-2-match-1';
  const part = { playerId: 'card', userId: 'nuno' };
  const league = 'leagueMembers/liga-de-verao__nuno';

  /** Nuno is accepted with the card of Xavier, whose invite is still pending. */
  function mistake() {
    const world = openWorld();
    const { call, fields, put } = world;
    put(card, { clubId: marlume, displayName: 'Xavier Sol', email: 'xavier@sol.test', accountStatus: 'invited' });
    const divisionId = 'liga-de-verao-season-1-division-1';
    put(place, { divisionId, displayName: 'Xavier Sol', clubPlayerId: 'card', userId: 'email-xavier' });
    put('clubInvites/invite', { clubId: marlume, playerId: 'card', email: 'xavier@sol.test', status: 'pending' });
    put(match, { teamA: { ...fields(match).teamA, player1Id: 'card', player1Name: 'Xavier Sol' } });
    call('nuno', 'requestClubJoin', { clubId: marlume });
    const accept = { requestId: `${marlume}__nuno`, decision: 'accepted', resolutionMode: 'associate' };
    const acceptAs = (playerId: string) => call('olga', 'resolveClubJoinRequest', { ...accept, playerId });
    acceptAs('card');
    expect(fields(match).playerUserIds).toContain('nuno');
    expect(fields(league)).toMatchObject({ status: 'active' });
    return { ...world, acceptAs };
  }

  it('is restored when an admin unlinks it, and both players can then get their own card', () => {
    const { call, fields, put, refuses, world, acceptAs } = mistake();
    refuses('permission-denied', ['nuno', 'ana', 'sofia'], 'separateClubPlayerAccount', part);
    call('olga', 'separateClubPlayerAccount', part);
    expect(fields(card)).toMatchObject({ email: 'xavier@sol.test', accountStatus: 'invited' });
    expect(fields(card)).not.toHaveProperty('userId');
    expect(fields(place)).toMatchObject({ displayName: 'Xavier Sol' });
    expect(fields(match).playerUserIds).not.toContain('nuno');
    expect(fields(league)).toBeUndefined();
    expect(fields('rights/nuno')).toMatchObject({ clubIds: [], leagueIds: [] });

    put('clubPlayers/own', { clubId: marlume, displayName: 'Nuno Paz', accountStatus: 'local' });
    expect(call('olga', 'listClubJoinRequests', { clubId: marlume }).requests).toMatchObject([{ status: 'pending' }]);
    acceptAs('own');
    expect(fields('clubPlayers/own')).toMatchObject({ userId: 'nuno' });

    // Xavier can still accept his invite.
    world.accounts.get('sofia')!.email = 'xavier@sol.test';
    call('sofia', 'acceptDirectClubInvite', { inviteId: 'invite' });
    expect(fields(card)).toMatchObject({ userId: 'sofia' });
    expect(fields(match).playerUserIds).toContain('sofia');

    // A late retry changes nothing.
    call('olga', 'separateClubPlayerAccount', part);
    expect(fields(card)).toMatchObject({ userId: 'sofia' });
    put(card, { accountStatus: 'disabled' });
    refuses('failed-precondition', ['olga'], 'separateClubPlayerAccount', { ...part, userId: 'sofia' });
  });

  it('leaves the account in the leagues of its own card', () => {
    const { call, fields, put } = openWorld();
    const child = { displayName: 'Tó Reis', activeLeagueIds: ['liga-de-verao'], accountStatus: 'invited' };
    put(card, { clubId: marlume, ...child });
    put('clubInvites/invite', { ...invite(), normalizedEmail: 'ana@clube.test' });
    const { leagueIds } = fields('rights/ana');
    call('ana', 'acceptDirectClubInvite', { inviteId: 'invite' });
    call('olga', 'separateClubPlayerAccount', { ...part, userId: 'ana' });
    expect(fields('rights/ana')).toMatchObject({ leagueIds });
    expect(call('olga', 'listClubJoinRequests', { clubId: marlume }).requests).toEqual([]);
  });

  it('is not claimed again by the account’s address', () => {
    const { call, fields, put } = openWorld();
    put(card, { ...nunosCard, displayName: 'Xavier Sol' });
    call('nuno', 'claimExistingClubProfiles');
    expect(fields(card)).toMatchObject({ userId: 'nuno' });
    call('olga', 'separateClubPlayerAccount', part);
    call('nuno', 'claimExistingClubProfiles');
    expect(fields(card)).toMatchObject({ accountStatus: 'local' });
    expect(fields(card)).not.toHaveProperty('userId');
    expect(fields(card)).not.toHaveProperty('email');
  });
});

describe('after an account has changed its email address, its cards', () => {
  const former = { email: 'nuno@clube.test', normalizedEmail: 'nuno@clube.test' };
  const changed = { email: 'novo@clube.test', normalizedEmail: 'novo@clube.test' };

  function join() {
    const world = openWorld();
    world.put('clubPlayers/card', nunosCard);
    world.put('clubInvites/invite', invite());
    world.call('nuno', 'acceptDirectClubInvite', { inviteId: 'invite' });
    return world;
  }

  it('have the new one, except where an admin has entered another', () => {
    const { world, fields, put } = join();
    const ofNuno = { userId: 'nuno', accountStatus: 'active' };
    put('clubPlayers/child', card({ ...former, ...ofNuno, displayName: 'Leo' }));
    put('clubPlayers/other', card({ ...ofNuno, displayName: 'Rui', normalizedEmail: 'rui@clube.test' }));
    // An address that isn't verified may be that of someone else.
    Object.assign(world.accounts.get('nuno')!, { email: changed.email, emailVerified: false });
    put('users/nuno', { email: changed.email });
    expect(fields('clubPlayers/card')).toMatchObject(former);
    world.accounts.get('nuno')!.emailVerified = true;
    put('users/nuno', { email: former.email });
    put('users/nuno', { email: changed.email });
    for (const id of ['card', 'child']) expect(fields(`clubPlayers/${id}`)).toMatchObject(changed);
    expect(fields('clubPlayers/other')).toMatchObject({ normalizedEmail: 'rui@clube.test' });
  });

  it('get the new one from the rebuild if they have missed the change, and no invite to the former one reopens', async () => {
    const { world, call, fields } = join();
    world.accounts.get('nuno')!.email = changed.email;
    await rebuildRows(world);
    expect(fields('clubPlayers/card')).toMatchObject(changed);
    call('olga', 'separateClubPlayerAccount', { playerId: 'card', userId: 'nuno' });
    expect(fields('clubPlayers/card')).toMatchObject({ accountStatus: 'local' });
    expect(fields('clubPlayers/card')).not.toHaveProperty('email');
    expect(fields('clubInvites/invite')).toMatchObject({ status: 'revoked' });
  });
});

describe('cards that are older than the account', () => {
  it('are linked by a verified address', () => {
    const { world, call, fields, put } = openWorld();
    put('clubPlayers/card', nunosCard);
    const nuno = world.accounts.get('nuno')!;
    nuno.emailVerified = false;
    call('nuno', 'claimExistingClubProfiles');
    expect(fields('clubPlayers/card')['userId']).toBeUndefined();
    nuno.emailVerified = true;
    expect(call('nuno', 'claimExistingClubProfiles')).toEqual({ conflicts: [] });
    expect(fields('clubPlayers/card')).toMatchObject({ userId: 'nuno', accountStatus: 'active' });
  });

  it('are not linked if there are two, or if an invite is pending', () => {
    const { call, fields, put } = openWorld();
    put('clubPlayers/card', nunosCard);
    put('clubInvites/invite', invite());
    expect(call('nuno', 'claimExistingClubProfiles')).toEqual({ conflicts: [] });
    put('clubInvites/invite', invite({ status: 'revoked' }));
    put('clubPlayers/twin', nunosCard);
    expect(call('nuno', 'claimExistingClubProfiles').conflicts).toHaveLength(2);
    expect(fields('clubPlayers/card')['userId']).toBeUndefined();
  });
});

describe('club invites', () => {
  it('are listed for the invited person, whatever the letter case, and also if an earlier release has stored them', async () => {
    const { world, call, put } = openWorld();
    const draft = new Draft(world.documents);
    const { normalizedEmail: _, ...older } = invite({ email: ' Nuno@Clube.test' });
    draft.set('clubInvites/older', older);
    world.documents.apply(draft);
    await rebuildRows(world);
    world.accounts.get('nuno')!.email = 'Nuno@clube.test';
    const listed = () => call('nuno', 'listJoinableClubs').clubs;
    const invited = { id: marlume, action: 'accept_invite', invitation: { id: 'older' } };
    expect(listed()).toMatchObject([invited, { id: 'clube-selvane', action: 'request_join' }]);
    call('olga', 'updateClubJoinSettings', { clubId: marlume, enabled: false });
    expect(listed()).toContainEqual(expect.objectContaining({ ...invited, canRequest: false }));
    put('clubInvites/older', { status: 'revoked' });
    expect(listed()).toMatchObject([{ id: 'clube-selvane' }]);
  });

  it('are mailed by admins of the club, once per request', () => {
    const { world, call, fields, put, refuses } = openWorld();
    put('clubInvites/invite', invite({ invitationLink: 'https://elsewhere.test/invite' }));
    refuses('permission-denied', ['ana', 'sofia'], 'sendClubInviteEmail', { inviteId: 'invite' });
    const { queuedAt } = call('olga', 'sendClubInviteEmail', { inviteId: 'invite', requestId: 'r1' });
    expect(call('olga', 'sendClubInviteEmail', { inviteId: 'invite', requestId: 'r1' })).toEqual({ queuedAt });
    expect(fields('clubInvites/invite')).toMatchObject({
      emailDeliveryStatus: 'sent',
      emailLastQueuedAt: queuedAt,
      emailSendCount: 1,
    });
    expect(world.mails).toMatchObject([
      {
        to: 'nuno@clube.test',
        link: 'http://localhost:4200/invite/TVO-ABCDE?invite=secret&clubInviteId=invite&code=TVO-ABCDE',
      },
    ]);
  });

  it('can be read with the token from their link, but not with the id alone', () => {
    const { call, put } = openWorld();
    put('clubInvites/invite', invite({ shortCode: 'TVO-ABCDE' }));
    const read = (token: string) => call('', 'readClubInvite', { inviteId: 'invite', token });
    expect(read('secret')).toMatchObject({ normalizedEmail: 'nuno@clube.test', clubId: marlume });
    expect(read('secret')).not.toHaveProperty('shortCode');
    expect(read('another')).toBeNull();
  });

  it('say that their club is suspended, also if they are of the older kind with only a token', () => {
    const { call, put } = openWorld();
    put('playerInvites/older', { leagueId: 'liga-de-verao', email: 'nuno@clube.test', status: 'pending' });
    put('clubInvites/invite', invite());
    const read = () => [{ token: 'older' }, { token: 'secret', inviteId: 'invite' }].map(statusOf);
    const statusOf = (link: object) => call('', 'readClubInvite', { ...link }).status;
    expect(read()).toEqual(['pending', 'pending']);
    put(`clubAccounts/${marlume}`, { status: 'suspended' });
    expect(read()).toEqual(['suspended', 'suspended']);
    // The token of a new invite isn't its id.
    expect(call('', 'readClubInvite', { token: 'invite' })).toBeNull();
  });

  it('are found by their code, without revealing the address and with a limited number of tries', () => {
    const { call, put, refuses } = openWorld();
    put('clubInvites/i', {
      clubId: 'clube-marlume',
      playerId: 'clube-marlume__player__ana',
      email: 'ana@clube.test',
      shortCode: 'TVO-AB12C',
    });
    put('clubInviteCodes/TVO-AB12C', { clubInviteId: 'i', clubId: 'clube-marlume' });
    expect(call('', 'lookUpClubInviteCode', { code: ' tvo ab12c' })).toEqual({
      status: 'pending',
      clubName: 'Clube Marlume',
      leagueName: 'Liga de Verão',
      firstName: 'Ana',
    });
    const isFor = (email: string) => call('', 'lookUpClubInviteCode', { code: 'TVO-AB12C', email }).isForAddress;
    expect([isFor(' Ana@clube.test'), isFor('eva@clube.test')]).toEqual([true, false]);
    for (let tries = 2; tries < 60; tries += 1) isFor('eva@clube.test');
    refuses('resource-exhausted', [''], 'lookUpClubInviteCode', { code: 'TVO-AB12C', email: 'ana@clube.test' });
    for (let tries = 1; tries < 60; tries += 1) {
      expect(call('', 'lookUpClubInviteCode', { code: `TVO-${tries}` })).toBeNull();
    }
    refuses('resource-exhausted', [''], 'lookUpClubInviteCode', { code: 'TVO-AB12C' });
  });

  it('give the invited player access to the club and its leagues', () => {
    const { call, fields, put, refuses } = openWorld();
    put('clubPlayers/card', { ...nunosCard, activeLeagueIds: ['liga-noturna', 'league-of-another-club'] });
    put('leagues/league-of-another-club', { clubId: 'clube-selvane' });
    put('clubInvites/invite', invite());
    call('olga', 'updateClubJoinSettings', { clubId: marlume, enabled: false });
    expect(call('nuno', 'listJoinableClubs').clubs).toMatchObject([
      { id: marlume, action: 'accept_invite', invitation: { id: 'invite' } },
      { id: 'clube-selvane' },
    ]);
    refuses('permission-denied', ['ana', 'sofia'], 'acceptDirectClubInvite', { inviteId: 'invite' });
    call('nuno', 'acceptDirectClubInvite', { inviteId: 'invite' });
    expect(fields(`userClubAccess/nuno/clubs/${marlume}`)).toMatchObject({ role: 'member' });
    expect(fields('leagueMembers/liga-noturna__nuno')).toMatchObject({ role: 'player', status: 'active' });
    expect(fields('leagueMembers/league-of-another-club__nuno')).toBeUndefined();
    expect(fields('clubInvites/invite')).toMatchObject({ status: 'accepted', acceptedByUserId: 'nuno' });
    put('clubPlayers/card', { accountStatus: 'disabled' });
    refuses('failed-precondition', ['nuno'], 'acceptDirectClubInvite', { inviteId: 'invite' });
  });

  it('don’t work for disabled players or in a suspended club', () => {
    const { call, put, refuses } = openWorld();
    put('clubPlayers/card', { ...nunosCard, accountStatus: 'disabled' });
    put('clubInvites/invite', invite());
    refuses('failed-precondition', ['nuno'], 'acceptDirectClubInvite', { inviteId: 'invite' });
    put('clubPlayers/card', nunosCard);
    call('plataforma', 'platformSetClubStatus', { clubId: marlume, status: 'suspended' });
    refuses('failed-precondition', ['nuno'], 'acceptDirectClubInvite', { inviteId: 'invite' });
  });
});

it('keeps the gender of a player the same on card and profile', () => {
  const { call, fields, put, refuses } = openWorld();
  const anasCard = { clubId: marlume, clubPlayerId: `${marlume}__player__ana` };
  call('ana', 'syncPlayerGender', { gender: 'unspecified', targetUserId: 'ana' });
  expect(fields(`clubPlayers/${anasCard.clubPlayerId}`)).toMatchObject({ gender: 'unspecified' });
  call('olga', 'syncPlayerGender', { gender: 'female', ...anasCard });
  expect(fields('users/ana')).toMatchObject({ gender: 'female' });
  const child = { clubId: marlume, clubPlayerId: 'child' };
  put('clubPlayers/child', { ...child, userId: 'ana', displayName: 'Leo Reis', accountStatus: 'active' });
  call('olga', 'syncPlayerGender', { gender: 'male', ...child });
  expect(fields('users/ana')).toMatchObject({ gender: 'female' });
  call('ana', 'syncPlayerGender', { gender: 'unspecified', targetUserId: 'ana' });
  expect(fields('clubPlayers/child')).toMatchObject({ gender: 'male' });
  refuses('permission-denied', ['bruno'], 'syncPlayerGender', { gender: 'male', targetUserId: 'ana' });
  refuses('permission-denied', ['bruno', 'sofia'], 'syncPlayerGender', { gender: 'male', ...anasCard });
  refuses('not-found', ['sofia'], 'syncPlayerGender', { gender: 'male', ...anasCard, clubId: 'clube-selvane' });
});
