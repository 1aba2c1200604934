const patience = 8000;

/** Fails at once instead of waiting for a connection that the device knows it lacks. */
export function requireConnection(): void {
  if (!navigator.onLine) throw new Error('network-request-failed');
}

/**
 * Documents that are written without a connection wait on the device until it is back, and so does whoever
 * awaits them. Calls `tell` when that takes long, and soon when the device knows that it is offline.
 */
export async function tellWhenLate<T>(work: Promise<T>, tell: () => void): Promise<T> {
  const timer = setTimeout(tell, navigator.onLine ? patience : 0);
  try {
    return await work;
  } finally {
    clearTimeout(timer);
  }
}
