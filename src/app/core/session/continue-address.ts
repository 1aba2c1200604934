import { Capacitor } from '@capacitor/core';

/**
 * Where a mailed link leads back to: a page of this host. On a phone the web view reports an address of its
 * own, which no mail can open; the sign-in service then takes the app's web host.
 */
export const continueAddress = (path: string): string | undefined =>
  Capacitor.isNativePlatform() ? undefined : window.location.origin + path;
