import { pause } from '../tools/time';

/** Retries, because the app does not work without this script. */
export async function loadAccounts(tries = 3): Promise<typeof import('./accounts')> {
  try {
    return await import('./accounts');
  } catch (error) {
    if (tries === 1) throw error;
    await pause(1000);
    return loadAccounts(tries - 1);
  }
}
