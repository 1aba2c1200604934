import { createHash } from 'node:crypto';

import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { inDays, isFields, text, type Fields } from '../documents/values';
import { pathOfFile } from '../functions/payload';
import { changesOf, collectionNameOf } from '../records/changes';
import { pauseFiles } from '../records/pauses';
import { isOverLimit } from '../records/use-counts';
import { removeLater } from '../removals/removals';
import { leagueClubId, leaguesOfClubs } from '../rules/roles';

/**
 * The collection of files to check: new ones, and those that a record no longer shows. It also remembers which profile
 * pictures were deleted.
 */
export const uploads = 'uploads';

const documentOf = (path: string): string => `${uploads}/${createHash('sha256').update(path).digest('hex')}`;

/**
 * The time until a file is checked, in milliseconds. The app uploads the picture of a message first, and can lose its
 * connection before it stores the message.
 */
const checkAfter = 24 * 3_600_000;

/** The path of a thumbnail is that of its picture, followed by this. */
export const thumbnailSuffix = '.thumbnail.webp';
const megabyte = 1024 * 1024;

interface Upload {
  readonly path: string;
  readonly size: number;
  readonly metadata: Readonly<Record<string, string>>;
}

/** Notes a new file for a later check, and refuses more files of users who upload far more than people do. */
export function noteUpload(draft: Draft, { path, size, metadata }: Upload): void {
  const [purpose = '', owner = ''] = path.split('/');
  // The bucket can also contain backups.
  if (!(purpose in uses)) return;
  checkLater(draft, path);
  const userId = purpose === 'profile-avatars' ? owner : (metadata['uploadedByUserId'] ?? '');
  if (!userId || userId.includes('/') || !draft.get(`rights/${userId}`)) return;
  const isLarge = size > 5 * megabyte;
  const limits = [{ most: isLarge ? 40 : 400, minutes: 24 * 60 }];
  if (isOverLimit(draft, `${isLarge ? 'large ' : ''}uploads of ${userId}`, limits)) pauseFiles(draft, userId);
}

function checkLater(draft: Draft, path: string, address = ''): void {
  const document = documentOf(path);
  const noted = draft.get(document)?.fields;
  const checkAt = new Date(draft.now.getTime() + checkAfter).toISOString();
  // Thousands of channels can stop using the same picture at once, so write its document only once.
  if (!noted || (address && !noted['address'])) draft.set(document, { path, address, checkAt });
}

/** Deletes a file that `noteUpload` has noted a day ago, unless a record uses it. */
export function checkUpload(draft: Draft, document: string): void {
  const { path, address, checkAt } = draft.get(document)?.fields ?? {};
  if (!text(checkAt) || text(checkAt) > draft.now.toISOString()) return;
  draft.remove(document);
  const [purpose = '', owner = ''] = text(path).split('/');
  const isUsed = uses[purpose]?.(draft, { path: text(path), address: text(address), owner });
  if (isUsed === false) deleteFile(draft, text(path));
}

const deleteFile = (draft: Draft, path: string): void =>
  removeLater(draft, draft.newId(), { documents: [], folders: [{ folder: path }] });

interface NotedFile {
  readonly path: string;
  /** Empty for a new file. */
  readonly address: string;
  /** The user, league or club in whose folder the file is. */
  readonly owner: string;
}

/** Whether a record uses a file, by its first folder. */
const uses: Readonly<Record<string, (draft: Draft, file: NotedFile) => boolean>> = {
  'profile-avatars': (draft, { path, owner }) => names(draft.get(`users/${owner}`), path),
  'league-branding'(draft, { path, address, owner }) {
    const clubId = leagueClubId(draft, owner);
    // The removal of a league has deleted its files, except those that others show. Some older leagues have no club, and
    // share the logo of others with the same club name.
    if (!clubId) return true;
    return (
      [draft.get(`clubAccounts/${clubId}`), ...leaguesOfClubs(draft, new Set([clubId]))].some((one) =>
        names(one, path),
      ) ||
      draft.count('chats', { avatarStoragePath: path }) > 0 ||
      // The channels of a new season have only the address of their picture.
      (address !== '' && draft.count('chats', { avatarUrl: address }) > 0)
    );
  },
  'club-training': (draft, { path }) => draft.find('trainingCoaches', { photoStoragePath: path }).length > 0,
  'friendly-match-events': (draft, { path }) => draft.find('friendlyMatches', { imageStoragePath: path }).length > 0,
  'chat-attachments': (draft, { path }) =>
    draft.find('messages', { 'attachment.storagePath': path.replace(thumbnailSuffix, '') }).length > 0,
};

/** Whether a field contains the path of a file, or its address. */
const names = (record: StoredDocument | undefined, path: string): boolean =>
  Object.values(record?.fields ?? {}).some((value) => value === path || pathOfFile(text(value)) === path);

/** The addresses of files, by collection. Profile pictures are deleted at once, see `deleteFormerPictures`. */
const addresses: Readonly<Record<string, readonly string[]>> = {
  chats: ['avatarUrl'],
  clubAccounts: ['logoUrl'],
  friendlyMatches: ['imageUrl'],
  leagues: ['bannerUrl', 'logoUrl'],
  trainingCoaches: ['photoUrl'],
};

/** Notes the files that these records have stopped to show. */
export function noteDroppedFiles(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, before, after } of changes) {
    const filesOf = ({ attachment, ...fields }: Fields) =>
      collectionNameOf(path) === 'messages'
        ? isFields(attachment)
          ? [attachment['url'], attachment['thumbnailUrl']]
          : []
        : (addresses[collectionNameOf(path)] ?? []).map((name) => fields[name]);
    const kept = filesOf(after?.fields ?? {});
    for (const address of filesOf(before?.fields ?? {})) {
      const file = kept.includes(address) ? '' : pathOfFile(text(address));
      if (file) checkLater(draft, file, text(address));
    }
  }
}

const ownPicture = (userId: string, fields: Fields | undefined): string => {
  const path = pathOfFile(text(fields?.['avatarUrl']));
  return path.startsWith(`profile-avatars/${userId}/`) ? path : '';
};

/**
 * Deletes profile pictures that were replaced or removed, so that their addresses stop working. Call this after places
 * and `clubPeople` show the new picture.
 */
export function deleteFormerPictures(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, before } of changesOf(changes, 'users', 'avatarUrl')) {
    const former = before ? ownPicture(before.id, before.fields) : '';
    if (!before || !former || former === ownPicture(before.id, draft.get(path)?.fields)) continue;
    deleteFile(draft, former);
    draft.set(documentOf(former), { path: former, forgetAt: inDays(draft, 90) });
  }
}

/**
 * Keeps the present picture if an app writes the address of a deleted one. Earlier releases store the whole profile with
 * each setting, as their device has last seen it.
 */
export function refuseDeletedPictures(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, before, after } of changesOf(changes, 'users', 'avatarUrl')) {
    const picture = after ? ownPicture(after.id, after.fields) : '';
    if (!picture || !draft.get(documentOf(picture))?.fields['forgetAt']) continue;
    draft.update(path, { avatarUrl: before?.fields['avatarUrl'] ?? '' });
  }
}
