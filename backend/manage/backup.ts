import { FieldValue, type Firestore, type QueryDocumentSnapshot } from 'firebase-admin/firestore';

import { buildPlayerPoolId } from '../../src/app/core/names/competition-id.rules';
import { inParts } from '../../src/app/core/tools/lists';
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
const alreadyExists = 6;

const isClubOrLeague = (path: string): boolean => /^(clubAccounts|leagues)\/[^/]+$/.test(path);

/**
 * Creates the documents that are missing. Those that exist stay as they are. In a club that still exists, former owners and
 * admins don't get their roles back. Returns the number of new documents.
 */
export async function bringBack(database: Firestore, found: Found): Promise<number> {
  const main = [...found.keys()].filter(isClubOrLeague).map((path) => database.doc(path));
  const stored = main.length > 0 ? await database.getAll(...main) : [];
  const missing = new Set(stored.flatMap(({ exists, ref }) => (exists ? [] : ref.path)));

  const create = async (backup: QueryDocumentSnapshot): Promise<number> => {
    const { path, parent } = backup.ref;
    try {
      await database.doc(path).create(backup.data());
      return 1;
    } catch (error) {
      if (Object(error).code !== alreadyExists) throw error;
    }
    const list = leagueLists[parent.path];
    const leagues = ((list && backup.get(list)) ?? []) as string[];
    const returned = leagues.filter((id) => missing.has(`leagues/${id}`));
    if (list && returned.length > 0) await database.doc(path).update({ [list]: FieldValue.arrayUnion(...returned) });
    return 0;
  };
  const club = stored.find(({ exists, ref }) => exists && ref.parent.path === 'clubAccounts');
  const admins = club && (await club.ref.collection('members').listDocuments()).map(({ id }) => id);
  const isFormerRole = (backup: QueryDocumentSnapshot) =>
    admins && (backup.get('role') ?? 'player') !== 'player' && !admins.includes(backup.get('userId') as string);
  const wanted = [...found.values()].filter((backup) => !isFormerRole(backup));
  // Clubs and leagues come last: after an interruption, they are still missing, and the command begins again.
  const [last, first] = [true, false].map((isLast) =>
    wanted.filter(({ ref }) => isClubOrLeague(ref.path) === isLast),
  ) as [QueryDocumentSnapshot[], QueryDocumentSnapshot[]];
  let count = 0;
  for (const some of [...inParts(first, 200), last]) {
    for (const created of await Promise.all(some.map(create))) count += created;
  }
  return count;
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
