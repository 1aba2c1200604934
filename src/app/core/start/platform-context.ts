import { platformAdminHosts } from '../../../config/hosts.config';

/**
 * Whether the app runs on the platform's host. The same build serves that host, and opens the platform's pages there.
 */
export function isPlatformAdminHost(hostname = globalThis.location?.hostname ?? ''): boolean {
  const host = hostname.toLowerCase();
  return platformAdminHosts.includes(host) || host.startsWith('admin.');
}

/** The address of a platform page: on this host if the platform has none of its own. */
export const platformAddress = (path: string, [host = '.example'] = platformAdminHosts): string =>
  host.endsWith('.example') ? path : `https://${host}${path}`;

export const isPlatformContext = (): boolean =>
  isPlatformAdminHost() || (globalThis.location?.pathname ?? '').startsWith('/platform');
