import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { mapChatMessageReport } from '../../../core/data/chat/chat-message-report.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { ChatService } from '../../../domain/chat/chat.service';
import type { ChatSectionTopic } from '../chat-section.topic';
import { moderationTopic } from './moderation.topic';

it('keeps the loaded reports while another league is selected', async () => {
  const report = mapChatMessageReport('r', { leagueId: 'verao', messageText: 'Olá', status: 'open' });
  const chat = {
    getChannelById: () => undefined,
    getChannelMembership: () => undefined,
    ensureChannels: async () => [],
  };
  const reader = {
    getChatMessageReportsForLeague: async () => [report],
    getChatModerationLogsForLeague: async () => [],
  };
  TestBed.overrideProvider(ChatService, { useValue: chat });
  TestBed.overrideProvider(FirebaseReadService, { useValue: reader });
  const selectedLeague = signal({ id: 'verao' });
  const section = { selectedLeague, language: signal('pt-PT') } as unknown as ChatSectionTopic;
  const moderation = TestBed.runInInjectionContext(() => moderationTopic(section));
  await moderation.loadAdminChatModerationLogs();
  selectedLeague.set({ id: 'noturna' });
  expect(moderation.reports().map(({ id }) => id)).toEqual(['r']);
});
