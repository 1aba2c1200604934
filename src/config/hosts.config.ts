/** The web host on which the app itself is served; mails and app links lead here. */
export const appWebHost = 'app.tovalo.example';

/**
 * Hosts on which the same build opens on the platform pages. A host beginning with "admin." always does. Support sessions
 * end on the first one; as long as that is an ".example", which nobody has, they end on the app's own host.
 */
export const platformAdminHosts: readonly string[] = [
  'admin.tovalo.example',
  'tovalo-admin.web.app',
  'tovalo-admin.firebaseapp.com',
];
