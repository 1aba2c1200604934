import { Capacitor } from '@capacitor/core';

/**
 * The return address for links in mails. Undefined in the phone apps, because mails cannot open the address of their
 * web view: the service then uses the web address of the app.
 */
export const continueAddress = (path: string): string | undefined =>
  Capacitor.isNativePlatform() ? undefined : window.location.origin + path;
