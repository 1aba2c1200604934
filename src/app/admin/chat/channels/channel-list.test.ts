import { TestBed } from '@angular/core/testing';

import { hook } from '../../../../testing/backend-hooks';
import { openLeague } from '../../../../testing/opened-league';
import { openWorld } from '../../../../testing/open-world';
import { CodedError } from '../../../core/connection/failure.rules';
import { ChatService } from '../../../domain/chat/chat.service';
import { chatSectionTopic } from '../chat-section.topic';
import { channelListTopic } from './channel-list.topic';
import { leagueRostersTopic } from './league-rosters.topic';

openWorld();

it('shows why the channels failed to load, and loads them on retry', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await openLeague('liga-de-verao');
  const chat = TestBed.inject(ChatService);
  vi.spyOn(chat, 'refreshChannelsForLeague').mockRejectedValueOnce(new CodedError('unavailable'));
  const list = TestBed.runInInjectionContext(() => {
    const section = chatSectionTopic();
    return channelListTopic(section, leagueRostersTopic(section));
  });
  TestBed.tick();
  expect(list.loading()).toBe(true);
  await vi.waitFor(() => expect(list.failure()).toMatch(/Sem ligação/));

  list.readAgain();
  expect(list.failure()).toBeUndefined();
  await vi.waitFor(() => expect(list.loading()).toBe(false), { timeout: 15_000 });
  expect(list.failure()).toBeUndefined();
  expect(list.sections().length).toBeGreaterThan(0);
});
