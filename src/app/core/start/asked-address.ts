import { sessionKeep } from '../tools/storage';

const keptKey = 'tovalo-asked-address';

/** A mail leads an admin to somebody who waits. Whoever has to sign in before gets there after it; other pages begin anew. */
export function keepAskedAddress(url: string): void {
  if (url.startsWith('/app/admin?')) sessionKeep.keep(keptKey, url);
}

/** Once: the next sign-in in this tab has nothing to do with it. */
export function takeAskedAddress(): string | undefined {
  const address = sessionKeep.read(keptKey);
  sessionKeep.keep(keptKey, undefined);
  return address;
}
