import { sessionKeep } from '../tools/storage';

const keptKey = 'tovalo-asked-address';

/** Stores a link to the dashboard, as in mails to admins, while the user signs in. Other addresses are not stored. */
export function keepAskedAddress(url: string): void {
  if (url.startsWith('/app/admin?')) sessionKeep.keep(keptKey, url);
}

/** Returns the stored address and deletes it. */
export function takeAskedAddress(): string | undefined {
  const address = sessionKeep.read(keptKey);
  sessionKeep.keep(keptKey, undefined);
  return address;
}
