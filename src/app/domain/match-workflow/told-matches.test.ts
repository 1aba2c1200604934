import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { CodedError } from '../../core/connection/failure.rules';
import { aChatChannel } from '../../core/data/chat/chat-channel.fixture';
import { aChatMessage } from '../../core/data/chat/chat-message.fixture';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { aMatch } from '../../core/data/matches/match.fixture';
import { ChatService } from '../chat/chat.service';
import { refreshToldMatches } from './told-matches';
import { MatchService } from '../matches/match.service';

const match = aMatch();
const other = aMatch({ id: `${match.divisionId}-round-1-match-2` });
const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString();
const told = (id: string, about: Partial<ChatMessage> = {}) =>
  aChatMessage({
    id,
    kind: 'system',
    divisionId: match.divisionId,
    matchId: match.id,
    createdAt: minutesAgo(0),
    ...about,
  });

it('reads a match again once somebody tells that it has changed', async () => {
  const messages = signal<readonly ChatMessage[]>([]);
  const channels = signal([aChatChannel({ type: 'match', matchId: other.id, divisionId: other.divisionId })]);
  const chat = { messages, getChannelsForLeague: () => channels() };
  TestBed.configureTestingModule({ providers: [{ provide: ChatService, useValue: chat }] });
  const read = vi
    .spyOn(TestBed.inject(FirebaseReadService), 'getMatchById')
    .mockResolvedValue({ ...match, status: 'submitted' });
  const matches = TestBed.inject(MatchService);
  matches.setSeasonMatches(match.seasonId, [match, other]);
  TestBed.runInInjectionContext(refreshToldMatches);

  const known = [
    told('before this run', { createdAt: minutesAgo(10) }),
    told('by a person', { kind: 'user' }),
    told('not loaded', { divisionId: 'liga-season-1-division-2', matchId: 'elsewhere' }),
  ];
  messages.set(known);
  TestBed.tick();
  expect(read).not.toHaveBeenCalled();

  read.mockRejectedValueOnce(new CodedError('unavailable'));
  messages.set([...known, told('result'), told('approval')]);
  TestBed.tick();
  await new Promise((resolve) => setTimeout(resolve));
  window.dispatchEvent(new Event('online'));
  await expect.poll(() => matches.getMatchById(match.divisionId, match.id)?.status).toBe('submitted');
  expect(matches.getMatchById(match.divisionId, other.id)?.status).toBe('scheduled');

  messages.set([...messages()]);
  TestBed.tick();
  expect(read).toHaveBeenCalledTimes(2);

  read.mockClear();
  channels.update((open) => open.map((channel) => ({ ...channel, status: 'archived' })));
  TestBed.tick();
  await vi.waitFor(() => expect(read.mock.calls.flat()).toContain(other.id));
});
