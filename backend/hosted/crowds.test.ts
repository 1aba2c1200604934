import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import { getLeagueIdFromDivisionId } from '../../src/app/core/names/competition-id.rules';
import { Draft, type DocumentChange } from '../documents/documents';
import { text, type Fields } from '../documents/values';
import { collectionNameOf } from '../records/changes';
import { isSource, sources } from '../records/records';
import { laySeed } from '../seeds/cached-seeds';
import { BusyDatabase, pause } from '../testing/busy-database';
import { World } from '../world';
import { follow } from './following';
import { PeopleWriter } from './people-writer';

const clubId = 'clube-marlume';
const generalChannel = `${clubId}__global`;
/** The league in which the writes happen. Its roster is open, and it has no matches yet. */
const leagueId = 'liga-mista';
const seasonId = `${leagueId}-season-1`;
const poolId = `${seasonId}-player-pool`;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const numbers = (count: number) => Array.from({ length: count }, (_, index) => index);

/** The limits of deployed functions: instances, and concurrent events for each of them. */
const instances = 10;
const eventsAtOnce = 80;
const longestBackOff = 600_000;

/** The trigger of a collection, with as many instances as possible. */
class Listener {
  private readonly writers: readonly PeopleWriter[];
  private busy = 0;
  private calls = 0;

  constructor(private readonly database: BusyDatabase) {
    this.writers = numbers(instances).map(() => new PeopleWriter(database.transact));
  }

  /** Retries failed events with exponential backoff, as the service does. */
  async hear(change: DocumentChange, rowsStand: () => void): Promise<void> {
    for (let backOff = 10_000; ; backOff = Math.min(backOff * 2, longestBackOff)) {
      while (this.busy === instances * eventsAtOnce) await pause(50);
      this.busy += 1;
      const writer = this.writers[this.calls++ % instances]!;
      try {
        return await follow(
          { id: change.path, change },
          {
            serve: async (work) => (await this.database.transact(work)).answer,
            writePeople(people) {
              rowsStand();
              return writer.write(people);
            },
          },
        );
      } catch {
        await pause(backOff);
      } finally {
        this.busy -= 1;
      }
    }
  }
}

type Batch = (draft: Draft) => void;

/** Stores one batch of writes each second, and runs the triggers. */
async function play(world: World, batches: readonly Batch[]) {
  const database = new BusyDatabase(world);
  const listeners = new Map(sources.map((source) => [source, new Listener(database)]));
  const heard = new Set<string>();
  let open = 0;
  let rowsAt = Date.now();
  for (const write of batches) {
    const draft = new Draft(world.documents);
    write(draft);
    for (const change of world.documents.apply(draft).filter(isSource)) {
      heard.add(collectionNameOf(change.path));
      open += 1;
      const listener = listeners.get(collectionNameOf(change.path))!;
      void listener.hear(change, () => (rowsAt = Date.now())).then(() => (open -= 1));
    }
    await vi.advanceTimersByTimeAsync(1000);
  }
  const lastBatch = Date.now() - 1000;
  while (open > 0) await vi.advanceTimersByTimeAsync(100);
  return { heard, rowsAfter: rowsAt - lastBatch, writes: database.writes };
}

const startSeason =
  (world: World, count: number): Batch =>
  (draft) => {
    const divisions = world.documents.find('divisions', { seasonId }).filter(({ id }) => id !== poolId);
    for (const number of numbers(count)) {
      const { id: divisionId } = divisions[number % divisions.length]!;
      const players = world.documents.find('divisionMembers', { divisionId });
      const nameOf = (place: number) => text(players[(number + place) % players.length]!.fields['displayName']);
      const round = { seasonId, divisionId };
      if (number % 2 === 0) draft.set(`rounds/${divisionId}-new-${number}`, round);
      draft.set(`matches/${divisionId}-new-${number}`, {
        ...round,
        status: 'scheduled',
        teamA: { player1Name: nameOf(0), player2Name: nameOf(1) },
        teamB: { player1Name: nameOf(2), player2Name: nameOf(3) },
      });
    }
    draft.merge(`leagues/${leagueId}`, { setupStatus: 'calendar_ready' });
    draft.merge(`seasons/${seasonId}`, { rosterLockedAt: 'now' });
  };

const changeSeason =
  (world: World): Batch =>
  (draft) => {
    const [league, closed, opened] = ['liga-de-verao', 'season-4', 'season-5'];
    draft.merge(`seasons/${league}-${closed}`, { status: 'closed' });
    draft.set(`seasons/${league}-${opened}`, { leagueId: league, status: 'active' });
    draft.merge(`seasonTransitions/${league}`, { closedSeasonId: `${league}-${closed}` });
    draft.merge(`leagues/${league}`, { setupUpdatedAt: 'now' });
    for (const { path, fields } of ['divisions', 'divisionMembers'].flatMap((kind) => world.documents.list(kind))) {
      if (!path.includes(`${league}-${closed}`)) continue;
      draft.set(path.replace(closed, opened), JSON.parse(JSON.stringify(fields).replaceAll(closed, opened)) as Fields);
    }
  };

