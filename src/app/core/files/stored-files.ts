import { deleteObject, getDownloadURL, ref, uploadBytes, type UploadMetadata } from 'firebase/storage';

import { CodedError, codeOf } from '../connection/failure.rules';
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
  const upload = () => withPatience(uploadBytes(target, file, details), usualPatience + file.size / bytesPerMs);
  await onceWritable([path], upload);
  return withPatience(getDownloadURL(target));
}

export const addressOfFile = (path: string): Promise<string> => getDownloadURL(ref(requireFileStorage(), path));

export async function deleteFileIfExists(path: string): Promise<void> {
  try {
    await withPatience(deleteObject(ref(requireFileStorage(), path)));
  } catch (error) {
    if (codeOf(error) !== 'storage/object-not-found') throw error;
  }
}
