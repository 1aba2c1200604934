import { aChatMessage } from '../../../core/data/chat/chat-message.fixture';
import { getSafeMessageDomId, isOwnMessage, messageRows } from './message-rows.rules';
import { getMessageReactionGroups, getMessageReactions } from './reactions.rules';

const at = (id: string, createdAt: string, fields = {}) => aChatMessage({ id, createdAt, ...fields });

it('marks the first message of each day, and distinguishes kinds of messages', () => {
  const rows = messageRows([
    at('a', '2026-02-03T22:59:00'),
    at('b', '2026-02-03T23:59:00', { kind: 'system', systemKind: 'announcement' }),
    at('c', '2026-02-04T00:01:00', { deletedAt: '2026-02-04T00:02:00', senderUserId: 'ana', deletedByUserId: 'ana' }),
    at('d', 'sem data', { friendlyMatchId: 'jogo' }),
  ]);
  expect(rows.map(({ face, startsDay }) => [face, startsDay])).toEqual([
    ['user', true],
    ['system', false],
    ['removed', true],
    ['friendly', true],
  ]);
  expect(rows[2]?.message.text).toBe('Mensagem removida');
});

it('reuses the rows of unchanged messages', () => {
  const [first, second] = [at('a', '2026-02-03T10:00:00'), at('b', '2026-02-03T11:00:00')];
  const [before] = messageRows([first]);
  expect(messageRows([first, second])[0]).toBe(before);
});

it('identifies own messages by account, and older ones by name', () => {
  const ana = { id: 'ana', name: 'Ana' };
  expect(isOwnMessage({ senderUserId: 'rui', senderName: 'Ana' }, ana)).toBe(false);
  expect(isOwnMessage({ senderName: 'Ana' }, ana)).toBe(true);
  expect(isOwnMessage({ senderName: 'Ana' }, { id: 'visitor', name: '' })).toBe(false);
});

it('builds element ids that are valid in selectors', () => {
  expect(getSafeMessageDomId('a/b c')).toBe('chat-message-a-b-c');
});

it('counts one reaction per person, and sorts by the newest reaction', () => {
  const reaction = (userId: string, emoji: string, minute: number) => ({
    userId,
    emoji,
    senderName: userId,
    createdAt: `2026-02-03T10:0${minute}:00.000Z`,
  });
  const message = aChatMessage({
    reactions: [reaction('ana', '👏', 1), reaction('rui', '🔥', 2), reaction('eva', '👏', 3), reaction('ana', '🔥', 4)],
  });
  expect(getMessageReactionGroups(message)).toMatchObject([
    { emoji: '🔥', count: 2 },
    { emoji: '👏', count: 1 },
  ]);
  expect(getMessageReactions(message).map(({ userId }) => userId)).toEqual(['ana', 'rui', 'eva']);
});
