import type { Injector } from '@angular/core';

import { hook } from '../../../../testing/backend-hooks';
import { openPlayer } from '../../../../testing/player';
import { openWorld } from '../../../../testing/open-world';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { ChatService } from '../chat.service';
import type { MatchChannelRequest } from './channel-preparation.topic';

openWorld();

const league = 'liga-de-verao';
const leagues = [league, 'liga-noturna'];
const general = 'clube-marlume__global';

const storedChannel = async (id: string) =>
  (await hook<{ data: ChatChannel }>('GET', `documents/chats/${encodeURIComponent(id)}`)).data;

const matchOfRound = (round: number) => `${league}-season-1-division-1-round-${round}-match-1`;
const channelOfRound = (round: number) => `${league}__match__${matchOfRound(round)}`;

const matchRequest = (round: number, fields: Partial<MatchChannelRequest> = {}): MatchChannelRequest => ({
  leagueId: league,
  matchId: matchOfRound(round),
  title: 'Ana Reis / Bruno Sá vs Carla Pinto / Duarte Luz',
  divisionId: `${league}-season-1-division-1`,
  participantNames: ['Ana Reis', 'Bruno Sá', 'Carla Pinto', 'Duarte Luz'],
  ...fields,
});

const baseChannels = {
  leagueId: league,
  leagueTitle: 'Liga de Verão',
  globalChannel: { id: general, sharedGroupId: 'club:clube-marlume', sharedLeagueIds: leagues },
  divisions: [],
};

let ana: Injector;
let bruno: Injector;
let rita: Injector;

beforeAll(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  [ana, bruno, rita] = await Promise.all([openPlayer('ana'), openPlayer('bruno'), openPlayer('rita')]);
});

describe('preparing a channel that is not loaded yet', () => {
  it('keeps its stored settings', async () => {
    const settled = { title: 'Praça', avatarUrl: 'https://clube.test/a.png', writeMode: 'admins', status: 'archived' };
    await hook('PUT', `documents/chats/${general}`, { ...(await storedChannel(general)), ...settled });
    const before = await storedChannel(general);
    const chat = rita.get(ChatService);
    await chat.persistLeagueBaseChannels(baseChannels);
    expect(await storedChannel(general)).toEqual(before);

    chat.startRealtimeChatForLeague(league);
    await chat.ensureChannel(general);
    expect(chat.getChannelMembership(general)).not.toBeNull();
    chat.stopRealtimeChatForLeague(league);
    expect(chat.getChannelById(general)).toBeUndefined();
    await chat.persistLeagueBaseChannels(baseChannels);
    expect(await storedChannel(general)).toEqual(before);
  });

  it('adds players to those of the stored channel', async () => {
    const opened = ana.get(ChatService);
    const first = opened.ensureMatchChannel(matchRequest(1, { participantUserIds: ['ana'] }));
    await opened.persistMatchChannel(first);
    await opened.updateChatChannel({ ...first, allowedUserIds: ['gil'] });

    const later = bruno.get(ChatService);
    await later.persistMatchChannel(later.ensureMatchChannel(matchRequest(1, { participantUserIds: ['bruno'] })));
    expect(await storedChannel(first.id)).toMatchObject({
      participantUserIds: ['ana', 'bruno'],
      allowedUserIds: ['gil'],
    });
  });
});

it('creates one channel when two players open the chat of their match at the same time', async () => {
  const chats = [ana.get(ChatService), bruno.get(ChatService)];
  const userIds = ['ana', 'bruno'];
  await Promise.all(
    chats.map(async (chat, index) => {
      const channel = chat.ensureMatchChannel(matchRequest(2, { participantUserIds: userIds.slice(index, index + 1) }));
      await chat.persistMatchChannel(channel);
      await chat.sendSystemMessage(channel.id, `${index}`);
    }),
  );
  expect(await storedChannel(channelOfRound(2))).toMatchObject({
    messageCount: 2,
    participantUserIds: expect.arrayContaining(userIds),
  });
  expect(new Set(chats.map((chat) => chat.getChannelById(channelOfRound(2))?.counterEpoch)).size).toBe(1);
});

