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
  const publish = (id: string, ...channelIds: string[]) =>
    TestBed.inject(MatchChatPublicationService).publish({
      id,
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
    await publish('p1', 'two', 'closed', 'two', 'global');
    expect(send.mock.calls.map(([channelId, sender]) => `${channelId} ${sender}`)).toEqual([
      'two Admin da Liga',
      'global Admin da Liga',
    ]);
    expect(record).toHaveBeenCalledWith(expect.objectContaining({ matchId: match.id, channelIds: ['two', 'global'] }));
  });

  it('sends the same messages again after a failure, and new ones for the next publication', async () => {
    const send = vi.spyOn(TestBed.inject(ChatService), 'sendChannelMessage').mockResolvedValue();
    const record = vi.spyOn(TestBed.inject(MatchService), 'recordChatPublication').mockResolvedValue(match);
    const idsOf = async (publication: Promise<void>) => {
      await publication.catch(() => undefined);
      return send.mock.calls.splice(0).map(([, , , options]) => options?.id);
    };
    send.mockResolvedValueOnce().mockRejectedValueOnce(new Error('Este canal está arquivado.'));
    const first = await idsOf(publish('p1', 'two', 'global'));
    expect(new Set(first).size).toBe(2);
    expect(record).not.toHaveBeenCalled();
    expect(await idsOf(publish('p1', 'two', 'global'))).toEqual(first);
    expect(first).not.toContain((await idsOf(publish('p2', 'two')))[0]);
  });

  it('refuses channels in which publications are not allowed', async () => {
    await expect(publish('p1', 'match', 'archived')).rejects.toThrow('Seleciona pelo menos um canal autorizado.');
  });
});
