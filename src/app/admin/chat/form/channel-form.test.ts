import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { hook } from '../../../../testing/backend-hooks';
import { enterLeague } from '../../../../testing/opened-league';
import { openWorld } from '../../../../testing/open-world';
import { refusal } from '../../../../testing/refusals';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { DocumentStore } from '../../../core/data/document-store';
import { leagueRostersTopic } from '../channels/league-rosters.topic';
import { ChatService } from '../../../domain/chat/chat.service';
import { chatSectionTopic } from '../chat-section.topic';
import { channelAvatarTopic } from '../detail/channel-avatar.topic';
import { channelEditTopic } from '../detail/channel-edit.topic';
import { channelCreationTopic } from './channel-creation.topic';
import { channelFormTopic } from './channel-form.topic';

openWorld();

it('shows why players failed to load, and loads them on retry', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await enterLeague('liga-de-verao', 'olga');
  const form = TestBed.runInInjectionContext(() => {
    const section = chatSectionTopic();
    return channelFormTopic(section, leagueRostersTopic(section), signal(undefined));
  });
  const listen = vi.spyOn(TestBed.inject(DocumentStore), 'listen').mockImplementation((_query, _found, failed) => {
    failed(refusal('internal'));
    return () => undefined;
  });
  form.change({ accessMode: 'players' });
  form.search('Eva');
  expect(form.arePlayersComing()).toBe(true);
  await vi.waitFor(() => expect(form.whyPlayersNotLoaded()).toContain('O servidor está ocupado'));

  listen.mockRestore();
  form.loadPlayers();
  await vi.waitFor(() => expect(form.view().results).toMatchObject([{ displayName: 'Eva Couto' }]));
  expect(form.whyPlayersNotLoaded()).toBeUndefined();
});

it('creates the same channel only once after a lost answer, and another one under its own id', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await enterLeague('liga-de-verao', 'olga');
  const creation = TestBed.runInInjectionContext(() => {
    const section = chatSectionTopic();
    return channelCreationTopic(section, leagueRostersTopic(section));
  });
  const chat = TestBed.inject(ChatService);
  const { createCustomChannel } = chat;
  vi.spyOn(chat, 'createCustomChannel').mockImplementation(async (wanted) => {
    await createCustomChannel(wanted);
    throw refusal('unavailable');
  });
  const create = async (title: string, accessMode: 'admins' | 'league') => {
    creation.form.change({ title, accessMode });
    await expect.poll(creation.canCreateAdminChatChannel).toBe(true);
    await creation.createAdminChatChannel();
  };
  await create('Comissão', 'admins');
  await create('Comissão', 'admins');
  await create('Festa', 'league');
  const stored = await hook<{ data: Record<string, unknown> }[]>('GET', 'collections/chats');
  const created = stored.filter(({ data }) => data['type'] === 'custom');
  expect(created.map(({ data }) => [data['title'], data['accessMode']]).sort()).toEqual([
    ['Comissão', 'admins'],
    ['Festa', 'league'],
  ]);
});

it('keeps a new channel that is being typed when an edited one is stored after its form was closed', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await enterLeague('liga-de-verao', 'olga');
  const { section, creation, editor } = TestBed.runInInjectionContext(() => {
    const section = chatSectionTopic();
    const rosters = leagueRostersTopic(section);
    const avatar = channelAvatarTopic(section, () => undefined);
    return {
      section,
      creation: channelCreationTopic(section, rosters),
      editor: channelEditTopic(section, rosters, avatar),
    };
  });
  TestBed.inject(ChatService).startRealtimeChatForLeague('liga-de-verao');
  const isGeneral = ({ title }: ChatChannel) => title === 'Geral';
  await expect.poll(() => section.channels().some(isGeneral)).toBe(true);
  creation.form.change({ title: 'Festa' });
  editor.openAdminChatEditChannel(section.channels().find(isGeneral)!);
  editor.form.change({ writeMode: 'admins' });
  const saved = editor.saveAdminChatEditedChannel();
  editor.closeAdminChatEditChannel();
  await saved;
  expect(creation.form.view().title).toBe('Festa');
  editor.openAdminChatEditChannel(section.channels().find(isGeneral)!);
  expect(editor.form.hasEdits()).toBe(false);
});
