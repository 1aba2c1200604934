import { pause } from '../tools/time';

/** Nobody can go on without it, so what was cut off once is asked for again. */
export async function loadAccounts(tries = 3): Promise<typeof import('./accounts')> {
  try {
    return await import('./accounts');
  } catch (error) {
    if (tries === 1) throw error;
    await pause(1000);
    return loadAccounts(tries - 1);
  }
}
