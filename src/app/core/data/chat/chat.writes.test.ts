import { FakeDocuments } from '../../../../testing/fake-documents';
import { fieldDeletion, serverTime, type StoredFields } from '../document';
import { aChatChannel } from './chat-channel.fixture';
import { chatChannelWrites } from './chat-channel.writes';
import type { ChatMessageReport } from './chat-message-report.record';
import { aChatMessage } from './chat-message.fixture';
import { chatMessageWrites } from './chat-message.writes';
import { getChatMessagePreview, normalizeChannelLeagueIds } from './chat-payloads';
import { chatReportWrites } from './chat-report.writes';

const channelPath = 'chats/liga__global';
const messagePath = 'messages/message';
const readStatePath = 'chatReadStates/liga__global__ana';
const ready = { chatSchemaVersion: 2, counterEpoch: 'e1', leagueId: 'liga' };

describe('chat channels', () => {
  it.each([
    ['global', { writeMode: 'all', clubWideAccess: true }],
    ['custom', { writeMode: 'members', clubWideAccess: false }],
  ] as const)('creates a %s channel ready for messages', async (type, expected) => {
    const store = new FakeDocuments();
    const { writeMode: _, accessMode: __, clubWideAccess: ___, ...channel } = aChatChannel({ type });
    expect(await chatChannelWrites(store).createMissingChatChannel(channel)).toBe(true);
    expect(store.log).toEqual([`replace ${channelPath}`]);
    expect(store.written(channelPath)).toMatchObject({
      ...expected,
      accessMode: 'league',
      chatSchemaVersion: 2,
      counterEpoch: expect.stringMatching(/./),
      messageCount: 0,
      sharedLeagueIds: ['liga'],
    });
  });

  it('never creates a channel over one that exists', async () => {
    const store = new FakeDocuments({ [channelPath]: ready });
    expect(await chatChannelWrites(store).createMissingChatChannel(aChatChannel())).toBe(false);
    expect(store.log).toEqual([]);
  });

  it('changes a channel without touching its counter and last message', async () => {
    const store = new FakeDocuments();
    const channel = aChatChannel({ avatarUrl: '', messageCount: 3, counterEpoch: 'e1', lastMessageText: 'Olá' });
    await chatChannelWrites(store).upsertChatChannel(channel);
    const written = store.written(channelPath);
    expect(written).toMatchObject({ subtitle: fieldDeletion, avatarUrl: '' });
    expect(Object.keys(written ?? {}).filter((name) => /message(Count|Text)|counter|schema/i.test(name))).toEqual([]);
  });

  it('changes only the given fields of the stored channel', async () => {
    const store = new FakeDocuments({ [channelPath]: { ...ready, title: 'Geral', allowedUserIds: ['eva'] } });
    const changed = await chatChannelWrites(store).changeChatChannel('liga__global', ({ allowedUserIds = [] }) => ({
      allowedUserIds: [...allowedUserIds, 'gil'],
    }));
    expect(changed).toMatchObject({ title: 'Geral', allowedUserIds: ['eva', 'gil'] });
    expect(store.written(channelPath)).toEqual({
      allowedUserIds: ['eva', 'gil'],
      updatedAt: expect.any(String),
      firestoreUpdatedAt: serverTime,
    });
    await expect(chatChannelWrites(store).changeChatChannel('missing', () => ({}))).rejects.toThrow('não encontrado');
  });
});

