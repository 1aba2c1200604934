import { pause } from '../tools/time';

const pendingWrites = new Set<Promise<unknown>>();

/** Registers a pending write. Signing out and reloading the app wait for it. */
export function whileStored<T>(work: Promise<T>): Promise<T> {
  pendingWrites.add(work);
  const forget = () => void pendingWrites.delete(work);
  work.then(forget, forget);
  return work;
}

export const allStored = async (): Promise<void> => void (await Promise.allSettled(pendingWrites));

/** Like `allStored`, with a timeout: a write stays pending for as long as the device is offline. */
export const storedWithin = (milliseconds: number): Promise<void> => Promise.race([allStored(), pause(milliseconds)]);
