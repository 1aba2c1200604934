import { FieldValue, type Firestore, type QueryDocumentSnapshot } from 'firebase-admin/firestore';

import { buildPlayerPoolId } from '../../src/app/core/names/competition-id.rules';
import { inGroups } from '../hosted/firestore';
import { beginning, isRebuilt, rebuildNextRows } from '../records/rebuild-rows';
import type { Project } from './project';

/** The documents of a club or a channel, by path. */
type Found = Map<string, QueryDocumentSnapshot>;

/** The collections whose documents belong to a club, by the field that says to what. The server derives the others. */
const partsOf = {
  clubId: [
    ...[
      'clubPlayers',
      'clubInvites',
      'clubInviteCodes',
      'clubJoinRequests',
      'clubYouTubeChannels',
      'clubYouTubeVideos',
    ],
    ...['trainingCoaches', 'trainingGroups', 'trainingEnrollments'],
  ],
  leagueId: [
    ...['leagueMembers', 'clubPlayerLeagueMemberships', 'playerInvites', 'seasonTransitions', 'friendlyMatches'],
    'adminAuditLogs',
  ],
  seasonId: ['playerAvailabilities'],
  divisionId: ['divisionMembers', 'seasonExitReasons', 'rounds', 'matches', 'penalties'],
  channelId: ['messages', 'chatReadStates', 'chatMessageReports', 'chatModerationLogs'],
} as const;

class Finder {
  readonly found: Found = new Map();
  constructor(private readonly database: Firestore) {}

  /** Adds these documents, and returns their ids. */
  async where(collection: string, field: string, values: readonly string[]): Promise<string[]> {
    const ids: string[] = [];
    for (const some of inGroups(values)) {
      const { docs } = await this.database.collection(collection).where(field, 'in', some).get();
      for (const one of docs) this.found.set(one.ref.path, one);
      ids.push(...docs.map(({ id }) => id));
    }
    return ids;
  }

  async parts(field: keyof typeof partsOf, values: readonly string[]): Promise<void> {
    await Promise.all(partsOf[field].map((collection) => this.where(collection, field, values)));
  }

  async below(path: string): Promise<void> {
    for (const collection of await this.database.doc(path).listCollections()) {
      for (const one of (await collection.get()).docs) this.found.set(one.ref.path, one);
    }
  }

  async itself(path: string): Promise<void> {
    const one = await this.database.doc(path).get();
    if (one.exists) this.found.set(path, one as QueryDocumentSnapshot);
  }
}

export async function documentsOfClub(database: Firestore, clubId: string): Promise<Found> {
  const finder = new Finder(database);
  await Promise.all([finder.itself(`clubAccounts/${clubId}`), finder.below(`clubAccounts/${clubId}`)]);
  const leagues = await finder.where('leagues', 'clubAccountId', [clubId]);
  const seasons = await finder.where('seasons', 'leagueId', leagues);
  const divisions = await finder.where('divisions', 'seasonId', seasons);
  const channels = [
    ...(await finder.where('chats', 'leagueId', leagues)),
    ...(await finder.where('chats', 'sharedGroupId', [`club:${clubId}`])),
  ];
  await finder.parts('clubId', [clubId]);
  await finder.parts('leagueId', leagues);
  await finder.parts('seasonId', seasons);
  await finder.parts('divisionId', [...divisions, ...seasons.map(buildPlayerPoolId)]);
  await finder.parts('channelId', [...new Set(channels)]);
  for (const leagueId of leagues) await finder.below(`leagueMemberAccess/${leagueId}`);
  return finder.found;
}

export async function documentsOfChannel(database: Firestore, channelId: string): Promise<Found> {
  const finder = new Finder(database);
  await finder.itself(`chats/${channelId}`);
  await finder.parts('channelId', [channelId]);
  return finder.found;
}

/** The lists that lose a league when it is deleted. */
const leagueLists: Readonly<Record<string, string>> = { clubPlayers: 'activeLeagueIds', chats: 'sharedLeagueIds' };

/** The database's code for a document that exists already. */
const exists = 6;
const codeOf = (error: unknown): number => Number(Object(error).code);

/** Creates the documents that are missing. Those that exist stay as they are. Returns the number of new ones. */
export async function bringBack(database: Firestore, found: Found): Promise<number> {
  const writer = database.bulkWriter();
  writer.onWriteError((error) => codeOf(error) !== exists && error.failedAttempts < 10);
  const created = new Set<string>();
  const create = async ([path, backup]: readonly [string, QueryDocumentSnapshot]) => {
    try {
      await writer.create(database.doc(path), backup.data());
      created.add(path);
    } catch (error) {
      if (codeOf(error) !== exists) throw error;
    }
  };
  const written = Promise.all([...found].map(create));
  await writer.flush();
  await written;

  const updated = [...found].flatMap(([path, backup]) => {
    const list = created.has(path) ? undefined : leagueLists[backup.ref.parent.path];
    const leagues = ((list && backup.get(list)) ?? []) as string[];
    const returned = leagues.filter((id) => created.has(`leagues/${id}`));
    if (!list || returned.length === 0) return [];
    return writer.update(database.doc(path), { [list]: FieldValue.arrayUnion(...returned) });
  });
  await writer.close();
  await Promise.all(updated);
  return created.size;
}

/** Rebuilds the rows that are derived from these documents, and those of the people in them. */
export async function rebuildRowsOf({ serve }: Project, found: Found): Promise<string[]> {
  const ids = new Map<string, Set<string>>();
  const add = (collection: string, id: string) =>
    ids.set(collection, (ids.get(collection) ?? new Set<string>()).add(id));
  for (const { ref, id } of found.values()) add(ref.parent.path, id);
  for (const one of found.values()) {
    const userId: unknown = one.get('userId');
    if (typeof userId === 'string' && userId && !one.ref.path.startsWith('chatReadStates/')) add('users', userId);
  }
  const sorted = new Map([...ids].map(([collection, some]) => [collection, [...some].sort()]));
  const aside: string[] = [];
  const rows = {
    idsAfter: (collection: string, after: string, count: number) =>
      Promise.resolve((sorted.get(collection) ?? []).filter((id) => id > after).slice(0, count)),
    count: (collection: string) => Promise.resolve(sorted.get(collection)?.length ?? 0),
    serve,
    setAside: (path: string, error: unknown) => {
      console.error(`${path} could not be brought up to date:`, error);
      aside.push(path);
    },
  };
  for (let progress = beginning; !isRebuilt(progress);) progress = await rebuildNextRows(rows, progress);
  return aside;
}
