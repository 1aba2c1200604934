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

/** Some of it waits for a connection, as long as that takes: for whoever can't. */
export const storedWithin = (milliseconds: number): Promise<void> => Promise.race([allStored(), pause(milliseconds)]);
