import { Capacitor } from '@capacitor/core';

import { readAsDataUrl } from './read-as-data-url';

/** Whether the app shares files instead of downloading or printing them, which the phone apps cannot do. */
export const sharesFiles = (): boolean => Capacitor.isNativePlatform();

/** Opens the share sheet. Returns false if the user cancels it. */
export async function shareFile(name: string, content: string | File): Promise<boolean> {
  const [{ Directory, Encoding, Filesystem }, { Share }] = await Promise.all([
    import('@capacitor/filesystem'),
    import('@capacitor/share'),
  ]);
  const { uri } = await Filesystem.writeFile({
    path: name,
    directory: Directory.Cache,
    ...(typeof content === 'string'
      ? { data: content, encoding: Encoding.UTF8 }
      : // Without an encoding, the data are in Base64.
        { data: (await readAsDataUrl(content)).replace(/^.*,/, '') }),
  });
  try {
    await Share.share({ title: name, files: [uri] });
    return true;
  } catch (error) {
    if (error instanceof Error && /cancell?ed/i.test(error.message)) return false;
    throw error;
  }
}

/** Downloads the file, or lets the user of a phone app choose a place for it. Returns false if they cancel. */
export async function saveFile(file: File): Promise<boolean> {
  if (sharesFiles()) return shareFile(file.name, file);
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  URL.revokeObjectURL(link.href);
  return true;
}
