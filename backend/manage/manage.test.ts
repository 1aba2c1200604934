import { randomUUID } from 'node:crypto';
import { setTimeout } from 'node:timers/promises';

import { initializeApp } from 'firebase-admin/app';
import { FieldValue, getFirestore, type Firestore } from 'firebase-admin/firestore';
import { describe, expect, inject, it, onTestFinished } from 'vitest';

import type { KnownAccount } from '../accounts/account-world';
import { texts } from '../documents/values';
import { callables } from '../functions/callables';
import type { Payload } from '../functions/payload';
import { clearAway } from '../hosted/clear-away';
import { toHosted } from '../hosted/firestore';
import { laySeed } from '../seeds/cached-seeds';
import { answering } from '../testing/document-emulator';
import { World } from '../world';
import { bringBack, documentsOfChannel, documentsOfClub, rebuildRowsOf } from './backup';
import { deleteClub } from './club';
import { changeOwner } from './owner';
import { deleteAgain, deletePerson } from './person';
import { Project } from './project';

const clubId = 'clube-marlume';
const address = inject('hostedDatabase');

/** Opens a project on the database's emulator, with a seeded club and a copy of it in the database "restored". */
async function openProject(prepare: (world: World) => void = () => undefined) {
  await answering(address);
  process.env['FIRESTORE_EMULATOR_HOST'] = address;
  const app = initializeApp({ projectId: `demo-${randomUUID()}` }, randomUUID());
  const [database, backup] = [getFirestore(app), getFirestore(app, 'restored')];
  const world = new World('manage');
  laySeed(world, 'clube');
  prepare(world);
  for (const one of [database, backup]) {
    const batch = one.batch();
    for (const { path, fields } of world.documents.all()) batch.set(one.doc(path), toHosted(fields) as object);
    await batch.commit();
  }
  const known = world.accounts.all();
  const project = new Project(database, {
    read: (keys) =>
      Promise.resolve(
        new Map(
          keys.flatMap((key): [string, KnownAccount][] =>
            known.flatMap((one) => (key === one.uid || key === `mailto:${one.email}` ? [[key, one]] : [])),
          ),
        ),
      ),
    make: () => Promise.reject(new Error('No other service is needed.')),
  });
  const emptied: string[] = [];
  let isOver = false;
  const removeAll = async () => {
    while (!isOver) {
      // The server also repeats a failed removal.
      await removeAway(project, emptied).catch(console.error);
      await setTimeout(300);
    }
  };
  const removing = removeAll();
  onTestFinished(() => {
    isOver = true;
    return removing;
  });
  return { project, backup, emptied, world, account: (uid: string) => world.accounts.get(uid)! };
}

/** Does what the server does in the background, and adds the deleted files and folders to `emptied`. */
async function removeAway({ database, serve }: Project, emptied: string[]): Promise<void> {
  const emptyFolder = ({ folder }: { folder: string }) => Promise.resolve(void emptied.push(folder));
  const clearing = { serve, emptyFolder, isTimeUp: () => false };
  for (const removal of (await database.collection('removals').get()).docs) await clearAway(removal, clearing);
}

/** All documents, without the times of writes, the order of lists, and null, which `clubPeople` has for former members. */
async function contents(database: Firestore): Promise<ReadonlyMap<string, string>> {
  const found = new Map<string, string>();
  const read = async (collections: Awaited<ReturnType<Firestore['listCollections']>>): Promise<void> => {
    for (const collection of collections) {
      for (const reference of await collection.listDocuments()) {
        const fields = (await reference.get()).data();
        const plain = (_: string, value: unknown): unknown => {
          if (Array.isArray(value)) return [...(value as unknown[])].sort();
          if (typeof value !== 'object' || value === null) return value;
          const named = Object.entries(value).filter(
            ([name, inner]) => inner !== null && !/^(firestoreU|u)pdatedAt$/.test(name),
          );
          return Object.fromEntries(named.sort(([a], [b]) => (a < b ? -1 : 1)));
        };
        if (fields) found.set(reference.path, JSON.stringify(fields, plain));
        await read(await reference.listCollections());
      }
    }
  };
  await read(await database.listCollections());
  return found;
}

