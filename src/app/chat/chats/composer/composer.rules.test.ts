import { aChatMessage } from '../../../core/data/chat/chat-message.fixture';
import { defaultLeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';
import { validateAttachmentFile } from '../../../core/files/chat-attachment.rules';
import { chatTexts } from '../texts/chat.texts';
import {
  applyEmojiShortcuts,
  buildAttachmentRejectedDialog,
  buildAttachmentUploadFailedDialog,
  buildChatMessageReply,
  withEmoji,
} from './composer.rules';

const texts = chatTexts['en-GB'];

it.each([
  ['bom dia :D', 'bom dia 😃'],
  [':)\n<3 fim', '🙂\n❤️ fim'],
  ['x:) :)! :d', 'x:) :)! :d'],
])('replaces the shortcuts of "%s": "%s"', (typed, shown) => {
  expect(applyEmojiShortcuts(typed)).toBe(shown);
});

it.each([
  ['Boa|', 'Boa 🎾 |'],
  ['Boa |', 'Boa 🎾 |'],
  ['|', '🎾 |'],
  ['Boa| Ana', 'Boa 🎾 |Ana'],
])('inserts an emoji as a separate word: "%s"', (typed, shown) => {
  const { text, cursor } = withEmoji(typed.replace('|', ''), '🎾', typed.indexOf('|'));
  expect(`${text.slice(0, cursor)}|${text.slice(cursor)}`).toBe(shown);
});

it('quotes a long message in one short line, and a file by its name', () => {
  expect(buildChatMessageReply(aChatMessage({ text: 'a\n'.repeat(300) }), 'pt-PT').text).toHaveLength(140);
  const file = aChatMessage({ text: '', attachment: { name: 'regras.pdf', type: 'document' } });
  expect(buildChatMessageReply(file, 'pt-PT').text).toBe('regras.pdf');
  expect(buildChatMessageReply(aChatMessage({ text: '' }), 'pt-PT').text).toBe('—');
});

it('explains why a file was rejected, and what the league allows', () => {
  const dialogFor = (name: string, size: number) => {
    const { refusal } = validateAttachmentFile({ name, size, type: '' }, defaultLeagueChatSettings);
    return buildAttachmentRejectedDialog(refusal, defaultLeagueChatSettings, texts, 'en-GB');
  };
  expect(dialogFor('campo.png', 6_000_000).reason).toBe('The file is larger than 5 MB.');
  expect(dialogFor('campo.gif', 1)).toMatchObject({
    reason: texts.typeUnsupported,
    imageRules: 'JPG / JPEG, PNG, WEBP · up to 5 MB',
    documentRules: 'PDF · up to 10 MB',
  });
});

it.each([
  ['storage/unauthorized', texts.uploadForbidden],
  ['storage/retry-limit-exceeded', texts.uploadDisconnected],
  ['no-room-for-files', texts.uploadOverQuota],
  ['?', texts.uploadFailed],
])('explains the upload failure "%s"', (code, reason) => {
  const failure = Object.assign(new Error('Firebase Storage: no permission, network or quota.'), { code });
  const dialog = buildAttachmentUploadFailedDialog(failure, defaultLeagueChatSettings, texts);
  expect(dialog.reason).toBe(reason);
});
