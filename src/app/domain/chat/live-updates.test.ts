import type { Injector } from '@angular/core';

import { hook } from '../../../testing/backend-hooks';
import { openPlayer } from '../../../testing/player';
import { openWorld } from '../../../testing/open-world';
import { ClubContextService } from '../../core/selection/club-context.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import { DocumentStore } from '../../core/data/document-store';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { ChatService } from './chat.service';

openWorld();

const leagues = ['liga-de-verao', 'liga-noturna'] as const;
const [summer, night] = leagues;
const general = 'clube-marlume__global';
const divisionOf = (league: string) => `${league}__division__${league}-season-1-division-1`;

let player: Injector;
let chat: ChatService;
let listeners: () => number;

/** Returns a function that counts the open listeners. */
function countListeners(documents: DocumentStore): () => number {
  const listen = documents.listen.bind(documents);
  let open = 0;
  vi.spyOn(documents, 'listen').mockImplementation((...args) => {
    const stop = listen(...args);
    open++;
    let isOpen = true;
    return () => {
      if (isOpen) open--;
      isOpen = false;
      stop();
    };
  });
  return () => open;
}

beforeAll(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  player = await openPlayer('ana');
  listeners = countListeners(player.get(DocumentStore));
  chat = player.get(ChatService);
});

it('has as many open listeners after a hundred changes of league as after one', async () => {
  const open = async (league: string) => {
    chat.startRealtimeChatForLeague(league, 'tabs');
    chat.startRealtimeChatForLeague(league);
    await expect
      .poll(() => chat.unreadOf(divisionOf(league)) !== undefined && chat.getChannelById(divisionOf(league)))
      .toBeTruthy();
    chat.startRealtimeMessagesForChannel(divisionOf(league));
  };
  const leave = (league: string) => {
    chat.stopRealtimeMessagesForChannel(divisionOf(league));
    chat.stopRealtimeChatForLeague(league);
    chat.stopRealtimeChatForLeague(league, 'tabs');
  };
  await open(summer);
  const afterOne = listeners();
  expect(afterOne).toBeGreaterThan(0);
  for (let change = 1; change <= 100; change++) {
    leave(leagues[(change - 1) % 2] ?? summer);
    await open(leagues[change % 2] ?? summer);
  }
  expect(listeners()).toBe(afterOne);

  leave(summer);
  expect(listeners()).toBe(0);
  expect(chat.getChannelById(divisionOf(summer))).toBeUndefined();
});

it('distinguishes a list that is not read yet from an empty one', async () => {
  const shown = () => chat.getChannelsForLeague(night).length > 0;
  chat.startRealtimeChatForLeague(night);
  expect([chat.answerChannelsForLeague(night), shown()]).toEqual([undefined, false]);
  await expect.poll(() => chat.answerChannelsForLeague(night)).not.toBeUndefined();
  expect(shown()).toBe(true);
  chat.stopRealtimeChatForLeague(night);
  expect(chat.answerChannelsForLeague(night)).toBeUndefined();
});

it('stays live until its last consumer stops it', async () => {
  chat.startRealtimeChatForLeague(summer, 'tabs');
  chat.startRealtimeChatForLeague(summer, 'tabs');
  chat.startRealtimeChatForLeague(summer);
  await expect.poll(() => chat.getChannelById(divisionOf(summer))).toBeDefined();
  chat.stopRealtimeChatForLeague(summer);
  expect(listeners()).toBeGreaterThan(0);
  chat.stopRealtimeChatForLeague(summer, 'tabs');
  expect(listeners()).toBe(0);
});

it('removes a channel when the user loses access, and restores it with the access', async () => {
  const division = divisionOf(night);
  const row = `documents/chatChannelMemberships/${division}__ana`;
  const { data } = await hook<{ data: object }>('GET', row);
  chat.startRealtimeChatForLeague(night);
  await expect.poll(() => chat.getVisibleChannelsForLeague(night).map(({ id }) => id)).toContain(division);

  await hook('PUT', row, { ...data, canWrite: false });
  const canSend = () => {
    const channel = chat.getChannelById(division);
    return channel && chat.canUserSendToChannel(channel);
  };
  await expect.poll(canSend).toBe(false);
  await hook('PUT', row, { ...data, canRead: false });
  await expect.poll(() => chat.getChannelById(division)).toBeUndefined();
  await hook('PUT', row, data);
  await expect.poll(canSend).toBe(true);
  chat.stopRealtimeChatForLeague(night);
});