it('creates a match chat, writes in it and archives it while access rows keep arriving', async () => {
  const chat = ana.get(ChatService);
  chat.startRealtimeChatForLeague(league);
  await expect.poll(() => chat.getChannelsForLeague(league).length).toBeGreaterThan(0);
  const channel = chat.ensureMatchChannel(matchRequest(3, { participantUserIds: ['ana'] }));
  await chat.persistMatchChannel(channel);
  await chat.sendSystemMessage(channel.id, 'Fim', 'match_finalized');
  await expect(chat.archiveMatchChannel(league, matchOfRound(3), 'ana')).rejects.toThrow();
  const match = `documents/matches/${matchOfRound(3)}`;
  await hook('PUT', match, { ...(await hook<{ data: object }>('GET', match)).data, status: 'final' });
  await chat.archiveMatchChannel(league, matchOfRound(3), 'ana');
  await expect.poll(() => chat.getChannelById(channel.id)?.status).toBe('archived');
  await expect(chat.sendSystemMessage(channel.id, 'Tarde')).rejects.toThrow('Este canal está arquivado.');
  expect(await storedChannel(channel.id)).toMatchObject({
    status: 'archived',
    archivedByUserId: 'ana',
    messageCount: 1,
  });
});

it('skips base channels that the user may not manage, and throws all other errors', async () => {
  const chat = bruno.get(ChatService);
  const request = { ...baseChannels, ensureGlobal: false, divisions: [{ divisionId: 'new', title: 'Divisão 9' }] };
  await expect(chat.persistLeagueBaseChannels(request)).resolves.toBeUndefined();
  await hook('POST', 'fail', { call: 'commit', code: 'invalid-argument', times: 1 });
  await expect(chat.persistLeagueBaseChannels(request)).rejects.toThrow();
});

it('writes only edited fields, and keeps changes of other users', async () => {
  const chat = rita.get(ChatService);
  const channel = await chat.createCustomChannel({ leagueId: league, title: 'Staff', accessMode: 'admins' });
  await hook('PUT', `documents/chats/${channel.id}`, { ...(await storedChannel(channel.id)), title: 'Equipa' });
  await chat.updateChatChannel({ ...channel, subtitle: 'Quem organiza' });
  expect(await storedChannel(channel.id)).toMatchObject({ title: 'Equipa', subtitle: 'Quem organiza' });
});

it('shows new channels and changes only once they are stored', async () => {
  const chat = rita.get(ChatService);
  const shown = () => chat.getChannelsForLeague(league).find(({ id }) => id === `${league}__custom__jantar`);
  const dinner = { id: `${league}__custom__jantar`, leagueId: league, title: 'Jantar', accessMode: 'league' } as const;
  await hook('POST', 'fail', { call: 'commit', code: 'permission-denied', times: 1 });
  const creating = chat.createCustomChannel(dinner);
  expect(shown()).toBeUndefined();
  await expect(creating).rejects.toThrow();
  expect(shown()).toBeUndefined();

  const channel = await chat.createCustomChannel(dinner);
  await hook('POST', 'fail', { call: 'commit', code: 'permission-denied', times: 1 });
  await expect(chat.updateChatChannel({ ...channel, status: 'archived' })).rejects.toThrow();
  expect(shown()?.status).toBe('active');
  await chat.createCustomChannel({ ...dinner, title: 'Jantar de época' });
  expect(await storedChannel(channel.id)).toMatchObject({ title: 'Jantar de época', messageCount: 0 });
});

it('lets an admin write in a new channel at once', async () => {
  const chat = rita.get(ChatService);
  chat.startRealtimeChatForLeague(league);
  await expect.poll(() => chat.getChannelsForLeague(league).length).toBeGreaterThan(0);
  const { id } = await chat.createCustomChannel({ leagueId: league, title: 'Torneio', accessMode: 'league' });
  await chat.sendChannelMessage(id, 'Rita Melo', 'Olá');
  expect(chat.getChannelById(id)).toMatchObject({ messageCount: 1, lastMessageText: 'Olá' });
  chat.stopRealtimeChatForLeague(league);
});
