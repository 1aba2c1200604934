import { waitingFiles } from './waiting-files';

const file = new File(['campo'], 'campo.png', { type: 'image/png' });
const nameOf = async (key: string) => (await waitingFiles.read(key))?.name;

it('keeps a file until it is removed', async () => {
  expect(await waitingFiles.write('1', file)).toBe(true);
  expect([await nameOf('1'), await waitingFiles.keys()]).toEqual(['campo.png', ['1']]);
  await waitingFiles.remove('1');
  expect([await nameOf('1'), await waitingFiles.keys()]).toEqual([undefined, []]);
});

it('opens the database again after the phone has closed it', async () => {
  await waitingFiles.write('1', file);
  vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementationOnce(() => {
    throw new DOMException('The database connection is closing.', 'InvalidStateError');
  });
  expect(await nameOf('1')).toBe('campo.png');
  await waitingFiles.remove('1');
});
