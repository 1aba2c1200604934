import { deleteObject, getDownloadURL, ref, uploadBytes, type UploadMetadata } from 'firebase/storage';

import { CodedError } from '../connection/failure.rules';
import { requireFileStorage } from '../connection/file-storage-connection';
import { onceWritable } from '../connection/late-rows';
import { usualPatience, withPatience } from '../connection/patience';

/** In a millisecond; a phone with two walls around it still manages as much. */
const slowestBytes = 40;

/** Answers the address under which the file can be read. Import this when there is a file: it brings the SDK's part. */
export async function storeFile(path: string, file: Blob, details: UploadMetadata): Promise<string> {
  // The SDK would go on trying without a connection.
  if (!navigator.onLine) throw new CodedError('unavailable');
  const place = ref(requireFileStorage(), path);
  const upload = () => withPatience(uploadBytes(place, file, details), usualPatience + file.size / slowestBytes);
  await onceWritable([path], upload);
  return withPatience(getDownloadURL(place));
}

/** The address of a file of which only the path is known. */
export const addressOfFile = (path: string): Promise<string> => getDownloadURL(ref(requireFileStorage(), path));

export async function deleteFileIfExists(path: string): Promise<void> {
  try {
    await withPatience(deleteObject(ref(requireFileStorage(), path)));
  } catch (error) {
    if ((error as { code?: unknown }).code !== 'storage/object-not-found') throw error;
  }
}
