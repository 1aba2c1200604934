import { TestBed } from '@angular/core/testing';

import { CurrentUserService } from '../../core/session/current-user.service';
import { aChatChannel } from '../../core/data/chat/chat-channel.fixture';
import { aMatch } from '../../core/data/matches/match.fixture';
import { MatchService } from '../matches/match.service';
import { ChatService } from '../chat/chat.service';
import { MatchChatPublicationService } from './match-chat-publication.service';

const open = { matchPublicationsEnabled: true, status: 'active' } as const;
const channels = [
  aChatChannel({ ...open, id: 'custom', type: 'custom', title: 'Avisos', subtitle: 'Novidades' }),
  aChatChannel({ ...open, id: 'ten', type: 'division', title: 'Divisão 10' }),
  aChatChannel({ ...open, id: 'two', type: 'division', title: 'divisao 2' }),
  aChatChannel({ ...open, id: 'global', type: 'global' }),
  aChatChannel({ ...open, id: 'match', type: 'match' }),
  aChatChannel({ ...open, id: 'archived', status: 'archived' }),
  aChatChannel({ id: 'closed', matchPublicationsEnabled: false }),
];

describe('publishing a match', () => {
  const match = aMatch();
  const publish = (...channelIds: string[]) =>
    TestBed.inject(MatchChatPublicationService).publish({
      leagueId: 'liga',
      match,
      kind: 'result',
      channelIds,
      text: '6-4',
    });

  beforeEach(() => {
    TestBed.inject(CurrentUserService).clearCurrentUser();
    vi.spyOn(TestBed.inject(ChatService), 'getChannelsForLeague').mockReturnValue(channels);
  });

  it('offers the channels in which admins allow publications', () => {
    const offered = TestBed.inject(MatchChatPublicationService).getEligibleChannels('liga');
    expect(offered.map(({ id, subtitle }) => `${id}: ${subtitle}`)).toEqual([
      'global: Canal geral',
      'two: Canal de divisão',
      'ten: Canal de divisão',
      'custom: Novidades',
    ]);
  });

  it('posts once in each channel, then records it in the match', async () => {
    const send = vi.spyOn(TestBed.inject(ChatService), 'sendChannelMessage').mockResolvedValue();
    const record = vi.spyOn(TestBed.inject(MatchService), 'recordChatPublication').mockResolvedValue(match);
    await publish('two', 'closed', 'two', 'global');
    expect(send.mock.calls.map(([channelId, sender]) => `${channelId} ${sender}`)).toEqual([
      'two Admin da Liga',
      'global Admin da Liga',
    ]);
    expect(record).toHaveBeenCalledWith(expect.objectContaining({ matchId: match.id, channelIds: ['two', 'global'] }));

    // A retry after a failure posts no message twice.
    send.mockClear();
    send.mockResolvedValueOnce().mockRejectedValueOnce(new Error('Este canal está arquivado.'));
    await expect(publish('two', 'global')).rejects.toThrow('Este canal está arquivado.');
    expect(record).toHaveBeenCalledTimes(1);
    record.mockRejectedValueOnce(new Error('Sem ligação.'));
    await expect(publish('two', 'ten')).rejects.toThrow('Sem ligação.');
    await publish('two', 'ten');
    expect(send.mock.calls.map(([channelId]) => channelId)).toEqual(['two', 'global', 'ten']);
  });

  it('records messages that are sent later, and posts none of them again', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    let connect = (): void => undefined;
    const sending = new Promise<void>((resolve) => (connect = resolve));
    const send = vi.spyOn(TestBed.inject(ChatService), 'sendChannelMessage').mockReturnValue(sending);
    const record = vi.spyOn(TestBed.inject(MatchService), 'recordChatPublication').mockResolvedValue(match);
    const isLate = expect(publish('two', 'ten')).rejects.toThrow('deadline-exceeded');
    await vi.advanceTimersByTimeAsync(20_000);
    await isLate;
    connect();
    await vi.advanceTimersByTimeAsync(0);
    expect(record).toHaveBeenCalledWith(expect.objectContaining({ channelIds: ['two', 'ten'] }));
    await publish('two', 'ten');
    expect(send).toHaveBeenCalledTimes(2);
  });

  it('refuses channels in which publications are not allowed', async () => {
    await expect(publish('match', 'archived')).rejects.toThrow('Seleciona pelo menos um canal autorizado.');
  });
});
