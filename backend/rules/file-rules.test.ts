import { expect, it } from 'vitest';

import type { Caller } from '../accounts/account-world';
import { seeds } from '../seeds/seeds';
import { World } from '../world';
import { mayUseFile } from './file-rules';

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
const whoMay = (method: 'get' | 'create' | 'delete', path: string, more: object = {}): string =>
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
  ['friendly-match-events/liga-de-verao/event.png', 'olga rita ana eva'],
  ['profile-avatars/ana/avatar.png', 'ana'],
  [attachment, 'olga rita ana'],
  ['elsewhere/file.png', ''],
])('%s is stored by its people', (path, who) => {
  expect(whoMay('create', path)).toBe(who);
});

it('keeps the files of a channel among its readers, and each with its sender', () => {
  expect(whoMay('get', attachment)).toBe('olga rita ana');
  expect(whoMay('create', attachment, { stored: storedBy('ana') })).toBe('');
  expect(whoMay('create', attachment, { sent: { ...detailsOf(attachment, 'ana'), size: 1000 } })).toBe('ana');
  expect(whoMay('delete', attachment, { stored: storedBy('ana') })).toBe('olga rita ana');
  expect(whoMay('delete', attachment, { stored: storedBy('olga') })).toBe('olga rita');
});

it('leaves the picture of an event to whoever sent it, and to those who run the league', () => {
  const path = 'friendly-match-events/liga-de-verao/event.png';
  expect(whoMay('create', path, { stored: storedBy('ana') })).toBe('');
  expect(whoMay('delete', path, { stored: storedBy('ana') })).toBe('olga rita ana');
  expect(whoMay('delete', path, { stored: storedBy('eva') })).toBe('olga rita eva');
});

it('takes no more than a picture of its size', () => {
  const path = 'profile-avatars/ana/avatar.png';
  expect(whoMay('create', path, { sent: { ...detailsOf(path, 'ana', 'text/html'), size: 10 } })).toBe('');
  expect(whoMay('create', path, { sent: { ...detailsOf(path, 'ana'), size: 513 * 1024 } })).toBe('');
});

it('is quiet in a suspended club', () => {
  world.serve((draft) => draft.merge('clubAccounts/clube-marlume', { status: 'suspended' }));
  expect(whoMay('create', attachment)).toBe('');
  expect(whoMay('create', 'league-branding/liga-de-verao/logo/logo.png')).toBe('');
});
