import { platformAdminHosts } from '../../../config/hosts.config';

/** The same build serves the platform's own host, where it opens on the platform pages. */
export function isPlatformAdminHost(hostname = globalThis.location?.hostname ?? ''): boolean {
  const host = hostname.toLowerCase();
  return platformAdminHosts.includes(host) || host.startsWith('admin.');
}

/** Where a page of the platform is: on its own host, or on this one until there is such a host. */
export const platformAddress = (path: string, [host = '.example'] = platformAdminHosts): string =>
  host.endsWith('.example') ? path : `https://${host}${path}`;

export const isPlatformContext = (): boolean =>
  isPlatformAdminHost() || (globalThis.location?.pathname ?? '').startsWith('/platform');
