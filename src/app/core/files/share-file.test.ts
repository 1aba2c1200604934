import { Filesystem, Directory, Encoding } from '@capacitor/filesystem';

import { shareFile } from './share-file';

function stubShare(share: () => Promise<void>): void {
  Object.defineProperty(navigator, 'share', { configurable: true, value: share });
}

it('shares a file, and distinguishes a cancelled share from a failure', async () => {
  stubShare(async () => undefined);
  expect(await shareFile('ranking.csv', '\uFEFF1;Ana Reis;10 000')).toBe(true);
  const { data } = await Filesystem.readFile({
    path: 'ranking.csv',
    directory: Directory.Cache,
    encoding: Encoding.UTF8,
  });
  expect(data).toBe('\uFEFF1;Ana Reis;10 000');

  stubShare(() => Promise.reject(new Error('Share canceled')));
  expect(await shareFile('ranking.csv', '')).toBe(false);

  stubShare(() => Promise.reject(new Error('No app can take this')));
  await expect(shareFile('ranking.csv', '')).rejects.toThrow('No app can take this');
});