const importPlayers =
  (batch: number): Batch =>
  (draft) => {
    draft.merge(`seasons/${seasonId}`, { updatedAt: batch });
    for (const number of numbers(50)) {
      const id = `${clubId}__player__new-${batch}-${number}`;
      const email = `new-${batch}-${number}@clube.test`;
      const player = { displayName: `Novo ${batch} ${number}`, email, accountStatus: 'invited' };
      draft.set(`clubPlayers/${id}`, { ...player, clubId, activeLeagueIds: [leagueId] });
      const place = { divisionId: poolId, clubPlayerId: id, playerId: id, leagueStatus: 'substitute' };
      draft.set(`divisionMembers/${poolId}-${id}`, { ...player, ...place });
      draft.set(`clubInvites/${id}`, { clubId, playerId: id, normalizedEmail: email, status: 'pending' });
    }
  };

/** Unlinks some accounts from their cards. Returns batches that link them again, like accepted invites. */
function takeUpAccounts(world: World, people: number, seconds: number): readonly Batch[] {
  const cards = world.documents.find('clubPlayers', { clubId, accountStatus: 'active' }).slice(0, people);
  const placesOf = (clubPlayerId: string) => world.documents.find('divisionMembers', { clubPlayerId });
  const earlier = new Draft(world.documents);
  for (const { path, id, fields } of cards) {
    earlier.merge(path, { userId: '', accountStatus: 'invited' });
    earlier.remove(`rights/${text(fields['userId'])}`);
    for (const place of placesOf(id)) earlier.merge(place.path, { userId: '' });
    for (const member of world.documents.find('leagueMembers', { clubPlayerId: id })) earlier.remove(member.path);
  }
  // Old channels slow the test down and don't affect the result.
  for (const { path } of world.documents.find('chats', { status: 'archived' })) earlier.remove(path);
  world.documents.apply(earlier);
  return numbers(seconds).map((second) => (draft) => {
    for (const { path, id, fields } of cards.filter((_, index) => index % seconds === second)) {
      const userId = text(fields['userId']);
      draft.merge(path, { userId, accountStatus: 'active' });
      for (const place of placesOf(id)) {
        const member = { leagueId: getLeagueIdFromDivisionId(text(place.fields['divisionId'])), userId };
        draft.merge(place.path, { userId });
        draft.set(`leagueMembers/${member.leagueId}__${userId}`, { ...member, role: 'player', status: 'active' });
      }
    }
  });
}

const tellEverybody: Batch = (draft) => {
  draft.set('messages/new', {
    channelId: generalChannel,
    leagueId,
    senderUserId: 'ana',
    text: 'Olá',
    mentionAll: true,
  });
  draft.merge(`chats/${generalChannel}`, { messageCount: 1, lastMessageText: 'Olá' });
};

const changeClub: Batch = (draft) => {
  draft.merge(`clubAccounts/${clubId}`, { name: 'Clube novo' });
  draft.merge(`clubAccounts/${clubId}/settings/adminDashboard`, { sections: {} });
  draft.set(`clubAccounts/${clubId}/members/ana`, { clubId, userId: 'ana', role: 'club_admin', status: 'active' });
  draft.set('adminAuditLogs/new', { leagueId, actorUserId: 'ana', action: 'league_admin.promoted' });
  draft.set('chatMessageReports/new', { reportedByUserId: 'ana', status: 'open' });
  draft.set(`playerAvailabilities/${seasonId}__ana`, { leagueId, seasonId, userId: 'ana', slots: [] });
  draft.set('penalties/new', { divisionId: `${seasonId}-division-1`, points: 1 });
  draft.set('users/new', { name: 'Ana' });
  draft.set(`users/ana/chatChannelPreferences/${generalChannel}`, { level: 'all' });
  draft.set('users/ana/pushTokens/new', { token: 'phone', enabled: true });
};

const disablePlayers: Batch = (draft) => {
  for (const id of ['ana', 'bruno', 'carla']) {
    draft.merge(`clubPlayers/${clubId}__player__${id}`, { accountStatus: 'disabled' });
  }
};

/** The moments with the most writes. Together they cover every collection that has a trigger. */
const moments: readonly (readonly [string, (world: World) => readonly Batch[]])[] = [
  ['the start of a season with 140 matches', (world) => [startSeason(world, 140)]],
  ['the start of a season with 500 matches', (world) => [startSeason(world, 500)]],
  ['the opening of the next season', (world) => [changeSeason(world)]],
  ['the import of 300 players with invites', () => numbers(6).map(importPlayers)],
  ['three accepted invites per second', (world) => takeUpAccounts(world, 24, 8)],
  ['a message that mentions all 300 people', () => [tellEverybody]],
  ['changes of the club by its owner', () => [changeClub]],
  ['the disabling of three players at the same moment', () => [disablePlayers]],
];
const unheard = new Set(sources);

it.each(moments)('updates all rows within 30 seconds after %s', async (_, batchesOf) => {
  const world = new World('busy');
  laySeed(world, 'grande');
  const { heard, rowsAfter, writes } = await play(world, batchesOf(world));
  for (const kind of heard) unheard.delete(kind);
  expect(rowsAfter).toBeLessThan(30_000);

  // Ignore the lists of the clubs' people: they have many writers, but are not urgent.
  const rows = [...writes].filter(([path]) => !path.startsWith('clubPeople/'));
  const [busiest, times] = rows.sort(([, a], [, b]) => b - a)[0] ?? [];
  expect(times ?? 0, busiest).toBeLessThanOrEqual(5);

  const matches = world.documents.list('matches').filter(({ id }) => id.includes('-new-'));
  expect(matches.filter(({ fields }) => (fields['playerUserIds'] as unknown[])?.length !== 4)).toEqual([]);
});

it('covers every collection that has a trigger', () => expect([...unheard]).toEqual([]));
