import { expect, it } from 'vitest';

import type { Caller } from '../accounts/account-world';
import { Draft } from '../documents/documents';
import { Timestamp, type Fields } from '../documents/values';
import { seeds } from '../seeds/seeds';
import { HostedDocuments } from '../testing/hosted-documents';
import { World } from '../world';
import { mayUseFile } from './file-rules';
import { rulesText } from './rules-file';

const world = new World('files');
seeds.clube(world, new Date());
const channel = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
const attachment = `chat-attachments/liga-de-verao/${channel}/file.png`;
const people = ['olga', 'rita', 'ana', 'eva', 'sofia', 'nuno'];

const callerOf = (uid: string): Caller => ({ uid, email: `${uid}@clube.test`, emailVerified: true, claims: {} });
const detailsOf = (path: string, uploadedByUserId: string, contentType = 'image/png') => ({
  path,
  contentType,
  cacheControl: '',
  metadata: { uploadedByUserId },
});
const storedBy = (uid: string) => ({
  ...detailsOf(attachment, uid),
  bytes: new Uint8Array(),
  downloadToken: '',
  storedAt: new Date(),
});
const whoMay = (method: 'get' | 'list' | 'create' | 'delete', path: string, more: object = {}): string =>
  people
    .filter((uid) => {
      const sent = method === 'create' ? { ...detailsOf(path, uid), size: 1000 } : undefined;
      const question = { method, path, stored: undefined, ...(sent && { sent }), ...more };
      return mayUseFile(callerOf(uid), world.documents, question);
    })
    .join(' ');

it.each([
  ['league-branding/liga-de-verao/logo/logo.png', 'olga rita'],
  ['club-training/clube-marlume/coaches/rui/photo.png', 'olga rita'],
  ['friendly-match-events/liga-de-verao/event.png', 'olga rita'],
  ['profile-avatars/ana/avatar.png', 'ana'],
  [attachment, 'olga rita ana'],
  ['elsewhere/file.png', ''],
])('allows uploads to %s only by: %s', (path, who) => {
  expect(whoMay('create', path)).toBe(who);
  // The server counts the uploads of the user whom a file names.
  const inNameOf = (uid: string) => ({ sent: { ...detailsOf(path, uid), size: 1000 } });
  expect(whoMay('create', path, inNameOf('duarte'))).toBe('');
});

it('lets members open a file by its path, but not list files', () => {
  for (const path of [
    'profile-avatars/ana/avatar.png',
    'league-branding/liga-de-verao/logo/logo.png',
    'club-training/clube-marlume/coaches/rui/photo.png',
    'friendly-match-events/liga-de-verao/event.png',
    attachment,
  ]) {
    expect([whoMay('get', path), whoMay('list', path)], path).toEqual([expect.stringContaining('ana'), '']);
  }
});

it('accepts files without the name of a user, as earlier releases store them', () => {
  for (const path of ['league-branding/liga-de-verao/logo/logo.png', attachment]) {
    const sent = { ...detailsOf(path, ''), metadata: { leagueId: 'liga-de-verao' }, size: 1000 };
    expect(whoMay('create', path, { sent }), path).toContain('olga rita');
  }
});

it('gives access to attachments only in their channel, and never replaces them', () => {
  expect(whoMay('get', attachment)).toBe('olga rita ana');
  expect(whoMay('create', attachment, { stored: storedBy('ana') })).toBe('');
  expect(whoMay('create', attachment, { sent: { ...detailsOf(attachment, 'ana'), size: 1000 } })).toBe('ana');
  expect(whoMay('delete', attachment, { stored: storedBy('ana') })).toBe('olga rita ana');
  expect(whoMay('delete', attachment, { stored: storedBy('olga') })).toBe('olga rita');
});

