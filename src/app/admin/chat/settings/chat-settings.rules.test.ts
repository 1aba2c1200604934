import { defaultLeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';
import {
  normalizeAdminChatCustomEmojiBatch,
  normalizeAdminChatFileSizeLimit,
  normalizeLeagueChatSettings,
} from './chat-settings.rules';

it.each([
  ['🔥🔥', ['🔥']],
  ['😀👍', ['😀', '👍']],
  ['😀😀 👍', ['😀😀', '👍']],
  ['🇵🇹', ['🇵🇹']],
  ['❤️', ['❤️']],
  ['👨‍👩‍👧‍👦', []],
  ['abc 1️⃣ !', []],
  ['  ', []],
])('reads "%s" as the emojis %o', (text, expected) => {
  expect(normalizeAdminChatCustomEmojiBatch(text)).toEqual(expected);
});

it.each([
  ['', 1],
  ['0.4', 1],
  ['2.5', 3],
  ['25', 20],
  ['-3', 1],
])('reads "%s" as %i MB', (typed, expected) => {
  expect(normalizeAdminChatFileSizeLimit(typed, 20)).toBe(expected);
});

it('keeps at most thirty emojis', () => {
  const customEmojis = Array.from({ length: 40 }, (_, index) => String.fromCodePoint(0x1f400 + index));
  expect(normalizeLeagueChatSettings({ ...defaultLeagueChatSettings, customEmojis }).customEmojis).toHaveLength(30);
});