describe('an archived channel', () => {
  const division = divisionOf(night);
  const archive = async (status: string) => {
    const { data } = await hook<{ data: object }>('GET', `documents/chats/${division}`);
    await hook('PUT', `documents/chats/${division}`, { ...data, status, archivedAt: '2026-09-16T10:00:00.000Z' });
  };
  const canSend = () => {
    const channel = chat.getChannelById(division);
    return channel && chat.canUserSendToChannel(channel);
  };
  afterEach(async () => {
    chat.stopRealtimeMessagesForChannel(division);
    chat.stopRealtimeChatForLeague(night);
    await archive('active');
  });

  it('is read only when the user opens it', async () => {
    await archive('archived');
    const carla = (await openPlayer('carla')).get(ChatService);
    const shown = () => carla.getVisibleChannelsForLeague(night, { includeArchived: true }).map(({ id }) => id);
    carla.startRealtimeChatForLeague(night);
    await expect.poll(shown).toEqual([general]);

    await carla.ensureChannel(division);
    expect(shown()).toContain(division);
    expect(carla.getChannelMembership(division)?.canWrite).toBe(false);
  });

  it.each([
    ['who have no row there', undefined],
    ['who have a row as players', { userId: 'rita', channelId: division, canRead: true, channelStatus: 'archived' }],
  ])('opens for admins %s', async (_, row) => {
    await archive('archived');
    if (row) await hook('PUT', `documents/chatChannelMemberships/${division}__rita`, row);
    const device = await openPlayer('rita', row ? 'rita2' : 'rita');
    const reader = device.get(FirebaseReadService);
    device.get(ClubContextService).setAvailableClubs(await reader.getAccessibleClubAccounts('rita'));
    const openLeagues = device.get(LeagueContextService);
    openLeagues.setAvailableLeagues(await reader.getAccessibleLeagues('rita'));
    openLeagues.selectLeagueById(night);
    const rita = device.get(ChatService);
    await rita.ensureChannel(division);
    expect(rita.getChannelMembership(division)).toMatchObject({ canRead: true, canWrite: false, canManage: true });
    rita.startRealtimeMessagesForChannel(division);
    await expect.poll(() => rita.getMessagesForChannelId(division).length).toBeGreaterThan(0);
  });

  it('stays readable if it was open when it was archived', async () => {
    chat.startRealtimeChatForLeague(night);
    await expect.poll(canSend).toBe(true);
    chat.startRealtimeMessagesForChannel(division);
    await archive('archived');
    await expect.poll(() => chat.getChannelById(division)?.status).toBe('archived');
    await expect.poll(() => chat.getChannelMembership(division)?.channelStatus).toBe('archived');
    expect(canSend()).toBe(false);
  });

  it('is the last one if the archive has just one full page', async () => {
    const { data } = await hook<{ data: object }>('GET', `documents/chats/${division}`);
    const add = (place: number) => {
      const archivedAt = new Date(Date.UTC(2026, 8, place + 1)).toISOString();
      return hook('PUT', `documents/chats/old-${place}`, { ...data, status: 'archived', archivedAt });
    };
    const hasMore = async () => {
      const olga = (await openPlayer('olga')).get(ChatService);
      await olga.loadArchivedChannels(night);
      return olga.hasMoreArchivedChannels(night);
    };
    for (let place = 0; place < 30; place++) await add(place);
    expect(await hasMore()).toBe(false);
    await add(30);
    expect(await hasMore()).toBe(true);
  });
});

it('follows match steps and mentions in channels that are not open, but no other messages', async () => {
  const division = divisionOf(summer);
  const bruno = (await openPlayer('bruno')).get(ChatService);
  for (const talk of [chat, bruno]) {
    talk.startRealtimeChatForLeague(summer);
    await expect.poll(() => talk.getChannelById(division)).toBeDefined();
  }
  bruno.startRealtimeMessagesForChannel(division);
  const texts = (messages: readonly ChatMessage[]) => messages.map(({ text }) => text);
  const sent = chat.getChannelById(division)?.messageCount ?? 0;
  const mentions = [{ userId: 'ana', displayName: 'Ana Reis', leagueId: summer }];
  await bruno.sendChannelMessage(division, 'Bruno Sá', 'Até logo!');
  await bruno.sendChannelMessage(division, 'Bruno Sá', 'Vens, @Ana Reis?', { mentions });
  await expect.poll(() => chat.getChannelById(division)?.messageCount).toBe(sent + 2);
  const mentioned = () => texts(chat.getMentionNotificationMessagesForChannelId(division));
  await expect.poll(mentioned).toEqual(['Vens, @Ana Reis?']);
  await bruno.deleteChannelMessage(bruno.getMessagesForChannelId(division).at(-1)!.id);
  await expect.poll(mentioned).toEqual([]);

  const step = { happened: 'substitute_requested' };
  const time = new Date().toISOString();
  const message = { channelId: division, leagueId: summer, kind: 'system', text: 'Falta um jogador.', step };
  await hook('PUT', 'documents/messages/step', { ...message, notificationEvent: true, firestoreCreatedAt: time });
  await expect.poll(() => texts(chat.getMessagesForChannelId(division))).toEqual(['Falta um jogador.']);
  chat.stopRealtimeChatForLeague(summer);
});

it('follows the channels of a club without a selected league', async () => {
  const club = 'clube-marlume';
  const shown = () => chat.getVisibleChannelsForClub(club).map(({ id }) => id);
  chat.startRealtimeChatForClub(club);
  await expect.poll(shown).toEqual([`${club}__global`]);
  expect(chat.getUnreadCountForVisibleChannelsForClub(club)).toBeGreaterThan(0);
  chat.stopRealtimeChatForClub(club);
  expect([listeners(), shown()]).toEqual([0, []]);
});

it('drops all state when the user signs out', async () => {
  chat.startRealtimeChatForLeague(summer);
  await expect.poll(() => chat.getChannelById(divisionOf(summer))).toBeDefined();
  await chat.ensureLatestMessagesForChannel(divisionOf(summer));
  expect(chat.messages()).not.toEqual([]);

  const late = chat.refreshChannelsForLeague(night);
  player.get(CurrentUserService).clearCurrentUser();
  chat.markChannelAsReadById('any');
  await late;
  expect(listeners()).toBe(0);
  expect([chat.messages(), chat.getChannelsForLeague(summer), chat.getChannelsForLeague(night)]).toEqual([[], [], []]);
});
