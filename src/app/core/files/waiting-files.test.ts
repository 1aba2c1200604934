import { waitingFiles } from './waiting-files';

const file = new File(['campo'], 'campo.png', { type: 'image/png' });
const nameOf = async (id: string) => (await waitingFiles.read('ana', id))?.name;

afterEach(() => vi.restoreAllMocks());

it('keeps a file for its user until it is removed', async () => {
  expect(await waitingFiles.write('ana', '1', file)).toBe('kept');
  expect([await nameOf('1'), await waitingFiles.idsOf('ana')]).toEqual(['campo.png', ['1']]);
  for (const other of ['an', 'ana2']) {
    expect([await waitingFiles.read(other, '1'), await waitingFiles.idsOf(other)]).toEqual([undefined, []]);
  }
  await waitingFiles.remove('ana', '1');
  expect([await nameOf('1'), await waitingFiles.idsOf('ana')]).toEqual([undefined, []]);
});

it('keeps the bytes of a file if the browser refuses to store the file', async () => {
  const put = IDBObjectStore.prototype.put;
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore, value, key) {
    if (value instanceof File) throw new DOMException('Error preparing File data.', 'UnknownError');
    return put.call(this, value, key);
  });
  expect(await waitingFiles.write('ana', '1', file)).toBe('kept');
  const read = await waitingFiles.read('ana', '1');
  expect([read?.name, read?.type, await read?.text()]).toEqual(['campo.png', 'image/png', 'campo']);
  await waitingFiles.remove('ana', '1');
});

it('opens the database again after the phone has closed it', async () => {
  await waitingFiles.write('ana', '1', file);
  vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementationOnce(() => {
    throw new DOMException('The database connection is closing.', 'InvalidStateError');
  });
  expect(await nameOf('1')).toBe('campo.png');
  await waitingFiles.remove('ana', '1');
});

it('tells a full device from one without a database', async () => {
  const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('No room.', 'QuotaExceededError');
  });
  expect(await waitingFiles.write('ana', '1', file)).toBe('full');
  expect(put).toHaveBeenCalledOnce();
  put.mockImplementation(() => {
    throw new DOMException('Connection to Indexed Database server lost.', 'UnknownError');
  });
  expect(await waitingFiles.write('ana', '1', file)).toBe('unavailable');
});
