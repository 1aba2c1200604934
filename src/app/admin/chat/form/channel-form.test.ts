import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { hook } from '../../../../testing/backend-hooks';
import { enterLeague } from '../../../../testing/opened-league';
import { openWorld } from '../../../../testing/open-world';
import { refusal } from '../../../../testing/refusals';
import { DocumentStore } from '../../../core/data/document-store';
import { leagueRostersTopic } from '../channels/league-rosters.topic';
import { chatSectionTopic } from '../chat-section.topic';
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
  await vi.waitFor(() => expect(form.whyPlayersUnread()).toContain('O servidor está ocupado'));

  listen.mockRestore();
  form.loadPlayers();
  await vi.waitFor(() => expect(form.view().results).toMatchObject([{ displayName: 'Eva Couto' }]));
  expect(form.whyPlayersUnread()).toBeUndefined();
});
