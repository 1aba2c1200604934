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
    for (const uid of ['bruno', 'carla', 'duarte']) toggle(uid);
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
});
