import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { mergeMessageList, withLatestPage, withUnstored, type LoadedMessages } from './message-list.rules';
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

describe('the latest page', () => {
  const latest = (loaded: LoadedMessages | undefined, page: ChatMessage[]) => withLatestPage(loaded, page, 40);
  const numbersOf = ({ messages }: LoadedMessages) => messages.map(({ sequence }) => sequence);

  it('shows the first message of a short channel, even if the channel grows past a page', () => {
    const short = latest(undefined, numbered(1, 10));
    expect(short.isWhole).toBe(true);
    const long = latest(short, numbered(6, 45));
    expect([long.isWhole, long.messages.length]).toEqual([true, 45]);
  });

  it('shows the first message of a channel that was empty when it was opened', () => {
    const empty = latest(undefined, []);
    expect([empty, latest(empty, numbered(1, 1))].map(({ isWhole }) => isWhole)).toEqual([true, true]);
  });

  it('replaces earlier messages that it does not join', () => {
    const before = latest(undefined, numbered(1, 30));
    const after = latest(before, numbered(91, 130));
    expect([after.isWhole, numbersOf(after)[0]]).toEqual([false, 91]);
  });
});

it('shows a sent message until it is stored, and a changed one in place of the stored one', () => {
  const stored = numbered(1, 2);
  const sent = aMessage({ id: 'new', text: 'Nova', schemaVersion: 2 });
  const changed = aMessage({ sequence: 1, text: 'Outra' });
  const textsOf = (messages: readonly ChatMessage[]) => messages.map(({ text }) => text);
  expect(textsOf(withUnstored(stored, [sent, changed]))).toEqual(['Outra', 'Olá', 'Nova']);
  const now = [...stored, aMessage({ id: 'new', sequence: 3, text: 'Nova' })];
  expect(withUnstored(now, [sent])).toBe(now);
});
