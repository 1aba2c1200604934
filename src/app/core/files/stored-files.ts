import {
  deleteObject,
  getDownloadURL,
  getMetadata,
  ref,
  uploadBytes,
  type StorageReference,
  type UploadMetadata,
} from 'firebase/storage';

import { CodedError, codeOf, isAccessRefused } from '../connection/failure.rules';
import { requireFileStorage } from '../connection/file-storage-connection';
import { onceWritable } from '../connection/late-rows';
import { usualPatience, withPatience } from '../connection/patience';

/** Extends the timeout for large files: a poor mobile connection uploads 40 kB a second. */
const bytesPerMs = 40;

/** Uploads a file and returns its download URL. Import this module dynamically: it loads the storage SDK. */
export async function storeFile(path: string, file: Blob, details: UploadMetadata): Promise<string> {
  // While offline, the SDK would retry until its timeout.
  if (!navigator.onLine) throw new CodedError('unavailable');
  const target = ref(requireFileStorage(), path);
  const upload = async () => {
    try {
      await withPatience(uploadBytes(target, file, details), usualPatience + file.size / bytesPerMs);
    } catch (error) {
      if (!isAccessRefused(error) || !(await isStored(target, file, details))) throw error;
    }
  };
  await onceWritable([path], upload);
  return withPatience(getDownloadURL(target));
}

/**
 * Whether the same user has already stored the file. The SDK repeats an upload whose response was lost, and the access
 * rules refuse to replace most files.
 */
async function isStored(target: StorageReference, file: Blob, details: UploadMetadata): Promise<boolean> {
  const stored = await withPatience(getMetadata(target)).catch(() => undefined);
  const uploaderOf = ({ customMetadata }: UploadMetadata) => customMetadata?.['uploadedByUserId'];
  return stored?.size === file.size && uploaderOf(stored) === uploaderOf(details);
}

export const addressOfFile = (path: string): Promise<string> => getDownloadURL(ref(requireFileStorage(), path));

export async function deleteFileIfExists(path: string): Promise<void> {
  try {
    await withPatience(deleteObject(ref(requireFileStorage(), path)));
  } catch (error) {
    if (codeOf(error) !== 'storage/object-not-found') throw error;
  }
}
