/*
 * Decides whether a user may upload, read or delete a file, from its path and the roles in the
 * documents. `read` splits the path into a folder and a `Question`, and the table `folders` gives
 * the limits and the write rule for that folder. Chat attachments are different: their rights come
 * from the membership of the channel.
 */
import type { DocumentReader } from '../documents/documents';
import { isClubAdmin, isClubMember, isLeagueAdmin, leagueClubId } from '../rules/roles';
import type { FileDetails, StoredFile } from './files';

interface Question {
  readonly reader: DocumentReader;
  readonly uid: string;
  /** The parts of the path after its first folder, which says what the file is for. */
  readonly owner: string;
  /**
   * Means a channel only below `chat-attachments`. In other folders it is simply the third part of
   * the path.
   */
  readonly channelId: string;
}

const kilobyte = 1024;
const pictures = ['image/jpeg', 'image/png', 'image/webp'];

interface Folder {
  /**
   * An empty list allows any type.
   */
  readonly types: readonly string[];
  readonly largest: number;
  readonly mayWrite: (question: Question) => boolean;
}

/**
 * The second part of a path has a different meaning in each folder: a user, a league or a club.
 * The write rule has to read `owner` accordingly.
 */
const folders: ReadonlyMap<string, Folder> = new Map<string, Folder>([
  ['profile-avatars', { types: pictures, largest: 512 * kilobyte, mayWrite: ({ owner, uid }) => owner === uid }],
  [
    'league-branding',
    {
      types: pictures,
      largest: 5 * kilobyte * kilobyte,
      mayWrite: ({ reader, owner, uid }) => isLeagueAdmin(reader, owner, uid),
    },
  ],
  [
    'friendly-match-events',
    {
      types: pictures,
      largest: 5 * kilobyte * kilobyte,
      // Here `owner` is a league, so its club is looked up before the membership.
      mayWrite: ({ reader, owner, uid }) => isClubMember(reader, leagueClubId(reader, owner), uid),
    },
  ],
  [
    'club-training',
    {
      types: pictures,
      largest: 5 * kilobyte * kilobyte,
      mayWrite: ({ reader, owner, uid }) => isClubAdmin(reader, owner, uid),
    },
  ],
  [
    'chat-attachments',
    {
      // Each league chooses its own types within the largest size that it can allow.
      types: [],
      largest: 50 * kilobyte * kilobyte,
      mayWrite: (question) => channelRight(question, 'canWrite'),
    },
  ],
]);

export const largestUpload = 51 * kilobyte * kilobyte;

export function mayUpload(
  reader: DocumentReader,
  uid: string,
  { path, contentType }: FileDetails,
  size: number,
): boolean {
  const { folder, question } = read(reader, uid, path);
  // Unknown folders take no files. A file of exactly the largest size still passes.
  if (!folder || size > folder.largest) return false;
  return (folder.types.length === 0 || folder.types.includes(contentType)) && folder.mayWrite(question);
}

export function mayRead(reader: DocumentReader, uid: string, path: string): boolean {
  const { question } = read(reader, uid, path);
  // Outside the channels, reading doesn't depend on roles.
  return !path.startsWith('chat-attachments/') || channelRight(question, 'canRead');
}

/** Who sent a file to a channel may take it back, even when nobody writes there any more. */
export function mayDelete(reader: DocumentReader, uid: string, { path, metadata }: StoredFile): boolean {
  const { folder, question } = read(reader, uid, path);
  // Elsewhere, whoever may write to a folder may also delete from it, and an unknown folder
  // refuses.
  if (!path.startsWith('chat-attachments/')) return folder?.mayWrite(question) ?? false;
  const isOwn = metadata['uploadedByUserId'] === uid;
  return isOwn || channelRight(question, 'canManage') || isLeagueAdmin(reader, question.owner, uid);
}

function read(reader: DocumentReader, uid: string, path: string) {
  // Further parts, such as the file name, play no role in the rules. Missing parts become empty
  // texts, so the rules needn't handle `undefined`.
  const [folder = '', owner = '', channelId = ''] = path.split('/');
  return { folder: folders.get(folder), question: { reader, uid, owner, channelId } };
}

/**
 * The id joins channel and user with two underscores. A missing membership or a right that isn't
 * exactly `true` counts as no.
 */
const channelRight = ({ reader, uid, channelId }: Question, right: 'canRead' | 'canWrite' | 'canManage'): boolean =>
  reader.get(`chatChannelMemberships/${channelId}__${uid}`)?.fields[right] === true;