it('closes attachments to a former admin whose channel rows are still there', () => {
  const rights = world.documents.get('rights/rita')!;
  const change = (fields: Fields) => {
    const draft = new Draft(world.documents);
    draft.set(rights.path, fields);
    world.documents.apply(draft);
  };
  change({ ...rights.fields, runsLeagueIds: [], runsClubIds: [] });
  expect(whoMay('get', attachment)).toBe('olga ana');
  expect(whoMay('create', attachment)).toBe('olga ana');
  expect(whoMay('delete', attachment, { stored: storedBy('ana') })).toBe('olga ana');
  change(rights.fields);
});

it('gives admins the attachments of archived channels without a row, until they are removed', () => {
  const file = `chat-attachments/liga-de-verao/liga-de-verao__match__old/file.png`;
  const whoReads = () => [whoMay('get', file), whoMay('delete', file, { stored: { ...storedBy('ana'), path: file } })];
  expect(whoReads()).toEqual(['olga rita', 'olga rita ana']);
  const path = 'clubAccounts/clube-marlume/members/rita';
  const { fields } = world.documents.get(path)!;
  world.serve((draft) => draft.remove(path));
  expect(whoReads()).toEqual(['olga', 'olga ana']);
  world.serve((draft) => draft.set(path, fields));
});

it('gives admins of a single league the attachments of archived channels that another league shares with it', () => {
  const id = 'liga-de-verao__custom__old';
  const file = `chat-attachments/liga-de-verao/${id}/file.png`;
  const row = { leagueId: 'liga-noturna', role: 'league_admin', status: 'active' };
  const appoint = (userId: string) =>
    world.serve((draft) => draft.set(`leagueMembers/liga-noturna__${userId}`, { ...row, userId }));
  appoint('nuno');
  const shared = { leagueId: 'liga-de-verao', sharedLeagueIds: ['liga-de-verao', 'liga-noturna'], type: 'custom' };
  world.serve((draft) => draft.set(`chats/${id}`, { ...shared, accessMode: 'admins', status: 'active' }));
  world.serve((draft) => draft.merge(`chats/${id}`, { status: 'archived' }));
  expect(whoMay('get', file)).toBe('olga rita nuno');
  appoint('eva');
  expect(whoMay('get', file)).toBe('olga rita eva nuno');
  world.serve((draft) => ['eva', 'nuno'].forEach((userId) => draft.remove(`leagueMembers/liga-noturna__${userId}`)));
  expect(whoMay('get', file)).toBe('olga rita');
  expect(world.documents.get(`chatChannelMemberships/${id}__nuno`)).toBeUndefined();
});

it('lets only admins delete pictures of events, and never replaces them', () => {
  const path = 'friendly-match-events/liga-de-verao/event.png';
  expect(whoMay('create', path, { stored: storedBy('ana') })).toBe('');
  expect(whoMay('delete', path, { stored: storedBy('olga') })).toBe('olga rita');
});

const logo = 'league-branding/liga-de-verao/logo/logo.png';
const megabyte = 1024 * 1024;

it.each([
  ['profile-avatars/ana/avatar.png', 'image/webp', 0.5],
  [logo, 'image/png', 0.5],
  ['league-branding/liga-de-verao/banner/banner.png', 'image/jpeg', 5],
  ['club-training/clube-marlume/coaches/rui/photo.png', 'image/jpeg', 5],
  [attachment, 'image/gif', 20],
  [attachment, 'application/pdf', 50],
  [attachment, 'application/vnd.openxmlformats-officedocument.wordprocessingml.document', 50],
])('limits %s as %s to %d MB', (path, type, megabytes) => {
  const isAllowed = (contentType: string, size: number) =>
    people.some((uid) => {
      const sent = { ...detailsOf(path, uid, contentType), size };
      return mayUseFile(callerOf(uid), world.documents, { method: 'create', path, stored: undefined, sent });
    });
  expect(isAllowed(type, megabytes * megabyte)).toBe(true);
  expect(isAllowed(type, megabytes * megabyte + 1)).toBe(false);
  // A browser would run the first ones.
  for (const other of ['text/html', 'image/svg+xml', 'application/xhtml+xml', 'application/octet-stream', '']) {
    expect(isAllowed(other, 10), other).toBe(false);
  }
});

