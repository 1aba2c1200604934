import { afterEach, expect, it } from 'vitest';

import { hasPassword } from '../accounts/accounts';
import { text, type Fields } from '../documents/values';
import { World } from '../world';
import { seeds, type SeedName } from './seeds';

const now = new Date('2026-09-16T10:00:00.000Z');

function laid(seed: SeedName): World {
  const world = new World(seed);
  seeds[seed](world, now);
  return world;
}

const all = (world: World, collection: string): Fields[] =>
  world.documents.list(collection).map(({ fields }) => fields);

afterEach(() => {
  delete process.env['TOVALO_SEED_PASSWORD'];
});

it('stands in the middle of a season, seen from any day', () => {
  const matches = all(laid('clube'), 'matches').map((match) => {
    const [teamA, teamB] = [match['teamA'], match['teamB']] as Fields[];
    const names = [...Object.values(teamA!), ...Object.values(teamB!)].map((name) => text(name).split(' ')[0]);
    return [match['scheduledDate'], match['courtName'], match['status'], names.join(' ')];
  });
  expect(matches).toEqual([
    ['2026-09-02', 'Campo 1', 'final', 'Ana Bruno Carla Duarte'],
    ['2026-09-15', 'Campo 1', 'scheduled', 'Ana Carla Bruno Duarte'],
    ['2026-09-19', 'Campo 1', 'scheduled', 'Ana Duarte Bruno Carla'],
    ['2026-09-02', 'Campo 2', 'final', 'Eva Filipe Gil Helena'],
    ['2026-09-15', 'Campo 2', 'submitted', 'Eva Gil Filipe Helena'],
    ['2026-09-19', 'Campo 2', 'scheduled', 'Eva Helena Filipe Gil'],
  ]);
});

it('numbers the messages of each channel without a gap', () => {
  const world = laid('clube');
  for (const { id, fields } of world.documents.list('chats')) {
    const sent = all(world, 'messages').filter(({ channelId }) => channelId === id);
    const last = sent.at(-1);
    expect(sent.map(({ sequence }) => sequence)).toEqual(sent.map((_, index) => index + 1));
    expect([fields['messageCount'], fields['lastMessageText']]).toEqual([last?.['sequence'], last?.['text']]);
  }
});

it('takes the password of its accounts from outside', () => {
  process.env['TOVALO_SEED_PASSWORD'] = 'Outra2026';
  expect(hasPassword(laid('limpo').accounts.get('plataforma')!, 'Outra2026')).toBe(true);
});

it('has a club that has not begun, and a place without any', () => {
  const [empty, clean] = [laid('vazio'), laid('limpo')];
  expect(all(empty, 'clubAccounts')).toMatchObject([{ id: 'clube-novo', name: 'Clube Novo', ownerUserId: 'olga' }]);
  expect(all(empty, 'users').map(({ id }) => id)).toEqual(['nuno', 'olga', 'plataforma']);
  expect(all(clean, 'clubAccounts')).toEqual([]);
  expect(all(clean, 'users').map(({ id }) => id)).toEqual(['plataforma']);
});
