import { defaultLeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';
import {
  normalizeAdminChatCustomEmojiBatch,
  normalizeAdminChatFileSizeLimit,
  normalizeLeagueChatSettings,
  withMoreEmojis,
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

const emojis = (length: number) => Array.from({ length }, (_, index) => String.fromCodePoint(0x1f400 + index));

it('adds emojis until there are thirty', () => {
  const known = emojis(29);
  expect(withMoreEmojis(known, ['🔥', '🎾'])).toEqual([...known, '🔥']);
  expect(withMoreEmojis(known, [known[0]!, '🔥'])).toEqual(known);
});

it('keeps at most thirty emojis', () => {
  const customEmojis = emojis(40);
  expect(normalizeLeagueChatSettings({ ...defaultLeagueChatSettings, customEmojis }).customEmojis).toHaveLength(30);
});
