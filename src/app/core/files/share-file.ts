import { Capacitor } from '@capacitor/core';

/** Whether the app shares files instead of downloading or printing them, which the phone apps cannot do. */
export const sharesFiles = (): boolean => Capacitor.isNativePlatform();

/** Opens the share sheet. Returns false if the user cancels it. */
export async function shareFile(name: string, text: string): Promise<boolean> {
  const [{ Directory, Encoding, Filesystem }, { Share }] = await Promise.all([
    import('@capacitor/filesystem'),
    import('@capacitor/share'),
  ]);
  const { uri } = await Filesystem.writeFile({
    path: name,
    data: text,
    directory: Directory.Cache,
    encoding: Encoding.UTF8,
  });
  try {
    await Share.share({ title: name, files: [uri] });
    return true;
  } catch (error) {
    if (error instanceof Error && /cancell?ed/i.test(error.message)) return false;
    throw error;
  }
}
