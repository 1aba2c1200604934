import { Filesystem, Directory, Encoding } from '@capacitor/filesystem';

import { shareFile } from './share-file';

function sheet(share: () => Promise<void>): void {
  Object.defineProperty(navigator, 'share', { configurable: true, value: share });
}

it('hands a file to the phone, and knows a person who turns away from a failure', async () => {
  sheet(async () => undefined);
  expect(await shareFile('ranking.csv', '\uFEFF1;Ana Reis;10 000')).toBe(true);
  const { data } = await Filesystem.readFile({
    path: 'ranking.csv',
    directory: Directory.Cache,
    encoding: Encoding.UTF8,
  });
  expect(data).toBe('\uFEFF1;Ana Reis;10 000');

  sheet(() => Promise.reject(new Error('Share canceled')));
  expect(await shareFile('ranking.csv', '')).toBe(false);

  sheet(() => Promise.reject(new Error('No app can take this')));
  await expect(shareFile('ranking.csv', '')).rejects.toThrow('No app can take this');
});