it('accepts a profile picture only with a confirmed address or from members of a club', () => {
  world.serve((draft) => draft.set('users/nova', { name: 'Nova' }));
  const isAllowed = (uid: string, emailVerified: boolean) => {
    const path = `profile-avatars/${uid}/avatar.png`;
    const question = {
      method: 'create',
      path,
      stored: undefined,
      sent: { ...detailsOf(path, uid), size: 10 },
    } as const;
    return mayUseFile({ ...callerOf(uid), emailVerified }, world.documents, question);
  };
  expect([isAllowed('nova', false), isAllowed('nova', true), isAllowed('ana', false)]).toEqual([false, true, true]);
});

it.each(['quietUntil', 'noFilesUntil'])('accepts no files from paused users: %s', (name) => {
  const until = Timestamp.at(new Date(Date.now() + 60_000));
  world.serve((draft) => draft.merge('rights/ana', { [name]: until }));
  expect([whoMay('create', attachment), whoMay('create', 'profile-avatars/ana/a.png')]).toEqual(['olga rita', '']);
  world.serve((draft) => draft.merge('rights/ana', { [name]: Timestamp.at(new Date(0)) }));
});

/**
 * Uses the emulator for documents, which understands the same language: the test stores each file as a document, with
 * the file's details as fields.
 */
it('gives the same answers as the emulator', { timeout: 120_000 }, async () => {
  const asDocuments = rulesText('storage.rules')
    .replace('firebase.storage', 'cloud.firestore')
    .replace('/b/{bucket}/o', '/databases/{database}/documents')
    .replaceAll('firestore.get(/databases/(default)/', 'get(/databases/$(database)/')
    .replace(/\bresource\.(?=contentType|size|metadata)/g, 'resource.data.');
  const hosted = await HostedDocuments.open(asDocuments);
  if (!hosted) return;
  const paths = [
    'friendly-match-events/liga-de-verao/events/event.png',
    'league-branding/liga-de-verao/logo/logo.png',
    'club-training/clube-marlume/coaches/photo.png',
    'profile-avatars/ana/pictures/avatar.png',
    attachment,
  ];
  for (const path of paths) {
    for (const sender of [undefined, 'ana']) {
      const stored = sender && { ...storedBy(sender), path };
      const file = (by: string) => ({ contentType: 'image/png', size: 1000, metadata: { uploadedByUserId: by } });
      world.serve((draft) => (sender ? draft.set(path, file(sender)) : draft.remove(path)));
      await hosted.keepUp(world.documents);
      for (const uid of ['olga', 'ana', 'eva']) {
        const uploads = [uid, 'duarte'].map((by) => ({ method: 'create' as const, by }));
        const others = sender
          ? [
              { method: 'get' as const, by: '' },
              { method: 'delete' as const, by: '' },
            ]
          : [];
        for (const { method, by } of [...uploads, ...others]) {
          const draft = new Draft(world.documents);
          const sent = { ...detailsOf(path, by), size: 1001 };
          if (method === 'create') draft.set(path, sent);
          else draft.remove(path);
          const there =
            method === 'get'
              ? await hosted.get(callerOf(uid), path)
              : await hosted.write(callerOf(uid), draft.changes(), world.documents);
          const more = method === 'create' ? { stored, sent } : { stored };
          const here = whoMay(method, path, more).split(' ').includes(uid);
          expect({ uid, method, by, path, sender, isAllowed: there }).toEqual({
            uid,
            method,
            by,
            path,
            sender,
            isAllowed: here,
          });
        }
      }
    }
    world.serve((draft) => draft.remove(path));
  }
});

it('denies changes in a suspended club', () => {
  world.serve((draft) => draft.merge('clubAccounts/clube-marlume', { status: 'suspended' }));
  expect(whoMay('create', attachment)).toBe('');
  expect(whoMay('create', 'league-branding/liga-de-verao/logo/logo.png')).toBe('');
  expect(whoMay('delete', attachment, { stored: storedBy('ana') })).toBe('');
});
