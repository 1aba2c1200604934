import { afterEach, describe, expect, it } from 'vitest';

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

function grouped(records: readonly Fields[], label: (record: Fields) => string): ReadonlyMap<string, Fields[]> {
  const groups = new Map<string, Fields[]>();
  for (const record of records) {
    const group = groups.get(label(record));
    if (group) group.push(record);
    else groups.set(label(record), [record]);
  }
  return groups;
}

afterEach(() => {
  delete process.env['TOVALO_SEED_PASSWORD'];
});

it('is in the middle of a season on any date', () => {
  const matches = all(laid('clube'), 'matches').map((match) => {
    const teams = [match['teamA'], match['teamB']] as Fields[];
    const players = teams.flatMap(({ player1Name, player2Name }) => [player1Name, player2Name]);
    const names = players.map((name) => text(name).split(' ')[0]);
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

it.each(['clube', 'grande'] as const)('numbers the messages of each channel of "%s" without a gap', (seed) => {
  const world = laid(seed);
  const messages = grouped(all(world, 'messages'), ({ channelId }) => text(channelId));
  const miscounted = all(world, 'chats').filter(({ id, messageCount, lastMessageText }) => {
    const sent = (messages.get(text(id)) ?? []).toSorted((a, b) => Number(a['sequence']) - Number(b['sequence']));
    const isInOrder = sent.every(({ sequence }, index) => sequence === index + 1);
    return !isInOrder || messageCount !== sent.length || lastMessageText !== sent.at(-1)?.['text'];
  });
  expect(miscounted).toEqual([]);
});

it('takes the password of the accounts from the environment', () => {
  process.env['TOVALO_SEED_PASSWORD'] = 'Outra2026';
  expect(hasPassword(laid('limpo').accounts.get('plataforma')!, 'Outra2026')).toBe(true);
});

it('has one seed with an empty club, and one without clubs', () => {
  const [empty, clean] = [laid('vazio'), laid('limpo')];
  expect(all(empty, 'clubAccounts')).toMatchObject([{ id: 'clube-novo', name: 'Clube Novo', ownerUserId: 'olga' }]);
  expect(all(empty, 'users').map(({ id }) => id)).toEqual(['nuno', 'olga', 'plataforma']);
  expect(all(clean, 'clubAccounts')).toEqual([]);
  expect(all(clean, 'users').map(({ id }) => id)).toEqual(['plataforma']);
});

describe('the large club', () => {
  const countOf = (fields: readonly Fields[], label: (record: Fields) => string) =>
    Object.fromEntries([...grouped(fields, label)].map(([name, records]) => [name, records.length]));

  it('has three years of matches, and open work for its admins this week', () => {
    const world = laid('grande');
    const today = '2026-09-16';
    const nextWeek = '2026-09-23';
    const week = all(world, 'matches').filter((match) => text(match['scheduledDate']) < nextWeek);
    const when = (match: Fields) => (text(match['scheduledDate']) < today ? 'past' : 'to come');
    expect(countOf(week, (match) => `${text(match['status'])}, ${when(match)}`)).toEqual({
      'final, past': 1312,
      'submitted, past': 25,
      'conflict, past': 5,
      'scheduled, past': 10,
      'scheduled, to come': 40,
    });
    const asked = week.filter(
      ({ rescheduleMeta }) => (rescheduleMeta as Fields | undefined)?.['status'] === 'requested',
    );
    expect(asked).toHaveLength(6);
    expect(countOf(all(world, 'chats'), (chat) => `${text(chat['type'])} ${text(chat['status'])}`)).toEqual({
      'global active': 1,
      'division active': 26,
      'match active': 60,
      'match archived': 1312,
    });
    expect(countOf(all(world, 'clubPlayers'), (card) => text(card['accountStatus']))).toEqual({
      active: 300,
      disabled: 8,
    });
  });

  it('is the same at every start, except for the dates', () => {
    const [first, second] = [laid('grande'), laid('grande')];
    const jsonOf = (world: World, kind: string) => JSON.stringify(all(world, kind));
    for (const kind of ['users', 'divisionMembers', 'matches'])
      expect(jsonOf(second, kind) === jsonOf(first, kind)).toBe(true);
    const textsOf = (world: World) => JSON.stringify(all(world, 'messages').map(({ id, text }) => [id, text]));
    expect(textsOf(second) === textsOf(first)).toBe(true);
  });
});
