import { runInInjectionContext, type Injector } from '@angular/core';

import { refuseReads } from '../../../../testing/answered-reads';
import { hook } from '../../../../testing/backend-hooks';
import { openPlayer } from '../../../../testing/player';
import { openWorld } from '../../../../testing/open-world';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { SeasonContextService } from '../../seasons/season-context.service';
import { injectBaseChannels } from './base-channels';

openWorld();

const division = 'liga-de-verao-season-1-division-1';
const divisionChannel = `liga-de-verao__division__${division}`;

let rita: Injector;

const storedChannel = async (id: string) => (await hook<{ data: ChatChannel }>('GET', `documents/chats/${id}`)).data;

async function prepareAs(language: 'pt-PT' | 'en-GB'): Promise<void> {
  const prepareBaseChannels = runInInjectionContext(rita, injectBaseChannels);
  await prepareBaseChannels(rita.get(LeagueContextService).availableLeagues().slice(0, 1), language);
}

beforeAll(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  rita = await openPlayer('rita');
  const leagues = await rita.get(FirebaseReadService).getAccessibleLeagues('rita');
  rita.get(LeagueContextService).setAvailableLeagues(leagues.filter(({ id }) => id === 'liga-de-verao'));
  await rita.get(SeasonContextService).refreshLeagueSeasons('liga-de-verao');
});

it('keeps the title of a channel if its division could not be read', async () => {
  const { id, data } = (
    await hook<{ id: string; data: Record<string, unknown> }[]>('GET', 'collections/divisions')
  ).find((stored) => stored.id === division)!;
  await hook('PUT', `documents/divisions/${id}`, { ...data, name: 'Ouro' });
  const before = await storedChannel(divisionChannel);

  const read = refuseReads('divisions', new Error('offline'));
  await prepareAs('pt-PT');
  expect(await storedChannel(divisionChannel)).toEqual(before);

  read.mockRestore();
  await prepareAs('en-GB');
  expect(await storedChannel(divisionChannel)).toMatchObject({ title: 'Ouro', subtitle: 'Ouro · division channel' });
});

it('does not change a channel when an admin with another language opens the chats', async () => {
  await prepareAs('en-GB');
  const before = await storedChannel(divisionChannel);
  await prepareAs('pt-PT');
  expect(await storedChannel(divisionChannel)).toEqual(before);
});
