import { appWebHost } from './src/config/hosts.config';

/** Links that start with "tovalo:" open the app, and so do these paths, with all paths below them, on the web host. */
export const linkScheme = 'tovalo';
export const linkedPaths = { invite: '/invite', signIn: '/auth/login' } as const;

/** Settings of the phone apps. `npm run phones` copies them to `android/` and `ios/`. */
export const phoneApps = {
  id: 'example.tovalo.app',
  name: 'Tovalo',
  scheme: linkScheme,
  webHost: appWebHost,
  linkedPaths: Object.values(linkedPaths),
  icon: 'public/assets/brand/icon.svg',
  /** Background of the start screen and of the status bar. */
  ground: '#f2f5fa',
  brand: '#2b66d9',
  /** Android's notification channel for pushes that name none. */
  notificationChannel: 'match_notifications',
  /**
   * The SHA-256 fingerprints of the certificates that sign the Android app, and the id of the Apple team, both from the
   * store accounts. They let links to the web host open the apps without asking the user.
   */
  androidCertificates: [] as readonly string[],
  appleTeam: '',
} as const;
