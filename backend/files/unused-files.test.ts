import { afterEach, beforeEach, expect, it, vi } from 'vitest';

import { Draft } from '../documents/documents';
import { maps } from '../documents/values';
import { openWorld } from '../functions/calls.fixture';
import { follow } from '../hosted/following';
import type { Work } from '../hosted/replay';

const leagueId = 'liga-de-verao';
const clubId = 'clube-marlume';
const channelId = `${clubId}__global`;
const hours = (count: number) => vi.setSystemTime(Date.now() + count * 3_600_000);
const addressOf = (path: string) =>
  `https://firebasestorage.googleapis.com/v0/b/test/o/${encodeURIComponent(path)}?alt=media&token=a`;

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

function openFiles() {
  const opened = openWorld();
  const { world } = opened;
  const upload = (path: string, { size = 1, by = 'ana' } = {}) =>
    world.storeFile({
      path,
      contentType: 'image/png',
      cacheControl: '',
      metadata: { uploadedByUserId: by },
      downloadToken: 'a',
      storedAt: new Date(),
      bytes: { length: size } as Uint8Array,
    });
  const stored = () => world.files.all().map(({ path }) => path);
  /** Files are only checked at the next upload. */
  const check = () => {
    upload('profile-avatars/eva/next.png');
    world.files.remove('profile-avatars/eva/next.png');
  };
  return { ...opened, upload, stored, check };
}

const attachment = `chat-attachments/${leagueId}/${channelId}/a.png`;
const logo = `league-branding/${leagueId}/logo/a.png`;
const picture = `league-branding/${leagueId}/chat-channel-avatars/x/a.png`;
const coach = `club-training/${clubId}/coaches/rui/a.png`;
const event = `friendly-match-events/${leagueId}/a.png`;

it.each<[path: string, record: string, fields: object, without: object]>([
  [attachment, 'messages/a', { channelId, attachment: { storagePath: attachment, url: addressOf(attachment) } }, {}],
  [logo, `leagues/${leagueId}`, { logoUrl: addressOf(logo) }, { logoUrl: '' }],
  [logo, 'leagues/liga-noturna', { logoUrl: addressOf(logo) }, { logoUrl: '' }],
  [logo, `clubAccounts/${clubId}`, { logoUrl: addressOf(logo), logoStoragePath: logo }, { logoUrl: '' }],
  [picture, `chats/${channelId}`, { avatarUrl: addressOf(picture), avatarStoragePath: picture }, { avatarUrl: '' }],
  [coach, 'trainingCoaches/a', { clubId, photoUrl: addressOf(coach), photoStoragePath: coach }, { photoUrl: '' }],
  [event, 'friendlyMatches/a', { leagueId, imageUrl: addressOf(event), imageStoragePath: event }, { imageUrl: '' }],
])('deletes %s a day after its upload, or after %s has stopped to show it', (path, record, shown, without) => {
  const { world, upload, stored, check } = openFiles();
  const before = world.documents.get(record)?.fields ?? {};
  const change = (fields: object) => world.serve((draft) => draft.set(record, { ...before, ...fields } as never));
  upload(path);
  hours(23);
  check();
  expect(stored()).toEqual([path]);
  hours(2);
  check();
  expect(stored()).toEqual([]);

  upload(path);
  hours(23);
  change(shown);
  for (const _ of [1, 2, 3]) {
    hours(25);
    check();
  }
  expect(stored()).toEqual([path]);
  change(without);
  check();
  expect(stored()).toEqual([path]);
  hours(25);
  check();
  expect(stored()).toEqual([]);
});

it('keeps the thumbnail of an attached picture, backups in the same bucket, and files of earlier releases', () => {
  const { world, upload, stored, check } = openFiles();
  world.serve((draft) => draft.set('messages/a', { channelId, attachment: { storagePath: attachment } }));
  const files = [attachment, `${attachment}.thumbnail.webp`, 'back/export.metadata'];
  for (const path of files) upload(path);
  const file = world.files.get(attachment)!;
  world.files.put({ ...file, path: logo });
  hours(25);
  check();
  expect(stored()).toEqual([...files, logo]);
});

