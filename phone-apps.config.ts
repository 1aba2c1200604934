import { appWebHost } from './src/config/hosts.config';

/** Links beginning "tovalo:" open the app; so do these paths, and what lies below them, on the web host. */
export const linkScheme = 'tovalo';
export const linkedPaths = { invite: '/invite', signIn: '/auth/login' } as const;

/** All that makes the phone apps this app. `npm run phones` carries it into `android/` and `ios/`. */
export const phoneApps = {
  id: 'example.tovalo.app',
  name: 'Tovalo',
  version: '0.1.0',
  scheme: linkScheme,
  webHost: appWebHost,
  linkedPaths: Object.values(linkedPaths),
  icon: 'public/assets/brand/icon.svg',
  /** Behind the icon while the app starts, and behind the status bar. */
  ground: '#f2f5fa',
  brand: '#2b66d9',
  /** Android shows a push under this heading when its sender names none. */
  notificationChannel: 'match_notifications',
  /**
   * What the stores give an account: the SHA-256 fingerprints of the certificates that sign the Android app, and the
   * Apple team. With them the web host can vouch for the apps, and its links open them without a question.
   */
  androidCertificates: [] as readonly string[],
  appleTeam: '',
} as const;
