/*
 * Checks which channels are selected for publishing a match, and when a selection is replaced. A
 * signal stands for the loaded channels, so setting it drives the topic through loading, later
 * updates and an empty league.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { aChatChannel } from '../../core/data/chat/chat-channel.fixture';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import { ChatService } from '../chat/chat.service';
import { publicationChoiceTopic, wholeLeague } from './publication-choice.topic';

it('waits for the channels, preselects one, and keeps the choice of the user when more are loaded', () => {
  const channels = signal<ChatChannel[] | undefined>(undefined);
  const chat = TestBed.inject(ChatService);
  // Reading the signal inside the mock lets the topic's computed values track it and update after
  // each `channels.set`.
  vi.spyOn(chat, 'answerChannelsForLeague').mockImplementation(() => channels());
  vi.spyOn(chat, 'getChannelsForLeague').mockImplementation(() => channels() ?? []);
  const choice = TestBed.runInInjectionContext(() => publicationChoiceTopic(signal('liga')));
  const open = { status: 'active', matchPublicationsEnabled: true } as const;
  const [general, first] = [
    aChatChannel({ ...open, id: 'global' }),
    aChatChannel({ ...open, id: 'um', type: 'division' }),
  ];

  expect([choice.begin(), choice.options()]).toEqual([true, undefined]);
  channels.set([first]);
  expect([...choice.chosen()]).toEqual(['um']);
  choice.toggle('um');
  channels.set([general, first]);
  // The general channel would be preselected in a new choice, but the user's empty selection stays
  // until `begin` gives a new id.
  expect([...choice.chosen()]).toEqual([]);
  expect(choice.begin()).toBe(true);
  expect([...choice.chosen()]).toEqual(['global']);
  channels.set([]);
  expect(choice.begin()).toBe(false);
});

// Channels that are not custom come first in each row, so `slice(0, count)` is the expected
// selection.
it.each([
  [['global', 'division', 'division', 'custom'], 3],
  [['custom', 'custom'], 1],
  [[], 0],
] as const)('preselects the whole league among %j', (types, count) => {
  const options = types.map((type, index) => ({ id: `${index}`, title: type, subtitle: '', type }));
  expect(wholeLeague(options)).toEqual(options.slice(0, count));
});
