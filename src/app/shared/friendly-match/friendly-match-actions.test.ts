import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import type { ChatChannelMembership } from '../../core/data/chat/chat-channel-membership.record';
import { mapFriendlyMatch } from '../../core/data/matches/friendly-match.record';
import { SupportSessionService } from '../../core/session/support-session.service';
import { ChatService } from '../../domain/chat/chat.service';
import { friendlyMatchActionsTopic } from './friendly-match-actions.topic';

const inHours = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString();

it.each([
  ['a reader of an announcement can join', 'open', ['bruno'], ['geral'], true],
  ['others can’t join', 'open', ['bruno'], [], false],
  ['a player can leave', 'open', ['ana', 'bruno'], [], true],
  ['a player can leave a full match', 'closed', ['ana', 'bruno'], [], true],
  ['a full match accepts no more players', 'closed', ['bruno'], ['geral'], false],
  ['a match can’t change after its start', 'open', ['bruno'], ['geral'], false, -1],
])('%s', (_, status, participantUserIds, readable, expected, hours = 1) => {
  const row = { canRead: true } as ChatChannelMembership;
  vi.spyOn(TestBed.inject(ChatService), 'getChannelMembership').mockImplementation((id) =>
    readable.includes(id) ? row : null,
  );
  const scene = { userId: signal('ana'), language: signal('pt-PT' as const), place: signal('') };
  const actions = TestBed.runInInjectionContext(() => friendlyMatchActionsTopic(scene));
  const publications = ['sexta', 'geral'].map((channelId) => ({ channelId, messageId: 'm' }));
  const match = mapFriendlyMatch('f', {
    ...{ leagueId: 'liga', creatorUserId: 'bruno', startsAt: inHours(hours), capacity: 4, level: 'm3' },
    ...{ status, participantUserIds, publications },
  })!;
  expect(actions.canToggleFriendlyMatch(match)).toBe(expected);
  expect(actions.canCancelFriendlyMatch({ ...match, creatorUserId: 'ana' })).toBe(hours > 0);
  vi.spyOn(TestBed.inject(SupportSessionService), 'active').mockReturnValue(true);
  expect(actions.canToggleFriendlyMatch(match)).toBe(expected && participantUserIds.includes('ana'));
});