// A second try, because the emulator sometimes refuses a command's transaction that collides with a removal.
describe.skipIf(!address)('the commands for platform staff', { retry: 1 }, () => {
  it('give a club to another owner, and take the dashboard from the former one', async () => {
    const { project, account } = await openProject();
    await project.change((_, draft) => changeOwner(draft, clubId, account('nuno')));
    const read = async (path: string) => (await project.database.doc(path).get()).data();
    expect(await read(`clubAccounts/${clubId}`)).toMatchObject({ ownerUserId: 'nuno', ownerDisplayName: 'Nuno Lima' });
    expect(await read(`clubAccounts/${clubId}/members/nuno`)).toMatchObject({ role: 'club_owner', status: 'active' });
    expect(await read(`clubAccounts/${clubId}/members/olga`)).toBeUndefined();
    expect(await read('rights/nuno')).toMatchObject({ runsClubIds: [clubId] });
    expect(await read('rights/olga')).toMatchObject({ runsClubIds: [] });
  });

  it('delete a club, and bring it back from a backup with all rows, without touching the others', async () => {
    const { project, backup, emptied } = await openProject();
    const { database } = project;
    const before = await contents(database);
    await deleteClub(project, clubId);
    expect(emptied).toEqual(expect.arrayContaining([`club-training/${clubId}`, 'league-branding/liga-de-verao']));
    const left = [...(await contents(database)).keys()].filter((path) => /marlume|liga-/.test(path));
    expect(left).toEqual([]);

    await database.doc('clubAccounts/clube-selvane').update({ name: 'Clube Selvane II' });
    await bringBack(database, await documentsOfClub(backup, clubId));
    expect(await rebuildRowsOf(project, await documentsOfClub(database, clubId))).toEqual([]);
    const after = await contents(database);
    const changed = [...before].filter(([path, fields]) => after.get(path) !== fields).map(([path]) => path);
    expect(changed).toEqual(['clubAccounts/clube-selvane']);
  });

  it('bring back a league after an interruption, but not the rights of a former owner', async () => {
    const { project, backup, account } = await openProject();
    const { database } = project;
    await project.change((_, draft) => changeOwner(draft, clubId, account('nuno')));
    const before = await contents(database);
    // A league is missing, and cards no longer name it. An interrupted command has already brought back the rest.
    const leagueId = 'liga-noturna';
    await database.doc(`leagues/${leagueId}`).delete();
    const cards = await database.collection('clubPlayers').where('activeLeagueIds', 'array-contains', leagueId).get();
    for (const { ref } of cards.docs) await ref.update({ activeLeagueIds: FieldValue.arrayRemove(leagueId) });

    await bringBack(database, await documentsOfClub(backup, clubId));
    await rebuildRowsOf(project, await documentsOfClub(database, clubId));
    const after = await contents(database);
    expect(after).toEqual(before);
  });

  it('bring back a channel, and leave messages that were written since', async () => {
    const { project, backup } = await openProject();
    const { database } = project;
    const [channel] = (await database.collection('chats').where('type', '==', 'division').limit(1).get()).docs;
    const before = await contents(database);
    const lost = await documentsOfChannel(database, channel!.id);
    for (const path of lost.keys()) await database.doc(path).delete();
    await database.doc('messages/new').set({ channelId: channel!.id, text: 'Olá' });
    expect(await bringBack(database, await documentsOfChannel(backup, channel!.id))).toBe(lost.size);
    await rebuildRowsOf(project, await documentsOfChannel(database, channel!.id));
    const after = new Map(await contents(database));
    expect(after.delete('messages/new')).toBe(true);
    expect(after).toEqual(before);
  });

  it('delete everything that a player has written, sent or asked for, also where others have stored it', async () => {
    const channelId = 'clube-marlume__global';
    const about = { channelId, messageId: 'own', messageSenderName: 'Ana Reis', messageTextPreview: 'Estou grávida' };
    const picture = `chat-attachments/liga-de-verao/${channelId}/ecografia.png`;
    const files = [picture, `${picture}.thumbnail.webp`, 'profile-avatars/ana/a.png', 'profile-avatars/bruno/a.png'];
    const { project, emptied, world, account } = await openProject((club) => {
      const call = (uid: string, name: string, data: Payload) => {
        const caller = { ...club.accounts.get(uid)!, claims: {} };
        return callables.get(name)!({ world: club, caller, data, origin: '', from: '' } as never);
      };
      const [group] = club.documents.list('trainingGroups').filter(({ fields }) => {
        const players = texts(fields['participantUserIds']);
        return fields['status'] === 'open' && fields['clubId'] === clubId && !players.includes('ana');
      });
      call('ana', 'requestTrainingGroupJoin', { clubId, groupId: group!.id });
      const startsAt = new Date(Date.now() + 86_400_000).toISOString();
      const game = { leagueId: 'liga-de-verao', channelIds: [channelId], startsAt, capacity: 4, level: 'm3' };
      for (const uid of ['ana', 'bruno']) call(uid, 'createFriendlyMatch', game);
      for (const { id } of club.documents.find('friendlyMatches', { creatorUserId: 'bruno' })) {
        call('ana', 'toggleFriendlyMatchParticipation', { friendlyMatchId: id });
        const played = { ...club.documents.get(`friendlyMatches/${id}`)!.fields, startsAt: '2026-01-01T18:00:00.000Z' };
        club.serve((draft) => draft.set('friendlyMatches/played', played));
      }
      club.serve((draft) => {
        const [place] = draft.find('divisionMembers', { userId: 'ana' });
        draft.merge(place!.path, { seasonRosterExit: { status: 'withdrawn', reason: 'Gravidez' } });
        const own = { channelId, senderUserId: 'ana', senderName: 'Ana Reis', text: 'Estou grávida' };
        draft.set('messages/own', { ...own, attachment: { name: 'ecografia.png', storagePath: picture } });
        const reaction = { userId: 'ana', senderName: 'Ana Reis', emoji: '👍' };
        const reactions = { reactions: [reaction], reactionsByUser: { ana: reaction } };
        draft.set('messages/other', { channelId, senderUserId: 'bruno', text: 'Quem joga?', ...reactions });
        draft.set('chatMessageReports/a', { ...about, reportedByUserId: 'bruno', messageSenderUserId: 'ana' });
        draft.set('chatModerationLogs/a', { ...about, deletedByUserId: 'rita', attachmentName: 'ecografia.png' });
      });
      const file = { contentType: '', cacheControl: '', metadata: {}, downloadToken: '', storedAt: new Date() };
      for (const path of files) club.files.put({ ...file, path, bytes: new Uint8Array() });
    });
    const naming = async () =>
      [...(await contents(project.database))].flatMap(([path, fields]) => {
        const isTold = path.startsWith('adminAuditLogs/') || fields.includes('"kind":"system"');
        return !isTold && /Ana Reis|ana@clube|profile-avatars|[Gg]r[aá]vid|ecografia/.test(fields)
          ? path.split('/')[0]!
          : [];
      });
    expect(await naming()).toEqual(
      expect.arrayContaining([
        ...['chatMessageReports', 'chatModerationLogs', 'clubAccounts', 'messages', 'seasonExitReasons'],
        'userNotifications',
      ]),
    );
    await deletePerson(project, account('ana'));
    await removeAway(project, emptied);
    expect(await naming()).toEqual([]);
    for (const folder of emptied) world.files.removeFolder({ folder });
    expect(world.files.all().map(({ path }) => path)).toEqual(['profile-avatars/bruno/a.png']);
  });

  it('delete a player or an admin, but not the results, and again after a backup has brought them back', async () => {
    const { project, backup, emptied, account } = await openProject();
    const { database } = project;
    const channelId = 'clube-marlume__global';
    const picture = `chat-attachments/liga-de-verao/${channelId}/court.webp`;
    for (const [id, storagePath] of Object.entries({ picture, forged: 'chat-attachments/liga-de-verao' })) {
      await database.doc(`messages/${id}`).set({ channelId, senderUserId: 'ana', attachment: { storagePath } });
    }
    await expect(deletePerson(project, account('olga'))).rejects.toThrow(`owns ${clubId}`);
    const matches = async () =>
      (await database.collection('matches').where('playerIds', 'array-contains', `${clubId}__player__ana`).get()).docs;
    const played = (await matches()).map((match) => match.get('sets') as unknown);
    await deletePerson(project, account('ana'));
    await removeAway(project, emptied);
    expect(new Set(emptied.filter((path) => path.startsWith('chat-')))).toEqual(
      new Set([picture, `${picture}.thumbnail.webp`]),
    );

    const found = await matches();
    expect(found.map((match) => match.get('sets') as unknown)).toEqual(played);
    expect(JSON.stringify(found.map((match) => match.data()))).toMatch(/"player1Name":"Ex-jogador \w{4}"/);
    // System messages may still name the person.
    const naming = async () =>
      [...(await contents(database))].flatMap(([path, fields]) =>
        /Ana Reis|ana@clube/.test(fields) && !fields.includes('"kind":"system"') ? path : [],
      );
    expect(await naming()).toEqual([]);
    expect((await database.doc('users/ana').get()).exists).toBe(false);
    await deletePerson(project, account('rita'));
    await removeAway(project, emptied);
    expect([...(await contents(database)).keys()].filter((path) => path.endsWith('rita'))).toEqual([
      'deletedPeople/rita',
    ]);

    for (const { ref } of found) await ref.delete();
    await bringBack(database, await documentsOfClub(backup, clubId));
    expect(await naming()).not.toEqual([]);
    await deleteAgain(project);
    await removeAway(project, emptied);
    expect(await naming()).toEqual([]);
  });
});
