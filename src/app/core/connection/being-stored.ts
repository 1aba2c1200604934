import { pause } from '../tools/time';

const underWay = new Set<Promise<unknown>>();

/** What a user has changed last is still on its way when they sign out, or the app starts anew: both wait for it. */
export function whileStored<T>(work: Promise<T>): Promise<T> {
  underWay.add(work);
  const forget = () => void underWay.delete(work);
  work.then(forget, forget);
  return work;
}

export const allStored = async (): Promise<void> => void (await Promise.allSettled(underWay));

/** Messages wait for a connection as long as it takes: whoever reads anew gives them a while only. */
export const mostlyStored = (): Promise<void> => Promise.race([allStored(), pause(8000)]);
