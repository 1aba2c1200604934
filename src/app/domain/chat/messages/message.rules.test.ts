import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import {
  hasOlderMessages,
  historyAfterLatestPage,
  historyAfterOlderPage,
  mergeMessageList,
  type ChannelHistory,
} from './message-list.rules';
import { applyRemovedChatMessageView, isRemovedChatMessage } from './removed-message.rules';

const aMessage = (fields: Partial<ChatMessage>): ChatMessage => ({
  id: `m${fields.sequence ?? ''}`,
  leagueId: 'l1',
  channel: 'global',
  channelId: 'c1',
  senderName: 'Ana',
  senderUserId: 'ana',
  text: 'Olá',
  sentAt: '',
  createdAt: '2026-01-01T00:00:00.000Z',
  kind: 'user',
  read: true,
  ...fields,
});
const numbered = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => aMessage({ sequence: from + index }));

describe('removed messages', () => {
  it.each([
    ['message removed!', true],
    ['Uma mensagem foi removida pela administração ontem', true],
    ['Mensagem removida por engano', false],
    ['', false],
  ])('"%s" is a removal: %s', (text, expected) => {
    expect(isRemovedChatMessage({ text })).toBe(expected);
  });

  it('stay removed when an older version arrives later, and show whether an admin removed them', () => {
    const written = aMessage({
      sequence: 1,
      reactions: [{ userId: 'b', senderName: 'B', emoji: '👍', createdAt: '' }],
    });
    const deletedAt = '2026-01-02T00:00:00.000Z';
    const byAdmin = applyRemovedChatMessageView({ ...written, deletedAt, deletedByUserId: 'rita' });
    const [held] = mergeMessageList([byAdmin], [written]);
    expect(held).toMatchObject({ text: 'Mensagem removida pelo administrador.', deletedAt, reactions: undefined });
    expect(applyRemovedChatMessageView({ ...written, deletedAt, deletedByUserId: 'ana' }).text).toBe(
      'Mensagem removida',
    );
  });
});

describe('loading older pages', () => {
  const latest = (history: ChannelHistory | undefined, page: ChatMessage[], held: ChatMessage[]) =>
    historyAfterLatestPage(history, page, held, 40);

  it('knows the first message of a short channel, even if the channel grows past a page', () => {
    const short = latest(undefined, numbered(1, 10), numbered(1, 10));
    expect(hasOlderMessages(short)).toBe(false);
    expect(hasOlderMessages(latest(short, numbered(6, 45), numbered(1, 45)))).toBe(false);
  });

  it('knows the first message of a channel that was empty when it was opened', () => {
    const empty = latest(undefined, [], []);
    expect([empty, latest(empty, numbered(1, 1), numbered(1, 1))].map(hasOlderMessages)).toEqual([false, false]);
  });

  it('needs one more read to find the first message of a channel with exactly one page', () => {
    const full = latest(undefined, numbered(1, 40), numbered(1, 40));
    expect(hasOlderMessages(full)).toBe(true);
    expect(hasOlderMessages(historyAfterOlderPage(full, [], numbered(1, 40), 40))).toBe(false);
  });

  it('fills a gap below the latest messages, and then skips those that were loaded before', () => {
    const before = latest(undefined, numbered(1, 30), numbered(1, 30));
    const gap = latest(before, numbered(91, 130), [...numbered(1, 30), ...numbered(91, 130)]);
    expect(gap).toEqual({ oldest: 91, newest: 130, start: 1 });
    const closer = historyAfterOlderPage(gap, numbered(51, 90), [...numbered(1, 30), ...numbered(51, 130)], 40);
    expect(closer.oldest).toBe(51);
    const closed = historyAfterOlderPage(closer, numbered(11, 50), numbered(1, 130), 40);
    expect(hasOlderMessages(closed)).toBe(false);
  });
});
