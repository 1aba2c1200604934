import { mapChatChannelMembership } from './chat-channel-membership.record';
import { mapChatChannel } from './chat-channel.record';
import { aChatChannel } from './chat-channel.fixture';
import { aChatMessage } from './chat-message.fixture';
import { mapChatMessage } from './chat-message.record';
import { compareChatMessages, mergeAndLimitMessages, mergeAndSortChatChannels } from './chat-order';

describe('a chat channel', () => {
  it.each([
    [{}, ['global', 'all', 'league', false, false]],
    [{ type: 'global' }, ['global', 'all', 'league', true, false]],
    [{ type: 'division' }, ['division', 'members', 'divisions', false, true]],
    [{ type: 'match', writeMode: 'admins' }, ['match', 'admins', 'players', false, false]],
    [{ type: 'custom', accessMode: '' }, ['custom', 'members', 'custom', false, false]],
    [{ type: 'custom', accessMode: 'private' }, ['custom', 'members', 'admins', false, false]],
  ])('stored as %j has the right access settings', (stored, expected) => {
    const { type, writeMode, accessMode, clubWideAccess, matchPublicationsEnabled } = mapChatChannel('c', stored);
    expect([type, writeMode, accessMode, clubWideAccess, matchPublicationsEnabled]).toEqual(expected);
  });

  it.each([
    [7.9, 7],
    [-3, 0],
    ['7', undefined],
  ])('reads the message count %j as %s', (messageCount, count) => {
    expect(mapChatChannel('c', { messageCount, chatSchemaVersion: '2' })).toMatchObject({
      messageCount: count,
      chatSchemaVersion: undefined,
    });
  });

  it('grants a right only if the membership stores exactly true', () => {
    expect(mapChatChannelMembership('shared-global__abc__ana', { canRead: 'true', canWrite: true })).toMatchObject({
      channelId: 'shared-global__abc',
      userId: 'ana',
      canRead: false,
      canWrite: true,
    });
  });
});

describe('a chat message', () => {
  it('gets its channel id from other fields if it stores none', () => {
    const channelOf = (stored: object) => mapChatMessage('m', { leagueId: 'L', ...stored }).channelId;
    expect(channelOf({})).toBe('L__global');
    expect(channelOf({ channel: 'division' })).toBe('L__division__L-division');
    expect(channelOf({ channel: 'match', matchId: 'm1' })).toBe('L__match__m1');
    expect(channelOf({ channel: 'custom' })).toBe('L__custom__custom');
  });

  it('has one reaction per user, the earliest first', () => {
    const reactionsByUser = {
      u1: { emoji: '👏', createdAt: '2026-02-03T19:02:00.000Z' },
      x: { userId: 'u2', emoji: '🎾', createdAt: '2026-02-03T19:00:00.000Z' },
      y: { userId: 'u2', emoji: '👍', createdAt: '2026-02-03T19:01:00.000Z' },
      u3: { emoji: '' },
    };
    const { reactions } = mapChatMessage('m', { reactionsByUser, reactions: [{ userId: 'u9', emoji: '👎' }] });
    expect(reactions?.map(({ userId, emoji }) => [userId, emoji])).toEqual([
      ['u2', '👍'],
      ['u1', '👏'],
    ]);
  });

  it('reads the list of reactions of an older message', () => {
    const stored = { reactionsByUser: {}, reactions: [{ userId: 'u9', emoji: '👎' }, { userId: 'u8' }] };
    expect(mapChatMessage('m', stored).reactions).toMatchObject([{ userId: 'u9', senderName: 'Utilizador' }]);
  });

  it('drops incomplete mentions, quotes and attachments', () => {
    const whole = { userId: 'ana', displayName: ' Ana ', leagueId: 'L' };
    const message = mapChatMessage('m', {
      mentions: [{ ...whole, displayName: ' ' }, whole],
      replyTo: { messageId: 'm0', senderName: 'Rui', text: '' },
      attachment: { name: 'jogo.mp4', type: 'video' },
    });
    expect(message).toMatchObject({ mentions: [{ ...whole, displayName: 'Ana' }], replyTo: undefined });
    expect(message.attachment).toBeUndefined();
    expect(
      mapChatMessage('m', { attachment: { name: 'a.pdf', type: 'document', url: '', sizeBytes: '9' } }),
    ).toMatchObject({
      attachment: { name: 'a.pdf', type: 'document', sizeBytes: undefined },
    });
  });
});

describe('the order of the chat', () => {
  it('is by number within a channel, and by time across channels', () => {
    const fourth = aChatMessage({ id: 'a', sequence: 4, createdAt: '2026-02-03T20:00:00.000Z' });
    const seventh = aChatMessage({ id: 'b', sequence: 7, createdAt: '2026-02-03T19:00:00.000Z' });
    expect(compareChatMessages(fourth, seventh)).toBeLessThan(0);
    expect(compareChatMessages({ ...fourth, channelId: 'other' }, seventh)).toBeGreaterThan(0);
    expect(compareChatMessages({ ...fourth, createdAt: seventh.createdAt, sequence: undefined }, seventh)).toBeLessThan(
      0,
    );
  });

  it('keeps the newest messages without duplicates, and at least one', () => {
    const messages = [1, 2, 3].map((sequence) => aChatMessage({ id: `m${sequence}`, sequence, text: 'old' }));
    const changed = { ...messages[2]!, text: 'new' };
    expect(mergeAndLimitMessages([...messages, changed], 2).map(({ id, text }) => [id, text])).toEqual([
      ['m2', 'old'],
      ['m3', 'new'],
    ]);
    expect(mergeAndLimitMessages(messages, 0).map(({ id }) => id)).toEqual(['m3']);
  });

  it('sorts channels by activity, then by type, then by title with numbers in order', () => {
    const quiet = { createdAt: '', updatedAt: undefined };
    const channels = [
      aChatChannel({ id: '1', ...quiet, type: 'custom', title: 'Grupo 10' }),
      aChatChannel({ id: '2', ...quiet, type: 'custom', title: 'grupo 2' }),
      aChatChannel({ id: '3', ...quiet, type: 'division' }),
      aChatChannel({ id: '4', ...quiet, type: 'global' }),
      aChatChannel({ id: '5', type: 'match', lastMessageAt: '2026-02-03T19:00:00.000Z' }),
    ];
    expect(mergeAndSortChatChannels(channels).map(({ id }) => id)).toEqual(['5', '4', '3', '2', '1']);
  });
});
