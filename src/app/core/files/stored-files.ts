import {
  deleteObject,
  getDownloadURL,
  getMetadata,
  ref,
  uploadBytesResumable,
  type StorageReference,
  type UploadMetadata,
  type UploadTask,
} from 'firebase/storage';

import { requireAuth } from '../connection/accounts';
import { CodedError, codeOf, isAccessRefused } from '../connection/failure.rules';
import { requireFileStorage } from '../connection/file-storage-connection';
import { onceWritable } from '../connection/late-rows';
import { usualPatience, withPatience } from '../connection/patience';
import { withoutMetadata } from './clean-picture';

/** The SDK uploads larger files in pieces, and reports how far it is. */
const pieceSize = 256 * 1024;
/** Extends the timeout for smaller files: 5 kB a second is the slowest connection on which they still arrive. */
const bytesPerMs = 5;

/** Interrupted uploads. The next attempt with the same file continues where the server has stopped receiving. */
const interrupted = new WeakMap<Blob, UploadTask>();

/**
 * Uploads a file and returns its download URL. Pictures lose their metadata. Interrupts the upload once `isWithdrawn`
 * returns true. Import this module dynamically: it loads the storage SDK.
 */
export async function storeFile(
  path: string,
  chosen: Blob,
  { contentType = chosen.type, ...others }: UploadMetadata,
  isWithdrawn = () => false,
): Promise<string> {
  // While offline, the SDK would retry until its timeout.
  if (!navigator.onLine) throw new CodedError('unavailable');
  // Before the SDK has restored the sign-in of the last run, it would upload without a user.
  await requireAuth().authStateReady();
  const file = contentType.startsWith('image/') ? await withoutMetadata(chosen) : chosen;
  const details = { ...others, contentType: file.type === chosen.type ? contentType : file.type };
  const target = ref(requireFileStorage(), path);
  const upload = async () => {
    try {
      await continueUpload(target, file, details, isWithdrawn);
    } catch (error) {
      // An earlier release stored the chosen picture itself.
      const sizes = [file.size, chosen.size];
      if (!isAccessRefused(error) || !(await isStored(target, sizes, details))) throw error;
    }
  };
  await onceWritable([path], upload);
  return withPatience(getDownloadURL(target));
}

async function continueUpload(
  target: StorageReference,
  file: Blob,
  details: UploadMetadata,
  isWithdrawn: () => boolean,
): Promise<void> {
  const earlier = interrupted.get(file);
  const isSame = earlier?.snapshot.ref.fullPath === target.fullPath;
  const task = isSame ? earlier : uploadBytesResumable(target, file, details);
  interrupted.delete(file);
  task.resume();
  try {
    await whileItMoves(task, usualPatience + (file.size > pieceSize ? 0 : file.size / bytesPerMs), isWithdrawn);
  } catch (error) {
    // A failed upload can't continue.
    if (task.pause()) interrupted.set(file, task);
    throw error;
  }
}

/** Fails with "deadline-exceeded" if nothing was sent for so many milliseconds. */
async function whileItMoves(task: UploadTask, patience: number, isWithdrawn: () => boolean): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let stop: () => void = () => undefined;
  try {
    await new Promise<void>((resolve, reject) => {
      const next = () => {
        clearTimeout(timer);
        if (isWithdrawn()) reject(new CodedError('withdrawn'));
        else timer = setTimeout(() => reject(new CodedError('deadline-exceeded')), patience);
      };
      next();
      stop = task.on('state_changed', { next, error: reject, complete: resolve });
    });
  } finally {
    clearTimeout(timer);
    stop();
  }
}

/**
 * Whether the same user has already stored the file. The SDK repeats an upload whose response was lost, and the access
 * rules refuse to replace most files.
 */
async function isStored(target: StorageReference, sizes: readonly number[], details: UploadMetadata): Promise<boolean> {
  const stored = await withPatience(getMetadata(target)).catch(() => undefined);
  const uploaderOf = ({ customMetadata }: UploadMetadata) => customMetadata?.['uploadedByUserId'];
  return stored !== undefined && sizes.includes(stored.size) && uploaderOf(stored) === uploaderOf(details);
}

export const addressOfFile = (path: string): Promise<string> => getDownloadURL(ref(requireFileStorage(), path));

export async function deleteFileIfExists(path: string): Promise<void> {
  try {
    await withPatience(deleteObject(ref(requireFileStorage(), path)));
  } catch (error) {
    if (codeOf(error) !== 'storage/object-not-found') throw error;
  }
}
