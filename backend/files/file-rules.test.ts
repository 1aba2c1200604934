/*
 * Checks who may upload, read and delete files, with the seeded club as the source of roles. Each
 * test filters the same list of people through a rule, so the expected names must keep the order
 * of `people`.
 */
import { expect, it } from 'vitest';

import { seeds } from '../seeds/seeds';
import { World } from '../world';
import { mayDelete, mayRead, mayUpload } from './file-rules';

const world = new World('files');
seeds.clube(world, new Date());
const channel = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
const attachment = `chat-attachments/liga-de-verao/${channel}/file.png`;
const details = { contentType: 'image/png', cacheControl: '', metadata: { uploadedByUserId: 'ana' } };
/**
 * Sofia and Nuno appear in no expected list: they show that outsiders are refused.
 */
const people = ['olga', 'rita', 'ana', 'eva', 'sofia', 'nuno'];

it.each([
  ['league-branding/liga-de-verao/logo/logo.png', ['olga', 'rita']],
  ['club-training/clube-marlume/coaches/rui/photo.png', ['olga', 'rita']],
  ['friendly-match-events/liga-de-verao/event.png', ['olga', 'rita', 'ana', 'eva']],
  ['profile-avatars/ana/avatar.png', ['ana']],
  [attachment, ['olga', 'rita', 'ana']],
  ['elsewhere/file.png', []],
])('%s is written by its people', (path, allowed) => {
  // 1000 bytes fit every folder, so the people decide the result, not the size.
  const may = (uid: string) => mayUpload(world.documents, uid, { path, ...details }, 1000);
  expect(people.filter(may)).toEqual(allowed);
});

it('keeps the files of a channel among its readers', () => {
  expect(people.filter((uid) => mayRead(world.documents, uid, attachment))).toEqual(['olga', 'rita', 'ana']);
  const file = { path: attachment, ...details, bytes: new Uint8Array(), downloadToken: '', storedAt: new Date() };
  expect(people.filter((uid) => mayDelete(world.documents, uid, file))).toEqual(['olga', 'rita', 'ana']);
  // Ana could delete the file above because it was hers. With Olga as the sender, Ana drops out.
  const ofOlga = { ...file, metadata: { uploadedByUserId: 'olga' } };
  expect(people.filter((uid) => mayDelete(world.documents, uid, ofOlga))).toEqual(['olga', 'rita']);
});
