import { getChatMessagePreview } from '../../../core/data/chat/chat-payloads';
import { aChatChannel } from '../../../core/data/chat/chat-channel.fixture';
import { isSmallTalk } from './channel-events.topic';

it.each([
  ['Até amanhã', true],
  ['Jogas hoje, @Ana Reis?', false],
  [`${'Até amanhã. '.repeat(40)}@Ana Reis`, false],
])('a channel tells by the preview of its last message whether somebody may be called: %s', (text, expected) => {
  const lastMessageText = getChatMessagePreview({ text });
  expect(isSmallTalk(aChatChannel({ lastMessageKind: 'user', lastMessageText }))).toBe(expected);
});