describe('chat messages', () => {
  const message = aChatMessage({ senderUserId: ' ana ', notificationEvent: true, mentions: [] });

  it.each<[unknown, number]>([
    [undefined, 1],
    ['3', 1],
    [4.7, 5],
  ])('with a message count of %j, the next message gets number %i', async (messageCount, sequence) => {
    const readState = { counterEpoch: 'e1', readCount: sequence - 1 };
    const store = new FakeDocuments({ [channelPath]: { ...ready, messageCount }, [readStatePath]: readState });
    const sent = await chatMessageWrites(store).createChatMessageV2(message, aChatChannel());
    expect(sent).toMatchObject({
      message: { sequence, notificationEvent: false },
      channel: { messageCount: sequence, lastMessageId: 'message' },
      readState: { userId: 'ana', readCount: sequence, counterEpoch: 'e1' },
    });
    expect(store.log).toEqual([`replace ${messagePath}`, `update ${channelPath}`, `merge ${readStatePath}`]);
    expect(store.written(messagePath)).toMatchObject({ sequence, mentions: undefined, firestoreCreatedAt: serverTime });
    expect(store.written(channelPath)).toMatchObject({
      messageCount: sequence,
      lastMessageSystemKind: fieldDeletion,
      lastMessageHasAttachment: false,
    });
    expect(store.written(channelPath)).not.toHaveProperty('updatedAt');
  });

  it('marks system messages for notifications, and stores no read state for them', async () => {
    const store = new FakeDocuments({ [channelPath]: ready });
    const { readState, ...sent } = await chatMessageWrites(store).createChatMessageV2(
      aChatMessage({ kind: 'system', systemKind: 'match_finalized' }),
      aChatChannel(),
    );
    expect(sent.message.notificationEvent).toBe(true);
    expect(readState).toBeUndefined();
    expect(store.log).toHaveLength(2);
  });

  it.each<[string, StoredFields | undefined, string]>([
    ['is missing', undefined, 'Esta conversa já não existe.'],
    ['has no schema version', { counterEpoch: 'e1' }, 'O canal ainda não foi preparado para o chat v2.'],
    ['has no numbering', { ...ready, counterEpoch: '' }, 'O canal ainda não foi preparado para o chat v2.'],
    ['is archived', { ...ready, status: 'archived' }, 'Este canal está arquivado.'],
  ])('rejects a message when the channel %s', async (_what, channel, refusal) => {
    const store = new FakeDocuments(channel && { [channelPath]: channel });
    const sending = chatMessageWrites(store).createChatMessageV2(message, aChatChannel());
    await expect(sending).rejects.toThrow(refusal);
    expect(store.log).toEqual([]);
  });

  it('stores a message once when the response to its first attempt is lost', async () => {
    const documents: Record<string, StoredFields> = { [channelPath]: { ...ready, messageCount: 4 } };
    const store = new FakeDocuments(documents);
    const attempt = store.transaction.bind(store);
    vi.spyOn(store, 'transaction').mockImplementation(async (work) => {
      await attempt(work);
      for (const write of store.batches.flat()) {
        if ('fields' in write) documents[write.path] = { ...documents[write.path], ...write.fields };
      }
      return attempt(work);
    });
    const sent = await chatMessageWrites(store).createChatMessageV2(message, aChatChannel());
    expect(sent.message.sequence).toBe(5);
    expect(store.log).toHaveLength(3);
  });

  it.each<[string, StoredFields | undefined, boolean]>([
    ['is there', { text: 'Olá' }, true],
    ['was deleted', { text: 'Mensagem removida', deletedAt: 'agora' }, false],
    ['is gone with its season', undefined, false],
  ])('stores a reply to a message that %s', async (_what, quoted, hasQuote) => {
    const store = new FakeDocuments({ [channelPath]: ready, ...(quoted && { 'messages/first': quoted }) });
    const replyTo = { messageId: 'first', senderName: 'Rui', text: 'Olá' };
    const sent = await chatMessageWrites(store).createChatMessageV2({ ...message, replyTo }, aChatChannel());
    expect(sent.message.replyTo).toEqual(hasQuote ? replyTo : undefined);
    expect(store.written(messagePath)?.['replyTo']).toEqual(hasQuote ? replyTo : undefined);
  });

  it('writes only the reaction of the user, and rejects reactions to a deleted message', async () => {
    const stored = { schemaVersion: 2, reactionsByUser: { ana: { emoji: '👍' }, bruno: { emoji: '🎾' } } };
    const reaction = { messageId: 'message', userId: 'ana', senderName: 'Ana', emoji: '🔥', createdAt: 'agora' };
    const store = new FakeDocuments({ [messagePath]: stored });
    const transaction = vi.spyOn(store, 'transaction');
    await chatMessageWrites(store).updateChatMessageReactionV2(reaction);
    // It would conflict with the reactions that others give at the same time.
    expect(transaction).not.toHaveBeenCalled();
    expect(store.written(messagePath)?.['reactionsByUser']).toEqual({ ana: expect.objectContaining({ emoji: '🔥' }) });
    const deleted = new FakeDocuments({ [messagePath]: { ...stored, deletedAt: 'ontem' } });
    await expect(chatMessageWrites(deleted).updateChatMessageReactionV2(reaction)).rejects.toThrow(
      'Esta mensagem não aceita reações.',
    );
  });

  it.each<[string, StoredFields | undefined, number]>([
    ['nothing', undefined, 5],
    ['less', { counterEpoch: 'e1', readCount: 4 }, 5],
    ['more, on another device', { counterEpoch: 'e1', readCount: 6 }, 6],
    ['a deleted channel with the same id', { counterEpoch: 'e0', readCount: 9 }, 5],
  ])(
    'stores how far a user has read if the server knows of %s, without reading the channel',
    async (_, stored, count) => {
      const store = new FakeDocuments(stored && { [readStatePath]: stored });
      const read = vi.spyOn(store, 'read');
      const mark = { leagueId: 'liga', channelId: 'liga__global', userId: 'ana', counterEpoch: 'e1', readCount: 5 };
      expect(await chatMessageWrites(store).markChatChannelReadV2(mark)).toMatchObject({ readCount: count });
      expect(store.written(readStatePath)?.['readCount']).toBe(count === 5 ? 5 : undefined);
      expect(read.mock.calls).toEqual([[readStatePath]]);
    },
  );

  it('lets users delete their own messages once, and moderators any message', async () => {
    const deletion = {
      messageId: 'message',
      replacementText: 'Mensagem apagada',
      deletedAt: 'agora',
      deletedByUserId: 'ana',
      deletedByName: 'Ana',
    };
    const stored = { senderUserId: 'ana', channelId: 'liga__global' };
    const attempt = async (message: StoredFields, channel: StoredFields = { lastMessageId: 'message' }) => {
      const store = new FakeDocuments({ [messagePath]: { ...stored, ...message }, [channelPath]: channel });
      const refusal = await chatMessageWrites(store)
        .deleteOwnChatMessage(deletion)
        .catch((error: Error) => error.message);
      return refusal ?? store.log;
    };
    const both = [`update ${messagePath}`, `update ${channelPath}`];
    expect(await attempt({})).toEqual(both);
    expect(await attempt({}, { lastMessageId: 'newer' })).toEqual([`update ${messagePath}`]);
    expect(await attempt({ deletedAt: 'ontem' })).toEqual([]);
    expect(await attempt({ senderUserId: 'bruno' })).toBe('Só podes apagar mensagens enviadas por ti.');

    const store = new FakeDocuments({
      [messagePath]: { ...stored, senderUserId: 'bruno', deletedAt: 'ontem' },
      [channelPath]: { lastMessageId: 'message' },
    });
    await chatMessageWrites(store).moderateDeleteChatMessage(deletion);
    expect(store.log).toEqual(both);
  });

  it('previews one line of at most 180 characters', () => {
    const preview = (text: string) => getChatMessagePreview({ text, attachment: { name: 'a.pdf', type: 'document' } });
    expect(preview(' Olá\n\n  Ana ')).toBe('Olá Ana');
    expect(preview('')).toBe('a.pdf');
    expect(preview('a'.repeat(180))).toBe('a'.repeat(180));
    expect(preview('a'.repeat(181))).toBe(`${'a'.repeat(179)}…`);
  });

  it('sorts the leagues of a channel and drops duplicates', () => {
    expect(normalizeChannelLeagueIds('L2', ['L1', ' L2 ', 7, ''])).toEqual(['L1', 'L2']);
  });
});

describe('chat reports', () => {
  it('deletes the reviewer when a report is reopened', async () => {
    const store = new FakeDocuments();
    const report = { messageId: 'm', reportedByUserId: 'ana' } as ChatMessageReport;
    const path = 'chatMessageReports/m__ana';
    await chatReportWrites(store).updateChatMessageReportStatus(report, 'dismissed', {});
    expect(store.written(path)).toMatchObject({ reviewedByUserId: 'unknown', reviewedByName: 'Admin' });
    await chatReportWrites(store).updateChatMessageReportStatus(report, 'open', { userId: 'rita' });
    expect(store.written(path)).toMatchObject({ reviewedByUserId: fieldDeletion, reviewedAt: fieldDeletion });
    await chatReportWrites(store).updateChatMessageReportStatus(report, 'reviewed', { userId: 'rita' });
    await chatReportWrites(store).upsertChatMessageReport({ ...report, status: 'open' });
    expect(store.written(path)).toMatchObject({ status: 'open', reviewedByUserId: fieldDeletion });
  });
});
