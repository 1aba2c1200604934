import { safeSessionStorage } from '../tools/storage';

const storageKey = 'tovalo-asked-address';

/** Stores the address to open after the next sign-in. */
export const storeNextAddress = (url: string): void => safeSessionStorage.write(storageKey, url);

/** Stores the link of a mail while the user signs in. Such links have parameters. Other addresses are not stored. */
export function storeAskedAddress(url: string): void {
  if (/^\/(app\/admin|app\/home|select-league)\?/.test(url)) storeNextAddress(url);
}

/** Returns the stored address and deletes it. */
export function takeAskedAddress(): string | undefined {
  const address = safeSessionStorage.read(storageKey);
  safeSessionStorage.remove(storageKey);
  return address;
}
