import { describe, expect, it } from 'vitest';

import { openWorld } from './calls.fixture';

const channelId = 'clube-marlume__global';
const game = (fields: object = {}) => ({
  leagueId: 'liga-de-verao',
  channelIds: [channelId],
  startsAt: new Date(Date.now() + 3_600_000).toISOString(),
  capacity: 4,
  level: 'm3',
  type: 'friendly',
  ...fields,
});

describe('friendly matches', () => {
  it('are announced as the next message of each channel', () => {
    const { call, fields, put } = openWorld();
    const division = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
    put(`chats/${division}`, { friendlyMatchesEnabled: true });
    put('users/ana', { language: 'en-GB' });
    const { messageId, ...answer } = call('ana', 'createFriendlyMatch', game({ channelIds: [channelId, division] }));
    expect(answer).toEqual({ channelId });

    const message = fields(`messages/${messageId}`);
    expect(message).toMatchObject({ sequence: 4, kind: 'system', systemKind: 'open_match_created', channelId });
    expect(message.text).toBe('Ana Reis created a friendly match.');
    expect(fields(`chats/${channelId}`)).toMatchObject({ messageCount: 4, lastMessageId: messageId });
    expect(fields(`chatReadStates/${channelId}__ana`)).toMatchObject({ readCount: 0, ownSequences: [4] });
    const match = fields(`friendlyMatches/${message.friendlyMatchId}`);
    expect(match).toMatchObject({ status: 'open', creatorName: 'Ana Reis', participantUserIds: ['ana'] });
    expect(match.publications).toMatchObject([{ channelId, messageId }, { channelId: division }]);
  });

  it('are created and joined only once when a request is retried', () => {
    const { call, fields } = openWorld();
    const create = () => call('ana', 'createFriendlyMatch', game({ requestId: 'r1' }));
    const answer = create();
    expect(create()).toEqual(answer);
    expect(fields(`chats/${channelId}`)).toMatchObject({ messageCount: 4 });
    const { friendlyMatchId } = fields(`messages/${answer.messageId}`);
    const join = () => call('bruno', 'toggleFriendlyMatchParticipation', { friendlyMatchId, joins: true });
    join();
    join();
    expect(fields(`friendlyMatches/${friendlyMatchId}`)).toMatchObject({ participantUserIds: ['ana', 'bruno'] });
  });

  it('are rejected with invalid data or without permission', () => {
    const { refuses, put } = openWorld();
    const create = 'createFriendlyMatch';
    refuses('unauthenticated', [''], create, game());
    refuses('permission-denied', ['nuno', 'sofia'], create, game());
    refuses('permission-denied', ['ana'], create, game({ type: 'event' }));
    refuses('invalid-argument', ['ana'], create, game({ startsAt: '2020-01-01T10:00:00.000Z' }));
    refuses('invalid-argument', ['ana'], create, game({ localStart: '2020-01-01T10:00' }));
    refuses('invalid-argument', ['ana'], create, game({ capacity: 6 }));
    refuses('invalid-argument', ['ana'], create, game({ channelIds: ['a', 'b', 'c', 'd', 'e', 'f'] }));
    refuses('invalid-argument', ['olga'], create, game({ type: 'event', imageStoragePath: 'profile-avatars/x' }));
    put(`chats/${channelId}`, { friendlyMatchesEnabled: false });
    refuses('failed-precondition', ['ana'], create, game());
  });

  it('close when they are full, and open again when a player leaves', () => {
    const { call, fields, put, refuses } = openWorld();
    const { messageId } = call('ana', 'createFriendlyMatch', game());
    const friendlyMatchId = fields(`messages/${messageId}`).friendlyMatchId;
    const toggle = (uid: string) => call(uid, 'toggleFriendlyMatchParticipation', { friendlyMatchId });
    const match = () => fields(`friendlyMatches/${friendlyMatchId}`);

    refuses('permission-denied', ['nuno'], 'toggleFriendlyMatchParticipation', { friendlyMatchId });
    toggle('bruno');
    const { startsAt } = match();
    put(`friendlyMatches/${friendlyMatchId}`, { startsAt: '2020-01-01T10:00:00.000Z' });
    refuses('failed-precondition', ['bruno', 'carla'], 'toggleFriendlyMatchParticipation', { friendlyMatchId });
    refuses('failed-precondition', ['ana'], 'cancelFriendlyMatch', { friendlyMatchId });
    put(`friendlyMatches/${friendlyMatchId}`, { startsAt });
    for (const uid of ['carla', 'duarte']) toggle(uid);
    expect(match()).toMatchObject({ status: 'closed', participantUserIds: ['ana', 'bruno', 'carla', 'duarte'] });
    refuses('failed-precondition', ['eva'], 'toggleFriendlyMatchParticipation', { friendlyMatchId });
    toggle('bruno');
    expect(match()).toMatchObject({ status: 'open', participantUserIds: ['ana', 'carla', 'duarte'] });
    expect(match()).not.toHaveProperty('closedAt');

    refuses('permission-denied', ['bruno', 'olga'], 'cancelFriendlyMatch', { friendlyMatchId });
    put('clubAccounts/clube-marlume', { status: 'suspended' });
    refuses('failed-precondition', ['eva'], 'toggleFriendlyMatchParticipation', { friendlyMatchId });
    refuses('failed-precondition', ['ana'], 'cancelFriendlyMatch', { friendlyMatchId });
    put('clubAccounts/clube-marlume', { status: 'active' });
    call('ana', 'cancelFriendlyMatch', { friendlyMatchId });
    expect(match()).toMatchObject({ status: 'cancelled' });
    refuses('failed-precondition', ['eva'], 'toggleFriendlyMatchParticipation', { friendlyMatchId });
  });

  describe('when people or channels change', () => {
    const cardOf = (uid: string) => `clubPlayers/clube-marlume__player__${uid}`;
    const own = 'liga-de-verao-sexta';
    /** A full match of Ana, with its announcements in these channels. */
    function openMatch(world: ReturnType<typeof openWorld>, fields: object = {}, uid = 'ana') {
      const { call, fields: read, put } = world;
      const channel = {
        type: 'custom',
        leagueId: 'liga-de-verao',
        status: 'active',
        title: 'Sexta',
        chatSchemaVersion: 2,
        counterEpoch: 'e',
      };
      put(`chats/${own}`, { ...channel, friendlyMatchesEnabled: true });
      const id = read(`messages/${call(uid, 'createFriendlyMatch', game(fields)).messageId}`).friendlyMatchId;
      for (const player of ['bruno', 'carla', 'duarte'])
        call(player, 'toggleFriendlyMatchParticipation', { friendlyMatchId: id });
      return { id, match: () => read(`friendlyMatches/${id}`) };
    }
    const season = 'liga-de-verao-season-1';
    const division = `liga-de-verao__division__${season}-division-1`;
    const placeOfCarla = `divisionMembers/${season}-division-1-carla`;
    const newsOf = ({ world }: ReturnType<typeof openWorld>, uid: string) =>
      world.documents.list(`userNotifications/${uid}/items`).map(({ fields }) => fields['kind']);

    it('frees the place of a disabled player, and tells the creator', () => {
      const world = openWorld();
      const { match } = openMatch(world);
      world.put(cardOf('carla'), { accountStatus: 'disabled' });
      expect(match()).toMatchObject({ status: 'open', participantUserIds: ['ana', 'bruno', 'duarte'] });
      expect(match()).not.toHaveProperty('closedAt');
      expect(newsOf(world, 'ana')).toContain('open_match_left');
    });

    const child = { clubId: 'clube-marlume', userId: 'carla', displayName: 'Filha', accountStatus: 'active' };
    const placeOfChild = { divisionId: `${season}-division-2`, clubPlayerId: 'filha', leagueStatus: 'active' };
    it.each<[string, Record<string, object>]>([
      ['whose child has the same account', { 'clubPlayers/filha': child, 'divisionMembers/filha': placeOfChild }],
      ['of a league between two seasons', { [`seasons/${season}`]: { status: 'closed' } }],
    ])('frees the place of a disabled player %s', (_, before) => {
      const world = openWorld();
      const { match } = openMatch(world);
      for (const [path, fields] of Object.entries(before)) world.put(path, fields);
      world.put(cardOf('carla'), { accountStatus: 'disabled' });
      expect(match().participantUserIds).toEqual(['ana', 'bruno', 'duarte']);
    });

    it.each<['frees' | 'keeps', string, string, Record<string, object>]>([
      ['frees', 'doesn’t belong to the league any more', division, { [placeOfCarla]: { leagueStatus: 'inactive' } }],
      ['frees', 'is disabled', division, { [cardOf('carla')]: { accountStatus: 'disabled' } }],
      ['keeps', 'changes division', division, { [placeOfCarla]: { divisionId: `${season}-division-2` } }],
      ['keeps', 'becomes a substitute', division, { [placeOfCarla]: { leagueStatus: 'substitute' } }],
      ['keeps', 'isn’t on the channel’s list any more', own, { [`chats/${own}`]: { allowedUserIds: ['ana'] } }],
      ['keeps', 'reads a channel that becomes one for admins', own, { [`chats/${own}`]: { accessMode: 'admins' } }],
      ['keeps', 'reads an archived channel', division, { [`chats/${division}`]: { status: 'archived' } }],
      ['keeps', 'becomes an admin', own, { 'clubAccounts/clube-marlume/members/carla': { role: 'club_admin' } }],
    ])('%s the place of a player who %s', (action, _, channel, changes) => {
      const world = openWorld();
      world.put(`chats/${division}`, { friendlyMatchesEnabled: true });
      const { id, match } = openMatch(world, { channelIds: [channel] });
      for (const [path, fields] of Object.entries(changes)) world.put(path, fields);
      expect(match().participantUserIds.includes('carla')).toBe(action === 'keeps');
      expect(match().participantUserIds).toContain('ana');
      if (action === 'frees') {
        const isDisabled = cardOf('carla') in changes;
        expect(newsOf(world, 'carla').includes('open_match_left')).toBe(!isDisabled);
        return;
      }
      // Players can leave even if they can't read the channel any more.
      world.call('carla', 'toggleFriendlyMatchParticipation', { friendlyMatchId: id, joins: false });
      expect(match().participantUserIds).toEqual(['ana', 'bruno', 'duarte']);
      expect(newsOf(world, 'carla')).not.toContain('open_match_left');
    });

    it('keeps the place of an admin in an archived channel, until they are removed', () => {
      const world = openWorld();
      world.put(`chats/${division}`, { friendlyMatchesEnabled: true });
      const { match } = openMatch(world, { channelIds: [division] }, 'rita');
      world.put(`chats/${division}`, { status: 'archived' });
      expect(match()).toMatchObject({
        creatorUserId: 'rita',
        participantUserIds: ['rita', 'bruno', 'carla', 'duarte'],
      });
      world.world.serve((draft) => draft.remove('clubAccounts/clube-marlume/members/rita'));
      expect(match()).toMatchObject({ creatorUserId: 'bruno', participantUserIds: ['bruno', 'carla', 'duarte'] });
    });

    it('lets the next player cancel the match when its creator has left it', () => {
      const world = openWorld();
      const { id, match } = openMatch(world);
      const event = openMatch(world, { type: 'event', capacity: 8 }, 'rita');
      for (const [uid, friendlyMatchId] of [
        ['ana', id],
        ['rita', event.id],
      ] as const) {
        world.call(uid, 'toggleFriendlyMatchParticipation', { friendlyMatchId });
      }
      expect(match()).toMatchObject({ status: 'open', creatorUserId: 'bruno', creatorName: 'Bruno Sá' });
      expect(event.match()).toMatchObject({ creatorUserId: 'rita' });
      expect(newsOf(world, 'bruno')).toContain('open_match_left');
      world.call('bruno', 'cancelFriendlyMatch', { friendlyMatchId: id });
      expect(match()).toMatchObject({ status: 'cancelled' });
    });

    it('lets the next player cancel the match of a disabled creator', () => {
      const world = openWorld();
      const { id, match } = openMatch(world);
      world.put(cardOf('ana'), { accountStatus: 'disabled' });
      expect(match()).toMatchObject({ status: 'open', creatorUserId: 'bruno', creatorName: 'Bruno Sá' });
      expect(newsOf(world, 'bruno')).toContain('open_match_left');
      world.call('bruno', 'cancelFriendlyMatch', { friendlyMatchId: id });
      expect(match()).toMatchObject({ status: 'cancelled' });
    });

    it('gives the event of a disabled admin to the owner, and cancels a match without players', () => {
      const world = openWorld();
      world.put(cardOf('rita'), { clubId: 'clube-marlume', userId: 'rita', accountStatus: 'active' });
      const event = openMatch(world, { type: 'event', capacity: 8 }, 'rita');
      // Organisers needn't play.
      world.call('rita', 'toggleFriendlyMatchParticipation', { friendlyMatchId: event.id });
      const { messageId } = world.call('rita', 'createFriendlyMatch', game());
      world.put(cardOf('rita'), { accountStatus: 'disabled' });
      expect(event.match()).toMatchObject({ creatorUserId: 'olga', participantUserIds: ['bruno', 'carla', 'duarte'] });
      const alone = world.fields(`messages/${messageId}`).friendlyMatchId;
      expect(world.fields(`friendlyMatches/${alone}`)).toMatchObject({ status: 'cancelled', participantUserIds: [] });
    });

    it('shows the new name of a player and of the creator', () => {
      const world = openWorld();
      const { match } = openMatch(world);
      world.put('users/ana', { name: 'Ana Reis Prata' });
      world.put('users/bruno', { name: 'Bruno Nogueira' });
      const names = (match().participants as { displayName: string }[]).map(({ displayName }) => displayName);
      expect(names).toEqual(['Ana Reis Prata', 'Bruno Nogueira', 'Carla Pinto', 'Duarte Luz']);
      expect(match().creatorName).toBe('Ana Reis Prata');
    });

    it('keeps matches of the past and of other clubs', () => {
      const world = openWorld();
      const [past, elsewhere] = [openMatch(world), openMatch(world)];
      world.put(`friendlyMatches/${past.id}`, { startsAt: '2020-01-01T10:00:00.000Z' });
      world.put('chatChannelMemberships/outro__carla', { canRead: true });
      world.put(`friendlyMatches/${elsewhere.id}`, { publications: [{ channelId: 'outro', messageId: 'm' }] });
      world.put(cardOf('carla'), { accountStatus: 'disabled' });
      for (const { match } of [past, elsewhere]) expect(match().participantUserIds).toContain('carla');
    });

    it('cancels a match with its last channel, and tells all players', () => {
      const world = openWorld();
      const [here, both] = [
        openMatch(world, { channelIds: [own] }),
        openMatch(world, { channelIds: [own, channelId] }),
      ];
      world.world.serve((draft) => draft.remove(`chats/${own}`));
      expect(here.match()).toMatchObject({ status: 'cancelled' });
      expect(both.match()).toMatchObject({ status: 'closed', publications: [{ channelId }] });
      for (const uid of ['ana', 'bruno']) {
        expect(newsOf(world, uid).filter((kind) => kind === 'open_match_cancelled')).toHaveLength(1);
      }
    });

    it('cancels a match of a league that shared the channel until recently', () => {
      const world = openWorld();
      const { match } = openMatch(world, { channelIds: [own] });
      world.put(`chats/${own}`, { leagueId: 'liga-noturna', clubWideAccess: true, accessMode: 'league' });
      expect(match()).toMatchObject({ status: 'closed' });
      world.world.serve((draft) => draft.remove(`chats/${own}`));
      expect(match()).toMatchObject({ status: 'cancelled' });
    });
  });
});
