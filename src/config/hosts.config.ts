/** The web host of the app. Mails and app links lead here. */
export const appWebHost = 'app.tovalo.example';

/**
 * Hosts on which the same build opens the platform pages, in addition to those that begin with "admin.". Support
 * sessions end on the first one, or on the app's host while the first one is a placeholder (".example").
 */
export const platformAdminHosts: readonly string[] = [
  'admin.tovalo.example',
  'tovalo-admin.web.app',
  'tovalo-admin.firebaseapp.com',
];
