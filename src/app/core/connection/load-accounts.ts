import { pause } from '../tools/time';

/** Loads the script with the accounts SDK. Retries after errors, because the app does not work without it. */
export async function loadAccounts(tries = 3): Promise<typeof import('./accounts')> {
  try {
    return await import('./accounts');
  } catch (error) {
    if (tries === 1) throw error;
    await pause(1000);
    return loadAccounts(tries - 1);
  }
}