it('keeps the logo of an older league without a club', () => {
  const { world, upload, stored, check } = openFiles();
  const path = 'league-branding/antiga/logo/a.png';
  world.serve((draft) => draft.set('leagues/antiga', { name: 'Liga Antiga', clubLogoUrl: addressOf(path) }));
  upload(path);
  hours(25);
  check();
  expect(stored()).toEqual([path]);
});

it('keeps the picture of an earlier channel that the channel of the new season has taken over', () => {
  const { world, upload, stored, check } = openFiles();
  upload(picture);
  const shown = { avatarUrl: addressOf(picture), avatarStoragePath: picture };
  world.serve((draft) => draft.merge('chats/old', { leagueId, ...shown }));
  world.serve((draft) => draft.merge('chats/new', { leagueId, avatarUrl: shown.avatarUrl }));
  world.serve((draft) => draft.merge('chats/old', { avatarUrl: '', avatarStoragePath: '' }));
  hours(25);
  check();
  expect(stored()).toEqual([picture]);
});

it('deletes a profile picture once it is replaced or removed, and never the present one', () => {
  const { world, upload, stored, fields, call } = openFiles();
  const ana = { uid: 'ana', email: 'ana@clube.test', emailVerified: true, claims: { aud: 'test' } };
  const [first, second, third] = [1, 2, 3].map((number) => `profile-avatars/ana/avatar-${number}.webp`) as [
    string,
    string,
    string,
  ];
  const show = (path: string) =>
    world.write(ana, (draft) => draft.merge('users/ana', { avatarUrl: path && addressOf(path) }));
  const place = () => world.documents.find('divisionMembers', { userId: 'ana' })[0]!.fields['avatarUrl'];
  const player = () => maps(world.documents.list('friendlyMatches')[0]!.fields['participants'])[0]!['avatarUrl'];
  for (const path of [first, second, third]) upload(path);
  show(first);
  const startsAt = new Date(Date.now() + 3_600_000).toISOString();
  call('ana', 'createFriendlyMatch', { leagueId, channelIds: [channelId], startsAt, capacity: 4, level: 'm3' });
  show(second);
  expect([stored(), place(), player()]).toEqual([[second, third], addressOf(second), addressOf(second)]);
  // A phone with an earlier release stores its old copy of the profile.
  show(first);
  expect([stored(), place(), fields('users/ana').avatarUrl]).toEqual([
    [second, third],
    ...Array(2).fill(addressOf(second)),
  ]);
  show('');
  expect([stored(), place(), player()]).toEqual([[third], '', undefined]);
});

it('keeps a replaced profile picture in the hosted project until the list of the club’s people shows the new one', async () => {
  const { world, upload, stored } = openFiles();
  const path = 'profile-avatars/ana/avatar-1.webp';
  upload(path);
  const versions = [addressOf(path), ''].map((avatarUrl) => {
    const draft = new Draft(world.documents);
    draft.merge('users/ana', { avatarUrl });
    world.documents.apply(draft);
    return world.documents.get('users/ana');
  });
  const serve = async <T>(work: Work<T>) => world.serve((draft) => work(world, draft));
  const writePeople = vi.fn(async () => expect(stored()).toEqual([path]));
  await follow(
    { id: 'a', change: { path: 'users/ana', before: versions[0], after: versions[1] } },
    { serve, writePeople },
  );
  expect(writePeople).toHaveBeenCalledOnce();
  expect(stored()).toEqual([]);
});

it('refuses more files of users who upload far more than people do, but not their texts', () => {
  const { upload, fields } = openFiles();
  for (let number = 0; number < 40; number++) upload(`${attachment}${number}`, { size: 50_000_000 });
  expect(fields('rights/ana')).not.toHaveProperty('noFilesUntil');
  upload(attachment, { size: 50_000_000 });
  const { quietUntil, noFilesUntil } = fields('rights/ana');
  expect(quietUntil).toBeUndefined();
  expect(noFilesUntil.toDate().getTime()).toBeGreaterThan(Date.now());
  expect(fields('userNotifications/ana/items/pause')).toEqual({ forgetAt: noFilesUntil, isForFiles: true });
  expect(fields('rights/bruno')).not.toHaveProperty('noFilesUntil');
});
