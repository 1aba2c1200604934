import { pause } from '../tools/time';

/** Loads the script with the accounts SDK. Retries after errors, because the app does not work without it. */
export async function loadAccounts(tries = 3): Promise<typeof import('./accounts')> {
  try {
    const [accounts] = await Promise.all([import('./accounts'), (storageChecked ??= avoidDeadStorage())]);
    return accounts;
  } catch (error) {
    if (tries === 1) throw error;
    await pause(1000);
    return loadAccounts(tries - 1);
  }
}

let storageChecked: Promise<void> | undefined;

/**
 * On some iPhones, IndexedDB never answers, and the SDK waits for it before each request. Hides it from the SDK until the
 * app restarts: it then uses local storage or memory.
 */
async function avoidDeadStorage(): Promise<void> {
  const answered = new Promise<boolean>((resolve) => {
    const request = indexedDB.open('tovalo');
    request.addEventListener('success', () => {
      request.result.close();
      resolve(true);
    });
    request.addEventListener('error', () => resolve(true));
  }).catch(() => true);
  if (await Promise.race([answered, pause(3000)])) return;
  Object.defineProperty(globalThis, 'indexedDB', { value: undefined, configurable: true });
}
